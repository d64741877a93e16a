/*
 * Gives the groups' pop-ups one way to close at once and one way to report failures. CloseAtOnce
 * is registered as the closing step for a reconnection and closes whatever shows through
 * ForceCloseAll. OnFailure builds on ShowFailure, but leaves for the main screen first if the
 * group is gone.
 */
#include "game/groups/pop_ups/group_pop_up.h"

#include "engine/data/content.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/groups/data/server_group_manager.h"
#include "game/groups/entry/education_material_screen.h"
#include "game/groups/pop_ups/create_study_group_task_practice_pop_up.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/ui/popups/message_pop_up.h"

COMPONENT(GroupPopUp, PopUpController)

namespace {
void CloseAtOnce() {
    GroupPopUp::ForceCloseAll();
    // A template's exercise was looked at on the practice screen, which closes too. The composer still holds a template's song.
    if (SceneLauncher::IsHub()) UserGroupsScreen::SetTeacherTemplatePreview(false);
}

const ReconnectionRow reconnection({.turn = EReconnection::GroupPopUps, .close = CloseAtOnce});
}  // namespace

void GroupPopUp::ForceCloseAll() {
    for (GroupPopUp* popUp : Object::FindAll<GroupPopUp>(EFind::AlsoInactive)) {
        if (popUp->IsShowing()) popUp->ForceClose();
    }
    // During the visit to the practice screen this pop-up is closed but still active, so the loop
    // above passes it over and the flag has to be cleared here.
    if (const auto practiceTask = CreateStudyGroupTaskPracticePopUp::Instance()) practiceTask->SetActive(false);
    if (const auto material = EducationMaterialScreen::Instance()) material->Hide();
}

void GroupPopUp::ShowFailure(EGroupResult result, const std::string& failed) {
    if (result == EGroupResult::Done) return;
    // Failed names no cause, so a lost connection is tried as the explanation first, then the
    // caller's own message, and last the general line for the result.
    const bool isSilent = result == EGroupResult::Failed;
    if (isSilent && LostWifiPopUp::Instance()->Show(nullptr, true)) return;
    if (isSilent && !failed.empty()) return MessagePopUp::Instance()->ShowPopUp(failed);
    MessagePopUp::Instance()->ShowPopUp(Content::Text(Join("groups/Failures/", Enum::Name(result))));
}

void GroupPopUp::OnFailure(EGroupResult result) {
    if (result == EGroupResult::GroupGone) {
        OnExit();
        UserGroupsScreen::Instance()->ShowScreen(UserGroupsScreen::EScreens::MainScreen);
    }
    ShowFailure(result);
}
