#include "game/core/input/basic_input.h"

#include "engine/drawing/camera.h"
#include "engine/interface/event_system.h"
#include "game/core/camera/camera_swipe.h"

COMPONENT(BasicInput, WorldInput, buttonDownMask)

namespace {
constexpr float SmallestPinch = 0.05f;  // of the camera's size; a resting thumb trembles less
}

void BasicInput::OnButtonDown(Vector2 screenPoint, int touchId) {
    if (m_IsPaused || EventSystem::BeganOnInterface(touchId)) return;
    const PuzzleScreenTouch& finger = AddTouch(screenPoint, touchId);
    Object* touch = &finger.Owner();
    m_ClickStart = touch->Position().XY();
    if (m_Camera) m_SizeAtPress = m_Camera->Size();
    if (Object* pressed = finger.isHasty ? nullptr : PressedAt(m_ClickStart)) pressed->Send("OnColliderTouchDown", touch);
    if (FindTouch(touchId)) NotifyTouchDown(touch, touchId);  // what was pressed may have opened a pop-up
}

void BasicInput::OnButtonHold(Vector2 screenPoint, int touchId) {
    if (m_IsPaused) return;
    if (PuzzleScreenTouch* touch = FindTouch(touchId)) touch->Owner().SetPosition(GetPosition(screenPoint));
}

void BasicInput::OnButtonUp(Vector2, int touchId) {
    PuzzleScreenTouch* touch = FindTouch(touchId);
    if (m_IsPaused || !touch) return;
    Object* touchObject = &touch->Owner();
    NotifyTouchUp(touchObject);
    if (FindTouch(touchId) && !touch->isHasty && IsTap(*touch) && !HasCameraFollowed()) {
        if (Object* tapped = TappedAt(touchObject->Position().XY())) tapped->Send("OnColliderTouchUp", touchObject);
    }
    RemoveTouch(touchId);
}

// A dragged or pinched world stays under its finger, so the touch object alone can't tell that from a tap.
bool BasicInput::HasCameraFollowed() {
    return Swipe() && (Swipe()->HasTouchMovedCamera() || std::abs(m_Camera->Size() - m_SizeAtPress) > SmallestPinch);
}
