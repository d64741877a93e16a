#pragma once

#include <algorithm>

#include "engine/time/date_time.h"
#include "game/groups/data/music_collaboration_data.h"
#include "game/groups/data/teacher_task_complete_song_data.h"
#include "game/groups/data/teacher_task_practice_data.h"

// A study group, as far as this player may see it: a student sees neither the classmates' copies nor their results.
class UserGroupBaseData {
public:
    std::string groupId;  // the code by which students join
    std::string ownerId, name, description;
    DateTime loadedAt = Clock::UtcNow();
    std::vector<SongTaskPtr> songTasks;          // newest first
    std::vector<PracticeTaskPtr> practiceTasks;  // newest first

    void Load(Json groupNode);  // passes over whatever can't be read
    void SortTasks();

    const std::vector<std::string>& Members() const { return m_Members; }
    bool IsMember(std::string_view playerId) const;
    void AddMember(std::string playerId);
    void RemoveMember(std::string_view playerId);

    const std::vector<CollaborationPtr>& Collaborations() const { return m_Collaborations; }  // all copies of all tasks
    CollaborationPtr GetCollaborationWithId(std::string_view uniqueId) const;
    CollaborationPtr GetCollaborationWithName(std::string_view taskName) const;  // the teacher's copy, else the first
    CollaborationPtr GetCollaborationOfMember(std::string_view taskName, std::string_view memberId) const;
    bool IsCollaborationWithId(std::string_view uniqueId) const { return GetCollaborationWithId(uniqueId) != nullptr; }
    bool IsCollaborationWithName(std::string_view taskName) const { return GetCollaborationWithName(taskName) != nullptr; }
    bool IsCollaborationWithMemberId(std::string_view taskName, std::string_view memberId) const;
    void AddCollaboration(MusicCollaborationData copy);   // or replaces the one with its id
    void RemoveCollaboration(std::string_view taskName);  // every copy of the task

    PracticeTaskPtr GetPracticeTask(std::string_view uniqueId) const;

private:
    void LoadSongTasks(Json times, Json infos);
    void LoadPracticeTask(std::string_view uniqueId, Json taskNode);

    std::vector<std::string> m_Members;
    std::vector<CollaborationPtr> m_Collaborations;
};

using GroupPtr = std::shared_ptr<UserGroupBaseData>;

template <class Task>
void SortNewestFirst(std::vector<std::shared_ptr<Task>>& tasks) {
    std::ranges::stable_sort(tasks, [](const auto& a, const auto& b) { return a->CompareTo(*b) < 0; });
}
