/*
 * Raises the events of buttons and toggles; a toggle stores its value and shows the checkmark
 * first, so handlers find both up to date.
 */
#include "engine/interface/button.h"

COMPONENT(Button, Control, onClick, Click)
COMPONENT(Toggle, Control, onValueChanged, checkmark, m_Value, SetValue)

void Button::Click() {
    if (IsUsable()) onClick.Raise();
}

void Toggle::SetValue(bool value) {
    if (value == m_Value) return;
    SetValueWithoutEvent(value);
    onValueChanged.Raise(value);
}

void Toggle::SetValueWithoutEvent(bool value) {
    m_Value = value;
    if (checkmark) checkmark->SetActive(value);
}
