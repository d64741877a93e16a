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

// A saved task of its name makes room, with which the teacher may have gone on since the library took it in.
inline RoutineHandle To(const std::string& groupId, const MusicCollaborationData& task) {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    const CollaborationPtr saved = groups.GetSavedCollaboration(groupId, task.name);
    if (saved && !IsSameTask(*saved, task)) groups.KeepDisplacedSong(*saved);
    return groups.CreateCollaboration(groupId, task);
}
inline RoutineHandle To(const std::string& groupId, const TeacherTaskPracticeData& task) {
    return ServerStudyGroupManager::Instance()->CreateTeacherTaskPractice(groupId, task);
}
inline RoutineHandle To(const std::string& groupId, const TeacherTaskCompleteSongData& task) {
    return ServerStudyGroupManager::Instance()->CreateTeacherTaskCompleteSong(groupId, task.songId, task.description);
}
}  // namespace TaskHandOut
