#include "game/tutorials/tutorials.h"

#include "game/core/save/save_manager.h"
#include "game/tutorials/puzzle_hints.h"

COMPONENT(PuzzleTutorialController, Component)
COMPONENT(TutorialButtonTap, Component, OnClick)

void FTUE_Tutorial_Manager::Init() {
    using enum EFirstTimeUserExperience;
    SaveManager& save = *SaveManager::Instance();
    const auto state = save.TutorialState_FTUE();
    if (state == HubButtonLibrary || state == HubButtonSequencer) save.SaveTutorial_FTUE(Finished);
}

void FTUE_Tutorial_Manager::AdvanceTutorial() { SaveManager::Instance()->AdvanceTutorial_FTUE(); }
