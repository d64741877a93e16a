#pragma once

#include "engine/objects/component.h"
#include "game/types/group_types.h"

enum class ESongDifficulty;

// The study groups' screen in the hub: its frame, and the ways to its pages.
class UserGroupsScreen : public SingletonComponent<UserGroupsScreen> {
public:
    enum class EScreens { WelcomeScreen, MainScreen, Group, Member };
    enum class ECategory {
        GroupDashboard,
        GroupMembers,
        GroupTasks,
        StudentDashboard,
        StudentSongs,
        StudentPractice,
        StudentComposer,
        StudentTasks,
        TeacherStudyGroups,
        TeacherMyTasks
    };
    struct PreviousGroupData {
        std::string groupId, groupName;
    };

    void Open(bool isShowWelcomeScreen = false);
    void Close(bool isOpenHubScreen = true);
    void ForceClosePopUps();  // all with which groups and tasks are made, edited, joined or opened
    bool IsOpen() const { return m_IsOpen; }
    bool IsInitialized() const { return true; }

    void ShowScreen(EScreens screen);
    void OnCategory(ECategory category);
    void OnReloadCategory();

    // ---- The open group. Re-entering shows what is loaded; offline it is refused, with the welcome page and a prompt.
    bool OnReopenGroup();
    bool OnReopenGroup(const std::string& groupId, const std::string& groupName, int memberCount);
    const std::string& CurrentGroupId() const { return m_Group.groupId; }
    const std::string& CurrentGroupName() const { return m_Group.groupName; }
    int GetCurrentGroupMemberCount() const;

    // ---- Its lists of tasks; without a difficulty, at the one last chosen
    void OnTaskTypeSelectedSong(std::optional<ESongDifficulty> difficulty = {});
    void OnTaskTypeSelectedPractice(std::optional<ESongDifficulty> difficulty = {});
    void OnTaskTypeSelectedComposer();

    // ---- Each opens the screen where the player left it
    void BackFromStudentTaskCompleteSong(const std::string& groupId);
    void BackFromStudentTaskPractice(const std::string& groupId);
    void BackFromTeacherCollaborationStudentResultComposer(const std::string& groupId, const std::string& uniqueId);
    void BackFromTeacherCollaborationStudentResultComposer(const std::string& groupId, const std::string& name,
                                                           const std::string& description, EMusicCollaborationType type);
    void BackFromTeacherTaskPracticeScreen();

    // ---- Why the practice options or the composer are open
    bool IsTeacherPracticePreview() const;
    bool IsTeacherTemplates() const;
    static bool IsTeacherTemplatePreview();
    static void SetTeacherTemplatePreview(bool isPreview);

private:
    PreviousGroupData m_Group;
    bool m_IsOpen = false;
};
