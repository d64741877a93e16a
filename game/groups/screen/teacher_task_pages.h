#pragma once

#include "game/groups/data/user_group_base_data.h"
#include "game/groups/screen/group_pages.h"

// A group's tasks as its teacher sees them, handed out or only saved on the device, and the choice of a song for a new one.
class TeacherTaskPages : public GroupPages {
public:
    void ShowStudyGroupTeacherTasksCompleteSong(ESongDifficulty difficulty);
    void ShowStudyGroupTeacherTasksPractice(ESongDifficulty difficulty);
    void ShowStudyGroupTeacherTasksComposer();

private:
    struct TaskActions {
        std::optional<int> rate;  // per cent of the students who have finished; none for a saved task
        std::function<void()> open;
        Removal removal;
    };

    GroupPage ListPage(std::string_view title, std::function<void()> showAgain);
    GroupRow TaskRow(GroupRow row, TaskActions actions);
    template <class Task>
    void GoOnWith(const std::vector<std::shared_ptr<Task>>& saved, auto key, const auto& id, auto open);
    GroupRow RowOf(const SongTaskPtr& task, bool isHandedOut);
    GroupRow RowOf(const PracticeTaskPtr& task, bool isHandedOut);
    GroupRow RowOf(const CollaborationPtr& task, bool isHandedOut);
    int StudentsWhoHandedIn(const std::string& composeTask) const;
    int ShareOf(int students) const;  // per cent of the group
    void SongTaskSelectionGenre(EWorldType genre);
};
