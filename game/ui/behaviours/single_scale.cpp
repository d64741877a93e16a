/*
 * Animates an object's scale, or its rectangle's size, towards a target. In SingleScale the public
 * calls run Init first; those that animate go on to Begin, which notes the present scale and
 * starts the timer, and Apply then blends along the chosen curve. Because a run starts from the
 * present scale, turning round halfway causes no jump. Pop-ups take their times and curves from
 * the Tuner, which must exist by then. ScaleOnEnable uses routines that move by physics steps
 * instead.
 */
#include "game/ui/behaviours/single_scale.h"

#include "engine/interface/rect_transform.h"
#include "game/core/context/tuner.h"

COMPONENT(SingleScale, TimedBehaviour, scaleDuration, extraScaleMultiplier, scaleMin, scaleMax, defaultScale, scaleCurve,
          scaleUpCurve, scaleDownCurve, scaleCurveHalfPointTime, isSingleCurve, isCanvasScale, isPopUpScaler, isDoublePopUpSpeed,
          isImmediateScaleDown, isImmediateScaleUp, isStartMinScale, (void())ScaleUp, (void())ScaleDown, Show, ResetScaling)
COMPONENT(SingleScaleImage, TimedBehaviour, scaleDuration, scaleMin, scaleMax, defaultScale, scaleCurve, ScaleUp,
          (void())ScaleDown, ResetScaling)
COMPONENT(ScaleOnEnable, Component, targetScale, scaleMultiplier, scaleUpDuration, scaleDownDuration, Deactivate, DestroyButton)

constexpr float PopInShare = 0.3f;  // of the way that is left, each physics step

// ---- SingleScale

void SingleScale::Init() {
    // Not only once: a pop-up may make this its scaler after its creation.
    if (isPopUpScaler) {
        // Runs at each Init, so for a pop-up these limits replace whatever the data has set.
        scaleMin = {0, 0};
        scaleMax = {1, 1};
        isOvershooting = true;
    }
    // The smallest scale is written only on the first call; later ones must not throw back a scale
    // that has changed since.
    if (!std::exchange(m_IsInitialized, true) && isStartMinScale) Write(scaleMin);
}

void SingleScale::OnReset() {
    Deactivate();
    // Cleared so that Init can apply the starting scale once more.
    m_IsInitialized = false;
    Init();
}

void SingleScale::ScaleUp(bool isResetScaling, bool isExtraScaleMultiplier) {
    ScaleUp(scaleDuration, isResetScaling, isExtraScaleMultiplier);
}

void SingleScale::ScaleUp(float duration, bool isResetScaling, bool isExtraScaleMultiplier) {
    Init();
    // Makes a pop-up grow from its smallest scale; without the reset it continues from its present
    // one.
    if (isPopUpScaler && isResetScaling) Write(scaleMin);
    // With a scaleMax of 1 and a multiplier of 1.2 the run ends at 1.2.
    Begin(true, duration, scaleMax * (isExtraScaleMultiplier ? extraScaleMultiplier : 1));
    if (isImmediateScaleUp) m_Timer.SkipToEnd();
}

void SingleScale::ScaleUpImmediate() {
    ScaleUp();
    m_Timer.SkipToEnd();
}

void SingleScale::ScaleDown(float duration, bool immediate) {
    Init();
    if (immediate || isImmediateScaleDown) return Write(scaleMin);
    Begin(false, duration, scaleMin);
}

void SingleScale::Show() {
    Init();
    Write(scaleMax);
    // Ends a run that may be under way, which would otherwise overwrite the scale just written.
    Deactivate();
}

void SingleScale::ResetScaling() {
    Init();
    Write(defaultScale);
    Deactivate();
}

void SingleScale::Begin(bool isUp, float duration, Vector2 endScale) {
    if (isPopUpScaler) {
        const Tuner& tuner = *Tuner::Instance();
        // The caller's duration is dropped for pop-ups. At double speed a tuner time of 0.4
        // becomes 0.2.
        duration = (isUp ? tuner.popUpFadeUpTime : tuner.popUpFadeDownTime) / (isDoublePopUpSpeed ? 2 : 1);
    }
    m_IsUp = isUp;
    // Read in the unit that Write uses: with isCanvasScale the limits are sizes of the rectangle,
    // not factors.
    m_StartScale = isCanvasScale ? RectTransform::Of(Owner()).Size() : Owner().LocalScale().XY();
    m_EndScale = endScale;
    m_CurveTime = 0;
    // Comes last, because Apply needs the start, the end and the direction.
    Run(duration);
}

void SingleScale::Apply() {
    m_CurveTime = m_Timer.Share();
    Write(Blend(m_StartScale, m_EndScale, CurrentCurve()));
}

const Curve& SingleScale::CurrentCurve() const {
    // Tested first, so a pop-up ignores isSingleCurve and its own curves.
    if (isPopUpScaler) return m_IsUp ? Tuner::Instance()->popUpScaleUpCurve : Tuner::Instance()->popUpScaleDownCurve;
    if (isSingleCurve) return scaleCurve;
    return m_IsUp ? scaleUpCurve : scaleDownCurve;
}

void SingleScale::Write(Vector2 scale) {
    if (isCanvasScale) return RectTransform::Of(Owner()).SetSize(scale);
    Owner().SetLocalScale(scale);
}

// ---- SingleScaleImage

void SingleScaleImage::ResetScaling() {
    Owner().SetLocalScale(defaultScale);
    Deactivate();
}

void SingleScaleImage::Begin(Vector2 endScale) {
    m_StartScale = Owner().LocalScale().XY();
    m_EndScale = endScale;
    Run(scaleDuration);
}

void SingleScaleImage::Apply() { Owner().SetLocalScale(Blend(m_StartScale, m_EndScale, scaleCurve)); }

// ---- ScaleOnEnable

void ScaleOnEnable::OnCreate() {
    // A targetScale of zero stands for the scale that the object has at creation.
    m_FullScale = targetScale == Vector3() ? Owner().LocalScale() : targetScale;
    Deactivate();
}

void ScaleOnEnable::DestroyButton() {
    if (!Owner().IsActiveInTree()) return Owner().Destroy();
    // A scaling still in progress would go on writing to the same scale as the destruction.
    StopRoutines();
    AnimateDestruction();
}

Routine ScaleOnEnable::AnimateScale(Vector3 target) {
    // Both durations are counted in physics steps, not in seconds.
    for (int step = 0; step < scaleUpDuration + scaleDownDuration; ++step) {
        // Aims beyond the target first, then at it. From 0 towards 1 with a multiplier of 1.2, the
        // first steps reach 0.36 and 0.612.
        const Vector3 aim = step < scaleUpDuration ? target * scaleMultiplier : target;
        Owner().SetLocalScale(Lerp(Owner().LocalScale(), aim, PopInShare));
        co_await Step();
    }
    // Each step covers only a share of the way left, about 3% of which remains after ten, so the
    // exact target is set at the end.
    Owner().SetLocalScale(target);
}

Routine ScaleOnEnable::AnimateDestruction() {
    // A target of zero stays zero when multiplied, so the object shrinks from the first step on
    // and is destroyed only when that is done.
    co_await AnimateScale({});
    Owner().Destroy();
}
