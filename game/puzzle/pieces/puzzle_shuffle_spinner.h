#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

class ParticleSystem;

// The shuffle's ring, on a child of the camera. The blocks hang below it while it turns.
class PuzzleShuffleSpinner : public TimedBehaviour {
public:
    Curve curveRotationSpeed;
    float rotationSpeedMax = 1500;  // degrees a second
    float radiusFromHalfScreen = 0.5f;
    Ref<ParticleSystem> effectShuffleFinished;

    void SetShuffleAreaRadius();
    void AddChildObject(Object& child) { child.SetParent(&Owner()); }
    void SetObjectCount(int count) { m_ObjectCount = count; }
    // Each call gives the next: from straight below the middle, counter-clockwise.
    Vector2 GetGatherAroundPosition() { return DirectionOf(m_GatherIndex++) * m_CircleRadius; }
    Vector2 GetShuffleScatterForceDirection() { return DirectionOf(m_ScatterIndex++); }
    void ActivateRotation(float duration) { Run(duration); }
    void Clear();

protected:
    void Apply() override;
    void OnFinished() override;

private:
    Vector2 DirectionOf(int index) const;

    float m_CircleRadius = 0;
    int m_ObjectCount = 0, m_GatherIndex = 0, m_ScatterIndex = 0;
};
