#include "game/core/input/press_helpers.h"

#include "engine/interface/button.h"

COMPONENT(InputClickCaller, Component, OnClick, EnableButton)
COMPONENT(PointerListener, Component)
COMPONENT(CheckButtonHeldDown, Component, OnPress, OnRelease)

void InputClickCaller::EnableButton(bool enable) {
    m_IsButtonEnabled = enable;
    Get<Button>()->SetOn(enable);
}

void PointerListener::OnPointerDown(const PointerEvent&) {
    m_IsPressedDown = true;
    ButtonDown();
}

void PointerListener::OnPointerUp(const PointerEvent&) {
    m_IsPressedDown = false;
    ButtonUp();
}
