#pragma once

#include "engine/objects/component.h"
#include "game/groups/screen/group_page.h"
#include "game/groups/screen/open_group.h"

class ServerStudyGroupManager;
class UserGroupsScreen;

// The base of each family of pages. Its routines end when the screen closes; what the manager has begun for them goes on.
class GroupPages : public Component {
public:
    static bool IsTeacher();
    static ServerStudyGroupManager& Groups();
    static void StopPreview();

    // A page of the open group's tasks as they are known, renewed in its place once what was handed out and played since has
    // arrived. Nobody waits for that. A list that is still empty then is looked for anew.
    void OpenTasks(const std::function<void()>& show, const std::function<void()>& search = {});
    Routine RenewIfOld();  // the same for what shows, or the list of groups, where that was loaded some minutes ago

protected:
    // Something to be removed, after a question.
    struct Removal {
        std::string question;
        std::function<RoutineHandle()> job;  // the manager's
        std::function<void()> onDevice;      // or this, for what the backend doesn't hold
        std::function<void()> showAgain;
    };

    UserGroupsScreen& Screen() const;
    const OpenGroup& Group() const;
    static std::string MyId();
    void Show(GroupPage page) const;

    // ---- Parts of pages
    static std::string Title(std::string_view name);
    static std::vector<GroupOption> Difficulties(ESongDifficulty chosen, const std::function<void(ESongDifficulty)>& show);
    // With the headings at that place of the texts, the first of which stands over the names.
    static void SetColumns(GroupPage& page, std::string_view place, std::vector<GroupColumn> columns);
    static GroupPage RunsPage(GroupRows runs);
    GroupPage TaskListPage(std::string_view title, std::function<void()> showAgain);
    void AskForStudents(GroupPage& page) const;  // while it is empty

    // ---- With the backend, behind the connecting overlay
    // With the students' statistics; one that is gone is left.
    Routine LoadGroup(std::string groupId, std::function<void()> show, bool isForTasks = false);
    // By its button, and by what is loaded while it shows. A task list shows a student only the own progress.
    void SetRenewal(GroupPage& page, std::function<void()> showAgain, bool isForTasks = false);
    Routine Remove(Removal removal);
    static void ShowNotLoaded();
    bool LeaveIfGone(const std::string& groupId);

private:
    Routine ReadGroup(std::string groupId, bool isForTasks, bool* isFresh);
    Routine RenewTasks(std::function<void()> search);
    Routine RenewList();
    bool IsInUse() const;
    Routine ReadStatisticsAhead();
};
