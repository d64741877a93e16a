#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

// Scales its object up to `scaleMax` or down to `scaleMin`, from where it is; by default also in a paused game.
class SingleScale : public TimedBehaviour {
public:
    float scaleDuration = 0.35f;
    float extraScaleMultiplier = 1;
    Vector2 scaleMin, scaleMax, defaultScale{1, 1};
    Curve scaleCurve, scaleUpCurve, scaleDownCurve;
    float scaleCurveHalfPointTime = 0.5f;
    bool isSingleCurve = true;   // `scaleCurve` for both directions
    bool isCanvasScale = false;  // changes its rectangle's size instead
    bool isPopUpScaler = false;  // between 0 and 1, with the Tuner's curves and times; those may overshoot
    bool isDoublePopUpSpeed = false;
    bool isImmediateScaleDown = false, isImmediateScaleUp = false;
    bool isStartMinScale = false;

    SingleScale() { isTimeIndependentUpdate = true; }

    void Init();
    void ScaleUp() { ScaleUp(true); }
    // Only a pop-up scaler is reset: it begins at nothing.
    void ScaleUp(bool isResetScaling, bool isExtraScaleMultiplier = false);
    virtual void ScaleUp(float duration, bool isResetScaling, bool isExtraScaleMultiplier);
    void ScaleUpImmediate();  // arrives with the next step
    void ScaleDown() { ScaleDown(false); }
    void ScaleDown(bool immediate) { ScaleDown(scaleDuration, immediate); }
    virtual void ScaleDown(float duration, bool immediate);  // an immediate one doesn't stop a running scale-up
    void Show();                                             // stops, at `scaleMax`
    void ResetScaling();                                     // stops, at `defaultScale`

    bool IsScaling() const { return IsActive(); }
    bool IsPastHalfPointTime() const { return m_CurveTime >= scaleCurveHalfPointTime; }

protected:
    void OnCreate() override { Init(); }
    void OnReset() override;
    void Apply() override;

private:
    void Begin(bool isUp, float duration, Vector2 endScale);
    const Curve& CurrentCurve() const;
    void Write(Vector2 scale);

    Vector2 m_StartScale, m_EndScale;
    float m_CurveTime = 0;
    bool m_IsInitialized = false, m_IsUp = false;
};

// The same for a single picture, in game time. Even an immediate scale-down waits for the next step.
class SingleScaleImage : public TimedBehaviour {
public:
    float scaleDuration = 0.35f;
    Vector2 scaleMin, scaleMax, defaultScale{1, 1};
    Curve scaleCurve;

    void ScaleUp() { Begin(scaleMax); }
    void ScaleDown() { Begin(scaleMin); }
    void ResetScaling();

protected:
    void OnReset() override { Deactivate(); }
    void Apply() override;

private:
    void Begin(Vector2 endScale);

    Vector2 m_StartScale, m_EndScale;
};

// Pops in, a little past its size and back, each time it is enabled.
class ScaleOnEnable : public Component {
public:
    Vector3 targetScale;  // 0: the scale that it was placed with
    float scaleMultiplier = 1.2f;
    int scaleUpDuration = 10, scaleDownDuration = 5;  // physics steps

    void Deactivate() { Owner().SetLocalScale({}); }
    void DestroyButton();  // shrinks away

protected:
    void OnCreate() override;
    void OnEnable() override { AnimateScale(m_FullScale); }

private:
    Routine AnimateScale(Vector3 target);
    Routine AnimateDestruction();

    Vector3 m_FullScale;
};
