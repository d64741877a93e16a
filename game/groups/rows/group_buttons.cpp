/*
 * Lays out a row of buttons from a list of actions, taking the icon, words and width of each from
 * the look of its kind. Show keeps the actions, and a button's index is also the index of its
 * action: Find and OnTap both rest on that pairing. There must be a look for each kind shown and
 * at least as many buttons as actions, since at throws otherwise.
 */
#include "game/groups/rows/group_buttons.h"

#include "engine/interface/button.h"
#include "engine/interface/rect_transform.h"
#include "game/ui/styles/paper_button.h"

ENUM(EGroupAction, Open, Edit, Delete, Play, Results, View, Listen, Pause, Composer, Add, Count, Assign, Select, Selected,
     Submitted, CreateGroup, JoinGroup, NewTask, Templates, HandOut)
RECORD(GroupActionLook, type, icon, label, width)
COMPONENT(GroupButtons, Component, looks, buttons, spacing, OnTap)

void GroupButtons::Show(GroupActions actions) {
    m_Actions = std::move(actions);
    for (size_t index = m_Actions.size(); index < buttons.size(); ++index) buttons[index]->Owner().SetActive(false);

    // WidthOf counts a gap before each button, and one gap is given back here so that the last
    // button ends at 0. Two of width 112 with spacing 16 start at 16 - 256 = -240 and span -240 to
    // -128 and -112 to 0.
    float left = spacing - WidthOf(m_Actions);
    for (size_t index = 0; index < m_Actions.size(); ++index) {
        const GroupAction& action = m_Actions[index];
        const GroupActionLook& look = looks.at(action.kind);
        Button& button = *buttons.at(index);
        button.Owner().SetActive(true);
        button.SetInteractable(static_cast<bool>(action.onTap));
        RectTransform::Of(button.Owner()).SetWidth(look.width);
        button.Owner().SetLocalPositionXY({left + look.width / 2, 0});
        left += look.width + spacing;

        PaperButton& paper = *button.Get<PaperButton>();
        paper.SetButtonStyle(look.type, true);
        paper.SetIcon(look.icon);
        paper.SetLabel(action.label.empty() ? look.label : action.label);
    }
}

float GroupButtons::WidthOf(const GroupActions& actions) const {
    float width = 0;
    for (const GroupAction& action : actions) width += looks.at(action.kind).width + spacing;
    return width;
}

Button* GroupButtons::Find(EGroupAction kind) const {
    const auto action = std::ranges::find(m_Actions, kind, &GroupAction::kind);
    return action == m_Actions.end() ? nullptr : buttons.at(action - m_Actions.begin()).Get();
}

void GroupButtons::OnTap(int index) {
    const std::function<void()> onTap = m_Actions.at(index).onTap;  // a copy, since it may give this row other actions
    if (onTap) onTap();
}
