/*
 * Samples the pointer's world position each frame while tracking. On release, the distance moved
 * since the last sample becomes the force, which then shrinks frame by frame until it is at rest.
 * Activate must come before the release, or the release is ignored.
 */
#include "game/core/camera/scrolling_dampen_smooth.h"

#include "engine/drawing/camera.h"
#include "engine/input/input.h"

COMPONENT(ScrollingDampenSmooth, Component, inertia, Activate)

namespace {
constexpr float RestingForce = 0.01f;

Vector2 PointerInWorld() { return Camera::Main() ? Camera::Main()->ScreenToWorld(Input::PointerPosition()) : Vector2(); }
}  // namespace

void ScrollingDampenSmooth::OnFrame() {
    if (m_State == EState::Tracking) {
        m_PreviousPoint = PointerInWorld();
    } else if (IsSlowingDown() && m_DampenForce.Length() > RestingForce) {
        // With inertia 0.02 a force of 0.5 takes 194 frames to fall to 0.01; the clamp keeps it
        // from changing sign.
        m_DampenForce *= 1 - Clamp01(inertia);
    } else {
        m_State = EState::Disabled;
        SetOn(false);
    }
}

void ScrollingDampenSmooth::OnPointerUp(const PointerEvent&) {
    if (m_State != EState::Tracking) return;
    const Vector2 fling = PointerInWorld() - m_PreviousPoint;
    m_DampenForce = std::abs(fling.x) > std::abs(fling.y) ? Vector2{fling.x, 0} : Vector2{0, fling.y};
    m_State = EState::SlowDown;
}

void ScrollingDampenSmooth::Activate() {
    m_PreviousPoint = PointerInWorld();
    m_State = EState::Tracking;
    SetOn(true);
}
