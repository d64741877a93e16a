/*
 * Lets a finger move the piano by the frame on the small keys or by the large keys, and draws the
 * small ones. Pressing fixes the scale, dragging moves the scroller, and letting go may start a
 * glide. The scroller holds the position; its onScrolled event leads back to Refresh, whoever
 * caused the move.
 */
#include "game/keyboards/piano_keyboard_horizontal_swipe_scroll.h"

#include "engine/interface/image.h"
#include "engine/interface/pointer_event.h"
#include "engine/interface/rect_transform.h"
#include "game/keyboards/piano_keyboard_horizontal_scroller.h"
#include "game/keyboards/piano_keyboard_manager.h"

COMPONENT(PianoKeyboardHorizontalSwipeScroll, Component, scroller, keys, frame, smallKey, colorWhiteKey, colorBlackKey,
          colorInView, swipeForce, inertia)

namespace {
constexpr float RestingDelta = 0.005f;  // white keys a frame
constexpr float RestingSeconds = 0.1f;  // a finger that stood so long throws nothing
constexpr float ColorShare = 0.5f;
}  // namespace

void PianoKeyboardHorizontalSwipeScroll::OnCreate() {
    scroller->onScrolled.Add(this, [this] {
        if (Owner().IsActiveInTree()) Refresh();
    });
}

void PianoKeyboardHorizontalSwipeScroll::OnPointerDown(const PointerEvent& event) {
    // One finger leads at a time; others are ignored until it is lifted.
    if (m_Finger || !Piano().IsShowing()) return;
    // A new touch catches a piano that is still gliding.
    StopRoutines();
    m_Finger = event.finger;
    // Otherwise a tap without a drag could repeat the throw of the drag before it.
    m_Delta = 0;
    if (frame->LocalRect().Contains(event.PositionIn(frame->Owner()))) {
        // The frame follows the finger: 50 white keys over 1000 pixels make 0.05 keys for each
        // pixel.
        m_WhiteKeysPerPixel = static_cast<float>(Piano().TotalWhiteKeyCount()) / keys->Width();
    } else {
        // Here the keys follow the finger, hence the minus: with 10 keys over 1000 pixels, 200
        // pixels to the right move the left edge back by 2 keys.
        m_WhiteKeysPerPixel = -static_cast<float>(Piano().keysOnScreenCount) / Piano().keysArea->Width();
    }
    // The index that belongs to x = 0, so the piano doesn't jump when touched. With the edge at
    // 20, x at 100 and 0.05 a pixel it is 15; a drag to x = 140 then gives 22.
    m_WhiteKeyAtMiddle = scroller->WhiteKeyIndex() - FingerX(event) * m_WhiteKeysPerPixel;
}

void PianoKeyboardHorizontalSwipeScroll::OnDrag(const PointerEvent& event) {
    if (m_Finger != event.finger) return;
    const float before = scroller->WhiteKeyIndex();
    scroller->FocusOnWhiteKey(m_WhiteKeyAtMiddle + FingerX(event) * m_WhiteKeysPerPixel);
    // Measured after the scroller has clamped the move, so a drag against a boundary leaves no
    // speed to throw with.
    m_Delta = scroller->WhiteKeyIndex() - before;
    m_LastMoveTime = Time::Real();
}

void PianoKeyboardHorizontalSwipeScroll::OnPointerUp(const PointerEvent& event) {
    if (m_Finger != event.finger) return;
    m_Finger.reset();
    if (Time::Real() - m_LastMoveTime < RestingSeconds) Glide(m_Delta * swipeForce);
}

const PianoKeyboardManager& PianoKeyboardHorizontalSwipeScroll::Piano() const { return *scroller->Get<PianoKeyboardManager>(); }

float PianoKeyboardHorizontalSwipeScroll::FingerX(const PointerEvent& event) const { return event.PositionIn(keys->Owner()).x; }

Routine PianoKeyboardHorizontalSwipeScroll::Glide(float speed) {
    // The speed is in white keys a frame: with an inertia of 0.1 it goes 1, 0.9, 0.81. A step by
    // the scroll buttons ends the glide, which would otherwise cancel that step through
    // FocusOnWhiteKey.
    for (; std::abs(speed) > RestingDelta && !scroller->IsActive(); speed *= 1 - Clamp01(inertia)) {
        scroller->FocusOnWhiteKey(scroller->WhiteKeyIndex() + speed);
        co_await Frame();
    }
}

void PianoKeyboardHorizontalSwipeScroll::Refresh() {
    const auto total = static_cast<float>(Piano().TotalWhiteKeyCount());
    const float left = scroller->WhiteKeyIndex(), right = left + static_cast<float>(Piano().keysOnScreenCount);
    // With 50 white keys, 15 on the screen and the edge at 10, the frame spans 0.2 to 0.5 of the
    // strip.
    frame->SetAnchor({{left / total, 0}, {right / total, 1}});
    for (size_t index = 0; const VirtualInstrumentKey& key : Piano().Keys()) {
        // Small keys are made on the first pass and later only recoloured, matched by index; this
        // relies on Keys() keeping its order and count.
        if (index == m_SmallKeys.size()) {
            Object& copy = Instantiate(*smallKey, {&keys->Owner()});
            RectTransform::Of(copy).SetAnchor({{key.place.min.x / total, key.place.min.y}, {key.place.max.x / total, 1}});
            m_SmallKeys.emplace_back(copy.Get<Image>());
        }
        Color color = key.keyType == EPianoKeyType::Black ? colorBlackKey : colorWhiteKey;
        // A key counts as in view by its middle, so one cut by the screen's edge is coloured only
        // if more than half of it shows.
        const bool isInView = key.place.Center().x > left && key.place.Center().x < right;
        if (isInView && key.isScaleNote) color = Lerp(colorInView, key.colorEffectSelected, ColorShare);
        m_SmallKeys[index++]->color = color;
    }
}
