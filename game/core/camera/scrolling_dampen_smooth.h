#pragma once

#include "engine/objects/component.h"

// Measures the fling with which a pointer lets go of its object, along its main axis, and lets that die away.
// Whoever reads the force applies it.
class ScrollingDampenSmooth : public Component {
public:
    float inertia = 0.02f;  // the share lost in a frame

    void Activate();  // for the next release
    bool IsSlowingDown() const { return m_State == EState::SlowDown; }
    Vector2 DampenForce() const { return m_DampenForce; }  // units a frame

protected:
    void OnFrame() override;
    void OnPointerUp(const PointerEvent& event) override;

private:
    enum class EState { Disabled, Tracking, SlowDown };

    EState m_State = EState::Disabled;
    Vector2 m_PreviousPoint, m_DampenForce;
};
