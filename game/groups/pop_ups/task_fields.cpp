#include "game/groups/pop_ups/task_fields.h"

#include "engine/data/unicode.h"
#include "engine/interface/image.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"

COMPONENT(RequiredInput, Component, outline, colorWarning)
COMPONENT(TaskDescription, Component, templateEmptyDescription)

InputField& RequiredInput::Input() const { return *Get<InputField>(); }

const std::string& RequiredInput::GetText() const { return Input().GetText(); }

void RequiredInput::Reset(const std::string& text) {
    Input().SetTextWithoutEvent(text);
    ShowWarning(false);
}

void RequiredInput::ShowWarning(bool isWarned) {
    Text &label = *Input().label, &placeholder = *Input().placeholder;
    // The normal colours are noted once, before the first repaint; noted later, the warning colour
    // could be taken for the normal one.
    if (!m_Normal) m_Normal = {outline->color, label.color, placeholder.color};
    outline->color = isWarned ? colorWarning : m_Normal->outline;
    label.color = isWarned ? colorWarning : m_Normal->label;
    placeholder.color = isWarned ? colorWarning : m_Normal->placeholder;
}

bool RequiredInput::Require(bool isFilled) {
    // A field that is now filled loses its earlier warning here too.
    ShowWarning(!isFilled);
    return isFilled;
}

// Three spaces count as empty, though GetText still gives them back untrimmed.
bool RequiredInput::RequireText() { return Require(!Unicode::Trim(GetText()).empty()); }

void TaskDescription::Show(const std::string& description) {
    Text& text = *Get<Text>();
    const bool isEmpty = description.empty();
    text.SetText(isEmpty ? templateEmptyDescription : description);
    // Style and alignment are set in both cases, because the same text may show an empty
    // description first and a full one next.
    text.SetItalic(isEmpty);
    text.SetAlign(isEmpty ? ETextAlign::Center : ETextAlign::Left);
    text.SetVerticalAlign(isEmpty ? EVerticalAlign::Middle : EVerticalAlign::Top);
}
