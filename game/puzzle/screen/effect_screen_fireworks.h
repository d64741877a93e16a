#pragma once

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"

// Fireworks all over the screen, left and right in turn; also in a paused game.
class EffectScreenFireworks : public SingletonComponent<EffectScreenFireworks> {
public:
    // For a camera of `cameraSizeDefault`; they follow the size of the one that shows them.
    float cameraSizeDefault = 12, minFireworkDistance = 4;
    PerAspect<Vector2> positionMax;

    void Activate(float waitDurationMin, float waitDurationMax);  // seconds between two bursts
    void Deactivate() { SetOn(false); }
    bool IsActive() const { return IsOn(); }

protected:
    void OnCreate() override { SetOn(false); }
    void OnFrame() override;

private:
    Vector2 NextPosition();

    Vector2 m_PreviousPos;  // from the camera
    float m_WaitDurationMin = 0, m_WaitDurationMax = 0, m_WaitTimer = 0;
    bool m_IsLeftSide = false;
};
