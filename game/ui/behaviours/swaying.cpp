/*
 * Moves objects gently without any input: rocking, shaking, leaning, drifting and turning upright.
 * The sine motions compute their pose afresh from the game clock, so no error adds up. The shake
 * alternates between waiting and shaking on one timer, while the lean and the drift cover a fixed
 * share of the remaining way in each physics step and so slow down as they near their aim. Turning
 * upright has to be activated, and holds the body until it is deactivated.
 */
#include "game/ui/behaviours/swaying.h"

#include "engine/physics/rigid_body.h"
#include "game/core/scenes/scene_fader.h"

COMPONENT(SineRotation, Component, magnitude, rotation, rate)
COMPONENT(SineSway, Component, magnitude, rate, waitTime, isRandomDistance, distance)
COMPONENT(RandomShake, TimedBehaviour, shakeAngleMax, scaleUpMin, scaleUpMax, isScaleUpEffect, shakeWaitMin, shakeWaitMax,
          shakeDurationMin, shakeDurationMax, animationCurve, SetShakeAngle)
COMPONENT(RandomPeriodicSlerp, Component, minAngle, maxAngle, Disable)
COMPONENT(WanderAroundPosition, Component, wanderMaxDistance, wanderLerp, wanderMinTime, wanderMaxTime, Disable)
COMPONENT(RotateToStraightAndHold, Component, rotationCurve, duration)

namespace {

constexpr float LargestPhase = 10;
constexpr int FewestLeanSteps = 50, LeanStepsBelow = 150;
constexpr float LeanShare = 0.015f;  // of the turn that is left, each physics step
constexpr float AnchorDelay = 0.1f;  // seconds in which its owner may still place a wanderer

// The range of 0 to 10 is wider than a full turn of about 6.28 radians, so copies can start
// anywhere in the swing.
Vector3 RandomPhases() { return Vector3{Random::Float(), Random::Float(), Random::Float()} * LargestPhase; }

Vector3 Sines(Vector3 radians) { return {std::sin(radians.x), std::sin(radians.y), std::sin(radians.z)}; }

}  // namespace

// ---- Sines

void SineRotation::OnStart() { m_Phase = RandomPhases(); }

void SineRotation::OnFrame() {
    // Replaces the local rotation outright; an angle that the object was placed with is lost.
    Owner().SetLocalRotation(Quaternion::FromAngles(Sines(rate * Time::Game() + m_Phase) * rotation * magnitude));
}

void SineSway::OnStart() { m_Phase = RandomPhases(); }

void SineSway::OnFrame() {
    const Vector3 swing = Sines(rate * (Time::Game() + waitTime) + (isRandomDistance ? m_Phase : distance)) * magnitude;
    if (isRandomDistance) return Owner().SetLocalPosition(swing);
    const Vector3 now = Owner().LocalPosition();
    // An axis that doesn't swing keeps its present value, so other code may move the object along
    // it.
    Owner().SetLocalPosition(
        {distance.x > 0 ? swing.x : now.x, distance.y > 0 ? swing.y : now.y, distance.z > 0 ? swing.z : now.z});
}

// ---- RandomShake

void RandomShake::OnStart() {
    m_DefaultAngles = Owner().LocalRotation().Angles();
    m_DefaultScaleValue = Owner().LocalScale().x;
    // A shake or a wait that was asked for before the first frame goes on; only the resting pose
    // had to be read.
    if (IsActive()) return;
    // The upper end is left out, so this draws 0 or 1: about half of the copies begin with a wait
    // and the others shake at once.
    if (Random::Int(0, 2) == 1) return SetWaitTime();
    SetShakeAngle();
}

void RandomShake::OnFrame() {
    const SceneFader* fader = SceneFader::Instance();
    // Skipping the base step stops the timer's progress too, so a shake resumes after the fade
    // where it stood.
    if (!fader || fader->IsFinishedFading()) TimedBehaviour::OnFrame();
}

