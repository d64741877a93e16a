/*
 * Switches a page's tabs and paints its wall. A click goes from PaperTab up to the PaperTabs above
 * it, which finds the tab's index, changes the looks through Choose and only then raises onChosen.
 */
#include "game/ui/widgets/paper_page.h"

#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(PaperTab, Component, icon, label, loose, chosen, OnClick)
COMPONENT(PaperTabs, Component, onChosen, m_Chosen, Choose)
COMPONENT(PaperRoom, Component, wall, rings)

void PaperTab::OnCreate() {
    for (const Object* look : {loose.Get(), chosen.Get()}) {
        look->DeepChild("Tab Icon")->Get<Image>()->SetSprite(icon);
        look->DeepChild("Tab Label")->Get<Text>()->SetText(label);
    }
    // A loose tab is cut from the paper of its page's wall.
    const Object* page = Owner().Parent() ? Owner().Parent()->Parent() : nullptr;
    // The room is looked up as a sibling of the tab's parent; without one, the loose tab keeps the
    // colours of its style.
    const Object* room = page ? page->Child("Room") : nullptr;
    if (room) loose->Get<PaperButton>()->SetFaceColors(room->Get<PaperRoom>()->wall);
}

void PaperTab::SetChosen(bool isChosen) {
    loose->SetActive(!isChosen);
    chosen->SetActive(isChosen);
}

void PaperTab::OnClick() { Owner().GetInParents<PaperTabs>()->OnTabClick(*this); }

// An index that no tab has leaves them all loose. Inactive tabs count too, here and in OnTabClick,
// so both number them alike.
void PaperTabs::Choose(int index) {
    m_Chosen = index;
    int number = 0;
    for (PaperTab* tab : Owner().GetAllInChildren<PaperTab>(EFind::AlsoInactive)) tab->SetChosen(number++ == index);
}

void PaperTabs::OnTabClick(const PaperTab& tab) {
    const auto tabs = Owner().GetAllInChildren<PaperTab>(EFind::AlsoInactive);
    Choose(static_cast<int>(std::ranges::find(tabs, &tab) - tabs.begin()));
    onChosen.Raise(m_Chosen);
}

void PaperRoom::Repaint() {
    // The wall needs at least two colours, as at() throws otherwise. Ring n colours child n, so
    // the children must stand in the order of rings.
    Gradient& gradient = *Get<Gradient>();
    gradient.top = wall.at(0);
    gradient.bottom = wall.at(1);
    for (size_t ring = 0; ring < rings.size(); ++ring) Owner().Children().at(ring)->Get<Image>()->color = rings[ring];
}
