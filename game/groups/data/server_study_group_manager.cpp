/*
 * Adds song tasks, practice tasks and the students' runs to the group jobs, and settles whether
 * the player is a teacher or a student. A task is written with WriteTo and changes the loaded
 * group after the backend has taken it. A run goes the other way round: it is put into
 * UnsentResults on the device, shown in the loaded group at once, and sent by SendWhatWaits in a
 * later job. The loading steps and the reconnection both start the reading of the groups through
 * ReadGroups.
 */
#include "game/groups/data/server_study_group_manager.h"

#include "engine/data/numbers.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/random_code_manager.h"
#include "game/groups/data/saved_list.h"
#include "game/practice/practice_mode_manager.h"
#include "game/puzzle/engine/level/puzzle_level_timer.h"
#include "game/world/hub/hub_mini_games.h"

// The result of a run until the backend has it. It keeps its id, so that it arrives once however often it is sent.
struct UnsentTaskResult {
    // The playerId keeps the results of several players on one device apart: SendWhatWaits sends
    // those of the signed-in player and leaves the others waiting.
    std::string uniqueId, playerId, groupId, taskUniqueId, practiceRunId;
    int run = 0, mistakes = 0;
    float playTime = 0;
};

RECORD(UnsentTaskResult, uniqueId, playerId, groupId, taskUniqueId, practiceRunId, run, mistakes, playTime)
COMPONENT(ServerStudyGroupManager, ServerGroupManager, teacherTemplateNameAppend, isStressTestStudentLoad,
          stressTestStudentLoadCount)

using enum EGroupResult;

namespace {
constexpr SavedList<UnsentTaskResult> UnsentResults{&ClassroomSave::GetUnsentTaskResults, &ClassroomSave::SetUnsentTaskResults};

// An account that has only been on private devices brings no role along to a shared one.
bool IsRoleOpen() {
    const SaveManager& save = *SaveManager::Instance();
    // Either key settles the role on this device, whatever its value is.
    const bool isKnown = save.HasLocalKey("StudyGroupTeacherEnabled") || save.HasLocalKey("StudyGroupStudentEnabled");
    return !isKnown && ServerManager::Instance()->IsMultiAccountDevice();
}

void ReadGroups() {
    // Used at startup and after a reconnection, so a player who has nothing to do with groups is
    // turned away here for both.
    if (ServerStudyGroupManager::IsNeeded()) ServerStudyGroupManager::Instance()->ReadDatabase();
}

bool IsReadingGroups() { return ServerStudyGroupManager::Instance()->IsBusy(); }

// Starts the read without waiting for it. The step below holds the loading up until the manager is
// no longer busy.
const LoadingStepRow readGroups({.state = ELoadingState::DatabaseStudyGroups, .start = ReadGroups});
const LoadingStepRow waitForGroups({.state = ELoadingState::WaitForDatabase, .isBusy = IsReadingGroups});

// Both nodes of a song task travel in one set, so they are written or removed together. Song 12
// gives "taskCompleteSong/12" and "taskCompleteSongInfo/12"; CreateTeacherTaskCompleteSong fills
// them, and RemoveTeacherTaskCompleteSong passes std::nullopt for both.
StoreChanges SongTaskChanges(int songId, const StoreValue& ticks, const StoreValue& info) {
    return {{Join("taskCompleteSong/", songId), ticks}, {Join("taskCompleteSongInfo/", songId), info}};
}

void RemoveSongTask(UserGroupBaseData& group, int songId) {
    std::erase_if(group.songTasks, [songId](const SongTaskPtr& task) { return task->songId == songId; });
}

StoreChanges ResultChanges(const UnsentTaskResult& result) {
    const StoreChanges node{{"run", std::to_string(result.run)},
                            {"mistakes", std::to_string(result.mistakes)},
                            {"playTime", Numbers::Shortest(result.playTime)},
                            {"practiceRunId", result.practiceRunId}};
    // The path ends in the result's own id, so sending it a second time aims at the same node and
    // adds no other run.
    return {{Join("taskPractice/", result.taskUniqueId, "/results/", result.playerId, "/", result.uniqueId), StoreValue(node)}};
}

void ListResult(const UnsentTaskResult& result) {
    const PracticeTaskPtr task = ServerStudyGroupManager::Instance()->GetPracticeTask(result.groupId, result.taskUniqueId);
    // The group or the task may be gone by now, and then there is no list to add to.
    if (!task) return;
    task->AddStudentResult({.playerId = result.playerId,
                            .runNumber = result.run,
                            .mistakes = result.mistakes,
                            .playTime = result.playTime,
                            .practiceRunId = result.practiceRunId});
}

// Takes the task by value to overwrite the id, group and time that handing out gives it. What
// remains is its content, compared as JSON: the same name and preset match despite different ids,
// while another tempo doesn't.
bool IsSameTask(TeacherTaskPracticeData task, const TeacherTaskPracticeData& handedOut) {
    task.uniqueId = handedOut.uniqueId;
    task.groupId = handedOut.groupId;
    task.timestamp = handedOut.timestamp;
    return ToJson(task) == ToJson(handedOut);
}

// Melody, interval and chord games each keep an index of their own. Other game types have none and
// get RandomChoice.
int PatternIndexOf(const PracticeOptions& chosen) {
    switch (chosen.CurrentGameType()) {
        case ELevelType::Melody: return chosen.CurrentMelodyPatternIndex();
        case ELevelType::Interval: return chosen.CurrentIntervalProgressionIndex();
        case ELevelType::Chord: return chosen.CurrentChordProgressionIndex();
        default: return RandomChoice;
    }
}

// Coming back and refreshing are the same here, as ReadDatabase also sends waiting results when
// the groups are already read.
const ReconnectionRow reconnection({.turn = EReconnection::StudyGroups,
                                    .comeBack = ReadGroups,
                                    .refresh = ReadGroups,
                                    .isBusy = IsReadingGroups,
                                    .needsSignIn = true});
}  // namespace

