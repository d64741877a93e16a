/*
 * Runs the groups screen of the hub: it decides which level is open, from the welcome page over
 * the list of groups to one group or one member, and lets the page components fill the one shared
 * view. ShowScreen sets the level, builds its tabs and, past the welcome page, goes on to
 * OnCategory, which picks the component to show. m_Group must be set before the group level opens,
 * since a group the manager doesn't know leads back to the list. The BackFrom methods reopen all
 * this after a task was shown on another screen.
 */
#include "game/groups/screen/user_groups_screen.h"

#include "engine/device/application.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/connection/online_to_offline_prompt_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/entry/education_material_screen.h"
#include "game/groups/pop_ups/create_study_group_task_practice_pop_up.h"
#include "game/groups/screen/group_page_view.h"
#include "game/groups/screen/group_statistics.h"
#include "game/groups/screen/my_groups_pages.h"
#include "game/groups/screen/student_stats_pages.h"
#include "game/groups/screen/student_task_pages.h"
#include "game/groups/screen/task_library_pages.h"
#include "game/groups/screen/task_result_pages.h"
#include "game/groups/screen/task_template_pages.h"
#include "game/groups/screen/teacher_task_pages.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_widgets.h"
#include "game/world/hub/hub_world_notification.h"

COMPONENT(UserGroupsScreen, Component, page, onlineToOfflineCheckDuration)

namespace {
// What outlives the hub, for the way back from a task.
struct Choices {
    ESongDifficulty songs = ESongDifficulty::Easy, practice = ESongDifficulty::Easy;
    bool isTemplatePreview = false;
};
PerRun<Choices> choices;

const char* TabOf(UserGroupsScreen::ECategory category) {
    using enum UserGroupsScreen::ECategory;
    switch (category) {
        case GroupTasks:
        case StudentTasks: return "Tasks Tab";
        case GroupDashboard: return "Game Stats Tab";
        case GroupMembers: return "Manage Group Tab";
        case StudentSongs: return "Songs Tab";
        case StudentPractice: return "Practice Tab";
        case TeacherStudyGroups: return "Groups Tab";
        case TeacherMyTasks: return "Library Tab";
        // StudentDashboard and StudentComposer end here, as UpdateCategories gives them no tab.
        default: return "";
    }
}

// Only the last action counts. TeacherTaskPages builds its rows with Edit or Open last, so any of
// them makes OpenTasks stop at its difficulty; a row that ends in Results, or has no action,
// doesn't.
bool IsOpenTask(const GroupRow& row) { return !row.actions.empty() && row.actions.back().kind != EGroupAction::Results; }
}  // namespace

void UserGroupsScreen::OnCreate() {
    SetOn(false);
    // The listener stays after Close, so m_IsOpen keeps a return to the app from renewing groups
    // that aren't on screen.
    Application::OnPause().Add(this, [this](bool isPaused) {
        if (!isPaused && m_IsOpen) RenewIfOld();
    });
}

void UserGroupsScreen::OnFrame() {
    m_OnlineToOfflineCheckTimer -= Time::Delta();
    if (m_OnlineToOfflineCheckTimer > 0) return;
    // Set again before the check, so with a duration of 5 the connection is asked for about every
    // 5 seconds, whatever the check finds.
    m_OnlineToOfflineCheckTimer = onlineToOfflineCheckDuration;
    if (ServerManager::Instance()->IsOnlineConnection() || IsAnyShowing<OnlineToOfflinePromptPopUp>()) return;
    OnlineToOfflinePromptPopUp::Instance()->ShowPopUp(true);
}

void UserGroupsScreen::Open(bool isShowWelcomeScreen) {
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Hub, EButtonType::OpenUserGroups);
    SaveManager::Instance()->SetScreenVisitedStudyGroups(true);
    View().Owner().SetActive(true);
    m_IsOpen = true;
    SetOn(true);
    GUIController::Instance()->EnableInputController(false);
    CanvasHubManager::Instance()->GoToUserGroups();

    // Opening with the welcome page forgets the chosen difficulties; opening without it keeps
    // them.
    if (isShowWelcomeScreen) *choices = {};
    // Shown even when it is to be skipped: the continue step then runs as if its button had been
    // tapped.
    ShowScreen(EScreens::WelcomeScreen);
    if (!isShowWelcomeScreen) Get<MyGroupsPages>()->OnButtonWelcomeContinue();
    RenewIfOld();
}

