/*
 * Makes the pages around the player's own groups: the welcome, the list of groups, a group's
 * dashboard and its members. Teachers and students take different ways through them, chosen by
 * IsTeacher as a page is built. Opening a group first checks with the backend that it exists, then
 * loads it, so that the dashboard and the members can be drawn from Group(). Deleting a group and
 * removing a member both go through Remove, which asks before it starts the manager's job.
 */
#include "game/groups/screen/my_groups_pages.h"

#include "engine/data/unicode.h"
#include "engine/interface/text.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/text_utils.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/create_study_group_pop_up.h"
#include "game/groups/pop_ups/join_group_pop_up.h"
#include "game/groups/rows/row_texts.h"
#include "game/groups/rows/task_rows.h"
#include "game/groups/screen/group_page_view.h"
#include "game/groups/screen/group_statistics.h"
#include "game/groups/screen/student_stats_pages.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/tutorials/taps/tutorial_screen_taps.h"

COMPONENT(MyGroupsPages, GroupPages)

using EScreens = UserGroupsScreen::EScreens;

std::vector<GroupPtr> MyGroupsPages::GetMyGroupsData() {
    const bool isStudent = SaveManager::Instance()->IsStudyGroupStudentEnabled();
    const std::string me = MyId();
    // A copy, so that filtering and sorting leave the manager's own list as it is.
    std::vector<GroupPtr> groups = Groups().BaseGroups();
    // A teacher keeps the groups they own, a student those they are a member of. Where both roles
    // are enabled the teacher's counts, and joined groups don't show; with neither, the list is
    // empty.
    std::erase_if(groups,
                  [&](const GroupPtr& group) { return IsTeacher() ? group->ownerId != me : !isStudent || !group->IsMember(me); });
    std::ranges::stable_sort(groups, Unicode::IsBefore, &UserGroupBaseData::name);
    return groups;
}

void MyGroupsPages::ShowWelcome() {
    GroupPageView& view = Screen().View();
    // Completes the keys of the texts below, as in templateWelcomeTitleTeacher.
    const char* role = IsTeacher() ? "Teacher" : "Student";
    view.textWelcomeTitle->SetText(RowTexts::OfScreen(Join("templateWelcomeTitle", role)));
    view.textWelcomeDescription->SetText(RowTexts::OfScreen(Join("templateWelcomeDescription", role)));
    view.Show({.title = Title("Main"), .options = {{.onTap = [this] { OnButtonWelcomeContinue(); }}}},
              GroupPageView::ESheet::Welcome);
}

void MyGroupsPages::OnButtonWelcomeContinue() {
    // Only a teacher whose templates aren't loaded yet has to wait for them here.
    if (!IsTeacher() || Groups().IsLoadedTeacherTemplates()) return Screen().ShowScreen(EScreens::MainScreen);
    // Where the pop-up answers true, nothing is loaded and the welcome stays, so the button can be
    // tapped again.
    if (!LostWifiPopUp::Instance()->Show(nullptr, true)) LoadTemplates();
}

Routine MyGroupsPages::LoadTemplates() {
    const GroupPopUp::Waiting waiting;
    // The manager is waited for before, between and after the two loads, so they don't overlap.
    // The main screen follows whatever came of them.
    co_await Groups().WhileOccupiedOrBusy();
    Groups().LoadTeacherTemplateComposer();
    co_await Groups().WhileOccupiedOrBusy();
    Groups().LoadTeacherTemplatePractice();
    co_await Groups().WhileOccupiedOrBusy();
    Screen().ShowScreen(EScreens::MainScreen);
}

