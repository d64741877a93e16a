/*
 * Adjusts an object's position, scale and size to the shape of the screen. Follow runs on
 * creation, on reset and whenever the screen reports a change; ChangeAt computes the whole change
 * for the present aspect, and Follow applies only its difference from m_Applied. What others did
 * to the object in between is thus kept.
 */
#include "engine/interface/aspect_placement.h"

#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/interface/canvas.h"

constexpr float NarrowAspect = 4.0f / 3, UsualAspect = 16.0f / 9, WideAspect = 20.0f / 9;
constexpr float NarrowestAspect = 1, WidestAspect = 3;  // a window may be any sliver
constexpr float SmallestScale = 0.01f;                  // a scale of 0 could never be taken back

RECORD(AspectPlacement::Change, shift, scale, grow, covers)
COMPONENT(AspectPlacement, Component, narrow, wide, phone, minAspect, maxAspect, m_Applied, m_IsHiding)

void AspectPlacement::OnCreate() {
    Screen::OnChanged().Add(this, &AspectPlacement::Follow);
    Follow();
}

void AspectPlacement::OnReset() { Follow(); }

void AspectPlacement::Follow() {
    const Canvas* canvas = Owner().GetInParents<Canvas>();
    const float aspect = canvas ? canvas->Aspect() : Screen::Aspect();
    const Change now = ChangeAt(aspect), before = std::exchange(m_Applied, now);
    if (now != before) {
        Owner().SetLocalPosition(Owner().LocalPosition() + (now.shift - before.shift));
        // Divided by the old scale to undo it: from 0.5 to 0.8 the object is scaled by 1.6.
        Owner().SetLocalScale(Owner().LocalScale() * Vector3(now.scale.x / before.scale.x, now.scale.y / before.scale.y, 1));
    }
    if (now.grow != before.grow) Grow(now.grow - before.grow);

    const bool hides = aspect < minAspect.value_or(aspect) || aspect > maxAspect.value_or(aspect);
    // Acts only when the answer changes, so others may switch the object on or off meanwhile.
    if (hides != std::exchange(m_IsHiding, hides)) Owner().SetActive(!hides);
}

AspectPlacement::Change AspectPlacement::ChangeAt(float aspect) const {
    const bool isNarrow = aspect < UsualAspect;
    const Change& full = isNarrow ? narrow : wide;
    // 0 at 16:9 and 1 at 4:3 or 20:9, more beyond: a square window gives (1 - 1.78) / (1.33 -
    // 1.78) = 1.75, so a narrow scale of 0.8 becomes 0.65.
    const float share = (std::clamp(aspect, NarrowestAspect, WidestAspect) - UsualAspect) /
                        ((isNarrow ? NarrowAspect : WideAspect) - UsualAspect);
    const auto scaled = [share](float to) { return std::max(SmallestScale, LerpUnclamped(1.0f, to, share)); };
    const Change shape{full.shift * share, {scaled(full.scale.x), scaled(full.scale.y)}, full.grow * share};
    if (!Screen::IsPhone()) return shape;
    const Vector2 taken = phone.covers ? TakenByScale() : Vector2();
    return {shape.shift + phone.shift, shape.scale * phone.scale, shape.grow + phone.grow + taken};
}

Vector2 AspectPlacement::TakenByScale() const {
    const RectTransform& rectangle = *Get<RectTransform>();
    const Vector2 stretched = rectangle.Size() - rectangle.SizeBeyondAnchors();
    // At a phone scale of 0.8 a stretched width of 1000 gets 250 more, since 1250 * 0.8 is 1000
    // again.
    return {stretched.x / phone.scale.x - stretched.x, stretched.y / phone.scale.y - stretched.y};
}

void AspectPlacement::Grow(Vector2 by) {
    if (const auto rectangle = Get<RectTransform>()) return rectangle->SetSize(rectangle->Size() + by);
    // The camera's size is half the height it shows.
    if (const auto camera = Get<Camera>()) return camera->SetSize(camera->Size() + by.y / 2);
    if (const auto renderer = Get<SpriteRenderer>()) renderer->size = renderer->DrawnSize() + by;
}
