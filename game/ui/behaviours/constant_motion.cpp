/*
 * Moves, turns and scrolls objects in small steps, mostly from their frame callbacks;
 * ConstantTranslate flies in a routine instead, begun anew on enabling. Steps that have a speed
 * are multiplied by the frame's time, while LerpTowardsTransform and LookAtOnUpdate close a share
 * of the remaining gap per frame.
 */
#include "game/ui/behaviours/constant_motion.h"

#include "engine/drawing/renderer.h"

COMPONENT(LinearRotation, Component, rotation, speed, isAutoStart, isTimeIndependentUpdate, Activate, Deactivate, Clear)
COMPONENT(ConstantRotate, Component, rate)
COMPONENT(LinearScrolling, Component, direction, speed, isRandomDirX, isRandomDirY, randomDirXMin, randomDirXMax, randomDirYMin,
          randomDirYMax, loopingEndPointOffset, isLoopingX, isLoopingY)
COMPONENT(ConstantTranslate, Component, translation, translationRandomVarianceOnEnable, stopAtPosition, lifetime,
          stopAtCertainPosition, destroyAfterSeconds)
COMPONENT(MoveTextureOffsetOnUpdate, Component, rate)
COMPONENT(LerpTowardsTransform, Component, target, offset, lerpT)
COMPONENT(LookAtOnUpdate, Component, lookAtTarget, plusAngle, localScale, slerpT)

constexpr float LandingDistance = 1;

// ---- LinearRotation

void LinearRotation::OnFrame() {
    const Vector3 step = rotation * speed * (isTimeIndependentUpdate ? Time::UnscaledDelta() : Time::Delta());
    Owner().Rotate(step);
}

void LinearRotation::Activate() {
    // OnStart switches the component by isAutoStart or this flag, so an Activate that comes before
    // OnStart isn't undone there.
    m_WasActivated = true;
    SetOn(true);
}

void LinearRotation::Clear() {
    Owner().SetRotation({});
    Deactivate();
}

// ---- LinearScrolling

void LinearScrolling::OnStart() {
    m_DirectionVector = {isRandomDirX ? Random::Float(randomDirXMin, randomDirXMax) : direction.x,
                         isRandomDirY ? Random::Float(randomDirYMin, randomDirYMax) : direction.y};
}

void LinearScrolling::OnFrame() {
    Vector2 place = Owner().Position().XY();
    // Taken in the first frame and not in OnStart, so a place given in between still counts as the
    // start of the loop.
    if (!m_MyStartPos) m_MyStartPos = place;
    place += m_DirectionVector * speed * Time::Delta();

    // The heading's sign makes one test serve both ways: drifting at -1, x = -10.2 with the end at
    // -10 gives -1 * -0.2 = 0.2, so it has arrived. An axis without drift never does.
    const auto hasArrived = [](float heading, float beyondEnd) { return heading != 0 && heading * beyondEnd >= 0; };
    const Vector2 beyondEnd = place - (*m_MyStartPos + loopingEndPointOffset);
    if (isLoopingX && hasArrived(m_DirectionVector.x, beyondEnd.x)) place.x = m_MyStartPos->x;
    if (isLoopingY && hasArrived(m_DirectionVector.y, beyondEnd.y)) place.y = m_MyStartPos->y;
    Owner().SetPositionXY(place);
}

// ---- ConstantTranslate

void ConstantTranslate::OnEnable() {
    // A routine left from an earlier enabling would add its own velocity, and its countdown could
    // destroy the object too early.
    StopRoutines();
    if (!Owner().Children().empty()) Owner().Children().front()->SetActive(true);
    if (lifetime > 0 && destroyAfterSeconds) DestroyAfterSeconds(lifetime);
    UpdateTranslation(translation + translationRandomVarianceOnEnable * Vector2{Random::Float(-1, 1), Random::Float(-1, 1)});
}

Routine ConstantTranslate::UpdateTranslation(Vector2 velocity) {
    // A step rarely ends exactly on the point, so coming within LandingDistance is enough and the
    // rest is set outright.
    while (!stopAtCertainPosition || (Owner().Position().XY() - stopAtPosition).Length() >= LandingDistance) {
        Owner().Translate(velocity * Time::Delta());
        co_await Frame();
    }
    Owner().SetPositionXY(stopAtPosition);
    Owner().SendUpwards("TranslationComplete", &Owner());
}

Routine ConstantTranslate::DestroyAfterSeconds(float seconds) {
    co_await Seconds(seconds);
    Owner().Destroy();
}

// ---- The small ones

void MoveTextureOffsetOnUpdate::OnFrame() {
    const auto renderer = Get<Renderer>();
    if (!renderer) return;
    // The picture repeats, and an offset that grew for ever would begin to move in jerks.
    const Vector2 offset = renderer->material.offset + rate * Time::Delta();
    renderer->material.offset = {Repeat(offset.x, 1), Repeat(offset.y, 1)};
}

void LerpTowardsTransform::OnFrame() {
    if (target) Owner().SetPosition(Lerp(Owner().Position(), target->Position() + offset, lerpT));
}

void LookAtOnUpdate::OnFrame() {
    if (!lookAtTarget) return;
    const Vector3 away = Owner().Position() - lookAtTarget->Position();
    // With the target 3 to the right, away is (-3, 0) and its angle 180; a plusAngle of 180 then
    // turns the x axis towards it.
    const float angle = std::atan2(away.y, away.x) * RadiansToDegrees + plusAngle;
    Owner().SetRotation(Quaternion::Blend(Owner().Rotation(), Quaternion::AboutZ(angle), Clamp01(slerpT)));
    Owner().SetLocalScale(localScale);
}
