#pragma once

#include "game/groups/data/teacher_task_practice_data.h"
#include "game/groups/screen/group_pages.h"

// A group's tasks as a student sees them, each with the student's own progress.
class StudentTaskPages : public GroupPages {
public:
    void ShowStudyGroupStudentTasksCompleteSong(ESongDifficulty difficulty);
    void ShowStudyGroupStudentTasksPractice(ESongDifficulty difficulty);
    void ShowStudyGroupStudentTasksComposer();

private:
    void ShowStudyGroupStudentPracticeTaskResults(const TeacherTaskPracticeData& task);
};
