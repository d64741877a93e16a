#pragma once

#include "game/groups/screen/group_pages.h"

// A page on which a teacher ticks several things and hands them out: one task to groups, or templates to one group.
class HandOutPages : public GroupPages {
protected:
    struct Offer {
        GroupRow row;  // with its buttons, but for the one that chooses it
        std::function<bool()> isHandedOut;
        std::function<RoutineHandle()> handOut;  // a job of the manager
        bool isSelected = false;
    };

    // `afterAll` is for a page of the open group: where it leads if all went well.
    void ShowOffers(GroupPage page, std::vector<Offer> offers, std::function<void()> afterAll = {});

private:
    GroupPage Page();
    GroupAction Choice(size_t index);
    Routine HandOutSelected();

    GroupPage m_Frame;
    std::vector<Offer> m_Offers;
    std::function<void()> m_AfterAll;
};
