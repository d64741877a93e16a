/*
 * Shows a teacher how the students of the open group have done in one task: a song, a practice
 * task or a composition. Pages are built from the manager's present records, and their buttons and
 * renewals keep an id or a name with which to look the task up again. If it is gone, the teacher
 * lands on the task list with a message. Previews and the composer lead away from these pages, so
 * what is needed to come back is stored first, in m_AfterPreview or in the game controller's
 * wayBack.
 */
#include "game/groups/screen/task_result_pages.h"

#include "game/core/context/game_controller.h"
#include "game/core/scenes/gui_controller.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/group_pop_up.h"
#include "game/groups/rows/row_texts.h"
#include "game/groups/rows/task_rows.h"
#include "game/groups/screen/group_page_view.h"
#include "game/groups/screen/group_statistics.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/ui/popups/message_pop_up.h"

COMPONENT(TaskResultPages, GroupPages)

namespace {
// Puts a standard text in place of an empty description, so the headline always has a second part.
GroupPage::Headline HeadlineOf(std::string name, std::string description, GroupActions actions = {}) {
    if (description.empty()) description = RowTexts::OfScreen("templateStudyGroupTeacherTaskStudentResultsDescriptionEmpty");
    return {std::move(name), std::move(description), std::move(actions)};
}

// The list is shown first, so that the message appears with the list already in place and not with
// the page of the missing task.
void LeaveGoneTask(const std::function<void()>& showList) {
    showList();
    GroupPopUp::ShowFailure(EGroupResult::TaskGone);
}
}  // namespace

GroupPage TaskResultPages::ResultsPage(std::string_view title, GroupPage::Headline headline, std::function<void()> onBack) const {
    GroupPage page{.title = Title(title), .onBack = std::move(onBack), .headline = std::move(headline)};
    AskForStudents(page);
    return page;
}

void TaskResultPages::ShowStudyGroupTaskResultsCompleteSong(int songId) {
    const auto showList = [this] { Screen().OnTaskTypeSelectedSong(); };
    // A local list, which has to live as long as the iterator found in it is used.
    const std::vector<SongTaskPtr> tasks = Groups().GetTeacherTaskCompleteSongData(Group().id);
    const auto task = std::ranges::find(tasks, songId, &TeacherTaskCompleteSongData::songId);
    if (task == tasks.end()) return LeaveGoneTask(showList);

    GroupPage page = ResultsPage("Songs", HeadlineOf(TaskRows::Song(songId).name, (*task)->description), showList);
    // Keeps the song's id and not the task, so each renewal looks again and notices when the task
    // has been withdrawn.
    SetRenewal(page, [this, songId] { ShowStudyGroupTaskResultsCompleteSong(songId); });
    SetColumns(page, "Song Results Header", {{.width = 240}, {.width = 170}});
    // Depends on the song alone, so one value serves the medals of all students.
    const ESongDifficulty difficulty = GroupStatistics::ShownDifficulty(songId);
    for (const GroupStudent& student : Group().students) {
        const GroupStatistics::SongProgress progress = GroupStatistics::ProgressOf(student.id, songId);
        page.rows.push_back(TaskRows::With(
            TaskRows::Student(student.name),
            {RowTexts::Levels(progress.levels, progress.levelCount), {.medal = GroupMedal{difficulty, progress.stars}}}));
    }
    Show(std::move(page));
}

// ---- Practice

void TaskResultPages::ShowStudyGroupTaskResultsPractice(const std::string& taskId) {
    const auto showList = [this] { Screen().OnTaskTypeSelectedPractice(); };
    const PracticeTaskPtr task = Groups().GetPracticeTask(Group().id, taskId);
    if (!task) return LeaveGoneTask(showList);

    // Used twice: to renew the page, and to return to it after the practice preview.
    const auto showAgain = [this, taskId] { ShowStudyGroupTaskResultsPractice(taskId); };
    GroupPage page =
        ResultsPage("Practice", HeadlineOf(task->name, task->description, {PracticePreview(task, showAgain)}), showList);
    SetRenewal(page, showAgain);
    SetColumns(page, "Practice Results Header", {{.width = 240}, {.width = 170, .isBehindButtons = true}});
    for (const GroupStudent& student : Group().students) {
        // A student without runs gets a pending mark and no button. From the first run on, say 1
        // of 5, the button opens that student's runs, even though the task isn't finished.
        const int runs = task->GetStudentRunCount(student.id);
        GroupRow row = TaskRows::With(TaskRows::Student(student.name), {RowTexts::Runs(runs, task->RunsRequired())});
        if (runs == 0) row.cells.push_back(RowTexts::Pending());
        if (runs > 0)
            row.actions = {
                {EGroupAction::Open, [this, taskId, student] { ShowStudyGroupTeacherPracticeTaskResults(taskId, student); }}};
        page.rows.push_back(std::move(row));
    }
    Show(std::move(page));
}

