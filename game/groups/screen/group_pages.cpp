/*
 * Builds the parts that the group pages share, puts pages on the screen's view and renews them
 * from the backend. Backend work runs in routines that wait until the manager is free, start a job
 * there and then read its last result. ReadGroup fetches a group and then its members' statistics;
 * after that the open group is set anew and the page's own showAgain draws it. The quiet renewals
 * also wait until the player has nothing in hand. As the player can move on during a wait, they
 * look again afterwards at what is open.
 */
#include "game/groups/screen/group_pages.h"

#include "engine/data/content.h"
#include "engine/input/input.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/text_utils.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/confirmation_study_group_pop_up.h"
#include "game/groups/rows/row_texts.h"
#include "game/groups/screen/group_page_view.h"
#include "game/groups/screen/group_statistics.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/progression/statistics/server_player_statistics.h"
#include "game/ui/widgets/reusing_list.h"

COMPONENT(GroupPages, Component)

namespace {
// A group loaded exactly this long ago already counts as old.
constexpr double MinutesUntilOld = 3;
constexpr float SecondsToChoose = 3;  // who goes straight on to a group doesn't wait for the list, which holds all their songs

// The developers' load test asks for the same members again and again.
std::vector<std::string> PlayersToLoad(const std::vector<std::string>& members) {
    const ServerStudyGroupManager& groups = GroupPages::Groups();
    if (!groups.isStressTestStudentLoad || members.empty()) return members;
    std::vector<std::string> players;
    // Whole rounds only: a count of 100 with 30 members gives 3 rounds, so 90 ids, and a count
    // below the number of members gives none. The return above for an empty list also keeps this
    // from dividing by zero.
    for (auto rounds = groups.stressTestStudentLoadCount / std::ssize(members); rounds > 0; --rounds) {
        players.insert(players.end(), members.begin(), members.end());
    }
    return players;
}
}  // namespace

bool GroupPages::IsTeacher() { return SaveManager::Instance()->IsStudyGroupTeacherEnabled(); }
ServerStudyGroupManager& GroupPages::Groups() { return *ServerStudyGroupManager::Instance(); }
UserGroupsScreen& GroupPages::Screen() const { return *Get<UserGroupsScreen>(); }
const OpenGroup& GroupPages::Group() const { return Screen().Group(); }
// Without a user id this is an empty string, so callers have something to compare in either case.
std::string GroupPages::MyId() { return ServerManager::Instance()->GetUserId().value_or(""); }

void GroupPages::StopPreview() {
    if (SongPreviewManager::Instance()->IsPlaying()) SongPreviewManager::Instance()->StopPreview();
}

void GroupPages::Show(GroupPage page) const {
    StopPreview();
    Screen().View().Show(std::move(page));
}

std::string GroupPages::Title(std::string_view name) { return RowTexts::OfScreen(Join("Screen Titles/", name)); }

// Each button copies `show` and its own difficulty, as the page is tapped long after the caller
// has returned.
std::vector<GroupOption> GroupPages::Difficulties(ESongDifficulty chosen, const std::function<void(ESongDifficulty)>& show) {
    std::vector<GroupOption> options;
    for (const ESongDifficulty difficulty : GroupStatistics::Difficulties) {
        options.push_back(
            {.name = std::string(Enum::Name(difficulty)), .isChosen = difficulty == chosen, .onTap = [=] { show(difficulty); }});
    }
    return options;
}

void GroupPages::SetColumns(GroupPage& page, std::string_view place, std::vector<GroupColumn> columns) {
    std::vector<std::string> titles;
    for (const auto [index, title] : Content::Value(Join("groups/UserGroupsScreen/", place))) titles.emplace_back(title.Text());
    // at() throws if the texts hold nothing there, so each place needs at least the heading for
    // the names.
    page.nameTitle = titles.at(0);
    // The first heading went to the names, so column 0 takes titles[1]. Three headings serve two
    // columns; with only two headings the second column keeps the title it came with.
    for (size_t column = 0; column < columns.size() && column + 1 < titles.size(); ++column)
        columns[column].title = titles[column + 1];
    page.columns = std::move(columns);
}

GroupPage GroupPages::RunsPage(GroupRows runs) {
    GroupPage page{.rows = std::move(runs), .whileEmpty = RowTexts::OfScreen("textScrollViewRightDefaultListEmpty")};
    SetColumns(page, "Practice Runs Header", {{.width = 280}, {.width = 320}});
    return page;
}

GroupPage GroupPages::TaskListPage(std::string_view title, std::function<void()> showAgain) {
    GroupPage page{.title = Title(title), .onBack = [this] { Screen().OnCategory(UserGroupsScreen::ECategory::GroupTasks); }};
    SetRenewal(page, std::move(showAgain), true);
    return page;
}

