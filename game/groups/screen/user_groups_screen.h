#pragma once

#include "engine/objects/component.h"
#include "game/groups/screen/open_group.h"

class GroupPageView;
struct WayBack;
enum class ESongDifficulty;

// The study groups' screen in the hub: its frame, and the ways to its pages, which are components beside it.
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

    Asset<Template> page;                        // made when the screen is first opened
    float onlineToOfflineCheckDuration = 0.25f;  // seconds

    void Open(bool isShowWelcomeScreen = false);
    void Close(bool isOpenHubScreen = true);
    void ForceClosePopUps();  // all with which groups and tasks are made, edited, joined or opened
    bool IsOpen() const { return m_IsOpen; }
    bool IsInGroup() const { return m_IsOpen && (m_CurrentScreen == EScreens::Group || m_CurrentScreen == EScreens::Member); }

    void ShowScreen(EScreens screen);
    void OnCategory(ECategory category);
    void OnReloadCategory() { OnCategory(m_CurrentCategory); }
    void OnButtonExit();
    GroupPageView& View();

    // ---- The open group. Re-entering shows what is loaded; offline it is refused, with the welcome page and a prompt.
    bool OnReopenGroup() { return OnReopenGroup(m_Group.id, m_Group.name); }
    bool OnReopenGroup(std::string groupId, std::string groupName);
    const OpenGroup& Group() const { return m_Group; }
    const std::string& CurrentGroupId() const { return m_Group.id; }
    int GetCurrentGroupMemberCount() const;                     // by now: also those who have joined since it was opened
    void SetGroup(std::string groupId, std::string groupName);  // with the students whose statistics are loaded

    // ---- Its lists of tasks; without a difficulty, at the one last chosen
    void OnTaskTypeSelectedSong(std::optional<ESongDifficulty> difficulty = {});
    void OnTaskTypeSelectedPractice(std::optional<ESongDifficulty> difficulty = {});
    void OnTaskTypeSelectedComposer();
    void OnButtonShowTeacherTemplates();           // those to compose
    static ESongDifficulty& PracticeDifficulty();  // the templates share it

    // ---- Each opens the screen where the player left it
    void BackFromStudentTaskCompleteSong(const std::string& groupId);
    void BackFromStudentTaskPractice(const std::string& groupId);
    void BackFromTeacherCollaborationStudentResultComposer(const WayBack& way);
    void BackFromTeacherTaskPracticeScreen();

    // ---- Why the practice options or the composer are open
    bool IsTeacherPracticePreview() const;
    static bool IsTeacherTemplatePreview();
    static void SetTeacherTemplatePreview(bool isPreview);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void RenewIfOld();
    void UpdateCategories();
    void ShowGroupTasksMain();
    void OpenTasks(void (UserGroupsScreen::*select)(std::optional<ESongDifficulty>), ESongDifficulty last);
    bool IsGroupGone() const;
    bool ReturnTo(const std::string& groupId);

    Ref<GroupPageView> m_View;
    OpenGroup m_Group;
    EScreens m_CurrentScreen = EScreens::WelcomeScreen;
    ECategory m_CurrentCategory = ECategory::GroupTasks;
    float m_OnlineToOfflineCheckTimer = 0;
    bool m_IsOpen = false;
};
