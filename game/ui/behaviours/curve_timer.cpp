/*
 * Plays a curve once by a timer, and separately sets an object's height by a curve position that
 * is handed in.
 */
#include "game/ui/behaviours/curve_timer.h"

COMPONENT(CurveTimer, TimedBehaviour, myCurve, duration, SetFadeIn, SetFadeOut)
COMPONENT(CurveTransformByOffset, Component, curve, offsetY, enablePosY)

void CurveTimer::Begin(bool isFadeIn) {
    m_IsFadeIn = isFadeIn;
    m_CurveValue = 0;
    Run(duration);
}

void CurveTransformByOffset::Activate() { m_ParentStartPosY = Owner().Parent()->Position().y; }

void CurveTransformByOffset::SetDelta(float delta) {
    m_Delta = delta;
    UpdateCurvePosition();
}

void CurveTransformByOffset::UpdateCurvePosition() {
    if (!enablePosY) return;
    Vector3 place = Owner().Parent()->Position();
    // Parent at 2 now and at 1 on Activate, offsetY 3, curve 0.5: halfway from 2 to 4 is 3.
    place.y = LerpUnclamped(place.y, m_ParentStartPosY + offsetY, curve.Evaluate(m_Delta));
    Owner().SetPosition(place);
}
