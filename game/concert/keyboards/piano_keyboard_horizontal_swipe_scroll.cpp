/*
 * Draws a small copy of the whole keyboard with a frame over the part in view, and lets a finger
 * drag that frame. Positions are counted in white keys throughout. The finger moves only the
 * scroller; the frame and the small keys' colours follow from its onScrolled, so they also follow
 * scrolling that starts elsewhere. On release, a finger that was still moving leaves a glide
 * behind.
 */
#include "game/concert/keyboards/piano_keyboard_horizontal_swipe_scroll.h"

#include "engine/interface/image.h"
#include "engine/interface/pointer_event.h"
#include "engine/interface/rect_transform.h"
#include "game/concert/keyboards/piano_keyboard_horizontal_scroller.h"
#include "game/concert/keyboards/piano_keyboard_manager.h"

COMPONENT(PianoKeyboardHorizontalSwipeScroll, Component, piano, keys, frame, smallKey, colorWhiteKey, colorBlackKey, colorInView,
          swipeForce, inertia)

namespace {
constexpr float RestingDelta = 0.005f;  // white keys a frame
constexpr float RestingSeconds = 0.1f;  // a finger that stood so long throws nothing
constexpr float ColorShare = 0.5f;
}  // namespace

void PianoKeyboardHorizontalSwipeScroll::OnCreate() {
    piano->Scroller().onScrolled.Add(this, [this] {
        if (Owner().IsActiveInTree()) Refresh();
    });
}

// A finger beside the frame fetches it.
void PianoKeyboardHorizontalSwipeScroll::OnPointerDown(const PointerEvent& event) {
    if (m_Finger) return;
    // Ends a glide that is still running, which would pull against the finger.
    StopRoutines();
    m_Finger = event.finger;
    const auto width = static_cast<float>(piano->keysOnScreenCount);
    m_Grip = WhiteKeyUnder(event) - piano->Scroller().WhiteKeyIndex();
    // The grip is the finger's distance from the frame's left edge. With 10 keys on screen, a
    // touch outside the frame sets it to 5, so the frame's middle comes to the finger.
    if (m_Grip < 0 || m_Grip > width) m_Grip = width / 2;
    OnDrag(event);
    // OnDrag has counted the jump to the finger as movement, and a mere tap must not throw the
    // keyboard.
    m_Delta = 0;
}

void PianoKeyboardHorizontalSwipeScroll::OnDrag(const PointerEvent& event) {
    if (m_Finger != event.finger) return;
    PianoKeyboardHorizontalScroller& scroller = piano->Scroller();
    const float before = scroller.WhiteKeyIndex();
    scroller.FocusOnWhiteKey(WhiteKeyUnder(event) - m_Grip);
    // Taken from where the scroller ended up, not from where the finger asked it to go.
    m_Delta = scroller.WhiteKeyIndex() - before;
    m_LastMoveTime = Time::Real();
}

void PianoKeyboardHorizontalSwipeScroll::OnPointerUp(const PointerEvent& event) {
    if (m_Finger != event.finger) return;
    m_Finger.reset();
    if (Time::Real() - m_LastMoveTime < RestingSeconds) Glide(m_Delta * swipeForce);
}

float PianoKeyboardHorizontalSwipeScroll::WhiteKeyUnder(const PointerEvent& event) const {
    const Rect area = keys->LocalRect();
    // Halfway along an area of 50 white keys gives 25.
    return (event.PositionIn(keys->Owner()).x - area.min.x) / area.Width() * static_cast<float>(piano->TotalWhiteKeyCount());
}

Routine PianoKeyboardHorizontalSwipeScroll::Glide(float speed) {
    PianoKeyboardHorizontalScroller& scroller = piano->Scroller();
    // An inertia of 0.1 leaves 0.9 of the speed after each frame, so a larger one stops sooner.
    // The glide also gives way when the scroller is active itself.
    for (; std::abs(speed) > RestingDelta && !scroller.IsActive(); speed *= 1 - Clamp01(inertia)) {
        scroller.FocusOnWhiteKey(scroller.WhiteKeyIndex() + speed);
        co_await Frame();
    }
}

void PianoKeyboardHorizontalSwipeScroll::Refresh() {
    const auto total = static_cast<float>(piano->TotalWhiteKeyCount());
    const float left = piano->Scroller().WhiteKeyIndex(), right = left + static_cast<float>(piano->keysOnScreenCount);
    // With 50 white keys in all, 10 on screen and the view starting at 20, the frame spans 0.4 to
    // 0.6 of the width.
    frame->SetAnchor({{left / total, 0}, {right / total, 1}});
    for (size_t index = 0; const VirtualInstrumentKey& key : piano->Keys()) {
        // The copies are made at the first refresh and reused by index afterwards, so the piano's
        // keys must keep their number and order.
        if (index == m_SmallKeys.size()) {
            Object& copy = Instantiate(*smallKey, {&keys->Owner()});
            RectTransform::Of(copy).SetAnchor({{key.place.min.x / total, key.place.min.y}, {key.place.max.x / total, 1}});
            m_SmallKeys.emplace_back(copy.Get<Image>());
        }
        Color color = key.keyType == EPianoKeyType::Black ? colorBlackKey : colorWhiteKey;
        // A key counts as in view when its middle is, so one cut by the edge belongs to the side
        // that holds the larger part.
        const bool isInView = key.place.Center().x > left && key.place.Center().x < right;
        if (isInView && key.isScaleNote) color = Lerp(colorInView, key.colorEffectSelected, ColorShare);
        m_SmallKeys[index++]->color = color;
    }
}
