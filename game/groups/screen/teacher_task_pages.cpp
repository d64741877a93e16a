/*
 * Shows a teacher the group's song, practice and composing tasks, one list for each kind, and the
 * songs a new task can be made from. Each list merges the tasks saved on the device with those
 * handed out, drops the saved double of a handed-out one, and turns the rest into rows through
 * RowOf and TaskRow. Whether a task has a rate decides there what its row offers: editing for a
 * saved task, results for one handed out. A tap on a saved task looks it up again through
 * GoOnWith.
 */
#include "game/groups/screen/teacher_task_pages.h"

#include "engine/data/unicode.h"
#include "game/core/util/number_utils.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/create_music_collaboration_pop_up.h"
#include "game/groups/pop_ups/create_study_group_task_complete_song_pop_up.h"
#include "game/groups/pop_ups/create_study_group_task_practice_pop_up.h"
#include "game/groups/rows/row_texts.h"
#include "game/groups/rows/task_rows.h"
#include "game/groups/screen/group_page_view.h"
#include "game/groups/screen/group_statistics.h"
#include "game/groups/screen/task_result_pages.h"
#include "game/groups/screen/task_template_pages.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/music/catalogue/song_data_manager.h"

COMPONENT(TeacherTaskPages, GroupPages)

namespace {
constexpr auto ComposeTask = EMusicCollaborationType::StudyComposeTask;

// The catalogue is asked by genre, while the backend's packs are filtered by it here. The sort is
// stable, so of two songs with the same name the catalogue's stays ahead of the backend's.
std::vector<SongPackFacts> SongsOf(EWorldType genre) {
    const SongDataManager& catalogue = *SongDataManager::Instance();
    std::vector<SongPackFacts> songs;
    for (const SongData* pack : catalogue.GetSongPacks(genre)) songs.push_back(catalogue.GetSongPackFacts(pack->songId));
    for (const SongPackFacts& pack : CatalogueSources::Get().backendPacks()) {
        if (pack.genre == genre) songs.push_back(pack);
    }
    std::erase_if(songs, [](const SongPackFacts& song) { return song.songId == SongData::TutorialSongId; });
    std::ranges::stable_sort(songs, Unicode::IsBefore, &SongPackFacts::name);
    return songs;
}

void OnCreateTaskStudyPractice() {
    // A flag left over from looking at a template would lead the way back from the practice screen
    // to the templates.
    UserGroupsScreen::SetTeacherTemplatePreview(false);
    CreateStudyGroupTaskPracticePopUp::Instance()->OpenNewTask(false);
    CreateStudyGroupTaskPracticePopUp::Instance()->OnButtonCreate();
}

// Both ways to this pop-up in TeacherTaskPages pass through here, so neither opens it with the
// template flag still set.
CreateMusicCollaborationPopUp& ComposePopUp() {
    UserGroupsScreen::SetTeacherTemplatePreview(false);
    return *CreateMusicCollaborationPopUp::Instance();
}
}  // namespace

GroupPage TeacherTaskPages::ListPage(std::string_view title, std::function<void()> showAgain) {
    GroupPage page = TaskListPage(title, std::move(showAgain));
    SetColumns(page, "Task List Header", {{.width = 190}});
    page.whileEmpty = RowTexts::OfScreen("textScrollViewRightTeacherTaskListDifficultyEmpty");
    return page;
}

// A rate of 0 per cent still counts as present, so a task handed out that no one has finished gets
// Open and not Edit. A saved task keeps both its job and its onDevice step, a handed-out one only
// the job.
GroupRow TeacherTaskPages::TaskRow(GroupRow row, TaskActions actions) {
    if (actions.rate) actions.removal.onDevice = nullptr;
    // Must come before the row is moved and before the lambda below copies the removal. A task
    // named Scales asks with its name on the first line and the question on the second.
    actions.removal.question = Join(row.name, "\n", actions.removal.question);
    const GroupAction remove{EGroupAction::Delete, [this, removal = actions.removal] { Remove(removal); }};
    if (!actions.rate) {
        const GroupCell saved{.text = RowTexts::OfScreen("Saved Task"), .look = GroupCell::ELook::Waiting};
        return TaskRows::With(std::move(row), {saved}, {remove, {EGroupAction::Edit, actions.open}});
    }
    const GroupAction open{EGroupAction::Open, [this, show = actions.open] { OpenTasks(show); }};
    return TaskRows::With(std::move(row), {RowTexts::Rate(*actions.rate)}, {remove, open});
}

