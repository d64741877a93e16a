/*
 * Shows a student the tasks of the open group, one page for each kind: songs, practice and
 * composing. Every page asks the manager for its tasks when it is built, keeps those that concern
 * the chosen difficulty or this student, and turns them into rows with the student's own progress.
 * The row's button follows from that progress: play while something is left to do, results once it
 * is done, and a medal in place of a button for a finished song. Refreshing or choosing another
 * difficulty builds the page again.
 */
#include "game/groups/screen/student_task_pages.h"

#include "game/backend/server_manager.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/edit_music_collaboration_pop_up.h"
#include "game/groups/pop_ups/student_task_pop_ups.h"
#include "game/groups/rows/row_texts.h"
#include "game/groups/rows/task_rows.h"
#include "game/groups/screen/group_statistics.h"
#include "game/groups/screen/user_groups_screen.h"

COMPONENT(StudentTaskPages, GroupPages)

namespace {
constexpr float ProgressColumn = 230;

// With no stars yet the row has the progress and a Play button. From one star on, a medal takes
// the button's place and the row has no action, which is why the second column of the song page
// lies behind the buttons.
GroupRow SongRowOf(const SongTaskPtr& task, const std::string& playerId) {
    const GroupStatistics::SongProgress progress = GroupStatistics::ProgressOf(playerId, task->songId);
    GroupRow row = TaskRows::With(TaskRows::Of(*task), {RowTexts::Levels(progress.levels, progress.levelCount)});
    if (progress.stars > 0) {
        row.cells.push_back({.medal = GroupMedal{GroupStatistics::ShownDifficulty(task->songId), progress.stars}});
        return row;
    }
    row.actions = {{EGroupAction::Play, [task] {
                        AccessStudyGroupTaskCompleteSongPopUp::Instance()->ShowPopUp(task->songId, task->SongName(),
                                                                                     task->description);
                    }}};
    return row;
}

// What the student has saved on this device takes the place of the group's copy, also of one that was handed out anew.
GroupRow ComposeRowOf(const CollaborationPtr& copy, bool wasSaved, const std::function<void()>& renew) {
    // The status comes from the group's copy, even if a saved one will be opened.
    const bool isSubmitted = copy->IsMemberSubmitted();
    const GroupCell status{
        .text = RowTexts::Of(Join("MusicCollaborationStudentTaskItem/templateStatus", isSubmitted ? "Submitted" : "Pending")),
        .look = isSubmitted ? GroupCell::ELook::Done : GroupCell::ELook::Waiting};
    // Looks for the saved work when the button is tapped, since it may have changed after the row
    // was built. Saved work is opened if there is some, otherwise the group's copy. If it was
    // there for the row but is gone now, the list is built again instead.
    const auto open = [=] {
        const CollaborationPtr saved = GroupPages::Groups().GetSavedCollaboration(copy->groupId, copy->name);
        if (wasSaved && !saved) return renew();  // another device has handed it in
        // A copy of the record, so the new description changes neither the saved work nor the
        // group's.
        MusicCollaborationData work = saved ? *saved : *copy;
        work.description = copy->description;  // of now: the teacher may have handed the task out anew with other words
        EditMusicCollaborationPopUp::Instance()->ShowCollaboration(work, saved != nullptr);
    };
    return TaskRows::With(TaskRows::Of(*copy), {status}, {{isSubmitted ? EGroupAction::Results : EGroupAction::Play, open}});
}
}  // namespace

void StudentTaskPages::ShowStudyGroupStudentTasksCompleteSong(ESongDifficulty difficulty) {
    GroupPage page = TaskListPage("Songs", [this] { Screen().OnTaskTypeSelectedSong(); });
    page.options = Difficulties(difficulty, [this](ESongDifficulty other) { Screen().OnTaskTypeSelectedSong(other); });
    page.columns = {{.width = ProgressColumn}, {.width = 164, .isBehindButtons = true}};
    page.whileEmpty = RowTexts::OfScreen("textScrollViewRightStudentTaskListDifficultyEmpty");
    for (const SongTaskPtr& task : Groups().GetTeacherTaskCompleteSongData(Group().id)) {
        if (task->SongName().empty()) continue;  // it can't be played here
        // A task appears under one difficulty only, the one that the song is shown with, and that
        // is also the difficulty of the medal in its row.
        if (GroupStatistics::ShownDifficulty(task->songId) == difficulty) page.rows.push_back(SongRowOf(task, MyId()));
    }
    Show(std::move(page));
}

