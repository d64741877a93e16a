// The ServerStudyGroupManager's stores beside the groups: a teacher's library, and the templates.

#include "engine/data/unicode.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/random_code_manager.h"
#include "game/groups/data/server_study_group_manager.h"

using enum EGroupResult;

namespace {
template <class Task>
using List = std::vector<std::shared_ptr<Task>>;

// A library holds one task of each name, and one for each song.
std::string Identity(const auto& task) { return task.name; }
// The id and not the name, since a song task has no name field of its own.
std::string Identity(const TeacherTaskCompleteSongData& task) { return std::to_string(task.songId); }

// What the lists are sorted by. Song tasks are told apart by id but ordered by the name of their
// pack.
std::string Title(const auto& task) { return task.name; }
std::string Title(const TeacherTaskCompleteSongData& task) { return task.SongName(); }

// Reuses the key of the earlier task, so that the write lands on its entry and adds no second one
// of the same name. Without an earlier task the key is a new random one. The key is also stored in
// the task, so this has to run before the task is turned into JSON.
std::string TakeKey(auto& task, const auto& earlier) {
    return task.uniqueId = earlier ? earlier->uniqueId : RandomCodeManager::Instance()->GetRandomGroupTaskId();
}
// The song id is the key, so a second save of one song goes to the same path without a look at the
// earlier task.
std::string TakeKey(TeacherTaskCompleteSongData& task, const SongTaskPtr&) { return Identity(task); }

template <class Task>
std::shared_ptr<Task> Namesake(const List<Task>& list, const Task& task) {
    // Compares by Identity, so one search serves tasks with names and tasks with song ids. The
    // result is a copy of the pointer, which callers can still use after they erase the entry from
    // the list.
    const auto known = std::ranges::find(list, Identity(task), [](const auto& each) { return Identity(*each); });
    return known == list.end() ? nullptr : *known;
}

template <class Task>
void SortByTitle(List<Task>& list) {
    std::ranges::stable_sort(list, Unicode::IsBefore, [](const auto& task) { return Title(*task); });
}

void SortTemplates(List<MusicCollaborationData>& list) { SortByTitle(list); }
// Practice templates are grouped by their settings instead of their names. The sort is stable, so
// those equal in all five values keep the order by title that ReadList gave them.
void SortTemplates(List<TeacherTaskPracticeData>& list) {
    std::ranges::stable_sort(list, {}, [](const PracticeTaskPtr& task) {
        return std::tuple(task->GameType(), task->Difficulty(), task->ScaleType(), task->ScaleKey(), task->InstrumentType());
    });
}

// It would tell the teachers nothing.
void HideMark(std::string& templateName, std::string_view mark) {
    // Only a name that ends with the mark is cut: "Blues *" becomes "Blues", while "Blues" stays
    // as it is.
    if (templateName.ends_with(mark)) templateName.resize(templateName.size() - mark.size());
}

// Lets ReadList treat all kinds alike. Only practice tasks have a tempo text to tidy up.
void Mend(auto&) {}
void Mend(TeacherTaskPracticeData& task) { task.MendTempo(); }

// Two devices that didn't know of each other's task may have left two of one name. The newer holds.
template <class Task>
void ReadList(List<Task>& list, Json node) {
    // Cleared before anything is read, so an empty node leaves an empty list. LoadTemplates relies
    // on this after a failed read.
    list.clear();
    for (const auto [key, text] : node) {
        auto task = FromJson<Task>(text.Text(), "task");
        // An entry that can't be read is passed over, and the others still load.
        if (!task) continue;
        Mend(*task);
        const std::shared_ptr<Task> known = Namesake(list, *task);
        // With equal timestamps the one that was read first stays.
        if (known && known->timestamp >= task->timestamp) continue;
        // Without a namesake this is a null pointer, which matches nothing in the list.
        std::erase(list, known);
        list.push_back(std::make_shared<Task>(*task));
    }
    SortByTitle(list);
}
}  // namespace

// ---- The library

bool ServerStudyGroupManager::ReadMyTeacherTasks() {
    // A library that has been read spares the job only while PlayerId() equals MyId(). Where they
    // differ, the job begins although the flag is set.
    if (!IsConnected() || (m_IsLibraryRead && PlayerId() == MyId())) return false;
    // Not awaited: the caller gets its answer at once, and the lists fill later.
    OnReadMyTeacherTasks();
    return true;
}

Routine ServerStudyGroupManager::OnReadMyTeacherTasks() {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    co_await ReadLibrary();
}

// Neither calls Begin() nor raises m_IsOccupied, as it runs inside a job that has done both.
// SaveInLibrary awaits it in the middle of its own work.
Routine ServerStudyGroupManager::ReadLibrary() {
    // Ends with Done, because SaveInLibrary goes on only if IsDone() holds.
    if (m_IsLibraryRead) co_return End(Done);
    OnReadDatabase(GetExtraDatabaseReference(EDatabasePathType::MyTeacherTasks), MyId());
    co_await WhileBusy();
    EndWith(LastOutcome());
    // After a failed read the lists and the flag stay as they were, so the next call tries again.
    if (!IsDone()) co_return;
    const Json library = m_ExtraDataSnapshot.Root();
    ReadList(m_Library.compose, library["compose"]);
    ReadList(m_Library.practice, library["practice"]);
    ReadList(m_Library.songs, library["complete-song"]);
    m_IsLibraryRead = true;
}