void UserGroupsScreen::RenewIfOld() {
    // Coming back to the app twice in a row could otherwise leave two of these routines running.
    Get<MyGroupsPages>()->StopRoutines("RenewIfOld");
    Get<MyGroupsPages>()->RenewIfOld();
}

void UserGroupsScreen::Close(bool isOpenHubScreen) {
    // Stopped first, or a routine still loading could show its page after the view is closed.
    for (GroupPages* pages : Owner().GetAll<GroupPages>()) pages->StopRoutines();
    GroupPages::StopPreview();
    // Uses m_View, because View() would build the page only to hide it.
    if (m_View) m_View->Owner().SetActive(false);
    m_IsOpen = false;
    SetOn(false);
    GUIController::Instance()->EnableInputController(true);
    if (!isOpenHubScreen) return;
    CanvasHubManager::Instance()->GoToHubMain();
    HubWidgets::OnClosePopUp();  // the practice screen leaves them quiet for the groups
    HubWorldNotification::ShowAgain();
}

void UserGroupsScreen::ForceClosePopUps() { GroupPopUp::ForceCloseAll(); }

void UserGroupsScreen::OnButtonExit() {
    // Leaving a member goes to the list of groups, not to the group; a second exit closes the
    // screen.
    if (m_CurrentScreen == EScreens::WelcomeScreen || m_CurrentScreen == EScreens::MainScreen) return Close();
    ShowScreen(EScreens::MainScreen);
}

GroupPageView& UserGroupsScreen::View() {
    // Made at first use, so the exit listener is attached just once.
    if (!m_View) {
        m_View = Instantiate(*page, {.parent = &Owner()}).Get<GroupPageView>();
        m_View->onExit.Add(this, [this] { OnButtonExit(); });
    }
    return *m_View;
}

void UserGroupsScreen::ShowScreen(EScreens screen) {
    // Set before all else, as UpdateCategories and OnCategory read it. The tabs must also be there
    // before OnCategory chooses one of them.
    m_CurrentScreen = screen;
    UpdateCategories();
    switch (screen) {
        case EScreens::WelcomeScreen: return Get<MyGroupsPages>()->ShowWelcome();
        case EScreens::MainScreen: return OnCategory(ECategory::TeacherStudyGroups);
        case EScreens::Group: return OnCategory(ECategory::GroupTasks);
        case EScreens::Member: return OnCategory(ECategory::StudentSongs);
    }
}

void UserGroupsScreen::UpdateCategories() {
    using enum ECategory;
    const bool isTeacher = GroupPages::IsTeacher();
    std::vector<GroupTab> tabs;
    const auto add = [&](ECategory category) { tabs.push_back({TabOf(category), [this, category] { OnCategory(category); }}); };
    if (m_CurrentScreen == EScreens::MainScreen) add(TeacherStudyGroups);
    if (m_CurrentScreen == EScreens::MainScreen && isTeacher) {
        add(TeacherMyTasks);
        tabs.push_back({"Lesson Tab", [this] {
                            // The current category is read at the tap and stays as it is, so the
                            // choice goes back to the tab whose page lies underneath.
                            View().ChooseTab(TabOf(m_CurrentCategory));  // it is a screen of its own, over this one
                            EducationMaterialScreen::Instance()->Show();
                        }});
    }
    if (m_CurrentScreen == EScreens::Group) {
        add(GroupTasks);
        add(GroupDashboard);
    }
    if (m_CurrentScreen == EScreens::Group && isTeacher) add(GroupMembers);
    if (m_CurrentScreen == EScreens::Member) {
        add(StudentSongs);
        add(StudentPractice);
    }
    View().ShowTabs(std::move(tabs));
}

