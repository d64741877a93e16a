#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

// Rocks about each axis by rotation × magnitude degrees, out of step with its copies.
class SineRotation : public Component {
public:
    Vector3 magnitude, rotation;
    Vector3 rate;  // radians a second

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 m_Phase;
};

// Swings about its PARENT's origin: place the parent.
class SineSway : public Component {
public:
    Vector3 magnitude;
    Vector3 rate;                  // radians a second
    float waitTime = 0;            // shifts it in time
    bool isRandomDistance = true;  // out of step with its copies
    Vector3 distance;              // else these are the phases, and only an axis with one above 0 moves

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 m_Phase;
};

// Waits, shakes once along its curve, and waits again. It holds still while the scene fades.
class RandomShake : public TimedBehaviour {
public:
    float shakeAngleMax = 10;
    float scaleUpMin = 0, scaleUpMax = 0;  // added to its scale, with `isScaleUpEffect`
    bool isScaleUpEffect = false;
    float shakeWaitMin = 0.5f, shakeWaitMax = 2;
    float shakeDurationMin = 0.35f, shakeDurationMax = 0.65f;
    Curve animationCurve;  // begins and ends at 0, and may go below

    void SetShakeAngle();  // shakes now
    void SetWaitTime();

protected:
    void OnStart() override;
    void OnFrame() override;
    void Apply() override;
    void OnFinished() override;

private:
    Vector3 m_DefaultAngles;
    float m_DefaultScaleValue = 1, m_ShakeAngle = 0, m_ScaleUpValue = 0;
    bool m_IsShaking = false;
};

// Leans slowly towards a new angle every one to three seconds.
class RandomPeriodicSlerp : public Component {
public:
    float minAngle = -3, maxAngle = 5;

    void Disable() { SetOn(false); }

protected:
    void OnStep() override;

private:
    Quaternion m_Aim;
    int m_StepsLeft = 0;
};

// Drifts around the place that it has shortly after being enabled.
class WanderAroundPosition : public Component {
public:
    Vector3 wanderMaxDistance{1, 1, 1};
    float wanderLerp = 0.01f;  // of the way that is left, each physics step
    float wanderMinTime = 2, wanderMaxTime = 8;

    void Disable() { SetOn(false); }
    static int SecondsToFixeds(float seconds);

protected:
    void OnEnable() override { Wander(); }
    void OnDisable() override { StopRoutines(); }

private:
    Routine Wander();
};

// Turns a piece upright the short way, and keeps its body from turning until it is deactivated.
class RotateToStraightAndHold : public Component {
public:
    Curve rotationCurve;
    float duration = 0.15f;

    void Activate();
    void Deactivate();  // frees the body in every way

    bool IsActive() const { return m_Timer.IsRunning(); }  // still turning

protected:
    void OnStep() override;
    void OnReset() override {
        m_Timer.Stop();
        m_IsHolding = false;
    }

private:
    Timer m_Timer;
    float m_StartAngle = 0;
    bool m_IsHolding = false;
};
