#pragma once

#include "game/groups/screen/group_pages.h"
#include "game/groups/screen/group_statistics.h"

// What one student has played: for the teacher, and for that student.
class StudentStatsPages : public GroupPages {
public:
    static GroupCell FinishedSongs(const std::string& playerId);
    static GroupCell FinishedRuns(const std::string& playerId);

    void SetStudent(GroupStudent student) { m_Student = std::move(student); }
    void OnOpenStudent(const GroupStudent& student);
    GroupRows SummaryRows();  // one that leads to the songs, one to the practice

    void ShowMemberDashboard();
    void ShowStudentSongsListContent(ESongDifficulty difficulty);
    void ShowStudentPracticeMain();
    void ShowStudentComposer();

private:
    GroupPage StudentPage(std::string_view ownTitle);
    void ShowStudentPracticeThemeDifficultyList(ELevelType theme, ESongDifficulty difficulty);
    void ShowStudentPracticeRunsList(std::string title, const GroupStatistics::Runs& runs, std::function<void()> onBack);

    GroupStudent m_Student;
};
