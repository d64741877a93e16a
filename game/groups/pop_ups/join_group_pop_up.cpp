/*
 * Takes a group's code, asks the manager to join, and shows the main screen on success. Opening
 * empties the field and runs OnInputChange, which sets the button and the warning to match. One
 * warning text serves two cases: a refused code, and a device on which no class can meet.
 */
#include "game/groups/pop_ups/join_group_pop_up.h"

#include "engine/data/unicode.h"
#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/screen/user_groups_screen.h"

COMPONENT(JoinGroupPopUp, GroupPopUp, inputGroupId, textWarningInvalidGroupId, messageInvalidGroupId, messageWithoutServer,
          buttonJoin, OnInputChange, OnJoin)

namespace {
// Without a server only on a device that all share.
bool CanClassMeet() { return ServerManager::Instance()->HasServer() || SaveManager::Instance()->IsMultiAccountEnabled(); }
}  // namespace

void JoinGroupPopUp::ShowPopUp() {
    inputGroupId->SetTextWithoutEvent("");
    OnInputChange();
    Open();
    inputGroupId->Focus();
}

void JoinGroupPopUp::OnInputChange() {
    // Capitals are put in before the text is used, so "ab1" is sent as "AB1".
    inputGroupId->SetText(Unicode::Upper(inputGroupId->GetText()));
    buttonJoin->SetInteractable(!inputGroupId->GetText().empty());
    textWarningInvalidGroupId->SetText(ServerManager::Instance()->HasServer() ? messageInvalidGroupId : messageWithoutServer);
    // Where no class can meet, the warning shows from the start; otherwise it waits for a refusal.
    textWarningInvalidGroupId->SetOn(!CanClassMeet());
}

Routine JoinGroupPopUp::OnJoinAction() {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    const Waiting waiting;
    co_await groups.JoinGroup(inputGroupId->GetText());
    // Failed says nothing about the code, so the button stays usable for another try. Other
    // refusals turn it off until the input changes.
    if (groups.LastResult() == EGroupResult::Failed) co_return ShowFailure(EGroupResult::Failed);
    if (!groups.ReturnBoolean()) {
        textWarningInvalidGroupId->SetOn(true);
        co_return buttonJoin->SetInteractable(false);
    }
    if (const auto screen = UserGroupsScreen::Instance()) screen->ShowScreen(UserGroupsScreen::EScreens::MainScreen);
    Close();
}
