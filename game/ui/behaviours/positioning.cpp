/*
 * Places and scales objects by the position or size of others, as a rule for a few frames, after
 * which the component switches itself off. PositionByGivenTransform does the following; the
 * variant by aspect sets its offset before it starts, and PositionByGivenPlatformTransform
 * replaces its targets from outside and activates it. CenterScaleObject notes two measures at
 * creation and later applies the growth between them, with subclasses supplying the measure and
 * limiting the factors.
 */
#include "game/ui/behaviours/positioning.h"

#include "engine/interface/graphic.h"
#include "engine/interface/layout_group.h"

RECORD(PositionByGivenPlatformTransform::PlatformPosition, aspectType, givenPositionX, givenPositionY, givenPositionAndroidX,
       givenPositionAndroidY, offset, isAndroidPlatform)
COMPONENT(PositionByGivenTransform, Component, givenTransformX, givenTransformY, offset, isAutoStart, isConstantUpdate,
          isRectTransform, canvasUpdateCount, Activate)
COMPONENT(PositionByGivenTransformAndScreenAspect, PositionByGivenTransform, screenAspectOffset, isSonyXperiaOffset)
COMPONENT(PositionByGivenPlatformTransform, Component, givenPositions)
COMPONENT(CenterToArea, Component, areaBorderLeft, areaBorderRight, areaBorderTop, areaBorderBottom, enableHorizontal,
          enableVertical, isAutoSetAndHide, elements, canvasUpdateCount)
COMPONENT(CenterScaleObject, Component, freezeScaleX, freezeScaleY, isUniformScale, SetUpdateScale)
COMPONENT(CenterScaleImage, CenterScaleObject, parentImage, scaleImages, maxFactor)
COMPONENT(CenterScaleSprite, CenterScaleObject, parentSprite)
COMPONENT(ListItemPaddingModifier, Component, SetPaddingLeft, SetPaddingRight, SetPaddingBoth)
COMPONENT(ListItemSpacingModifier, Component, spacing)

namespace {

void SetAllOn(const std::vector<Ref<Graphic>>& graphics, bool on) {
    for (Graphic* graphic : graphics) {
        if (graphic) graphic->SetOn(on);
    }
}

}  // namespace

// ---- Following

void PositionByGivenTransform::OnStart() {
    // Frames left at this point mean that Activate was called before the start, perhaps by
    // PositionByGivenPlatformTransform; switching off now would cancel that request.
    if (isAutoStart || m_FramesLeft > 0) return Activate();
    SetOn(false);
}

void PositionByGivenTransform::OnLateFrame() {
    UpdatePosition();
    // With isConstantUpdate the counter is not touched and the component stays on. Otherwise a
    // count of 6 means one placing in Activate and six more in late frames.
    if (!isConstantUpdate && --m_FramesLeft <= 0) SetOn(false);
}

void PositionByGivenTransform::Activate() {
    // At least 1 even for a count of zero or less, so that OnStart can tell that Activate has been
    // called.
    m_FramesLeft = isRectTransform ? std::max(canvasUpdateCount, 1) : 1;
    UpdatePosition();
    SetOn(true);
}

void PositionByGivenTransform::UpdatePosition() {
    // Starts from the present place, so z and an axis without a target keep their values.
    Vector3 place = Owner().Position();
    if (givenTransformX) place.x = givenTransformX->Position().x + offset.x;
    if (givenTransformY) place.y = givenTransformY->Position().y + offset.y;
    Owner().SetPosition(place);
}

void PositionByGivenTransformAndScreenAspect::OnStart() {
    // Must come before the base's OnStart, which may place the object at once with this offset.
    offset = screenAspectOffset.Current(isSonyXperiaOffset);
    PositionByGivenTransform::OnStart();
}

void PositionByGivenPlatformTransform::OnStart() {
    const auto follower = Get<PositionByGivenTransform>();
    // The first entry for the present shape counts; without one the follower keeps its own
    // settings.
    const auto entry = std::ranges::find(givenPositions, ResolutionUtils::GetScreenAspectType(), &PlatformPosition::aspectType);
    if (!follower || entry == givenPositions.end()) return;

    Object* x = entry->isAndroidPlatform ? entry->givenPositionAndroidX : entry->givenPositionX;
    Object* y = entry->isAndroidPlatform ? entry->givenPositionAndroidY : entry->givenPositionY;
    if (!x && !y) return;
    // A missing x leaves the follower's own target in force, whereas a missing y clears it, and
    // the height then stays as it is.
    if (x) follower->givenTransformX = x;
    follower->givenTransformY = y;
    follower->offset = entry->offset;
    // This also wakes a follower that has already started and switched itself off.
    follower->Activate();
}