void UserGroupsScreen::OnCategory(ECategory category) {
    // Checked at each tap on a tab, since the group can vanish in the meantime. The list of groups
    // is exempt, so this can't go round in a circle.
    if (m_CurrentScreen == EScreens::Group && IsGroupGone()) return ShowScreen(EScreens::MainScreen);
    m_CurrentCategory = category;
    View().ChooseTab(TabOf(category));
    switch (category) {
        case ECategory::GroupDashboard: return Get<MyGroupsPages>()->ShowGroupDashboard();
        case ECategory::GroupMembers: return Get<MyGroupsPages>()->ShowGroupMembersManageList();
        case ECategory::GroupTasks:
        case ECategory::StudentTasks: return ShowGroupTasksMain();
        case ECategory::StudentDashboard: return Get<StudentStatsPages>()->ShowMemberDashboard();
        case ECategory::StudentSongs: return Get<StudentStatsPages>()->ShowStudentSongsListContent(ESongDifficulty::Easy);
        case ECategory::StudentPractice: return Get<StudentStatsPages>()->ShowStudentPracticeMain();
        case ECategory::StudentComposer: return Get<StudentStatsPages>()->ShowStudentComposer();
        case ECategory::TeacherStudyGroups: return Get<MyGroupsPages>()->ShowMyGroups();
        case ECategory::TeacherMyTasks: Get<TaskLibraryPages>()->OpenTeacherTaskPool();
    }
}

void UserGroupsScreen::ShowGroupTasksMain() {
    GroupPages::StopPreview();
    const auto kind = [this](std::function<void()> open) {
        return GroupOption{.onTap = [this, open] { Get<MyGroupsPages>()->OpenTasks(open, open); }};
    };
    // The options are given no names, only an order: songs, practice, composing. The difficulty is
    // read at the tap, not when the page is built.
    View().Show({.title = m_Group.name,
                 .options = {kind([this] { OpenTasks(&UserGroupsScreen::OnTaskTypeSelectedSong, choices->songs); }),
                             kind([this] { OpenTasks(&UserGroupsScreen::OnTaskTypeSelectedPractice, choices->practice); }),
                             kind([this] { OnTaskTypeSelectedComposer(); })}},
                GroupPageView::ESheet::TaskKinds);
}

// At the difficulty last chosen, unless only another has tasks: a child who can't read wouldn't look for them there.
void UserGroupsScreen::OpenTasks(void (UserGroupsScreen::*select)(std::optional<ESongDifficulty>), ESongDifficulty last) {
    using enum ESongDifficulty;
    // With Hard last chosen and open tasks only at Medium, this goes Hard, Easy, Medium and stops.
    // If no difficulty has any, the final entry shows the first one again and puts it back into
    // choices, which each select overwrites. That is why last is passed by value.
    for (const ESongDifficulty difficulty : {last, Easy, Medium, Hard, last}) {
        (this->*select)(difficulty);
        // Reads the page that select has just shown, so select has to show it at once and not from
        // a routine.
        if (std::ranges::any_of(View().Page().rows, IsOpenTask)) return;
    }
}

void UserGroupsScreen::SetGroup(std::string groupId, std::string groupName) {
    // Looked up before the id is moved away. For a group that isn't known the list of students
    // stays empty.
    const GroupPtr group = GroupPages::Groups().GetGroupData(groupId);
    m_Group = {.id = std::move(groupId), .name = std::move(groupName)};
    if (group) m_Group.students = GroupStatistics::StudentsOf(group->Members());
}

// Counts the members known now, while m_Group.students stays as it was when SetGroup ran; a group
// that is gone gives 0.
int UserGroupsScreen::GetCurrentGroupMemberCount() const {
    const GroupPtr group = GroupPages::Groups().GetGroupData(m_Group.id);
    return group ? std::ssize(group->Members()) : 0;
}

bool UserGroupsScreen::OnReopenGroup(std::string groupId, std::string groupName) {
    Get<MyGroupsPages>()->StopRoutines("LoadTemplates");  // or its end would show the list of groups
    if (!ServerManager::Instance()->IsOnlineConnection()) {
        ShowScreen(EScreens::WelcomeScreen);
        OnlineToOfflinePromptPopUp::Instance()->ShowPopUp(true);
        return false;
    }
    // Must come before ShowScreen, which checks this group and shows its name.
    SetGroup(std::move(groupId), std::move(groupName));
    ShowScreen(EScreens::Group);
    return true;
}

void UserGroupsScreen::OnTaskTypeSelectedSong(std::optional<ESongDifficulty> difficulty) {
    if (IsGroupGone()) return ShowScreen(EScreens::MainScreen);
    // Stored as the new last choice, so a call without a difficulty, as after a removal, shows the
    // same list again.
    choices->songs = GroupStatistics::ListedUnder(difficulty.value_or(choices->songs));
    if (GroupPages::IsTeacher()) return Get<TeacherTaskPages>()->ShowStudyGroupTeacherTasksCompleteSong(choices->songs);
    Get<StudentTaskPages>()->ShowStudyGroupStudentTasksCompleteSong(choices->songs);
}

