#pragma once

#include "engine/drawing/animation/curve.h"
#include "game/ui/behaviours/timed_behaviour.h"

// An unseen sphere that turns about its vertical axis in equal steps. Its object's scale is its diameter at a radius of 0.5.
class SphereRotator : public TimedBehaviour {
public:
    Curve scaleCurve, positionYCurve;  // of an object, over one round that begins in front and goes left
    Curve rotationCurve;

    void OnSwipeLeft() { OnSwipeLeft(1); }
    void OnSwipeRight() { OnSwipeRight(1); }
    // Steps that are taken during a turn add up.
    virtual void OnSwipeLeft(int swipeCount) { Turn(swipeCount, 1); }
    virtual void OnSwipeRight(int swipeCount) { Turn(swipeCount, -1); }
    void FinishRotation(bool immediate);  // else its last tenth still plays

    bool IsRotating() const { return IsActive(); }
    float CurrentAngle() const { return m_CurrentRotation; }
    // Of an object that is in front when the sphere has turned by `defaultAngle`.
    float GetScaleMultiplier(float defaultAngle) const { return scaleCurve.Evaluate(ShareOfRound(defaultAngle)); }
    virtual float GetCurrentPositionY(float defaultAngle) const { return positionYCurve.Evaluate(ShareOfRound(defaultAngle)); }
    Vector3 GetCurrentPosition(float defaultAngle) const;  // from its middle; z is below 0 in front
    float FocusItemDepth() const { return -m_SphereRadius * Owner().LocalScale().z; }

protected:
    void Apply() override;

    virtual void SetStepRotation() { Run(m_RotationDuration); }
    virtual void OnTurned() {}

    float m_RotationStepAngles = 0, m_RotationDuration = 0, m_SphereRadius = 0.5f;
    int m_ItemValueMin = 0, m_ItemValueMax = 0, m_CurrentItemOnFocus = 0;

private:
    void Turn(int count, int direction);
    float ShareOfRound(float defaultAngle) const;

    float m_RotationStart = 0, m_RotationEnd = 0, m_CurrentRotation = 0;  // degrees
};
