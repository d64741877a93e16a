#pragma once

#include "game/core/util/per_aspect.h"
#include "game/ui/behaviours/timed_behaviour.h"

// Pulses between two scales for ever. Its curve must repeat: { "keys": "smooth", "after": "PingPong" }.
class LoopingScale : public TimedBehaviour {
public:
    float scaleDuration = 0.35f;
    float scaleDurationMin = 1, scaleDurationMax = 1;  // with `isRandomDuration`
    Vector2 defaultScale{1, 1}, loopScaleEnd;
    float scaleEndMultiplier = 0;  // with `isScaleEndMultiplier` the end is `defaultScale` times this
    Curve scaleCurve;
    bool isAutoStart = false, isRandomDuration = false, isRandomStartScale = false, isScaleEndMultiplier = false;
    bool useObjectDefaultScale = false;  // `defaultScale` is what it was placed with

    void Init();
    void ScaleWithLooping();
    void Deactivate() { Deactivate(true); }
    void Deactivate(bool isBackToDefault);
    void SetDefaultScale(Vector3 scale) { defaultScale = scale.XY(); }
    void RefreshScaleByCurve();

protected:
    void OnStart() override;
    void Apply() override { RefreshScaleByCurve(); }

    virtual Vector2 Read() const { return Owner().LocalScale().XY(); }
    virtual void Write(Vector2 scale) { Owner().SetLocalScale(scale); }

private:
    Vector2 m_StartScale, m_EndScale;
    bool m_IsInitialized = false;
};

// The same with the size of its rectangle.
class LoopingScaleCanvas : public LoopingScale {
protected:
    Vector2 Read() const override;
    void Write(Vector2 size) override;
};

// Swings between its place and an offset from there for ever. Its curve must repeat.
class LoopingTransition : public TimedBehaviour {
public:
    Ref<LoopingTransition> parentTransition;  // starts by itself, and keeps that one's time
    Vector3 offset;
    float duration = 0.35f;
    PerAspect<Vector2> screenAspectOffset;  // added to the two above
    PerAspect<float> screenAspectDuration;
    Curve transitionCurve;
    bool isAutoStart = false, isRandomStartPosition = false;
    bool isAllDirections = true;  // false: leaves z, and an axis without offset, to others

    void Activate() { Activate(isRandomStartPosition); }
    void Activate(bool isRandomStart);
    void ResetPosition();

    float Elapsed() const { return m_Timer.Elapsed(); }

protected:
    void OnStart() override;
    void Apply() override;

private:
    void Init();
    void WriteOwnAxes(Vector3 place);

    Vector3 m_DefaultPos, m_Offset;
    bool m_IsInitialized = false;
};

// Slides by an offset from wherever it is. In a loop each pass begins where the last one ended.
class OffsetTransform : public TimedBehaviour {
public:
    float duration = 0.5f, startDelay = 0;
    Vector2 offset, offsetMin, offsetMax;  // the last two with `isRandomOffset`
    Curve transitionCurve;
    bool isAutoStart = false, isLooping = false, isRandomOffset = false;

    void Init();
    void Activate();
    void UpdateStartPosition();
    void ResetToDefault();   // stops, where it was placed
    void ResetToEndPoint();  // stops, one whole offset further

protected:
    void OnStart() override { Init(); }
    void Apply() override;
    void OnFinished() override;

private:
    void ChooseEndPoint();

    Vector3 m_DefaultPosition;
    Vector2 m_StartPosition, m_EndPosition;
    bool m_Initialized = false, m_IsDelayed = false;
};
