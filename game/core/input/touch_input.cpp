/*
 * Translates the phases of the device's touches into calls on the scene's WorldInput, finger by
 * finger, each frame. Its count of fingers also tells WorldInput when touches that it still keeps
 * have lost their release.
 */
#include "game/core/input/touch_input.h"

#include "engine/input/input.h"
#include "game/core/input/world_input.h"

COMPONENT(TouchInput, Component)

void TouchInput::OnCreate() {
    m_WorldInput = Object::FindFirst<WorldInput>();
    if (!m_WorldInput) SetOn(false);
}

void TouchInput::OnFrame() {
    // Set before any call goes out, and read by WorldInput::OnLateFrame.
    m_TouchInputCounter = std::ssize(Input::Touches());
    for (const Touch& touch : Input::Touches()) {
        if (!m_WorldInput || !IsEnabled()) return;  // the finger before may have opened a pop-up
        switch (touch.phase) {
            case ETouchPhase::Began:
                // Only a new press asks whether the receiver is on. Holds and releases go through
                // regardless, so a finger that is already down still gets its end.
                if (m_WorldInput->IsOn()) m_WorldInput->OnButtonDown(touch.position, touch.id);
                break;
            case ETouchPhase::Moved:
            case ETouchPhase::Stationary: m_WorldInput->OnButtonHold(touch.position, touch.id); break;
            case ETouchPhase::Ended:
                // A quick flick comes with its last movement and its end in one frame.
                if (touch.delta != Vector2()) m_WorldInput->OnButtonHold(touch.position, touch.id);
                // BasicInput ignores this point and judges the touch object where the last hold
                // left it, so the hold above must come first.
                m_WorldInput->OnButtonUp(touch.position, touch.id);
                break;
            case ETouchPhase::Canceled: m_WorldInput->CancelTouch(touch.id, touch.position); break;
        }
    }
}

bool TouchInput::IsActive() const { return !!m_WorldInput; }

void TouchInput::FlushGameWorldTouches() {
    if (m_WorldInput) m_WorldInput->FlushActiveTouches();
}
