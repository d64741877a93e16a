/*
 * Turns the sphere by blending between two angles over time, and derives the places of its objects
 * from the current one. A swipe moves the focus, sets the target angle and starts the timer; Apply
 * then follows the curve and reports through OnTurned.
 */
#include "game/world/hub/sphere_rotator.h"

#include <numbers>

#include "game/core/context/tuner.h"

COMPONENT(SphereRotator, TimedBehaviour, scaleCurve, positionYCurve, rotationCurve)

namespace {
constexpr float LongTurnShare = 0.65f;  // of a single step's time, for each of several
constexpr float FinishingShare = 0.9f;
}  // namespace

void SphereRotator::Apply() {
    m_CurrentRotation = Blend(m_RotationStart, m_RotationEnd, rotationCurve);
    // At rest both angles are brought back into one round together, so that they do not grow with
    // each turn and the next one starts without a jump.
    if (!IsRotating()) m_CurrentRotation = m_RotationEnd = Repeat(m_RotationEnd, 360);
    OnTurned();
}

void SphereRotator::FinishRotation(bool immediate) {
    if (!IsRotating()) return;
    if (!immediate) return m_Timer.SetElapsed(std::max(m_Timer.Elapsed(), FinishingShare * m_RotationDuration));
    // The timer must be off first, as Apply settles on the end angle only when nothing is
    // rotating.
    Deactivate();
    Apply();
}

Vector3 SphereRotator::GetCurrentPosition(float defaultAngle) const {
    const float radians = 2 * std::numbers::pi_v<float> * ShareOfRound(defaultAngle);
    const float x = -std::sin(radians) * m_SphereRadius * Owner().LocalScale().x;
    return {x, GetCurrentPositionY(defaultAngle), std::cos(radians) * FocusItemDepth()};
}

void SphereRotator::Turn(int count, int direction) {
    if (count < 1) return;
    const int items = m_ItemValueMax - m_ItemValueMin + 1;
    // Wraps round: with values 1 to 6, a right turn from 1 gives 1 + (0 - 1 + 6) % 6 = 6.
    m_CurrentItemOnFocus = m_ItemValueMin + (m_CurrentItemOnFocus - m_ItemValueMin + direction * (count % items) + items) % items;
    m_RotationStart = m_CurrentRotation;
    m_RotationEnd += m_RotationStepAngles * count * direction;
    m_RotationDuration = Tuner::Instance()->hubWorldRotationDuration * (count == 1 ? 1 : LongTurnShare * count);
    SetStepRotation();
}

float SphereRotator::ShareOfRound(float defaultAngle) const { return Repeat(m_CurrentRotation - defaultAngle, 360) / 360; }
