/*
 * Turns what happens to interface buttons into an event, overridable calls or a flag to poll.
 */
#include "game/core/input/press_helpers.h"

#include "engine/interface/button.h"

COMPONENT(InputClickCaller, Component, OnClick, EnableButton)
COMPONENT(PointerListener, Component)
COMPONENT(CheckButtonHeldDown, Component, OnPress, OnRelease)

void InputClickCaller::EnableButton(bool enable) {
    // Kept as well as applied: OnStart applies it again, so an earlier call isn't lost.
    m_IsButtonEnabled = enable;
    Get<Button>()->SetOn(enable);
}
