/*
 * Builds the lists of ready-made practice and composing tasks that a teacher can look at or hand
 * out to the open group. Each task becomes an offer: a row, a check whether the group has it, and
 * the job that hands it out. ShowOffers gets them together with the page. A refresh runs Reload,
 * which has the manager load the templates and then calls the same show method again, so both
 * lists are made from what the manager holds.
 */
#include "game/groups/screen/task_template_pages.h"

#include "game/groups/pop_ups/create_music_collaboration_pop_up.h"
#include "game/groups/rows/row_texts.h"
#include "game/groups/rows/task_rows.h"
#include "game/groups/screen/task_hand_out.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/practice/practice_mode_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"

COMPONENT(TaskTemplatePages, HandOutPages)

template <class Task>
HandOutPages::Offer TaskTemplatePages::OfferOf(const std::shared_ptr<Task>& task, std::function<void()> view) {
    // The flag has to be set before the view opens: BackFromTeacherTaskPracticeScreen reads it to
    // come back to these templates and not to the teacher's own tasks.
    const GroupAction look{EGroupAction::View, [view] {
                               UserGroupsScreen::SetTeacherTemplatePreview(true);
                               view();
                           }};
    return {.row = TaskRows::With(TaskRows::Of(*task), {}, {look}),
            .isHandedOut = [this, task] { return TaskHandOut::IsIn(Group().id, *task); },
            .handOut = [this, task] { return TaskHandOut::To(Group().id, *task); }};
}

void TaskTemplatePages::ShowTeacherTaskTemplatesPractice() {
    const auto showTasks = [this] { Screen().OnTaskTypeSelectedPractice(); };
    GroupPage page{.title = Title("Practice"),
                   .onBack = showTasks,
                   .onRefresh =
                       [this] {
                           Reload(&ServerStudyGroupManager::LoadTeacherTemplatePractice,
                                  &TaskTemplatePages::ShowTeacherTaskTemplatesPractice);
                       },
                   .whileEmpty = RowTexts::OfScreen("No Templates")};
    page.options = Difficulties(UserGroupsScreen::PracticeDifficulty(), [this](ESongDifficulty other) {
        // This is a reference into the screen's choices, so the difficulty picked here is also the
        // one the group's practice tasks open at next.
        UserGroupsScreen::PracticeDifficulty() = other;
        ShowTeacherTaskTemplatesPractice();
    });
    SetColumns(page, "Template List Header", {{.width = 296, .isBehindButtons = true}});

    std::vector<Offer> offers;
    for (const PracticeTaskPtr& task : Groups().TeacherTemplatesPractice()) {
        if (task->Difficulty() != UserGroupsScreen::PracticeDifficulty()) continue;
        offers.push_back(OfferOf(task, [task] {
            // ShowPopUp takes no task, so the values must be applied first.
            PracticeModeManager::Instance()->ApplyValuesFromTeacherTask(*task);
            PracticeModePopUp::Instance()->ShowPopUp();
        }));
    }
    ShowOffers(std::move(page), std::move(offers), showTasks);
}

void TaskTemplatePages::ShowTeacherTaskTemplatesComposer() {
    const auto showTasks = [this] { Screen().OnTaskTypeSelectedComposer(); };
    GroupPage page{.title = Title("Composer"),
                   .onBack = showTasks,
                   .onRefresh =
                       [this] {
                           Reload(&ServerStudyGroupManager::LoadTeacherTemplateComposer,
                                  &TaskTemplatePages::ShowTeacherTaskTemplatesComposer);
                       },
                   .whileEmpty = RowTexts::OfScreen("No Compose Templates")};
    SetColumns(page, "Template List Header", {{.width = 296, .isBehindButtons = true}});

    std::vector<Offer> offers;
    for (const CollaborationPtr& task : Groups().TeacherTemplatesCollaboration()) {
        offers.push_back(OfferOf(task, [this, task] {
            CreateMusicCollaborationPopUp::Instance()->ShowNewCollaborationFromTemplate(*task, Group().id);
        }));
    }
    ShowOffers(std::move(page), std::move(offers), showTasks);
}

Routine TaskTemplatePages::Reload(Routine (ServerStudyGroupManager::*load)(), void (TaskTemplatePages::*show)()) {
    // Lives until the routine ends, so it covers both waits below.
    const GroupPopUp::Waiting waiting;
    co_await Groups().WhileOccupiedOrBusy();
    const RoutineHandle job = (Groups().*load)();
    co_await job;
    (this->*show)();
    // The list is shown again even after a failed load, with what the manager holds by then. The
    // result is read only once the job has ended.
    if (Groups().LastResult() != EGroupResult::Done) ShowNotLoaded();
}