// ---- CenterToArea

void CenterToArea::OnCreate() {
    if (isAutoSetAndHide) SetAllOn(elements, false);
}

void CenterToArea::OnFrame() {
    Vector3 place = Owner().Position();
    if (enableHorizontal) place.x = (areaBorderLeft->Position().x + areaBorderRight->Position().x) / 2;
    if (enableVertical) place.y = (areaBorderTop->Position().y + areaBorderBottom->Position().y) / 2;
    Owner().SetPosition(place);
    // Counted after placing, so even a count of 0 centres the object once.
    if (++m_Frames < canvasUpdateCount) return;

    SetOn(false);
    if (!isAutoSetAndHide) return;
    // The elements come on before the object goes inactive, so whoever activates it later finds
    // them visible and in place.
    SetAllOn(elements, true);
    Owner().SetActive(false);
}

// ---- Scaling with another

void CenterScaleObject::OnCreate() {
    // Both measures are kept from creation, and each update starts from them, so repeated updates
    // do not multiply one another.
    m_ParentDefaultScale = ParentMeasure();
    m_MyDefaultScale = Owner().LocalScale();
    SetUpdateScale();
}

void CenterScaleObject::OnFrame() {
    UpdateScale();
    SetOn(false);
}

void CenterScaleObject::UpdateScale() {
    // A measure that was zero at first counts as not grown. A parent going from 100 to 150 gives
    // 1.5, which turns an own scale of 0.8 into 1.2.
    const auto growth = [](float now, float atFirst) { return atFirst == 0 ? 1 : now / atFirst; };
    const Vector2 now = ParentMeasure();
    Vector2 scale =
        m_MyDefaultScale.XY() * Factors({growth(now.x, m_ParentDefaultScale.x), growth(now.y, m_ParentDefaultScale.y)});
    // Compares the finished scales, not the growth, so an object placed with unequal axes becomes
    // uniform as well.
    if (isUniformScale) scale.x = scale.y = std::min(scale.x, scale.y);
    Owner().SetLocalScale({scale, m_MyDefaultScale.z});
}

Vector2 CenterScaleObject::Factors(Vector2 growth) const { return {freezeScaleX ? 1 : growth.x, freezeScaleY ? 1 : growth.y}; }

void CenterScaleImage::OnFrame() {
    // Takes two frames: the first scales while the graphics are off, the second shows them and
    // ends the work.
    if (!std::exchange(m_IsScaled, true)) return UpdateScale();
    SetAllOn(scaleImages, true);
    SetOn(false);
}

void CenterScaleImage::SetUpdateScale() {
    m_IsScaled = false;
    SetAllOn(scaleImages, false);
    SetOn(true);
}

Vector2 CenterScaleImage::ParentMeasure() const { return RectTransform::LocalRectOf(*parentImage).Size(); }

Vector2 CenterScaleImage::Factors(Vector2 growth) const {
    // Caps the growth, not the final scale, and lets shrinking through. With the default of 1 the
    // object never exceeds the scale it was created with.
    const Vector2 capped{std::min(growth.x, maxFactor.x), std::min(growth.y, maxFactor.y)};
    // In uniform mode the freeze flags are passed over: a frozen axis would count as 1 and, as the
    // smaller value, hold back the growth of both.
    return isUniformScale ? capped : CenterScaleObject::Factors(capped);
}

// ---- Lists

void ListItemPaddingModifier::Add(int left, int right) {
    const auto row = Get<LayoutGroup>();
    if (!row || row->Direction() != EDirection::Row) return;
    // Changes a copy and hands it back. The amounts add up over calls: 10 twice makes 20, and a
    // negative amount takes padding away.
    Edges padding = row->Padding();
    padding.left += left;
    padding.right += right;
    row->SetPadding(padding);
}

void ListItemSpacingModifier::OnStart() {
    // Chosen once at the start; a later change of the screen's shape is not followed.
    if (const auto group = Get<LayoutGroup>()) group->SetSpacing(spacing.Current());
}