// As it lies on the device by now: another one may have gone on with it since its row was made, or have handed it out.
template <class Task>
void TeacherTaskPages::GoOnWith(const std::vector<std::shared_ptr<Task>>& saved, auto key, const auto& id, auto open) {
    // The key is a member pointer, such as songId, whose value is compared with the id the row has
    // kept. The callers fetch the saved list at the tap, not when the row is made.
    const auto task = std::ranges::find(saved, id, key);
    // With no match nothing is opened; the page is refreshed instead.
    if (task == saved.end()) return Screen().View().OnRefresh();
    open(**task);
}

// ---- Songs

void TeacherTaskPages::ShowStudyGroupTeacherTasksCompleteSong(ESongDifficulty difficulty) {
    GroupPage page = ListPage("Songs", [this] { Screen().OnTaskTypeSelectedSong(); });
    page.options = Difficulties(difficulty, [this](ESongDifficulty other) { Screen().OnTaskTypeSelectedSong(other); });
    page.tools = {{EGroupAction::NewTask, [this] { SongTaskSelectionGenre(EWorldType::Natural); }}};

    std::vector<SongTaskPtr> saved = Groups().GetSavedTeacherTaskCompleteSong(Group().id);
    // A song both saved and handed out would otherwise have two rows; only the handed-out one
    // stays.
    std::erase_if(
        saved, [](const SongTaskPtr& task) { return Groups().IsSubmittedTeacherTaskCompleteSong(task->groupId, task->songId); });
    SortNewestFirst(saved);
    // Saved tasks come first, sorted among themselves, then those handed out in the order the
    // manager gives them. The practice list sorts the two together instead.
    for (const bool isHandedOut : {false, true}) {
        for (const SongTaskPtr& task : isHandedOut ? Groups().GetTeacherTaskCompleteSongData(Group().id) : saved) {
            if (GroupStatistics::ShownDifficulty(task->songId) == difficulty) page.rows.push_back(RowOf(task, isHandedOut));
        }
    }
    Show(std::move(page));
}

// Starts from the actions of a saved task and, for one handed out, replaces open and adds the rate
// that TaskRow goes by. The lambdas keep the song id or the shared task by value, as they run
// after this returns.
GroupRow TeacherTaskPages::RowOf(const SongTaskPtr& task, bool isHandedOut) {
    TaskActions actions{
        .open =
            [this, id = task->songId] {
                GoOnWith(
                    Groups().GetSavedTeacherTaskCompleteSong(Group().id), &TeacherTaskCompleteSongData::songId, id,
                    [](const auto& now) { CreateStudyGroupTaskCompleteSongPopUp::Instance()->ShowNewTaskFromTemplate(now); });
            },
        .removal = {.question = RowTexts::Of("TeacherTaskCompleteSongItem/templateDeleteTaskConfirmation"),
                    .job = [this, task] { return Groups().RemoveTeacherTaskCompleteSong(Group().id, task->songId); },
                    .onDevice = [task] { Groups().RemoveSavedTeacherTaskCompleteSong(task->groupId, task->songId); },
                    .showAgain = [this] { Screen().OnTaskTypeSelectedSong(); }}};
    if (isHandedOut) {
        actions.rate = ShareOf(GroupStatistics::StudentsWhoCompleted(Group().students, task->songId));
        actions.open = [this, id = task->songId] { Get<TaskResultPages>()->ShowStudyGroupTaskResultsCompleteSong(id); };
    }
    return TaskRow(TaskRows::Of(*task), std::move(actions));
}