void GroupPages::AskForStudents(GroupPage& page) const {
    page.whileEmpty = RowTexts::OfScreen("No Students");
    // The group's id is the code to pass on, as in the teacher's list of groups.
    page.codeWhileEmpty = Group().id;
}

void GroupPages::OpenTasks(const std::function<void()>& show, const std::function<void()>& search) {
    // The known page has to show before RenewTasks starts, because that notes the page number to
    // tell later whether the player is still there. Stopping the earlier routine leaves one
    // renewal of tasks at a time.
    show();
    StopRoutines("RenewTasks");
    RenewTasks(search);
}

// A device that wakes up may have no line yet, and signs in anew after a long sleep.
Routine GroupPages::RenewIfOld() {
    const ServerManager& server = *ServerManager::Instance();
    // Goes on only once all three hold in the same step: a valid connection, a session that hasn't
    // ended and no connecting under way.
    do {
        co_await ServiceStep();  // at once, a way back from a task has yet to open its group
    } while (!server.IsValidConnection() || server.HasSessionEnded() || server.IsConnecting());
    const auto isOld = [](const GroupPtr& group) {
        // The absolute value also catches a clock that was set back: loaded at 12:00 and now 11:50
        // gives -10 minutes, which would otherwise pass for fresh until the clock had caught up.
        return std::abs((Clock::UtcNow() - group->loadedAt).TotalMinutes()) >= MinutesUntilOld;
    };
    if (!Screen().IsInGroup()) {
        const std::vector<GroupPtr>& groups = Groups().BaseGroups();
        // One old group is enough to read the whole list again. An empty list has no time to go
        // by, so it is read in any case.
        if (groups.empty() || std::ranges::any_of(groups, isOld)) co_await RenewList();
        co_return;
    }
    const GroupPtr group = Groups().GetGroupData(Group().id);
    if (!group || !isOld(group)) co_return;
    StopRoutines("RenewTasks");
    // Without a search, an empty page is drawn again by its own showAgain like any other.
    RenewTasks({});
}

// Another device may have made, joined or deleted a group.
Routine GroupPages::RenewList() {
    co_await RealSeconds(SecondsToChoose);
    co_await Groups().WhileOccupiedOrBusy();
    // Asked after the waits, in which the player may have opened a group; the read is then spared.
    if (Screen().IsInGroup() || !ServerStudyGroupManager::IsNeeded()) co_return;
    Groups().RestartDatabaseRead();
    Groups().ReadDatabase();
    co_await Groups().WhileOccupiedOrBusy();
    while (IsInUse()) co_await ServiceStep();
    GroupPageView& view = Screen().View();
    // By now a group may be open, or a page without showAgain such as the welcome; neither is
    // drawn over.
    if (!Screen().IsInGroup() && view.Page().showAgain) view.Renew(view.Page().showAgain);
}

// The player may have gone on to another page of the group meanwhile, or to another group.
Routine GroupPages::RenewTasks(std::function<void()> search) {
    // Id and page number are noted before the first wait, to be compared with what is open after
    // it.
    const std::string groupId = Group().id;
    const int opened = Screen().View().PageNumber();
    bool isFresh = false;
    co_await ReadGroup(groupId, true, &isFresh);
    while (IsInUse()) co_await ServiceStep();
    if (!Screen().IsInGroup() || Group().id != groupId) co_return;

    // The order matters: a read that finds no group leaves isFresh false too, so the vanished
    // group has to be handled first. A load that merely failed leaves the page as it is, without a
    // message.
    if (LeaveIfGone(groupId) || !isFresh) co_return;
    // Comes before Renew, as pages are drawn from Group().
    Screen().SetGroup(groupId, Group().name);
    GroupPageView& view = Screen().View();
    // The search takes the place of showAgain only if one was given, the page is still the one
    // noted at the start and it still has no rows. A player who has moved on gets the page that
    // shows now renewed instead.
    const bool isStillEmpty = search && view.PageNumber() == opened && view.Page().rows.empty();
    if (const auto showAgain = isStillEmpty ? search : view.Page().showAgain) view.Renew(showAgain);
    ReadStatisticsAhead();
}

// What a player holds, listens to or is asked isn't changed below it.
bool GroupPages::IsInUse() const {
    // The quiet renewals ask this in each service step before they draw. LoadGroup doesn't, since
    // it works behind the overlay.
    return !Input::Touches().empty() || SongPreviewManager::Instance()->IsPlaying() || IsAnyOpen<ServerConnectorPopUp>() ||
           GameController::Instance()->IsStudyTaskActive() ||  // also on the way to the composer
           std::ranges::any_of(Object::FindAll<PopUpController>(), &PopUpController::IsShowing);
}