void UserGroupsScreen::OnTaskTypeSelectedPractice(std::optional<ESongDifficulty> difficulty) {
    if (IsGroupGone()) return ShowScreen(EScreens::MainScreen);
    choices->practice = GroupStatistics::ListedUnder(difficulty.value_or(choices->practice));
    if (GroupPages::IsTeacher()) return Get<TeacherTaskPages>()->ShowStudyGroupTeacherTasksPractice(choices->practice);
    Get<StudentTaskPages>()->ShowStudyGroupStudentTasksPractice(choices->practice);
}

void UserGroupsScreen::OnTaskTypeSelectedComposer() {
    if (IsGroupGone()) return ShowScreen(EScreens::MainScreen);
    if (GroupPages::IsTeacher()) return Get<TeacherTaskPages>()->ShowStudyGroupTeacherTasksComposer();
    Get<StudentTaskPages>()->ShowStudyGroupStudentTasksComposer();
}

void UserGroupsScreen::OnButtonShowTeacherTemplates() { Get<TaskTemplatePages>()->ShowTeacherTaskTemplatesComposer(); }

bool UserGroupsScreen::IsGroupGone() const { return !GroupPages::Groups().IsGroupIdExist(m_Group.id); }

bool UserGroupsScreen::ReturnTo(const std::string& groupId) {
    const GroupPtr group = GroupPages::Groups().GetGroupData(groupId);
    // Open ends on the welcome page or goes on to the groups, so the group itself can only be
    // opened after it. False means that the group is gone or there is no connection, and the
    // callers then open no task list.
    Open();
    if (group) return OnReopenGroup(group->groupId, group->name);
    GroupPopUp::ShowFailure(EGroupResult::GroupGone);
    return false;
}

void UserGroupsScreen::BackFromStudentTaskCompleteSong(const std::string& groupId) {
    if (ReturnTo(groupId)) OnTaskTypeSelectedSong();
}

void UserGroupsScreen::BackFromStudentTaskPractice(const std::string& groupId) {
    if (ReturnTo(groupId)) OnTaskTypeSelectedPractice();
}

void UserGroupsScreen::BackFromTeacherCollaborationStudentResultComposer(const WayBack& way) {
    if (!ReturnTo(way.groupId)) return;
    // With the task gone there are no results to show, so the list of composing tasks comes up.
    if (!GroupPages::Groups().IsCollaborationExistWithName(way.groupId, way.taskName)) return OnTaskTypeSelectedComposer();
    Get<TaskResultPages>()->ShowTeacherCollaborationStudentResults(way.taskName, way.taskDescription);
    // Comes after the page is shown, as it applies to that page's list.
    View().SetPosition(way.listPosition);
}

void UserGroupsScreen::BackFromTeacherTaskPracticeScreen() {
    CreateStudyGroupTaskPracticePopUp& creation = *CreateStudyGroupTaskPracticePopUp::Instance();
    // Both marks are taken and cleared before any return, or one left behind would misdirect the
    // next way back.
    const bool wasTemplate = std::exchange(choices->isTemplatePreview, false);
    const std::function<void()> showResults = Get<TaskResultPages>()->EndPracticePreview();
    // While the pop-up for a new task is active its group counts, otherwise the one last opened
    // here.
    if (!ReturnTo(creation.IsActive() ? creation.GroupId() : m_Group.id)) return creation.ForceClose();
    if (showResults) return showResults();
    if (wasTemplate) return Get<TaskTemplatePages>()->ShowTeacherTaskTemplatesPractice();
    OnTaskTypeSelectedPractice();
    // A task under way is picked up again over the list; otherwise the pop-up is closed.
    if (creation.IsPracticeParametersChosen() || creation.IsVisitedPracticeScreen()) return creation.OpenPreviousTask();
    creation.ForceClose();
}

// Hands out a reference, so TaskTemplatePages can change the choice through it.
ESongDifficulty& UserGroupsScreen::PracticeDifficulty() { return choices->practice; }
bool UserGroupsScreen::IsTeacherPracticePreview() const { return Get<TaskResultPages>()->IsPracticePreview(); }
bool UserGroupsScreen::IsTeacherTemplatePreview() { return choices->isTemplatePreview; }
void UserGroupsScreen::SetTeacherTemplatePreview(bool isPreview) { choices->isTemplatePreview = isPreview; }
