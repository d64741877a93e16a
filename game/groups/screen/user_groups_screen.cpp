#include "game/groups/screen/user_groups_screen.h"

COMPONENT(UserGroupsScreen, Component)

namespace {
PerRun<bool> s_IsTeacherTemplatePreview;
}  // namespace

bool UserGroupsScreen::IsTeacherTemplatePreview() { return *s_IsTeacherTemplatePreview; }
void UserGroupsScreen::SetTeacherTemplatePreview(bool isPreview) { *s_IsTeacherTemplatePreview = isPreview; }
