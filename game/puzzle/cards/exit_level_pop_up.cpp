/*
 * Asks whether to leave the level, with game time paused meanwhile. The answer is kept in
 * m_IsAnswerYesAction and acted upon only in OnClosed: a yes costs a heart and confirms the exit
 * to the pause menu controller, while a no takes the usual way of a PauseCard back to the menu.
 */
#include "game/puzzle/cards/exit_level_pop_up.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/time_utils.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/ui/popups/fader_taps.h"

COMPONENT(ExitLevelPopUp, PauseCard, OnYes, OnNo)

namespace {
const FaderTapRow tapBeside(FaderTap::Exiting<ExitLevelPopUp>(EFaderTap::ExitLevel));

void SendButtonEvent(EButtonType button, auto... value) {
    AnalyticsManager::Instance()->SendButtonEvent(EPopUpType::PopUpExitLevel, button, value...);
}
}  // namespace

void ExitLevelPopUp::ShowPopUp(bool isFaderImmediate) {
    m_IsAnswerYesAction = false;
    OpenOverPuzzle(isFaderImmediate);
    TimeScaleUtils::PauseTime();
}

void ExitLevelPopUp::OnYes() {
    if (!IsOpen()) return;
    // Reports the hearts as they are before the loss, which follows in OnClosed.
    SendButtonEvent(EButtonType::ExitLevelYes, SaveManager::Instance()->PlayerHearts());
    // Must be set before Close, since both OnClosed and EnableCanvas go by it.
    m_IsAnswerYesAction = true;
    Close(false);
}

void ExitLevelPopUp::OnNo() {
    if (!IsOpen()) return;
    SendButtonEvent(EButtonType::ExitLevelNo);
    PauseCard::OnExit();
}

void ExitLevelPopUp::OnClosed() {
    if (!m_IsAnswerYesAction) return PauseCard::OnClosed();
    SaveManager& save = *SaveManager::Instance();
    SoundManager::Instance()->PlaySoundHeartLost();
    save.RemovePlayerHearts(1);
    // Checked after the removal, so losing the last heart raises the flag.
    if (save.PlayerHearts() == 0) GameController::Instance()->showLostHeartsPopUp = true;
    PuzzlePauseMenuController::Instance()->SetExitPuzzleConfirmed(true);
}

// After a yes its shade stands until the scene switch takes the canvas away.
void ExitLevelPopUp::EnableCanvas(bool enable) {
    if (!m_IsAnswerYesAction) PopUpController::EnableCanvas(enable);
}
