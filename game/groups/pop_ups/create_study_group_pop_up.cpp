/*
 * Collects a name and a description for a group and asks the groups' manager to create it. Opening
 * clears both fields and runs the name check by hand, so the button never keeps its state from an
 * earlier visit. Success shows the main screen and closes the pop-up; a failure leaves it open
 * with the typed text.
 */
#include "game/groups/pop_ups/create_study_group_pop_up.h"

#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/screen/user_groups_screen.h"

COMPONENT(CreateStudyGroupPopUp, GroupPopUp, inputGroupName, inputGroupDescription, textWarningNameExist, buttonCreate,
          notCreatedMessage, OnInputGroupNameChange, OnCreateGroup)

void CreateStudyGroupPopUp::ShowPopUp() {
    inputGroupName->SetTextWithoutEvent("");
    inputGroupDescription->SetTextWithoutEvent("");
    OnInputGroupNameChange();
    Open();
    inputGroupName->Focus();
}

void CreateStudyGroupPopUp::OnInputGroupNameChange() {
    const std::string key = ServerGroupManager::SanitizeServerPath(inputGroupName->GetText());
    // The test is on the sanitized key, so a name whose key is empty or holds just spaces and
    // underscores, such as "_ _", can't be created.
    buttonCreate->SetInteractable(key.find_first_not_of(" _") != key.npos);
    textWarningNameExist->SetOn(false);
}

Routine CreateStudyGroupPopUp::OnExportData() {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    const Waiting waiting;
    co_await groups.CreateGroup(inputGroupName->GetText(), inputGroupDescription->GetText());
    // The button stays off until OnInputGroupNameChange runs again, which also takes the warning
    // away.
    if (groups.LastResult() == EGroupResult::NameTaken) {
        textWarningNameExist->SetOn(true);
        co_return buttonCreate->SetInteractable(false);
    }
    if (!groups.ReturnBoolean()) co_return ShowFailure(groups.LastResult(), notCreatedMessage);
    if (const auto screen = UserGroupsScreen::Instance()) screen->ShowScreen(UserGroupsScreen::EScreens::MainScreen);
    Close();
}