void ServerStudyGroupManager::ForgetPlayer() {
    ServerGroupManager::ForgetPlayer();
    m_Library = {};
    m_IsLibraryRead = false;
    // Lets the next player's role be judged afresh by the first read after the sign-in.
    m_IsRoleChecked = false;
}

// An open role needs the groups too, because owning one is what decides it in
// OnReadDatabaseSuccess.
bool ServerStudyGroupManager::IsNeeded() { return SaveManager::Instance()->IsStudyModeEnabled() || IsRoleOpen(); }

// Who owns a group teaches, and so finds the school on the class's devices, too.
void ServerStudyGroupManager::OnReadDatabaseSuccess() {
    // Has to run first: it fills the groups that the search for an owner goes through.
    ServerGroupManager::OnReadDatabaseSuccess();
    m_IsLibraryRead = false;  // another device may have added to it
    SaveManager& save = *SaveManager::Instance();
    const bool isTeacher = std::ranges::count(BaseGroups(), MyId(), &UserGroupBaseData::ownerId) > 0;
    // Before her first group such a device made a student of her. She may still choose that, until the next sign-in.
    const bool wasChecked = std::exchange(m_IsRoleChecked, true) || !ServerManager::Instance()->IsMultiAccountDevice();
    // An example: on a shared device marked as a student's, the first read finds a group that the
    // player owns. This becomes true and the role changes to teacher.
    const bool isRoleOld = !wasChecked && isTeacher && save.IsStudyGroupStudentEnabled();
    // Goes on for a role that is still open or one that is outdated; otherwise the saved role
    // stays as it is.
    if (!IsRoleOpen() && !isRoleOld) return;
    save.SetStudyGroupTeacher(isTeacher);
    save.SetStudyGroupStudent(!isTeacher);
    save.RefreshStudyModeStarterPack();
    ServerManager::Instance()->RefreshUserAge();
    if (const auto corner = HubMiniGames::Instance()) corner->InitSpinWheel();
}

