#pragma once

#include "game/groups/rows/group_row.h"

class MusicCollaborationData;
class TeacherTaskCompleteSongData;
class TeacherTaskPracticeData;

// How a song, a task, a student or a run begins its row, on whichever page. The page adds its own cells and buttons.
namespace TaskRows {
GroupRow Song(int songId);
GroupRow Of(const TeacherTaskCompleteSongData& task);
GroupRow Of(const TeacherTaskPracticeData& task);
GroupRow Of(const MusicCollaborationData& task);
GroupRow Student(std::string name);
GroupRow Run(int number, int mistakes, float playTime);
GroupRows RunsOf(const TeacherTaskPracticeData& task, std::string_view playerId);  // by their numbers

GroupRow With(GroupRow row, std::vector<GroupCell> cells, GroupActions actions = {});
}  // namespace TaskRows
