#pragma once

#include "game/groups/data/server_group_manager.h"

// Adds the song and practice tasks of the groups, the teacher's own library of tasks, and the templates that all share.
class ServerStudyGroupManager : public SingletonComponent<ServerStudyGroupManager, ServerGroupManager> {
public:
    struct StudentPracticeRun {
        int runNumber = 0;
        std::string groupId, taskUniqueId;
    };

    std::string teacherTemplateNameAppend = " *";
    bool isStressTestStudentLoad = false;
    int stressTestStudentLoadCount = 60;

    static bool IsNeeded();  // by a teacher, a student, or a pupil of whom a shared device doesn't know which

    // ---- Song tasks, newest first
    std::vector<SongTaskPtr> GetTeacherTaskCompleteSongData(std::string_view groupId) const;
    std::vector<int> GetTeacherTaskCompleteSongIDs(std::string_view groupId) const;
    bool IsSubmittedTeacherTaskCompleteSong(std::string_view groupId, int songId) const;
    Routine CreateTeacherTaskCompleteSong(std::string groupId, int songId, std::string description);
    Routine RemoveTeacherTaskCompleteSong(std::string groupId, int songId);

    // ---- Practice tasks, newest first
    static TeacherTaskPracticeData CreatePracticeTaskData(int requiredRuns);  // of what is chosen in practice now
    std::vector<PracticeTaskPtr> GetSubmittedTeacherTaskPractice(std::string_view groupId) const;
    PracticeTaskPtr GetPracticeTask(std::string_view groupId, std::string_view uniqueId) const;  // none once it is gone
    bool IsSubmittedTeacherTaskPracticeWithName(std::string_view groupId, std::string_view taskName) const;
    // Hands out a new task, a saved one, one of the library or a template.
    Routine CreateTeacherTaskPractice(std::string groupId, TeacherTaskPracticeData task);
    Routine RemoveTeacherTaskPractice(std::string groupId, std::string uniqueId);

    // ---- A student's run. Its result waits in the save until the backend has it.
    void ActivateStudentPracticeRunResults(StudentPracticeRun run);  // numbered behind those that wait
    const StudentPracticeRun& StudentPracticeRunResults() const { return m_StudentPracticeRunResults; }
    void PushStudentResultsTaskPractice();  // of the run that has just ended

    // ---- The library, by name. Saving replaces only what came from the same group, and does nothing for others than teachers.
    bool ReadMyTeacherTasks();  // true where it has begun a job; false offline and once it is read
    const std::vector<CollaborationPtr>& GetMyTeacherTasksCompose() const { return m_Library.compose; }
    const std::vector<PracticeTaskPtr>& GetMyTeacherTasksPractice() const { return m_Library.practice; }
    const std::vector<SongTaskPtr>& GetMyTeacherTasksCompleteSong() const { return m_Library.songs; }
    Routine SaveMyTeacherTaskCompose(MusicCollaborationData myData);
    Routine SaveMyTeacherTaskPractice(TeacherTaskPracticeData myData);
    Routine SaveMyTeacherTaskCompleteSong(TeacherTaskCompleteSongData myData);

    // ---- Templates. A load that fails leaves its list empty.
    Routine LoadTeacherTemplateComposer();
    Routine LoadTeacherTemplatePractice();
    bool IsLoadedTeacherTemplates() const { return m_IsLoadedTeacherTemplateCollaboration && m_IsLoadedTeacherTemplatePractice; }
    const std::vector<CollaborationPtr>& TeacherTemplatesCollaboration() const { return m_Templates.compose; }
    const std::vector<PracticeTaskPtr>& TeacherTemplatesPractice() const { return m_Templates.practice; }
    Routine IsExistTeacherTemplateComposer(std::string name);  // answers in ReturnBoolean
    Routine IsExistTeacherTemplatePractice(std::string name);
    // These two need an administrator's account, and store the name with teacherTemplateNameAppend behind it.
    Routine CreateTeacherTemplateComposer(MusicCollaborationData templateData);
    Routine CreateTeacherTemplatePractice(TeacherTaskPracticeData templateData);

protected:
    void OnReadDatabaseSuccess() override;
    Routine SendWhatWaits() override;
    void ForgetPlayer() override;

private:
    struct Tasks {
        std::vector<CollaborationPtr> compose;
        std::vector<PracticeTaskPtr> practice;
        std::vector<SongTaskPtr> songs;
    };

    Routine WritePracticeTask(GroupPtr group, TeacherTaskPracticeData task);
    Routine OnReadMyTeacherTasks();
    Routine ReadLibrary();
    template <class Task>
    Routine SaveInLibrary(std::vector<std::shared_ptr<Task>>* list, std::string kind, Task task);
    template <class Task>
    Routine LoadTemplates(std::vector<std::shared_ptr<Task>>* list, std::string kind, bool* isLoaded);
    template <class Task>
    Routine CreateTemplate(std::vector<std::shared_ptr<Task>>* list, std::string kind, Task task);
    Routine FindTemplate(std::string kind, std::string name);

    StudentPracticeRun m_StudentPracticeRunResults;
    Tasks m_Library, m_Templates;
    bool m_IsRoleChecked = false;  // against the groups that this player owns
    bool m_IsLibraryRead = false, m_IsLoadedTeacherTemplateCollaboration = false, m_IsLoadedTeacherTemplatePractice = false;
};