// A task that was saved for later comes again once it is finished, and takes its own place.
template <class Task>
Routine ServerStudyGroupManager::SaveInLibrary(List<Task>* list, std::string kind, Task task) {
    co_await Begin();
    // Leaves before anything is read or written for a player who isn't a teacher.
    if (!SaveManager::Instance()->IsStudyGroupTeacherEnabled()) co_return;
    const RaisedFlag occupied(m_IsOccupied);
    // The stored tasks must be known before a key is chosen. Otherwise a task saved from another
    // device would not be found, and its name would get a second entry.
    co_await ReadLibrary();
    const std::shared_ptr<Task> earlier = Namesake(*list, task);
    // A name belongs to the group that saved it first. If group A has saved "Scales", a "Scales"
    // from group B changes nothing, and the outcome is still Done.
    if (!IsDone() || (earlier && earlier->groupId != task.groupId)) co_return;
    // TakeKey changes the task, so the path is built in a statement of its own before ToJson reads
    // the task.
    const std::string path = Join(MyId(), "/", kind, "/", TakeKey(task, earlier));
    SetDataValue(GetExtraDatabaseReference(EDatabasePathType::MyTeacherTasks), path, ToJson(task));
    co_await WhileBusy();
    EndWith(LastOutcome());
    if (!IsDone()) {
        m_IsLibraryRead = false;  // the task may have arrived all the same
        co_return;
    }
    // The list changes only after the backend has taken the task, so a failed write leaves the
    // earlier one in place.
    std::erase(*list, earlier);
    list->push_back(std::make_shared<Task>(std::move(task)));
    SortByTitle(*list);
}

Routine ServerStudyGroupManager::SaveMyTeacherTaskCompose(MusicCollaborationData myData) {
    co_await SaveInLibrary(&m_Library.compose, "compose", myData);
}

Routine ServerStudyGroupManager::SaveMyTeacherTaskPractice(TeacherTaskPracticeData myData) {
    co_await SaveInLibrary(&m_Library.practice, "practice", myData);
}

Routine ServerStudyGroupManager::SaveMyTeacherTaskCompleteSong(TeacherTaskCompleteSongData myData) {
    co_await SaveInLibrary(&m_Library.songs, "complete-song", myData);
}

// ---- Templates

template <class Task>
Routine ServerStudyGroupManager::LoadTemplates(List<Task>* list, std::string kind, bool* isLoaded) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    OnReadDatabase(GetExtraDatabaseReference(EDatabasePathType::StudyTaskTemplates), kind);
    co_await WhileBusy();
    EndWith(LastOutcome());
    // A failed read passes an empty node, which empties the list instead of leaving the templates
    // of an earlier load.
    ReadList(*list, IsDone() ? m_ExtraDataSnapshot.Root() : Json());
    // Comes after ReadList, which therefore compares the names as they are stored, with the mark.
    for (const std::shared_ptr<Task>& task : *list) HideMark(task->name, teacherTemplateNameAppend);
    // The names have just changed, and practice templates have an order of their own. The flag
    // that follows is set after a failed load too: it tells that the load has ended, not that it
    // brought anything.
    SortTemplates(*list);
    *isLoaded = true;
}

Routine ServerStudyGroupManager::LoadTeacherTemplateComposer() {
    co_await LoadTemplates(&m_Templates.compose, "composer", &m_IsLoadedTeacherTemplateCollaboration);
}

Routine ServerStudyGroupManager::LoadTeacherTemplatePractice() {
    co_await LoadTemplates(&m_Templates.practice, "practice", &m_IsLoadedTeacherTemplatePractice);
}

Routine ServerStudyGroupManager::FindTemplate(std::string kind, std::string name) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    // Asks for the name with the mark behind it, sanitized. CreateTemplate must build its path in
    // the same way, or a name in use would look free.
    IsExistDatabaseChildPath(GetExtraDatabaseReference(EDatabasePathType::StudyTaskTemplates).Child(kind),
                             SanitizeServerPath(name + teacherTemplateNameAppend));
    co_await WhileBusy();
}

Routine ServerStudyGroupManager::IsExistTeacherTemplateComposer(std::string name) { co_await FindTemplate("composer", name); }
Routine ServerStudyGroupManager::IsExistTeacherTemplatePractice(std::string name) { co_await FindTemplate("practice", name); }

template <class Task>
Routine ServerStudyGroupManager::CreateTemplate(List<Task>* list, std::string kind, Task task) {
    // A template belongs to no group and is stored under its name, so it keeps no key from a
    // library or a group.
    task.uniqueId = task.groupId = "";
    co_await FindTemplate(kind, task.name);
    if (ReturnBoolean()) co_return End(NameTaken);
    // A question that got no answer doesn't mean that the name is free, so nothing is written.
    if (LastOutcome() != Outcome::Done) co_return End(Failed);

    const RaisedFlag occupied(m_IsOccupied);
    // Added before both the path and the JSON are made, so "Blues" is stored as "Blues *" in both.
    task.name += teacherTemplateNameAppend;
    const std::string path = Join(kind, "/", SanitizeServerPath(task.name));
    SetDataValue(GetExtraDatabaseReference(EDatabasePathType::StudyTaskTemplates), path, ToJson(task));
    co_await WhileBusy();
    EndWith(LastOutcome());
    if (!IsDone()) co_return;
    // The list holds names without the mark, as LoadTemplates leaves them.
    HideMark(task.name, teacherTemplateNameAppend);
    list->push_back(std::make_shared<Task>(std::move(task)));
    SortTemplates(*list);
}

Routine ServerStudyGroupManager::CreateTeacherTemplateComposer(MusicCollaborationData templateData) {
    // Only compose tasks have their owner cleared, so it happens here and not in the shared
    // routine. The parameter is a copy, and the caller's task keeps its owner.
    templateData.ownerId.clear();
    co_await CreateTemplate(&m_Templates.compose, "composer", templateData);
}

Routine ServerStudyGroupManager::CreateTeacherTemplatePractice(TeacherTaskPracticeData templateData) {
    co_await CreateTemplate(&m_Templates.practice, "practice", templateData);
}