void RandomShake::SetShakeAngle() {
    m_IsShaking = true;
    m_ShakeAngle = Random::Float(-shakeAngleMax, shakeAngleMax);
    m_ScaleUpValue = Random::Float(scaleUpMin, scaleUpMax);
    Run(Random::Float(shakeDurationMin, shakeDurationMax));
}

void RandomShake::SetWaitTime() {
    m_IsShaking = false;
    Run(Random::Float(shakeWaitMin, shakeWaitMax));
}

void RandomShake::Apply() {
    if (!m_IsShaking) return;
    const float value = animationCurve.Evaluate(m_Timer.Share());
    Owner().SetLocalRotation(Quaternion::FromAngles(m_DefaultAngles + Vector3(0, 0, value * m_ShakeAngle)));
    if (!isScaleUpEffect) return;
    // The curve's value is added to the size without its sign: a resting x of -1 with 0.2 to add
    // gives 1.2, written as x -1.2 and y 1.2. Both axes take their size from the resting x.
    const float grown = value * m_ScaleUpValue, size = std::abs(m_DefaultScaleValue) + grown;
    Owner().SetLocalScale({std::copysign(size, m_DefaultScaleValue), size, 1});  // a mirrored thing stays on its feet
}

void RandomShake::OnFinished() {
    if (m_IsShaking) return SetWaitTime();
    SetShakeAngle();
}

// ---- Slow drifts

void RandomPeriodicSlerp::OnStep() {
    // The count begins at 0, so the very first step already draws an aim.
    if (--m_StepsLeft <= 0) {
        m_Aim = Quaternion::AboutZ(Random::Float(minAngle, maxAngle));
        m_StepsLeft = Random::Int(FewestLeanSteps, LeanStepsBelow);
    }
    // With 0.015 a step, about 22% of the turn is left after 100 steps, so a new aim often comes
    // before the old one is reached.
    Owner().SetRotation(Quaternion::Blend(Owner().Rotation(), m_Aim, LeanShare));
}

int WanderAroundPosition::SecondsToFixeds(float seconds) { return static_cast<int>(Time::ToUnits(seconds) / Time::StepUnits); }

Routine WanderAroundPosition::Wander() {
    co_await Seconds(AnchorDelay);
    const Vector3 anchor = Owner().Position();
    while (true) {
        // At least one step, because the outer loop pauses only inside the inner one; with none it
        // would spin without ever giving control back.
        const int steps = std::max(SecondsToFixeds(Random::Float(wanderMinTime, wanderMaxTime)), 1);
        // Each aim is measured from the anchor and not from the present place, so the drift can't
        // carry the object further and further away.
        const Vector3 aim = anchor + wanderMaxDistance * Random::InUnitSphere();
        for (int step = 0; step < steps; ++step) {
            Owner().SetPosition(Lerp(Owner().Position(), aim, wanderLerp));
            co_await Step();
        }
    }
}

// ---- RotateToStraightAndHold

void RotateToStraightAndHold::OnStep() {
    if (IsActive()) {
        const bool hasEnded = m_Timer.Advance(Time::Delta());
        // From 350 degrees it turns on to 360, from 10 back to 0. The last step writes a plain 0
        // for both.
        const float upright = m_StartAngle > 180 ? 360 : 0;
        Owner().SetLocalAngle(hasEnded ? 0 : Lerp(m_StartAngle, upright, rotationCurve.Evaluate(m_Timer.Share())));
    }
    // Goes off once the turn is over, but the body stays frozen, since only deactivating it clears
    // the hold.
    SetOn(IsActive());
}

void RotateToStraightAndHold::Activate() {
    if (const auto body = Get<RigidBody>()) body->freezeRotation = true;
    m_StartAngle = Owner().LocalAngle();
    m_IsHolding = true;
    m_Timer.Start(duration);
    SetOn(true);
}

void RotateToStraightAndHold::Deactivate() {
    // Without a hold to end, the body's freezes are left alone; otherwise a stray call would clear
    // those that others have set.
    if (!std::exchange(m_IsHolding, false)) return;
    if (const auto body = Get<RigidBody>()) body->freezeX = body->freezeY = body->freezeRotation = false;
    m_Timer.Stop();
    SetOn(false);
}