// ---- Song tasks

std::vector<SongTaskPtr> ServerStudyGroupManager::GetTeacherTaskCompleteSongData(std::string_view groupId) const {
    const GroupPtr group = GetGroupData(groupId);
    // An unknown group gives an empty list, so callers needn't tell it from a group without tasks.
    return group ? group->songTasks : std::vector<SongTaskPtr>();
}

std::vector<int> ServerStudyGroupManager::GetTeacherTaskCompleteSongIDs(std::string_view groupId) const {
    std::vector<int> ids;
    for (const SongTaskPtr& task : GetTeacherTaskCompleteSongData(groupId)) ids.push_back(task->songId);
    return ids;
}

bool ServerStudyGroupManager::IsSubmittedTeacherTaskCompleteSong(std::string_view groupId, int songId) const {
    return std::ranges::count(GetTeacherTaskCompleteSongIDs(groupId), songId) > 0;
}

Routine ServerStudyGroupManager::CreateTeacherTaskCompleteSong(std::string groupId, int songId, std::string description) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    // The time is taken once, so the backend and the loaded group get the same timestamp.
    const TeacherTaskCompleteSongData task{
        .groupId = groupId, .songId = songId, .description = description, .timestamp = Clock::UtcNow().ticks};
    const StoreChanges info{{"description", description}};
    co_await WriteTo(groupId, SongTaskChanges(songId, std::to_string(task.timestamp), StoreValue(info)));
    // Looked up after the wait, since a refusal makes WriteTo replace or drop the loaded record.
    const GroupPtr group = GetGroupData(groupId);
    if (!IsDone() || !group) co_return;
    // Handing out a song that the group already has replaces its task, so the list keeps one entry
    // for it.
    RemoveSongTask(*group, songId);
    group->songTasks.push_back(std::make_shared<TeacherTaskCompleteSongData>(task));
    group->SortTasks();
    // The waiting draft goes after the backend has taken the task; after a failure it is still
    // there for another try.
    RemoveSavedTeacherTaskCompleteSong(groupId, songId);
}

Routine ServerStudyGroupManager::RemoveTeacherTaskCompleteSong(std::string groupId, int songId) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    co_await WriteTo(groupId, SongTaskChanges(songId, std::nullopt, std::nullopt));
    const GroupPtr group = GetGroupData(groupId);
    if (!IsDone() || !group) co_return;
    RemoveSongTask(*group, songId);
    RemoveSavedTeacherTaskCompleteSong(groupId, songId);
}

// ---- Practice tasks

TeacherTaskPracticeData ServerStudyGroupManager::CreatePracticeTaskData(int requiredRuns) {
    // Copies the options chosen in practice mode at this moment, so later changes there don't
    // reach the task. Its name isn't set here, and WritePracticeTask gives it an id and a group.
    const PracticeOptions& chosen = *PracticeModeManager::Instance();
    TeacherTaskPracticeData task;
    task.SetTimestamp(Clock::UtcNow().ticks);
    task.SetRequiredRuns(requiredRuns);
    task.SetPreset({.theme = chosen.CurrentGameType(),
                    .difficulty = chosen.CurrentDifficulty(),
                    .instrument = chosen.CurrentInstrument(),
                    .scaleType = chosen.CurrentScaleType(),
                    .scaleKey = chosen.CurrentScaleKey(),
                    .timeSignature = chosen.CurrentTimeSignature(),
                    .tempo = chosen.CurrentTempo(),
                    .scaleNoteAmount = chosen.CurrentScaleNoteAmount(),
                    .scaleNoteType = chosen.CurrentScaleNoteType(),
                    .patternIndex = PatternIndexOf(chosen),
                    .intervalDegreeIndex = chosen.CurrentIntervalDegreeIndex()});
    return task;
}