void TeacherTaskPages::SongTaskSelectionGenre(EWorldType genre) {
    GroupPage page{.title = Title("Songs"),
                   .onBack = [this] { Screen().OnTaskTypeSelectedSong(); },
                   .whileEmpty = RowTexts::OfScreen("No Songs To Choose")};
    for (const EWorldType each : Enum::Values<EWorldType>()) {
        if (each == EWorldType::MaxCount) continue;
        page.options.push_back({.name = std::string(Enum::Name(each)), .isChosen = each == genre, .onTap = [this, each] {
                                    SongTaskSelectionGenre(each);
                                }});
    }
    for (const SongPackFacts& song : SongsOf(genre)) {
        const int songId = song.songId;
        // Only handed-out songs are left out; one that is merely saved can be picked again.
        if (Groups().IsSubmittedTeacherTaskCompleteSong(Group().id, songId)) continue;
        GroupRow& row = page.rows.emplace_back(TaskRows::Song(songId));
        const ESongDifficulty difficulty = SongDataManager::Instance()->GetSongPackDifficultyFromVisualInfo(songId);
        // For Max the name stays as it is; with an easy song, Waltz becomes Waltz (Easy).
        if (difficulty != ESongDifficulty::Max) row.name += Join(" (", Enum::Name(difficulty), ")");
        row.actions = {{EGroupAction::Add,
                        [this, songId] { CreateStudyGroupTaskCompleteSongPopUp::Instance()->ShowPopUp(Group().id, songId); }}};
    }
    Show(std::move(page));
}

// ---- Practice

void TeacherTaskPages::ShowStudyGroupTeacherTasksPractice(ESongDifficulty difficulty) {
    GroupPage page = ListPage("Practice", [this] { Screen().OnTaskTypeSelectedPractice(); });
    page.options = Difficulties(difficulty, [this](ESongDifficulty other) { Screen().OnTaskTypeSelectedPractice(other); });
    page.tools = {{EGroupAction::Templates, [this] { Get<TaskTemplatePages>()->ShowTeacherTaskTemplatesPractice(); }},
                  {EGroupAction::NewTask, OnCreateTaskStudyPractice}};

    const std::vector<PracticeTaskPtr> handedOut = Groups().GetSubmittedTeacherTaskPractice(Group().id);
    // Asked twice: to drop saved doubles, and again for each row, because the merged list no
    // longer tells where a task came from.
    const auto isHandedOut = [&](const PracticeTaskPtr& task) {
        return std::ranges::count(handedOut, task->uniqueId, &TeacherTaskPracticeData::uniqueId) > 0;
    };
    std::vector<PracticeTaskPtr> tasks = Groups().GetSavedTeacherTaskPractice(Group().id);
    std::erase_if(tasks, isHandedOut);
    // Added only after the erase, which would otherwise remove them too.
    tasks.insert(tasks.end(), handedOut.begin(), handedOut.end());
    SortNewestFirst(tasks);
    for (const PracticeTaskPtr& task : tasks) {
        if (GroupStatistics::ListedUnder(task->Difficulty()) == difficulty) page.rows.push_back(RowOf(task, isHandedOut(task)));
    }
    Show(std::move(page));
}

// Works like the row of a song task, but the unique id is the key, and the rate comes from the
// task itself, which is given the group's present size.
GroupRow TeacherTaskPages::RowOf(const PracticeTaskPtr& task, bool isHandedOut) {
    TaskActions actions{
        .open =
            [this, id = task->uniqueId] {
                GoOnWith(Groups().GetSavedTeacherTaskPractice(Group().id), &TeacherTaskPracticeData::uniqueId, id,
                         [](const auto& now) { CreateStudyGroupTaskPracticePopUp::Instance()->OpenFromTemplate(now); });
            },
        .removal = {.question = RowTexts::Of("TeacherTaskPracticeItem/templateDeleteTaskConfirmation"),
                    .job = [this, task] { return Groups().RemoveTeacherTaskPractice(Group().id, task->uniqueId); },
                    .onDevice = [task] { Groups().RemoveSavedTeacherTaskPracticeWithId(task->groupId, task->uniqueId); },
                    .showAgain = [this] { Screen().OnTaskTypeSelectedPractice(); }}};
    if (isHandedOut) {
        actions.rate = task->GetTotalCompletionRate(Screen().GetCurrentGroupMemberCount());
        actions.open = [this, id = task->uniqueId] { Get<TaskResultPages>()->ShowStudyGroupTaskResultsPractice(id); };
    }
    return TaskRow(TaskRows::Of(*task), std::move(actions));
}

