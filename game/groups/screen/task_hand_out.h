#pragma once

#include "game/groups/data/server_study_group_manager.h"

// The same two questions for each kind of task, so that the library and the templates need not tell them apart.
namespace TaskHandOut {
inline bool IsIn(const std::string& groupId, const MusicCollaborationData& task) {
    return ServerStudyGroupManager::Instance()->IsCollaborationExistWithName(groupId, task.name);
}
inline bool IsIn(const std::string& groupId, const TeacherTaskPracticeData& task) {
    return ServerStudyGroupManager::Instance()->IsSubmittedTeacherTaskPracticeWithName(groupId, task.name);
}
inline bool IsIn(const std::string& groupId, const TeacherTaskCompleteSongData& task) {
    return ServerStudyGroupManager::Instance()->IsSubmittedTeacherTaskCompleteSong(groupId, task.songId);
}

inline RoutineHandle To(const std::string& groupId, const MusicCollaborationData& task) {
    return ServerStudyGroupManager::Instance()->CreateCollaboration(groupId, task);
}
inline RoutineHandle To(const std::string& groupId, const TeacherTaskPracticeData& task) {
    return ServerStudyGroupManager::Instance()->CreateTeacherTaskPractice(groupId, task);
}
inline RoutineHandle To(const std::string& groupId, const TeacherTaskCompleteSongData& task) {
    return ServerStudyGroupManager::Instance()->CreateTeacherTaskCompleteSong(groupId, task.songId, task.description);
}
}  // namespace TaskHandOut
