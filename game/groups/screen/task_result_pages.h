#pragma once

#include "game/groups/data/user_group_base_data.h"
#include "game/groups/screen/group_pages.h"

// How each student is doing with one task. A task that is gone by now leads back to its list.
class TaskResultPages : public GroupPages {
public:
    void ShowStudyGroupTaskResultsCompleteSong(int songId);
    void ShowStudyGroupTaskResultsPractice(const std::string& taskId);
    void ShowTeacherCollaborationStudentResults(const std::string& name, const std::string& description);

    // While the practice screen shows a task's exercise; its end answers what shows the page again, or nothing.
    bool IsPracticePreview() const { return static_cast<bool>(m_AfterPreview); }
    std::function<void()> EndPracticePreview() { return std::exchange(m_AfterPreview, nullptr); }

private:
    GroupPage ResultsPage(std::string_view title, GroupPage::Headline headline, std::function<void()> onBack) const;
    void ShowStudyGroupTeacherPracticeTaskResults(const std::string& taskId, const GroupStudent& student);
    GroupAction PracticePreview(const PracticeTaskPtr& task, std::function<void()> showAgain);
    GroupPage ComposePage();
    Routine Listen(CollaborationPtr copy);
    // Opens a student's copy; without an id the task itself.
    void TeacherCollaborationStudentResultComposer(const std::string& uniqueId, float position);

    std::function<void()> m_AfterPreview;
    std::string m_ComposeName, m_ComposeDescription;
};
