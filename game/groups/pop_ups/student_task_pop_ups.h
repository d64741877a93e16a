#pragma once

#include "game/groups/data/teacher_task_practice_data.h"
#include "game/groups/pop_ups/group_pop_up.h"

class TaskDescription;

// Shows a student what the teacher has written about a task, and a button to play it.
class StudentTaskPopUp : public GroupPopUp {
public:
    Ref<Text> textName;
    Ref<TaskDescription> textDescription;

protected:
    void ShowTask(const std::string& name, const std::string& description);
};

class AccessStudyGroupTaskPracticePopUp : public SingletonComponent<AccessStudyGroupTaskPracticePopUp, StudentTaskPopUp> {
public:
    void ShowPopUp(const TeacherTaskPracticeData& taskData, int runNumber);
    void OnPlay();

private:
    Routine Play();

    TeacherTaskPracticeData m_Task;
    int m_RunNumber = 0;
    RoutineHandle m_Playing;
};

class AccessStudyGroupTaskCompleteSongPopUp : public SingletonComponent<AccessStudyGroupTaskCompleteSongPopUp, StudentTaskPopUp> {
public:
    // The hub's next arrival opens that group's song tasks again, and clears the flag.
    bool isReturnToTaskList = false;
    std::string previousGroupId;

    void ShowPopUp(int songId, const std::string& taskName, const std::string& taskDescription);
    void OnPlay();
    int SongId() const { return m_SongId; }

private:
    int m_SongId = 0;
};