void TaskResultPages::ShowStudyGroupTeacherPracticeTaskResults(const std::string& taskId, const GroupStudent& student) {
    const PracticeTaskPtr task = Groups().GetPracticeTask(Group().id, taskId);
    // The page of all students looks for the task too, fails in the same way, and from there goes
    // to the list with the message. The case needs no handling of its own here.
    if (!task) return ShowStudyGroupTaskResultsPractice(taskId);

    GroupPage page = RunsPage(TaskRows::RunsOf(*task, student.id));
    page.title = student.name;
    page.onBack = [this, taskId] { ShowStudyGroupTaskResultsPractice(taskId); };
    // Has to be set before the headline, whose preview button takes a copy of it.
    page.showAgain = [this, taskId, student] { ShowStudyGroupTeacherPracticeTaskResults(taskId, student); };
    page.headline = HeadlineOf(task->name, task->description, {PracticePreview(task, page.showAgain)});
    Show(std::move(page));
}

// The function that shows the page again is stored before the screen closes for the preview. It
// differs by caller: the page of all students or that of a single one.
GroupAction TaskResultPages::PracticePreview(const PracticeTaskPtr& task, std::function<void()> showAgain) {
    return {EGroupAction::View, [this, task, showAgain] {
                m_AfterPreview = showAgain;
                Screen().Close(false);
                PracticeModePopUp::Instance()->ShowPopUp(*task);
            }};
}

// ---- Composing

void TaskResultPages::ShowTeacherCollaborationStudentResults(const std::string& name, const std::string& description) {
    // Kept in members because ComposePage is built again without arguments, by a renewal and by
    // Listen, and because the way back from the composer needs them too.
    m_ComposeName = name;
    m_ComposeDescription = description;
    Show(ComposePage());
}

// Those who have handed in come first.
GroupPage TaskResultPages::ComposePage() {
    const GroupAction preview{EGroupAction::View, [this] { TeacherCollaborationStudentResultComposer("", 1); }};
    GroupPage page = ResultsPage("Composer", HeadlineOf(m_ComposeName, m_ComposeDescription, {preview}),
                                 [this] { Screen().OnTaskTypeSelectedComposer(); });
    // Copies the way back out of the page, since the page itself is handed on and won't be there
    // when the renewal runs.
    SetRenewal(page, [this, showList = page.onBack] {
        if (!Groups().IsCollaborationExistWithName(Group().id, m_ComposeName)) return LeaveGoneTask(showList);
        Show(ComposePage());
    });
    page.columns = {{.width = 268, .isBehindButtons = true}};

    std::vector<CollaborationPtr> copies = Groups().GetGroupCollaborations(Group().id);
    std::erase_if(copies, [this](const CollaborationPtr& copy) { return copy->name != m_ComposeName; });
    for (const GroupStudent& student : Group().students) {
        // Matches a copy to a student by its first member. The list holds only copies of this task
        // by now, so a hit is the student's work on it.
        const auto found = std::ranges::find(copies, student.id, &MusicCollaborationData::GetFirstMemberId);
        GroupRow& row = page.rows.emplace_back(TaskRows::Student(student.name));
        // No copy and a copy not yet handed in look the same to the teacher. Such a row gets no
        // actions, and the sorting below relies on that.
        if (found == copies.end() || !(*found)->IsMemberSubmitted()) {
            row.cells = {RowTexts::Pending()};
            continue;
        }
        const CollaborationPtr copy = *found;
        // The icon is chosen while the page is built, so the page has to be built again whenever a
        // preview starts or ends.
        row.actions = {{copy->IsPreviewPlaying() ? EGroupAction::Pause : EGroupAction::Listen, [this, copy] { Listen(copy); }},
                       {EGroupAction::Composer,
                        [this, copy] { TeacherCollaborationStudentResultComposer(copy->uniqueId, Screen().View().Position()); }}};
    }
    // Stable, so both parts keep the order of the group's students: with B and C handed in, A, B,
    // C, D becomes B, C, A, D.
    std::ranges::stable_partition(page.rows, [](const GroupRow& row) { return !row.actions.empty(); });
    return page;
}

// Takes the pointer by value, so the routine holds its own while it waits over many frames.
Routine TaskResultPages::Listen(CollaborationPtr copy) {
    GroupPageView& view = Screen().View();
    // Noted before the wait. If another page shows by the time the preview ends, the number
    // differs and that page isn't overwritten.
    const int pageNumber = view.PageNumber();
    // A second tap on the same row ends here. Stopping the preview also ends the loop of the first
    // routine.
    if (copy->IsPreviewPlaying()) co_return StopPreview();  // the routine that started it puts its icon back
    if (!copy->PlayPreview()) co_return MessagePopUp::Instance()->ShowPopUp(RowTexts::OfScreen("Silent Song Message"));
    // Builds the page with the preview running, which turns this row's button into Pause.
    view.Update(ComposePage());
    while (copy->IsPreviewPlaying()) co_await Frame();
    if (view.PageNumber() == pageNumber) view.Update(ComposePage());
}

// Stores the group, the task, the copy and the place in the list before the scene changes, because
// the way back has to rebuild the page from these values. The preview is stopped before the
// composer opens.
void TaskResultPages::TeacherCollaborationStudentResultComposer(const std::string& uniqueId, float position) {
    GameController::Instance()->wayBack = {.to = EWayBack::ComposeResults,
                                           .listPosition = position,
                                           .groupId = Group().id,
                                           .taskName = m_ComposeName,
                                           .taskDescription = m_ComposeDescription,
                                           .copyId = uniqueId};
    SongPreviewManager::Instance()->StopPreview(false);
    GUIController::Instance()->Sequencer();
}
