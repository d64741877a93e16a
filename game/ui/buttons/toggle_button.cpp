/*
 * Keeps two objects in step with a Toggle: a change of its value calls ToggleValueChanged, which
 * shows one and hides the other.
 */
#include "game/ui/buttons/toggle_button.h"

#include "engine/interface/button.h"

COMPONENT(ToggleButton, Component, toggleOff, toggleOn, SetGraphicsOff, SetGraphicsOn)
COMPONENT(MobileButton, Component)

void ToggleButton::OnCreate() {
    if (Toggle* toggle = Get<Toggle>()) toggle->onValueChanged.Add(this, [this, toggle] { ToggleValueChanged(*toggle); });
    SetGraphicsOff();
}

void ToggleButton::CallToggle(bool discardsAnalytics) {
    Toggle* toggle = Get<Toggle>();
    if (!toggle) return;
    // Set before the value changes, so that ToggleValueChanged finds it. That call clears it again
    // for the next tap.
    isDiscardAnalytics = discardsAnalytics;
    toggle->SetValue(!toggle->Value());
}

bool ToggleButton::IsSelected() const { return Get<Toggle>() && Get<Toggle>()->Value(); }

void ToggleButton::ToggleValueChanged(Toggle& toggle) {
    if (toggle.Value()) {
        SetGraphicsOn();
    } else {
        SetGraphicsOff();
    }
    isDiscardAnalytics = false;
}

void ToggleButton::Show(bool isOn) {
    if (toggleOff) toggleOff->SetActive(!isOn);
    if (toggleOn) toggleOn->SetActive(isOn);
}
