#pragma once

#include "game/groups/screen/hand_out_pages.h"

// The ready-made tasks that all teachers share, for the open group.
class TaskTemplatePages : public HandOutPages {
public:
    void ShowTeacherTaskTemplatesPractice();  // at the difficulty of the practice tasks
    void ShowTeacherTaskTemplatesComposer();

private:
    template <class Task>
    Offer OfferOf(const std::shared_ptr<Task>& task, std::function<void()> view);
    Routine Reload(Routine (ServerStudyGroupManager::*load)(), void (TaskTemplatePages::*show)());
};
