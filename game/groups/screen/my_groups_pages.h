#pragma once

#include "game/groups/data/user_group_base_data.h"
#include "game/groups/screen/group_pages.h"

// The welcome, the list of the player's groups, and a group's statistics and members.
class MyGroupsPages : public GroupPages {
public:
    static std::vector<GroupPtr> GetMyGroupsData();  // a teacher's own, or those that a student has joined; by name

    void ShowWelcome();
    void OnButtonWelcomeContinue();
    void ShowMyGroups();
    void ShowGroupDashboard();
    void ShowGroupMembersManageList();

private:
    Routine LoadTemplates();
    GroupRow RowOf(const GroupPtr& group);
    void OnAddGroup();
    Routine ShowHint();
    Routine OnOpenStudyGroup(GroupPtr group);
    GroupPage MembersPage();
    void OnRemoveStudent(const GroupStudent& student);
};
