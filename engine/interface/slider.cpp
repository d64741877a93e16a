/*
 * Turns the finger's horizontal place on the track into a value, and shows the value through the
 * anchors of fill and handle. A press notes the grip or moves the value at once; drags then go
 * through SetValue. That calls SetValueWithoutEvent, which rounds, clamps and places both parts,
 * and raises the event only if the stored value differs afterwards.
 */
#include "engine/interface/slider.h"

COMPONENT(Slider, Control, onValueChanged, fill, handle, m_Value, m_Min, m_Max, m_WholeNumbers, SetValue)

namespace {
void SetHorizontalAnchors(RectTransform& rectangle, float from, float to) {
    const Anchors before = rectangle.Anchor().value_or(Anchors{{0, 0.5f}, {0, 0.5f}});
    rectangle.SetAnchor({{from, before.min.y}, {to, before.max.y}});
}
}  // namespace

void Slider::OnPointerDown(const PointerEvent& event) {
    Control::OnPointerDown(event);
    if (!IsHeldBy(event)) return;
    // A handle that is taken off its middle doesn't jump.
    const bool isOnHandle = handle && handle->LocalRect().Contains(event.PositionIn(handle->Owner()));
    const Rect track = Track().LocalRect();
    // On a track from 0 to 200 with the handle at 100, a touch at 108 gives a grip of 8; dragging
    // to 128 then means 120, a share of 0.6.
    m_Grip = isOnHandle ? event.PositionIn(Track().Owner()).x - Lerp(track.min.x, track.max.x, Share()) : 0;
    if (!isOnHandle) OnDrag(event);
}

void Slider::OnDrag(const PointerEvent& event) {
    if (!IsHeldBy(event)) return;
    const Rect track = Track().LocalRect();
    SetValue(Lerp(m_Min, m_Max, InverseLerp(track.min.x, track.max.x, event.PositionIn(Track().Owner()).x - m_Grip)));
}

void Slider::SetValue(float value) {
    const float before = m_Value;
    SetValueWithoutEvent(value);
    if (const float now = m_Value; now != before) onValueChanged.Raise(now);
}

void Slider::SetValueWithoutEvent(float value) {
    if (std::isnan(value)) return;
    // Rounding comes first, so that its result is still held within the range.
    m_Value = Clamp(m_WholeNumbers ? std::nearbyint(value) : value, m_Min, m_Max);
    if (fill) SetHorizontalAnchors(*fill, 0, Share());
    if (handle) SetHorizontalAnchors(*handle, Share(), Share());
}

void Slider::SetRange(float min, float max) {
    m_Min = min;
    m_Max = max;
    // Even an unchanged value has to go through again, because its share, and with it the anchors,
    // depends on the range.
    SetValue(m_Value);
}

void Slider::SetWholeNumbers(bool wholeNumbers) {
    m_WholeNumbers = wholeNumbers;
    SetValue(m_Value);
}

Vector3 Slider::WorldPointAt(float share) const {
    const Rect track = Track().LocalRect();
    return Track().Owner().ToWorld({LerpUnclamped(track.min.x, track.max.x, share), track.Center().y});
}

RectTransform& Slider::Track() const {
    // The handle's parent comes first, then the fill's; with neither, the slider's own rectangle
    // is the track.
    const RectTransform* runner = handle ? handle : fill;
    return runner && runner->Owner().Parent() ? RectTransform::Of(*runner->Owner().Parent()) : Rectangle();
}