void StudentTaskPages::ShowStudyGroupStudentTasksPractice(ESongDifficulty difficulty) {
    GroupPage page = TaskListPage("Practice", [this] { Screen().OnTaskTypeSelectedPractice(); });
    page.options = Difficulties(difficulty, [this](ESongDifficulty other) { Screen().OnTaskTypeSelectedPractice(other); });
    page.columns = {{.width = ProgressColumn}};
    page.whileEmpty = RowTexts::OfScreen("textScrollViewRightStudentTaskListDifficultyEmpty");
    for (const PracticeTaskPtr& task : Groups().GetSubmittedTeacherTaskPractice(Group().id)) {
        // Without a valid connection every task is passed over, so the page stays without rows.
        if (GroupStatistics::ListedUnder(task->Difficulty()) != difficulty || !ServerManager::Instance()->IsValidConnection())
            continue;
        const int runs = task->GetStudentRunCount(MyId());
        // The pop-up gets the number of the run about to start: after 2 finished runs that is 3.
        const GroupAction play{EGroupAction::Play,
                               [task, runs] { AccessStudyGroupTaskPracticePopUp::Instance()->ShowPopUp(*task, runs + 1); }};
        const GroupAction results{EGroupAction::Results, [this, task] { ShowStudyGroupStudentPracticeTaskResults(*task); }};
        // With 4 of 5 runs done the button still plays; with 5, or more than 5, it opens the
        // results.
        page.rows.push_back(TaskRows::With(TaskRows::Of(*task), {RowTexts::Runs(runs, task->RunsRequired())},
                                           {runs < task->RunsRequired() ? play : results}));
    }
    Show(std::move(page));
}

// Reads the task while the page is built and keeps no reference to it. The way back goes through
// the screen, which builds the practice list anew.
void StudentTaskPages::ShowStudyGroupStudentPracticeTaskResults(const TeacherTaskPracticeData& task) {
    GroupPage page = RunsPage(TaskRows::RunsOf(task, MyId()));
    page.title = Title("Practice");
    page.onBack = [this] { Screen().OnTaskTypeSelectedPractice(); };
    Show(std::move(page));
}

void StudentTaskPages::ShowStudyGroupStudentTasksComposer() {
    GroupPage page = TaskListPage("Composer", [this] { ShowStudyGroupStudentTasksComposer(); });
    page.columns = {{.width = ProgressColumn}};
    page.whileEmpty = RowTexts::OfScreen("textScrollViewRightStudentTaskListDefaultEmpty");

    std::vector<CollaborationPtr> copies = Groups().GetGroupCollaborations(Group().id);
    // Other kinds of collaboration and the copies of other students come in the same list, so both
    // are taken out here.
    std::erase_if(copies, [me = MyId()](const CollaborationPtr& copy) {
        return copy->CollaborationType() != EMusicCollaborationType::StudyComposeTask || !copy->IsPlayerBelongsToMembers(me);
    });
    // Has to come before the loop, which keeps the first copy of each name: that way the newest
    // one stays.
    SortNewestFirst(copies);
    const std::vector<CollaborationPtr> saved = Groups().GetSavedCollaborations(Group().id);
    for (const CollaborationPtr& copy : copies) {
        // Compares with the rows already added, so copies named A, B, A give the rows A and B.
        const bool isSecond = std::ranges::count(page.rows, copy->name, &GroupRow::name) > 0;  // two devices have each made one
        const bool isSaved = std::ranges::count(saved, copy->name, &MusicCollaborationData::name) > 0;
        // The page's own refresh serves as renew, for when the saved work has vanished by the time
        // of the tap.
        if (!isSecond) page.rows.push_back(ComposeRowOf(copy, isSaved, page.onRefresh));
    }
    Show(std::move(page));
}
