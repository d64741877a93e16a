/*
 * Fits objects to the device and the shape of its screen. Most of the components pick a value when
 * they are created or started, and apply it once to the size, scale or position of their own
 * object through the helpers Resize and Shift. Those that change a value relative to the old one
 * switch themselves off afterwards, because a second run would add up. BackgroundScaling differs:
 * it follows its camera every frame.
 */
#include "game/core/layout/screen_aspect.h"

#include "engine/drawing/camera.h"
#include "engine/interface/rect_transform.h"
#include "game/core/context/area_tuners.h"

RECORD(ScreenAspectTransformBounds::ScreenAspectBounds, aspectType, top, bottom, left, right, width, height, offsetX, offsetY,
       isBounds, isWidth, isHeight, isOffsetX, isOffsetY)
RECORD(ScreenAspectObjectData, screenAspect, objectBundle)

COMPONENT(ScreenAspectFactor, Component, scale, extraScalePhone, extraScaleTablet, enableExtraScalePhone, enableExtraScaleTablet,
          isHorizontalScale, isVerticalScale)
COMPONENT(ScreenAspectRectSizeScale, ScreenAspectFactor)
COMPONENT(ScreenAspectScale, ScreenAspectFactor)
COMPONENT(ScreenAspectRectSize, Component, size, isSonyXperiaSize, isEnableSizeX, isEnableSizeY)
COMPONENT(ScreenAspectDimension, Component, dimension, isSonyXperiaDimension, isHorizontal, isVertical)
COMPONENT(ScreenAspectOffset, Component, offset, isSonyXperiaOffset)
COMPONENT(ScreenAspectTransform, Component, screenAspect, offset, isCanvasElement)
COMPONENT(ScreenAspectTransformBounds, Component, screenAspectBounds)
COMPONENT(ScreenAspectPicker, Component, objectData)
COMPONENT(PlatformTransform, Component, offset, isCanvasElement, isIOSTransform)
COMPONENT(ScaleUI, Component, isReverseScale)
COMPONENT(BackgroundScaling, Component, myCamera, scaleMultiplierX, scaleMultiplierY, isMultiply)

namespace {
// An axis that isn't taken keeps its old value, so a component can change the width and leave the
// height to others.
Vector2 WithAxes(Vector2 old, Vector2 value, bool takesX, bool takesY) {
    return {takesX ? value.x : old.x, takesY ? value.y : old.y};
}

void Resize(RectTransform* rectangle, Vector2 size, bool alongX, bool alongY) {
    // Accepts null, for callers whose object may have no rectangle.
    if (rectangle && (alongX || alongY)) rectangle->SetSize(WithAxes(rectangle->Size(), size, alongX, alongY));
}

void Shift(Object& object, Vector2 offset, bool isInCanvas) {
    // Outside a canvas the object's position moves; inside it is the anchored position, so the
    // offset is then in the canvas's units.
    if (!isInCanvas) return object.SetPositionXY(object.Position().XY() + offset);
    RectTransform& rectangle = RectTransform::Of(object);
    rectangle.SetAnchoredPosition(rectangle.AnchoredPosition() + offset);
}
}  // namespace

void RectTransformUtils::SetRectTransformBounds(RectTransform& rectangle, float left, float right, float top, float bottom) {
    rectangle.SetMargins({left, right, top, bottom});
}

float ScreenAspectFactor::Factor() const {
    // A sonyXperia of zero counts as no value of its own for that device.
    const float factor = scale.Current(scale.sonyXperia != 0);
    // The extra scale multiplies the usual one: 1.2 with an extra 0.5 gives 0.6. A phone's is
    // looked at first, and at most one of the two applies.
    if (enableExtraScalePhone && DeviceUtils::IsPhone()) return factor * extraScalePhone;
    return enableExtraScaleTablet && DeviceUtils::IsTablet() ? factor * extraScaleTablet : factor;
}

// Those that add or multiply do nothing while they are off, so that a copy of their object isn't changed twice.
void ScreenAspectRectSizeScale::OnCreate() {
    if (!IsOn()) return;
    RectTransform& rectangle = RectTransform::Of(Owner());
    // With a factor of 1.5 along the horizontal only, 100 by 50 becomes 150 by 50.
    Resize(&rectangle, rectangle.Size() * Factor(), isHorizontalScale, isVerticalScale);
    SetOn(false);
}

