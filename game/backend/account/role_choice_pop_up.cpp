/*
 * Stores whether the player is a teacher, a student or neither, and reloads the hub after a
 * choice. ShowPopUp takes the switches and the chosen mark from the save. A switch writes to the
 * save as soon as it is flipped, while a role goes through Choose, which stores it, refreshes what
 * depends on it and closes. OnClosed then looks at m_IsChosen to tell a choice from a mere
 * closing.
 */
#include "game/backend/account/role_choice_pop_up.h"

#include "engine/interface/button.h"
#include "engine/interface/text.h"
#include "game/backend/account/hub_reload.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/outreach/in_app_messages_manager.h"
#include "game/ui/styles/paper_button.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(RoleChoicePopUp, PopUpController, choiceTeacher, choiceStudent, choiceNone, toggleSharedDevice,
          toggleHidePublishedSongs, textNote, note, noteWithoutServer, OnTeacher, OnStudent, OnNoGroups)

void RoleChoicePopUp::OnCreate() {
    toggleSharedDevice->onValueChanged.Add(this, [](bool isShared) {
        SaveManager::Instance()->SetMultiAccountEnabled(isShared);
        SaveManager::Instance()->SetMultiAccountPreserveStudentMode(isShared);
    });
    toggleHidePublishedSongs->onValueChanged.Add(
        this, [](bool isHidden) { SaveManager::Instance()->SetDisablePublishedSongs(isHidden); });
}

void RoleChoicePopUp::ShowPopUp(bool isFaderImmediate) {
    const SaveManager& save = *SaveManager::Instance();
    // The same component is shown again and again, so a true left from an earlier choice would
    // reload the hub after a mere closing.
    m_IsChosen = false;
    // Set without the event, because the handlers from OnCreate would write the values straight
    // back to the save.
    toggleSharedDevice->SetValueWithoutEvent(save.IsMultiAccountEnabled());
    toggleHidePublishedSongs->SetValueWithoutEvent(save.IsDisablePublishedSongs());
    textNote->SetText(ServerManager::Instance()->HasServer() ? note : noteWithoutServer);
    RefreshChoices();
    Open(false, isFaderImmediate);
}

void RoleChoicePopUp::RefreshChoices() {
    const SaveManager& save = *SaveManager::Instance();
    choiceTeacher->SetChosen(save.IsStudyGroupTeacherEnabled());
    choiceStudent->SetChosen(save.IsStudyGroupStudentEnabled());
    choiceNone->SetChosen(!save.IsStudyModeEnabled());
}

void RoleChoicePopUp::Choose(ERole role) {
    if (!IsOpen()) return;
    SaveManager& save = *SaveManager::Instance();
    // Both flags are written each time, so at most one of them is true: Teacher gives true and
    // false, None gives false twice.
    save.SetStudyGroupTeacher(role == ERole::Teacher);
    save.SetStudyGroupStudent(role == ERole::Student);
    if (ServerManager::Instance()->IsVerifiedUserConnection()) save.RefreshStudyModeStarterPack();  // a guest gets it later
    ServerStudyGroupManager::Instance()->RestartDatabaseRead();
    ServerStudyGroupManager::Instance()->ReadDatabase();
    InAppMessagesManager::Instance()->RefreshMessages();
    ServerManager::Instance()->RefreshUserAge();
    RefreshChoices();
    m_IsChosen = true;
    Close();
}

void RoleChoicePopUp::OnClosed() {
    if (m_IsChosen) return ReloadHub();
    HubWidgets::OnClosePopUp();
}