// The arguments are taken by value, because the routine goes on after the caller's statement has
// ended. The overlay stays until `waiting` is destroyed with the routine, whichever way that ends.
Routine GroupPages::LoadGroup(std::string groupId, std::function<void()> show, bool isForTasks) {
    const GroupPopUp::Waiting waiting;
    bool isFresh = false;
    co_await ReadGroup(groupId, isForTasks, &isFresh);
    if (LeaveIfGone(groupId)) co_return;
    // LeaveIfGone has just found the id among the known groups, and this dereference relies on
    // that.
    Screen().SetGroup(groupId, Groups().GetGroupData(groupId)->name);
    show();
    ReadStatisticsAhead();
    // The page is shown even if the load failed, with what was known before; the message then
    // comes on top of it.
    if (!isFresh) ShowNotLoaded();
}

// isFresh becomes true only if the group's data arrived and the statistics load was whole; on an
// early return it keeps the caller's false. It points to a local of the caller, which has to await
// this routine to keep it alive.
Routine GroupPages::ReadGroup(std::string groupId, bool isForTasks, bool* isFresh) {
    co_await Groups().WhileOccupiedOrBusy();
    const RoutineHandle reload = Groups().LoadStudyGroupData(groupId);
    co_await reload;
    const GroupPtr group = Groups().GetGroupData(groupId);
    // The last result is that of the job just awaited, so it is read before anything else is
    // begun.
    if (!group || Groups().LastResult() != EGroupResult::Done) co_return;

    ServerPlayerStatistics& statistics = *ServerPlayerStatistics::Instance();
    const bool isOwnEnough = isForTasks && !IsTeacher();
    // In a group of 30, a student's task list asks for one player, while other pages ask for the
    // members.
    statistics.LoadPlayerData(isOwnEnough ? std::vector{MyId()} : PlayersToLoad(group->Members()));
    co_await statistics.WhileOccupiedOrBusy();
    *isFresh = statistics.IsLastLoadWhole();
}

void GroupPages::SetRenewal(GroupPage& page, std::function<void()> showAgain, bool isForTasks) {
    page.showAgain = std::move(showAgain);
    // The button keeps its own copy of showAgain, as `page` is gone by the time of the tap. The
    // group's id is read only then.
    page.onRefresh = [this, isForTasks, again = page.showAgain] {
        LoadGroup(
            Group().id, [this, again] { Screen().View().Renew(again); }, isForTasks);
    };
}

// A student in each frame, so that the page of statistics needn't read them all in one.
Routine GroupPages::ReadStatisticsAhead() {
    // A copy, because the open group can be set anew between two frames while this loop is still
    // running.
    const std::vector<GroupStudent> students = Group().students;
    for (const GroupStudent& student : students) {
        co_await Frame();
        const PlayerStatsData* record = ServerPlayerStatistics::Instance()->GetPlayerData(student.id);
        if (!record) continue;
        // The results are dropped: the calls are made for the reading itself, and TopListsOf makes
        // the same two later.
        record->GetPracticeRunData();
        record->CustomSongPuzzleAnalyticsData();
    }
}

void GroupPages::ShowNotLoaded() {
    if (!ServerManager::Instance()->IsOnlineConnection()) return;  // the screen's own prompt says so
    GroupPopUp::ShowFailure(EGroupResult::Failed, RowTexts::OfScreen("Not Loaded Message"));
}

// True means that the main screen is already showing, so the caller has to return without touching
// its page. The message comes after the change of screen, to stand over the new one.
bool GroupPages::LeaveIfGone(const std::string& groupId) {
    if (Groups().IsGroupIdExist(groupId)) return false;
    Groups().KeepSongsOfGoneTasks(groupId);
    Screen().ShowScreen(UserGroupsScreen::EScreens::MainScreen);
    GroupPopUp::ShowFailure(EGroupResult::GroupGone);
    return true;
}

// Asks first, then removes through onDevice or, where that is empty, through the manager's job.
// showAgain is called without a test on both ways, so each Removal must have one.
Routine GroupPages::Remove(Removal removal) {
    ConfirmationStudyGroupPopUp& question = *ConfirmationStudyGroupPopUp::Instance();
    if (question.IsShowing()) co_return;  // a second finger: the answer belongs to the first
    question.ShowPopUp(removal.question);
    while (question.IsShowing()) co_await ServiceStep();
    if (!question.IsAnswerYes()) co_return;
    if (removal.onDevice) {
        removal.onDevice();
        co_return removal.showAgain();
    }

    const GroupPopUp::Waiting waiting;
    co_await Groups().WhileOccupiedOrBusy();
    const RoutineHandle job = removal.job();
    co_await job;
    // Kept before showAgain, which may begin work of its own and so change the last result. The
    // page is drawn again after a failure as well.
    const EGroupResult result = Groups().LastResult();
    removal.showAgain();
    if (result != EGroupResult::Done)
        GroupPopUp::ShowFailure(result, RowTexts::Of("ConfirmationStudyGroupPopUp/Not Removed Message"));
}