// Sets the scale instead of multiplying the old one, so running again on a copy gives the same
// result and needs no guard.
void ScreenAspectScale::OnCreate() {
    const float factor = Factor();
    Owner().SetLocalScale({WithAxes(Owner().LocalScale().XY(), {factor, factor}, isHorizontalScale, isVerticalScale), 1});
}

void ScreenAspectRectSize::OnCreate() {
    Resize(&RectTransform::Of(Owner()), size.Current(isSonyXperiaSize), isEnableSizeX, isEnableSizeY);
}

void ScreenAspectDimension::OnCreate() {
    Resize(Get<RectTransform>(), dimension.Current(isSonyXperiaDimension), isHorizontal, isVertical);
}

void ScreenAspectOffset::OnCreate() {
    // Adds to the position, so it heeds the switch; the next line turns it off for later copies.
    if (IsOn()) Shift(Owner(), offset.Current(isSonyXperiaOffset), true);
    SetOn(false);
}

void ScreenAspectTransform::OnStart() {
    if (ResolutionUtils::GetScreenAspectType() == screenAspect) Shift(Owner(), offset, isCanvasElement);
    SetOn(false);
}

void ScreenAspectTransformBounds::OnStart() {
    const auto rectangle = Get<RectTransform>();
    const auto entry =
        std::ranges::find(screenAspectBounds, ResolutionUtils::GetScreenAspectType(), &ScreenAspectBounds::aspectType);
    // The first entry for this shape counts. Without one the rectangle stays as it was laid out.
    if (!rectangle || entry == screenAspectBounds.end()) return;
    if (entry->isBounds)
        RectTransformUtils::SetRectTransformBounds(*rectangle, entry->left, entry->right, entry->top, entry->bottom);
    // Size follows the margins and offset follows both, so that on the axes they take, the later
    // ones have the last word.
    Resize(rectangle, {entry->width, entry->height}, entry->isWidth, entry->isHeight);
    rectangle->SetAnchoredPosition(
        WithAxes(rectangle->AnchoredPosition(), {entry->offsetX, entry->offsetY}, entry->isOffsetX, entry->isOffsetY));
}

void ScreenAspectPicker::OnFrame() {
    const auto show = [](const ScreenAspectObjectData& data, bool isShown) {
        for (const Ref<Object>& object : data.objectBundle) {
            if (object) object->SetActive(isShown);
        }
    };
    // Makes this a single run, in the first frame that the component gets.
    SetOn(false);
    // All bundles are hidden before the chosen one is shown, so an object that is in several of
    // them ends up visible. For a shape without an entry everything stays hidden.
    for (const ScreenAspectObjectData& data : objectData) show(data, false);
    const auto chosen =
        std::ranges::find(objectData, ResolutionUtils::GetScreenAspectType(), &ScreenAspectObjectData::screenAspect);
    if (chosen != objectData.end()) show(*chosen, true);
}

void PlatformTransform::OnStart() {
    if (!isIOSTransform) Shift(Owner(), offset, isCanvasElement);
    SetOn(false);
}

void ScaleUI::OnStart() {
    if (!Get<RectTransform>()) return;
    // The reverse mirrors the value around 1: 1.2 becomes 0.8, and 1 stays 1.
    const float usual = TunerScale::Instance()->MyScaleUiValue(), value = isReverseScale ? 2 - usual : usual;
    Owner().SetLocalScale({value, value, 1});
}

void BackgroundScaling::OnStart() {
    if (!myCamera) myCamera = Camera::Main();
    // Applied at once, so the scale is right without waiting for the first late frame.
    OnLateFrame();
}

void BackgroundScaling::OnLateFrame() {
    // Without a camera, be it never found or gone since, there is nothing to follow.
    if (!myCamera) return SetOn(false);
    // Multiplying makes the object grow with the view, so it keeps its share of the picture;
    // dividing shrinks it as the view grows. At a camera size of 5, a multiplier of 0.2 gives 1 or
    // 0.04.
    const float factor = isMultiply ? myCamera->Size() : 1 / myCamera->Size();
    const Vector3 scale{scaleMultiplierX * factor, scaleMultiplierY * factor, 1};
    // Written only on a change, so a camera that keeps its size leaves the object untouched.
    if (scale != Owner().LocalScale()) Owner().SetLocalScale(scale);
}
