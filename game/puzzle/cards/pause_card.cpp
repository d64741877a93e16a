/*
 * Gives the pop-ups of the pause menu their common opening and closing. Over a puzzle, opening
 * pauses a dictation, fades out the instruments and hides the main canvas; closing shows the
 * canvas again and calls up the pause menu. On other screens the card opens and closes without
 * these steps.
 */
#include "game/puzzle/cards/pause_card.h"

#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/screen/canvas_puzzle_manager.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/ui/popups/base_pop_up.h"

COMPONENT(PauseCard, PopUpController)

namespace {
constexpr float NoteFadeSeconds = 0.5f;
}

void PauseCard::OpenOverPuzzle(bool isFaderImmediate) {
    if (SceneLauncher::IsPuzzle()) {
        const auto puzzle = PuzzleBaseController::Instance();
        // Not every puzzle has a dictation controller, and the puzzle itself may be absent, so
        // both are checked.
        if (puzzle && puzzle->DictationAnimalController()) puzzle->DictationAnimalController()->PauseDictation();
        InstrumentManager::Instance()->FadeOutAllInstruments(NoteFadeSeconds);
        CanvasPuzzleManager::Instance()->ShowMain(false);
    }
    Open(false, isFaderImmediate);
}

// Where the menu has a shade too, this one stands until that takes its place.
void PauseCard::OnExit() { Close(!(SceneLauncher::IsPuzzle() && Tuner::Instance()->isPuzzlePauseMenuFader)); }

void PauseCard::OnClosed() {
    // OnExit may have closed the card with its shade still standing, so it is taken down here on
    // every screen, before the menu returns.
    Base().HideFader(true);
    if (!SceneLauncher::IsPuzzle()) return;
    CanvasPuzzleManager::Instance()->ShowMain(true);
    PuzzlePauseMenuController::Instance()->OnPause();
}

// In a puzzle the menu gives the input back.
void PauseCard::EnableWorldInput(bool enable) {
    // Turning the input off goes through everywhere; only turning it on is held back.
    if (!enable || !SceneLauncher::IsPuzzle()) PopUpController::EnableWorldInput(enable);
}