std::vector<PracticeTaskPtr> ServerStudyGroupManager::GetSubmittedTeacherTaskPractice(std::string_view groupId) const {
    const GroupPtr group = GetGroupData(groupId);
    return group ? group->practiceTasks : std::vector<PracticeTaskPtr>();
}

PracticeTaskPtr ServerStudyGroupManager::GetPracticeTask(std::string_view groupId, std::string_view uniqueId) const {
    const GroupPtr group = GetGroupData(groupId);
    return group ? group->GetPracticeTask(uniqueId) : nullptr;
}

bool ServerStudyGroupManager::IsSubmittedTeacherTaskPracticeWithName(std::string_view groupId, std::string_view taskName) const {
    return std::ranges::count(GetSubmittedTeacherTaskPractice(groupId), taskName, &TeacherTaskPracticeData::name) > 0;
}

Routine ServerStudyGroupManager::CreateTeacherTaskPractice(std::string groupId, TeacherTaskPracticeData task) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    // Asked before the reload, which may bring in the very task that an earlier try has written.
    const bool wasKnown = IsSubmittedTeacherTaskPracticeWithName(groupId, task.name);
    // Brings in the tasks of other devices, so that the search for a namesake sees them.
    co_await Reload(groupId);
    if (!IsDone()) co_return;
    const GroupPtr group = GetGroupData(groupId);
    const auto namesake = std::ranges::find(group->practiceTasks, task.name, &TeacherTaskPracticeData::name);
    if (namesake == group->practiceTasks.end()) {
        co_await WritePracticeTask(group, task);
        if (!IsDone()) co_return;
    } else if (wasKnown || !IsSameTask(task, **namesake)) {  // else the answer to an earlier try was lost
        co_return End(NameTaken);
    }
    for (const PracticeTaskPtr& saved : GetSavedTeacherTaskPractice(groupId)) {
        // WritePracticeTask works on a copy, so task still has the id it came with, and a draft
        // can be found by it even if another id was drawn.
        const bool isHandedOut = saved->uniqueId == task.uniqueId || IsSameTask(task, *saved);  // the library has ids of its own
        if (isHandedOut) RemoveSavedTeacherTaskPracticeWithId(groupId, saved->uniqueId);
    }
}

Routine ServerStudyGroupManager::WritePracticeTask(GroupPtr group, TeacherTaskPracticeData task) {
    // Draws until the id is new to this group. A task that brings a used id gets another one as
    // well, since writing under the old one would hit the existing task's node.
    while (task.uniqueId.empty() || group->GetPracticeTask(task.uniqueId)) {
        task.uniqueId = RandomCodeManager::Instance()->GetRandomGroupTaskId();
    }
    task.groupId = group->groupId;
    task.SetTimestamp(Clock::UtcNow().ticks);
    // Done before the task becomes JSON, so that results it carries from elsewhere don't become
    // part of the content. The students' results have a node of their own beside contentData.
    task.ClearStudentResults();
    const StoreChanges content{{Join("taskPractice/", task.uniqueId, "/contentData"), ToJson(task)}};
    co_await WriteTo(group->groupId, content);
    if (!IsDone()) co_return;
    // After a Done write the loaded record hasn't been replaced, so group is still the one that
    // lookups find.
    group->practiceTasks.push_back(std::make_shared<TeacherTaskPracticeData>(task));
    group->SortTasks();
}

Routine ServerStudyGroupManager::RemoveTeacherTaskPractice(std::string groupId, std::string uniqueId) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    // The result stays Failed, as Begin has set it.
    if (uniqueId.empty()) co_return;  // the path would be that of all tasks
    const StoreChanges removal{{"taskPractice/" + uniqueId, std::nullopt}};
    co_await WriteTo(groupId, removal);
    const GroupPtr group = GetGroupData(groupId);
    if (!IsDone() || !group) co_return;
    // If the task isn't in the list, the search gives null and nothing is erased.
    std::erase(group->practiceTasks, group->GetPracticeTask(uniqueId));
    RemoveSavedTeacherTaskPracticeWithId(groupId, uniqueId);
}

