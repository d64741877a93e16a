#pragma once

#include "game/backend/data/server_database_action_manager.h"
#include "game/groups/data/user_group_base_data.h"

// How the last job has ended.
enum class EGroupResult {
    Done,
    Failed,     // no line, or no answer
    Refused,    // by the backend, as a name with a banned word is
    NameTaken,  // the group has this task already; another group has this name; the player is a member already
    GroupGone,  // deleted, or the player is no member any more; no group has this code
    TaskGone,
};

// The groups that the player owns or belongs to, their compose tasks, and the tasks that wait on the device. The one instance
// is ServerStudyGroupManager::Instance().
//
// Each Routine here is a job: it waits for its turn, holds IsOccupied, makes its change with one write that the backend takes
// whole or not at all, and leaves the loaded groups as they were unless that write was taken.
//     co_await groups.DeleteGroup(id);             // or call it, and wait with WhileOccupiedOrBusy
//     if (!groups.ReturnBoolean()) …               // LastResult() tells why
class ServerGroupManager : public ServerDatabaseActionManager {
public:
    static std::string SanitizeServerPath(std::string_view name);  // the key of a name; empty where it gives none

    // Once for each player, until it has worked; again after RestartDatabaseRead. Each call sends what waits on the device.
    void ReadDatabase() override;
    EGroupResult LastResult() const { return m_LastResult; }

    // ---- Groups. Those whose code the player has only typed are among them: ask for the owner or the members.
    const std::vector<GroupPtr>& BaseGroups() const;
    GroupPtr GetGroupData(std::string_view groupId) const;
    GroupPtr GetGroupByName(std::string_view groupName) const;
    bool IsGroupIdExist(std::string_view groupId) const { return GetGroupData(groupId) != nullptr; }
    bool IsExistGroupMemberInGroupId(std::string_view groupId, std::string_view playerId) const;

    Routine CreateGroup(std::string groupName, std::string groupDescription);
    Routine JoinGroup(std::string groupId);
    Routine DeleteGroup(std::string groupId);
    Routine RemoveFromGroup(std::string groupId, std::string playerId);
    // Puts a new record in the place of the loaded one, so ask GetGroupData again. A student who was removed loses the group;
    // one who lacks a copy of a compose task gets it.
    Routine LoadStudyGroupData(std::string groupId);
    Routine CheckStudyGroupExist(std::string groupId);  // drops it where it is gone, and only then

    // ---- Compose tasks
    std::vector<CollaborationPtr> GetGroupCollaborations(std::string_view groupId) const;
    CollaborationPtr GetGroupCollaboration(std::string_view groupId, std::string_view uniqueId) const;
    bool IsCollaborationExistWithName(std::string_view groupId, std::string_view name) const;
    // The copies of those who are members still.
    int GetCreatedCollaborationCount(std::string_view groupId, std::string_view name, EMusicCollaborationType type) const;

    // Hands out a new task, one of the library or a template: a copy for the teacher and one for each member of this moment.
    Routine CreateCollaboration(std::string groupId, MusicCollaborationData task);
    Routine ModifyCollaborationTracks(std::string groupId, MusicCollaborationData copy);  // a student hands the song in
    Routine RemoveServerCollaboration(std::string groupId, std::string name);             // every copy, and the device's

    // ---- What waits on the device: a teacher's tasks that aren't handed out, a student's song that isn't handed in
    std::vector<CollaborationPtr> GetSavedCollaborations(std::string_view groupId) const;
    // None where there is none. Ask as it is opened: another device may have gone on with it while its row showed.
    CollaborationPtr GetSavedCollaboration(std::string_view groupId, std::string_view name) const;
    void AddSavedCollaboration(const MusicCollaborationData& copy);  // or replaces it
    void RemoveSavedCollaboration(std::string_view groupId, std::string_view name, std::string_view collaborationType);
    // A student's, who finds them in the library from then on. Only where this group, or without one all, has just been read:
    // later there may be one for a task that it didn't have yet. Nor while a task is open: the child may still go on with it.
    void KeepSongsOfGoneTasks(std::string_view groupId = {});
    static void KeepDisplacedSong(const MusicCollaborationData& copy);  // in the library, where another version takes its place

    // The teacher's copy of a task that was handed out: the loaded group's, else the one that the device has kept.
    CollaborationPtr GetCreatedCollaboration(std::string_view groupId, std::string_view name,
                                             std::string_view collaborationType) const;

    std::vector<SongTaskPtr> GetSavedTeacherTaskCompleteSong(std::string_view groupId) const;
    void AddSavedTeacherTaskCompleteSong(const TeacherTaskCompleteSongData& task);
    void RemoveSavedTeacherTaskCompleteSong(std::string_view groupId, int songId);

    std::vector<PracticeTaskPtr> GetSavedTeacherTaskPractice(std::string_view groupId) const;
    void AddSavedTeacherTaskPractice(const TeacherTaskPracticeData& task);
    void RemoveSavedTeacherTaskPracticeWithId(std::string_view groupId, std::string_view uniqueId);

protected:
    void OnReadDatabaseSuccess() override;
    void OnReadDatabaseFailure() override;
    virtual Routine SendWhatWaits();  // before a group is read again
    virtual void ForgetPlayer();      // another has signed in

    static std::string MyId();
    const std::string& PlayerId() const { return m_PlayerId; }  // whose groups are loaded, also once the line has gone
    Routine Begin();                                            // of every job: waits for its turn
    Routine CatchUp();                                          // SendWhatWaits as a job
    // Refused where another group has the name by now.
    Routine Write(GroupPtr group, StoreChanges changes);
    Routine WriteTo(std::string groupId, StoreChanges changes);  // and finds out whether a refusal means that the group is gone
    Routine Reload(std::string groupId);                         // Done only where the group is loaded afterwards
    void End(EGroupResult result);
    void EndWith(Outcome outcome);
    void EndWithoutGroup();
    bool IsDone() const { return m_LastResult == EGroupResult::Done; }

private:
    void FollowPlayer();
    Routine ReadGroup(std::string groupKey);
    Routine ExplainRefusal(std::string groupId);  // GroupGone where that is its reason
    Routine EndAtTakenName(std::string groupName);
    Routine WriteCopies(GroupPtr group, std::vector<MusicCollaborationData> copies);
    Routine CreateValidGroupId(std::string* code);
    Routine RefreshStudyGroupComposerTaskMembers(GroupPtr group);
    void Keep(std::string_view groupKey, const GroupPtr& group);
    void AddCreatedCollaboration(const MusicCollaborationData& copy);
    void RemoveCreatedCollaboration(std::string_view groupId, std::string_view name, std::string_view collaborationType);
    void RemoveCreatedCollaborations(std::string_view groupId);

    std::vector<GroupPtr> m_BaseGroups;
    std::string m_PlayerId;  // whose they are
    EGroupResult m_LastResult = EGroupResult::Done;
};
