#include "game/groups/pop_ups/join_group_pop_up.h"

#include "engine/data/unicode.h"
#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/screen/user_groups_screen.h"

COMPONENT(JoinGroupPopUp, GroupPopUp, inputGroupId, textWarningInvalidGroupId, buttonJoin, OnInputChange, OnJoin)

void JoinGroupPopUp::ShowPopUp() {
    inputGroupId->SetTextWithoutEvent("");
    OnInputChange();
    Open();
    inputGroupId->Focus();
}

void JoinGroupPopUp::OnInputChange() {
    inputGroupId->SetText(Unicode::Upper(inputGroupId->GetText()));
    buttonJoin->SetInteractable(!inputGroupId->GetText().empty());
    textWarningInvalidGroupId->SetOn(false);
}

Routine JoinGroupPopUp::OnJoinAction() {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    const Waiting waiting;
    co_await groups.JoinGroup(inputGroupId->GetText());
    if (groups.LastResult() == EGroupResult::Failed) co_return ShowFailure(EGroupResult::Failed);
    if (!groups.ReturnBoolean()) {
        textWarningInvalidGroupId->SetOn(true);
        co_return buttonJoin->SetInteractable(false);
    }
    if (const auto screen = UserGroupsScreen::Instance()) screen->ShowScreen(UserGroupsScreen::EScreens::MainScreen);
    Close();
}
