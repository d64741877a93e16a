/*
 * Turns the pointer hooks into press, release and tap for one finger. A press stores the finger's
 * id, and lifting that finger or disabling the control clears it again. Changes of state go
 * through ShowState, which writes the matching tint into the target graphic.
 */
#include "engine/interface/control.h"

#include "engine/interface/canvas_group.h"

RECORD(Control::Colors, normal, pressed, disabled)
COMPONENT(Control, Widget, onPress, onRelease, m_Interactable, m_Target, m_Colors, SetInteractable)

void Control::OnPointerDown(const PointerEvent& event) {
    if (IsPressed() || !IsUsable()) return;
    m_Finger = event.finger;
    ShowState();
    onPress.Raise();
}

void Control::OnPointerUp(const PointerEvent& event) {
    // The click hook comes after this one, when Release has already cleared m_Finger, so the id is
    // kept here for OnPointerClick to compare.
    m_LiftedFinger = m_Finger;
    if (m_Finger == event.finger) Release();
}

void Control::OnPointerClick(const PointerEvent& event) {
    if (std::exchange(m_LiftedFinger, NoFinger) == event.finger && IsUsable()) OnTapped(event);
}

bool Control::Catches(Vector2 localPoint) const {
    if (Get<Graphic>() || !Covers(localPoint)) return false;
    return !m_Target || (m_Target->IsEnabled() && m_Target->blocksTouches);
}

void Control::SetInteractable(bool interactable) {
    if (std::exchange(m_Interactable, interactable) == interactable) return;
    ShowState();
    onInteractableChanged.Raise();
}

bool Control::IsUsable() const {
    if (!IsEnabled() || !m_Interactable) return false;
    for (const Object* object = &Owner(); object; object = object->Parent()) {
        const CanvasGroup* group = object->Get<CanvasGroup>();
        if (group && group->IsOn() && !group->interactable) return false;
    }
    return true;
}

void Control::Release() {
    // The finger is cleared before anything is raised: a second call does nothing, and handlers of
    // onRelease already find IsPressed() false.
    if (std::exchange(m_Finger, NoFinger) == NoFinger) return;
    ShowState();
    onRelease.Raise();
}

void Control::ShowState() {
    if (m_Target) m_Target->m_Tint = StateColor();
}

const Color& Control::StateColor() const {
    if (!m_Interactable) return m_Colors.disabled;
    return IsPressed() ? m_Colors.pressed : m_Colors.normal;
}