// ---- Composing

void TeacherTaskPages::ShowStudyGroupTeacherTasksComposer() {
    GroupPage page = ListPage("Composer", [this] { Screen().OnTaskTypeSelectedComposer(); });
    page.whileEmpty = RowTexts::OfScreen("textScrollViewRightTeacherTaskListDefaultEmpty");
    page.tools = {{EGroupAction::Templates, [this] { Get<TaskTemplatePages>()->ShowTeacherTaskTemplatesComposer(); }},
                  {EGroupAction::NewTask, [this] { ComposePopUp().ShowNewCollaboration(ComposeTask, Group().id); }}};

    std::vector<CollaborationPtr> tasks;  // the first copy of each name
    // The group's copies go first, so for a name found in both lists the group's copy wins and the
    // saved one is skipped. The group can hold several copies under one name, such as those of its
    // students, hence a single row for each name. Copies of another type are passed over without
    // using up their name.
    for (const auto& copies : {Groups().GetGroupCollaborations(Group().id), Groups().GetSavedCollaborations(Group().id)}) {
        for (const CollaborationPtr& copy : copies) {
            const bool isNew = std::ranges::count(tasks, copy->name, &MusicCollaborationData::name) == 0;
            if (isNew && copy->CollaborationType() == ComposeTask) tasks.push_back(copy);
        }
    }
    SortNewestFirst(tasks);
    for (const CollaborationPtr& task : tasks) {
        // The merged list doesn't say which copy came from where, so the group is asked by name.
        page.rows.push_back(RowOf(task, Groups().IsCollaborationExistWithName(Group().id, task->name)));
    }
    Show(std::move(page));
}

// A composing task is known by its name: opening, removing and counting all go by it, so copies
// with one name are treated as one task.
GroupRow TeacherTaskPages::RowOf(const CollaborationPtr& task, bool isHandedOut) {
    TaskActions actions{
        .open =
            [this, name = task->name] {
                GoOnWith(Groups().GetSavedCollaborations(Group().id), &MusicCollaborationData::name, name,
                         [](const auto& now) { ComposePopUp().ShowNewCollaborationFromTemplate(now); });
            },
        .removal = {.question = RowTexts::Of("MusicCollaborationTeacherTaskItem/templateDeleteTaskConfirmation"),
                    .job = [this, task] { return Groups().RemoveServerCollaboration(Group().id, task->name); },
                    .onDevice = [task] { Groups().RemoveSavedCollaboration(task->groupId, task->name, task->collaborationType); },
                    .showAgain = [this] { Screen().OnTaskTypeSelectedComposer(); }}};
    if (isHandedOut) {
        actions.rate = ShareOf(StudentsWhoHandedIn(task->name));
        // Also where none is known of: some may have come in since the list was read.
        actions.removal.question = RowTexts::Of("MusicCollaborationTeacherTaskItem/Delete Songs Question");
        actions.open = [this, task] {
            Get<TaskResultPages>()->ShowTeacherCollaborationStudentResults(task->name, task->description);
        };
    }
    return TaskRow(TaskRows::Of(*task), std::move(actions));
}

// A copy counts once it is submitted and its first member is still in the group, which fits the
// present size that ShareOf works with. With 4 submitted copies, one from a student who has left,
// in a group of 6, the count is 3 and the rate 50.
int TeacherTaskPages::StudentsWhoHandedIn(const std::string& name) const {
    return std::ranges::count_if(Groups().GetGroupCollaborations(Group().id), [&](const CollaborationPtr& copy) {
        return copy->name == name && copy->IsMemberSubmitted() &&
               Groups().IsExistGroupMemberInGroupId(Group().id, copy->GetFirstMemberId());
    });
}

// Goes by the members the group has now, not by the students noted when it was opened: 3 of 12
// give 25.
int TeacherTaskPages::ShareOf(int students) const {
    return NumberUtils::GetPercentage(students, Screen().GetCurrentGroupMemberCount());
}
