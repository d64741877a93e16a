/*
 * Leaves the welcome for the song pack or the hub, and lets a touched musician speak, move and
 * play a single note. The two components work independently of each other.
 */
#include "game/world/welcome_screen.h"

#include "engine/drawing/animation/animator.h"
#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/music/instruments/instrument_manager.h"

COMPONENT(WelcomeScreen, Component, OnButtonNext)
COMPONENT(WelcomeMusician, Component, instrument, line, bubble)

void WelcomeScreen::OnButtonNext() {
    GameController::Instance()->SkipWelcomeScreen();
    GUIController& entries = *GUIController::Instance();
    // Someone still in the tutorial for the first time goes to the song pack, anyone else to the
    // hub.
    SaveManager::Instance()->IsTutorialFirstTime() ? entries.SongPackSelected() : entries.Hub();
}

void WelcomeMusician::OnPointerDown(const PointerEvent&) {
    bubble->SetText(line);
    Get<Animator>()->Play("play1");
    // This id serves three times: to enable the sources, to look up the default note and to play
    // it.
    const std::string name = InstrumentManager::GetInstrumentId(instrument);
    InstrumentManager::Instance()->EnableAudioSources(name, true);
    InstrumentManager::Instance()->PlayNote(name, InstrumentManager::GetPuzzleDefaultNote(name));
}
