/*
 * Fades one target by blending its alpha along a curve. Each request looks up the target and
 * limits again, notes the alphas to go between and starts the inherited timer, whose steps then
 * write the blend. A new fade normally sets out from the alpha that is showing, so turning round
 * halfway causes no jump.
 */
#include "game/ui/behaviours/transparent_scale.h"

#include "engine/drawing/sprite_renderer.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/image.h"
#include "game/core/context/tuner.h"

COMPONENT(TransparentScale, TimedBehaviour, objectGradient, objectImage, objectSprite, objectText, objectGroup, scaleDuration,
          scaleDurationUp, scaleDurationDown, alphaMin, alphaMax, alphaCurve, alphaUpCurve, alphaDownCurve, isSingleCurve,
          isStartMinScale, isStartMaxScale, isPopUpScaler, isLooping, isAutoStart, (void())ScaleUp, (void())ScaleDown)

void TransparentScale::Init() {
    m_Target = objectGradient ? Tintable(objectGradient) : TargetWithoutGradient();
    if (isPopUpScaler) {
        alphaMin = 0;
        alphaMax = Tuner::Instance()->popUpFaderAlphaMax;
    }
    // The target and the limits above are renewed on every call, the starting state below is set
    // once. The flag must be set before the automatic start, which comes back into this method and
    // would otherwise never end.
    if (std::exchange(m_Initialized, true)) return;

    // With both flags set, the maximum wins.
    if (isStartMinScale || isStartMaxScale) m_Target.SetAlpha(isStartMaxScale ? alphaMax : alphaMin);
    if (isAutoStart) ScaleUp(true);
}

void TransparentScale::ScaleUp(bool isResetScale, bool immediate) {
    Init();
    Begin(true, isResetScale ? alphaMin : m_Target.Alpha(), immediate);
}

void TransparentScale::ScaleDown(bool immediate) {
    Init();
    Begin(false, m_Target.Alpha(), immediate);
}

void TransparentScale::Begin(bool isUp, float startAlpha, bool immediate) {
    m_IsUp = isUp;
    m_StartAlpha = startAlpha;
    m_EndAlpha = isUp ? alphaMax : alphaMin;
    m_Target.SetAlpha(startAlpha);  // or a reset would show the old alpha for one more picture
    Run(Duration(), isLooping ? ERepeat::Restart : ERepeat::Once);
    // Advancing by the whole duration writes the end alpha within this call instead of in the next
    // frame. A looping fade stays active even so.
    if (immediate) Advance(Duration());
}

void TransparentScale::Apply() {
    const Curve& ownCurve = m_IsUp ? alphaUpCurve : alphaDownCurve;
    // The curve runs from start to end in both directions: fading out from 0.8 to 0, a value of
    // 0.25 gives 0.6.
    m_Target.SetAlpha(Blend(m_StartAlpha, m_EndAlpha, isSingleCurve ? alphaCurve : ownCurve));
}

float TransparentScale::Duration() const {
    if (isPopUpScaler) return m_IsUp ? Tuner::Instance()->popUpFadeUpTime : Tuner::Instance()->popUpFadeDownTime;
    if (isSingleCurve) return scaleDuration;
    return m_IsUp ? scaleDurationUp : scaleDurationDown;
}

// The order decides when several are named. A named object is searched for the first thing that it
// draws, just like the owner at the end.
Tintable TransparentScale::TargetWithoutGradient() const {
    if (objectImage) return Tintable(objectImage);
    if (objectSprite) return Tintable(objectSprite);
    if (objectText) return Tintable::Of(*objectText);
    return objectGroup ? Tintable(objectGroup) : Tintable::Of(Owner());
}