void MyGroupsPages::ShowMyGroups() {
    const bool isTeacher = IsTeacher();
    GroupPage page{.title = Title("Main"),
                   .whileEmpty = RowTexts::OfScreen(isTeacher ? "textGroupListEmptyTeacher" : "textGroupListEmptyStudent")};
    // With study mode off, the page has neither a button to add a group nor a showAgain, so the
    // renewal of the list passes it by.
    if (!SaveManager::Instance()->IsStudyModeEnabled()) return Show(std::move(page));

    page.tools = {{isTeacher ? EGroupAction::CreateGroup : EGroupAction::JoinGroup, [this] { OnAddGroup(); }}};
    if (isTeacher) SetColumns(page, "teacherMyGroupTitles", {{.width = 330}});
    for (const GroupPtr& group : GetMyGroupsData()) page.rows.push_back(RowOf(group));
    // RenewList draws the list again through this after it has read the groups anew.
    page.showAgain = [this] { ShowMyGroups(); };
    Show(std::move(page));
    StopRoutines("ShowHint");
    // Begun after Show, because the hint lasts for the page number it finds at its start. The one
    // for the page before was stopped just above.
    ShowHint();
}

GroupRow MyGroupsPages::RowOf(const GroupPtr& group) {
    const GroupAction open{EGroupAction::Open, [this, group] { OnOpenStudyGroup(group); }};
    // A student can only open the group; its code and the button to delete it are on the teacher's
    // row.
    if (!IsTeacher()) return {.picture = "Group", .name = group->name, .detail = group->description, .actions = {open}};

    // Nothing runs yet: the tap passes a copy to Remove, which starts the job only after a yes.
    const Removal removal{
        .question = Join(TextUtils::SetParameter(RowTexts::Of("UserGroupBaseItem/templateRemoveGroupConfirmation"), group->name),
                         "\n\n", RowTexts::Of("UserGroupBaseItem/Songs Go Too")),
        .job = [group] { return Groups().DeleteGroup(group->groupId); },
        .showAgain = [this] { Screen().ShowScreen(EScreens::MainScreen); }};
    return {.name = group->name,
            .detail = group->description,
            .cells = {{.text = group->groupId, .look = GroupCell::ELook::Code}},
            .actions = {{EGroupAction::Delete, [this, removal] { Remove(removal); }}, open}};
}

// A hand points at the button that adds a group, until that was tapped once.
Routine MyGroupsPages::ShowHint() {
    if (!SaveManager::Instance()->IsTutorialStudyGroupAdd()) co_return;
    const GroupPageView& view = Screen().View();
    // The hint may be inactive until OnShow, so the search includes inactive objects. at(0)
    // requires one below the view.
    const Ref<TutorialStudyGroupAdd> hint = view.Owner().GetAllInChildren<TutorialStudyGroupAdd>(EFind::AlsoInactive).at(0);
    // Another page, or this one shown again, has another number, which ends the loop below and
    // hides the hand.
    const int pageNumber = view.PageNumber();
    hint->OnShow();
    while (view.PageNumber() == pageNumber && SaveManager::Instance()->IsTutorialStudyGroupAdd()) co_await Frame();
    hint->OnHide();
}

void MyGroupsPages::OnAddGroup() {
    // Clearing this also ends the loop in ShowHint. The tap is enough, even if the pop-up is then
    // closed without a new group.
    if (SaveManager::Instance()->IsTutorialStudyGroupAdd()) SaveManager::Instance()->SetTutorialStudyGroupAdd(false);
    if (IsTeacher()) return CreateStudyGroupPopUp::Instance()->ShowPopUp();
    JoinGroupPopUp::Instance()->ShowPopUp();
}

// The group is taken by value, since the routine goes on after the tap that started it has been
// handled.
Routine MyGroupsPages::OnOpenStudyGroup(GroupPtr group) {
    const GroupPopUp::Waiting waiting;
    co_await Groups().WhileOccupiedOrBusy();
    const RoutineHandle check = Groups().CheckStudyGroupExist(group->groupId);
    co_await check;
    // Comes before the check's answer is read: a group that is gone has its own message and leads
    // back to the main screen. A false answer for a group that is still known is reported as not
    // loaded.
    if (LeaveIfGone(group->groupId)) co_return;
    if (!Groups().ReturnBoolean()) co_return ShowNotLoaded();
    co_await LoadGroup(group->groupId, [this] { Screen().ShowScreen(EScreens::Group); });
}

