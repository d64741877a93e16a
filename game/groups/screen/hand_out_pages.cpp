/*
 * Lets a teacher select offers on a page and hands them out one by one. The page is kept as it was
 * given, without the rows of the offers, and is built anew from that and from m_Offers after each
 * change. When the jobs are through, it either leads on through m_AfterAll or shows what failed,
 * still selected.
 */
#include "game/groups/screen/hand_out_pages.h"

#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/group_pop_up.h"
#include "game/groups/rows/row_texts.h"
#include "game/groups/screen/group_page_view.h"
#include "game/groups/screen/user_groups_screen.h"

COMPONENT(HandOutPages, GroupPages)

void HandOutPages::ShowOffers(GroupPage page, std::vector<Offer> offers, std::function<void()> afterAll) {
    m_Frame = std::move(page);
    m_Offers = std::move(offers);
    m_AfterAll = std::move(afterAll);
    Show(Page());
}

GroupPage HandOutPages::Page() {
    // A copy, or the rows would pile up in m_Frame with each build.
    GroupPage page = m_Frame;
    for (size_t index = 0; index < m_Offers.size(); ++index) {
        page.rows.emplace_back(m_Offers[index].row).actions.push_back(Choice(index));
    }
    if (m_Offers.empty()) return page;

    GroupAction handOut{EGroupAction::HandOut};
    // With nothing selected the button is still added, but without onTap.
    if (std::ranges::any_of(m_Offers, &Offer::isSelected)) handOut.onTap = [this] { HandOutSelected(); };
    (page.headline ? page.headline->actions : page.tools).push_back(std::move(handOut));
    return page;
}

GroupAction HandOutPages::Choice(size_t index) {
    // Asked at each build, so a row turns to Submitted once its offer has been handed out.
    if (m_Offers[index].isHandedOut()) return {EGroupAction::Submitted};
    return {m_Offers[index].isSelected ? EGroupAction::Selected : EGroupAction::Select, [this, index] {
                m_Offers.at(index).isSelected = !m_Offers.at(index).isSelected;
                Screen().View().Update(Page());
            }};
}

// One after the other. What didn't arrive stays selected, for another try.
Routine HandOutPages::HandOutSelected() {
    const GroupPopUp::Waiting waiting(false);
    EGroupResult failure = EGroupResult::Done;
    // Failed ends the loop, other failures don't. If the second of three selected offers fails,
    // the first is deselected while the second and third stay selected.
    for (size_t index = 0; index < m_Offers.size() && failure != EGroupResult::Failed; ++index) {
        if (!m_Offers[index].isSelected) continue;
        co_await Groups().WhileOccupiedOrBusy();
        const RoutineHandle job = m_Offers.at(index).handOut();
        co_await job;
        const EGroupResult result = Groups().LastResult();
        m_Offers.at(index).isSelected = result == EGroupResult::Failed;
        // A taken name isn't reported, and deselects its offer as Done does.
        if (result != EGroupResult::Done && result != EGroupResult::NameTaken) failure = result;
    }
    if (failure == EGroupResult::Done && m_AfterAll) co_return m_AfterAll();
    // Only a page with m_AfterAll belongs to the open group, so only there can the missing group
    // be that one.
    if (failure == EGroupResult::GroupGone && m_AfterAll && LeaveIfGone(Group().id)) co_return;
    Screen().View().Update(Page());
    if (failure != EGroupResult::Done) GroupPopUp::ShowFailure(failure, RowTexts::OfScreen("Not Handed Out Message"));
}
