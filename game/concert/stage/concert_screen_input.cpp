/*
 * Shares the fingers between the open keyboard and the stage. OnButtonDown decides once, by where
 * the finger lands, and notes the keyboard's ids in a list; hold and up go by that list, so a
 * finger that slides off the keys still belongs to them.
 */
#include "game/concert/stage/concert_screen_input.h"

#include "engine/interface/event_system.h"
#include "game/keyboards/keyboards.h"

COMPONENT(ConcertScreenInput, BasicInput)

void ConcertScreenInput::OnButtonDown(Vector2 screenPoint, int touchId) {
    // Checked before the split, so a pause or a touch on the interface blocks keyboard and stage
    // alike.
    if (m_IsPaused || EventSystem::BeganOnInterface(touchId)) return;
    VirtualInstrumentManager* keyboard = ShowingKeyboard();
    const Vector2 point = GetPosition(screenPoint);
    if (!keyboard || !keyboard->IsInsideTouchArea(point)) return BasicInput::OnButtonDown(screenPoint, touchId);
    // The base handler is skipped for this finger, so the touch is added by hand; OnButtonUp
    // removes it the same way.
    AddTouch(screenPoint, touchId);
    m_ListVirtualInstrumentTouchId.push_back(touchId);
    keyboard->CheckButtonDown(point, touchId);
}

void ConcertScreenInput::OnButtonHold(Vector2 screenPoint, int touchId) {
    BasicInput::OnButtonHold(screenPoint, touchId);
    if (std::ranges::count(m_ListVirtualInstrumentTouchId, touchId) == 0) return;
    if (VirtualInstrumentManager* keyboard = ShowingKeyboard()) keyboard->CheckButtonHold(GetPosition(screenPoint), touchId);
}

void ConcertScreenInput::OnButtonUp(Vector2 screenPoint, int touchId) {
    // erase returns how many ids it took out: 0 means the finger was the stage's.
    if (std::erase(m_ListVirtualInstrumentTouchId, touchId) == 0) return BasicInput::OnButtonUp(screenPoint, touchId);
    // Down and hold ask for the showing keyboard, but a release goes to the active one, so it
    // doesn't depend on the keyboard still showing.
    if (VirtualInstrumentManager* keyboard = ActiveKeyboard()) keyboard->CheckButtonUp(touchId);
    RemoveTouch(touchId);
}

bool ConcertScreenInput::WantsTouchAt(Vector2 screenPoint) {
    const VirtualInstrumentManager* keyboard = ShowingKeyboard();
    return (keyboard && keyboard->IsInsideTouchArea(GetPosition(screenPoint))) || BasicInput::WantsTouchAt(screenPoint);
}
