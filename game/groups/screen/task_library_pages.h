#pragma once

#include "game/groups/screen/hand_out_pages.h"

// Every task that a teacher has made, and the choice of the groups that get one of them.
class TaskLibraryPages : public HandOutPages {
public:
    Routine OpenTeacherTaskPool();  // reads the library first, the first time

private:
    void ShowTeacherTaskPool();
    template <class Task>
    void AddSection(GroupRows& rows, std::string_view heading, const std::vector<std::shared_ptr<Task>>& tasks);
    template <class Task>
    void ShowAssignment(const std::shared_ptr<Task>& task);
};
