#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

// One pass over a curve, in or out. A subclass overrides Apply, calls this one, and shows `m_CurveValue`.
class CurveTimer : public TimedBehaviour {
public:
    Curve myCurve;
    float duration = 0;

    virtual void SetFadeIn() { Begin(true); }
    virtual void SetFadeOut() { Begin(false); }

protected:
    void Apply() override { m_CurveValue = myCurve.Evaluate(m_Timer.Share()); }

    float m_CurveValue = 0;  // not clamped
    bool m_IsFadeIn = false;

private:
    void Begin(bool isFadeIn);
};

// Sits on its parent where the curve is 0. Where it is 1, it stays `offsetY` above the height that the parent had at
// Activate, however that moves. Its owner says where on the curve it is.
class CurveTransformByOffset : public Component {
public:
    Curve curve;
    float offsetY = 0;
    bool enablePosY = false;  // without it, it never moves

    void Activate();
    void SetDelta(float delta);
    void UpdateCurvePosition();

private:
    float m_ParentStartPosY = 0, m_Delta = 0;
};
