/*
 * Decides once, as the object starts, whether it is shown; a setting changed later has no effect
 * on a button that has started.
 */
#include "game/groups/entry/study_mode_buttons.h"

#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"

COMPONENT(StudyModeButton, Component, isActiveWithStudyMode)
COMPONENT(MultiAccountButton, Component, isActiveWithMultiAccount)
COMPONENT(UnderageButton, Component)

void StudyModeButton::OnStart() { Owner().SetActive(SaveManager::Instance()->IsStudyModeEnabled() == isActiveWithStudyMode); }

void MultiAccountButton::OnStart() {
    Owner().SetActive(SaveManager::Instance()->IsMultiAccountEnabled() == isActiveWithMultiAccount);
}

// Being exactly at the limit isn't under it: with a limit of 13, age 12 shows the button and 13
// hides it.
void UnderageButton::OnStart() {
    const SaveManager& save = *SaveManager::Instance();
    Owner().SetActive(!save.IsMultiAccountEnabled() && save.PlayerAge() < Tuner::Instance()->ParentAgeLimit());
}
