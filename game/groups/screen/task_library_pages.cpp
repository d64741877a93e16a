/*
 * Lists the tasks that a teacher has made, in three sections, and offers a chosen one to the
 * teacher's groups. OpenTeacherTaskPool loads the library and shows it; a row's Assign button
 * leads to ShowAssignment, which makes one offer for each group. The templates serve all three
 * kinds of task, because the overloads in TaskHandOut choose the right call by the task's type.
 */
#include "game/groups/screen/task_library_pages.h"

#include "game/groups/pop_ups/group_pop_up.h"
#include "game/groups/rows/row_texts.h"
#include "game/groups/rows/task_rows.h"
#include "game/groups/screen/my_groups_pages.h"
#include "game/groups/screen/task_hand_out.h"

COMPONENT(TaskLibraryPages, HandOutPages)

Routine TaskLibraryPages::OpenTeacherTaskPool() {
    // Lives until the routine ends, and so covers both waits.
    const GroupPopUp::Waiting waiting;
    co_await Groups().WhileOccupiedOrBusy();
    // The first wait lets earlier work finish, the second the reading started here. LastResult
    // counts only if a reading was started, as it would otherwise tell of something else.
    const bool isRead = Groups().ReadMyTeacherTasks();
    co_await Groups().WhileOccupiedOrBusy();
    ShowTeacherTaskPool();
    if (isRead && Groups().LastResult() != EGroupResult::Done) {
        ShowNotLoaded();
    }
}

void TaskLibraryPages::ShowTeacherTaskPool() {
    GroupPage page{.title = Title("Main")};
    AddSection(page.rows, "Compose", Groups().GetMyTeacherTasksCompose());
    AddSection(page.rows, "Practice", Groups().GetMyTeacherTasksPractice());
    AddSection(page.rows, "CompleteSong", Groups().GetMyTeacherTasksCompleteSong());
    Show(std::move(page));
}

template <class Task>
void TaskLibraryPages::AddSection(GroupRows& rows, std::string_view heading, const std::vector<std::shared_ptr<Task>>& tasks) {
    rows.push_back({.kind = GroupRow::EKind::Heading, .name = RowTexts::OfScreen(Join("Library Headings/", heading))});
    // An empty section keeps its heading and gets one row with a hint.
    if (tasks.empty())
        rows.push_back({.name = RowTexts::OfScreen("Library Empty Row"), .detail = RowTexts::OfScreen("Library Empty Hint")});
    for (const std::shared_ptr<Task>& task : tasks) {
        rows.push_back(TaskRows::With(TaskRows::Of(*task), {}, {{EGroupAction::Assign, [this, task] { ShowAssignment(task); }}}));
    }
}

template <class Task>
void TaskLibraryPages::ShowAssignment(const std::shared_ptr<Task>& task) {
    // A single space counts as no description, just like an empty text.
    const bool isDescribed = !task->description.empty() && task->description != " ";
    GroupPage page{
        .title = Title("Assign"),
        .onBack = [this] { ShowTeacherTaskPool(); },
        .headline = GroupPage::Headline{TaskRows::Of(*task).name,
                                        isDescribed ? task->description : RowTexts::OfScreen("Assignment Without Description")},
        .whileEmpty = RowTexts::OfScreen("textGroupListEmptyTeacher")};
    std::vector<Offer> offers;
    for (const GroupPtr& group : MyGroupsPages::GetMyGroupsData()) {
        // Both functions hold the task and a copy of the group's id, so they outlast this loop.
        // Whether the group has the task is a question and not a stored answer, so it can be asked
        // again after handing out.
        offers.push_back({.row = {.picture = "Group", .name = group->name},
                          .isHandedOut = [task, id = group->groupId] { return TaskHandOut::IsIn(id, *task); },
                          .handOut = [task, id = group->groupId] { return TaskHandOut::To(id, *task); }});
    }
    ShowOffers(std::move(page), std::move(offers));
}