// ---- A student's runs

// A list that was read while runs still waited lacks them.
void ServerStudyGroupManager::ActivateStudentPracticeRunResults(StudentPracticeRun run) {
    const PracticeTaskPtr task = GetPracticeTask(run.groupId, run.taskUniqueId);
    for (const UnsentTaskResult& waiting : UnsentResults.All()) {
        if (!task || waiting.taskUniqueId != run.taskUniqueId || waiting.groupId != run.groupId) continue;
        // PlayerId and not MyId, as this must also work once the line has gone. Waiting runs below
        // the current number can't raise it and are skipped.
        if (waiting.playerId != PlayerId() || waiting.run < run.runNumber) continue;
        // The number after the waiting run, but at most the required one. With three runs
        // required, waiting runs 1 and 2 raise it from 1 to 2 and then to 3; a waiting run 3 gives
        // min(3, 2) + 1 and leaves it at 3.
        run.runNumber = std::min(waiting.run, task->RunsRequired() - 1) + 1;
    }
    m_StudentPracticeRunResults = std::move(run);
}

void ServerStudyGroupManager::PushStudentResultsTaskPractice() {
    const StudentPracticeRun& run = m_StudentPracticeRunResults;
    // No run of a task has been activated, so there is nothing to report.
    if (run.taskUniqueId.empty()) return;
    const auto timer = PuzzleLevelTimer::Instance();
    const PracticeTaskPtr task = GetPracticeTask(run.groupId, run.taskUniqueId);
    const int known = task ? task->GetStudentRunCount(PlayerId()) : 0;  // another device may have brought some since it was begun
    std::vector<UnsentTaskResult> results = UnsentResults.All();
    results.push_back({.uniqueId = RandomCodeManager::Instance()->GetRandomStudentResultId(),
                       .playerId = PlayerId(),
                       .groupId = run.groupId,
                       .taskUniqueId = run.taskUniqueId,
                       .practiceRunId = PracticeModeManager::Instance()->CurrentPracticeRunId(),
                       .run = std::max(run.runNumber, known + 1),
                       .mistakes = GameController::Instance()->currentMistakes,
                       .playTime = timer ? timer->MyLevelTime() : 0});
    // Written to the device before anything is sent, so the result outlasts a lost connection.
    UnsentResults.Write(results);
    ListResult(results.back());  // the student has played it, however the line is
    // Not awaited. If the sending fails, the result stays in the list for the next CatchUp or
    // LoadStudyGroupData.
    CatchUp();
}

Routine ServerStudyGroupManager::SendWhatWaits() {
    // A copy, because the stored list can shrink in this loop and grow while a write is awaited.
    const std::vector<UnsentTaskResult> results = UnsentResults.All();
    for (const UnsentTaskResult& result : results) {
        if (result.playerId != MyId()) continue;
        co_await WriteTo(result.groupId, ResultChanges(result));
        // One that the backend can't take now waits on, and holds up no other.
        if (LastResult() == Failed && LastOutcome() == Outcome::Failed) continue;
        // Any other Failed ends the round, and what hasn't been sent stays in the list.
        if (LastResult() == Failed) co_return;

        // A refused one has arrived before, or its task or its group is gone.
        UnsentResults.Remove([&](const UnsentTaskResult& each) { return each.uniqueId == result.uniqueId; });
        // The group may have been read anew since the run was played, and that record can lack it.
        if (IsDone()) ListResult(result);
        // The tasks went with the group, so songs saved for them move to the student's library.
        if (LastResult() == GroupGone) KeepSongsOfGoneTasks(result.groupId);
    }
}