GroupPage MyGroupsPages::MembersPage() {
    GroupPage page{.title = Group().name, .nameTitle = RowTexts::OfScreen("Dashboard Captions/Members")};
    // Not marked as for tasks, so a refresh loads the members' statistics for a student too; the
    // top lists on the dashboard need them.
    SetRenewal(page, [this] { Screen().OnReloadCategory(); });
    AskForStudents(page);
    return page;
}

void MyGroupsPages::ShowGroupDashboard() {
    StudentStatsPages& stats = *Get<StudentStatsPages>();
    GroupPage page = MembersPage();
    page.topLists = GroupStatistics::TopListsOf(Group().students);
    // A student sees the top lists of the whole group, but below them only the own summary.
    if (!IsTeacher()) {
        // Has to come before SummaryRows, which takes no argument and goes by the student set
        // here.
        stats.SetStudent({.id = MyId()});
        // These rows aren't members, so the heading set by MembersPage doesn't fit them.
        page.nameTitle.clear();
        page.rows = stats.SummaryRows();
        return Show(std::move(page));
    }

    page.columns = {{RowTexts::OfScreen("Student Dashboard Captions/CompletedSongs"), 210},
                    {RowTexts::OfScreen("Student Dashboard Captions/CompletedPracticeRuns"), 190}};
    for (const GroupStudent& student : Group().students) {
        // The student is copied into the action, as the open group's list can be replaced while
        // the page shows.
        const GroupAction open{EGroupAction::Open, [&stats, student] { stats.OnOpenStudent(student); }};
        page.rows.push_back(
            TaskRows::With(TaskRows::Student(student.name),
                           {StudentStatsPages::FinishedSongs(student.id), StudentStatsPages::FinishedRuns(student.id)}, {open}));
    }
    Show(std::move(page));
}

// Also the members without statistics: they are on no other page, but they see the group until they are removed.
void MyGroupsPages::ShowGroupMembersManageList() {
    GroupPage page = MembersPage();
    const auto add = [&](const GroupStudent& student, std::string detail) {
        // `row` points into page.rows and holds only until the next row is added, so it is filled
        // at once.
        GroupRow& row = page.rows.emplace_back(TaskRows::Student(student.name));
        row.detail = std::move(detail);
        if (IsTeacher()) row.actions = {{EGroupAction::Delete, [this, student] { OnRemoveStudent(student); }}};
    };
    for (const GroupStudent& student : Group().students) add(student, "");
    // If the manager doesn't know the group, only the students with statistics are listed.
    const GroupPtr group = Groups().GetGroupData(Group().id);
    for (const std::string& id : group ? group->Members() : std::vector<std::string>()) {
        // Skips those listed above: of 5 members, 4 with statistics, this loop adds one row.
        if (std::ranges::count(Group().students, id, &GroupStudent::id) > 0) continue;
        add({id, RowTexts::OfScreen("Nameless Student")}, RowTexts::OfScreen("Unknown Student Hint"));
    }
    Show(std::move(page));
}

void MyGroupsPages::OnRemoveStudent(const GroupStudent& student) {
    // This returns while Remove is still asking, so both actions keep copies and no reference to
    // the argument.
    Remove({.question = TextUtils::SetParameter(RowTexts::Of("UserGroupStudentManageItem/templateRemoveStudentConfirmation"),
                                                student.name),
            .job = [this, student] { return Groups().RemoveFromGroup(Group().id, student.id); },
            .showAgain =
                [this] {
                    // Runs after a failed removal too. The members are shown only if the group
                    // could be opened again and is still known.
                    if (Screen().OnReopenGroup() && Groups().IsGroupIdExist(Group().id))
                        Screen().OnCategory(UserGroupsScreen::ECategory::GroupMembers);
                }});
}
