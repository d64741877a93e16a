/*
 * Swings sizes and places along a curve, again and again or once. The resting value is stored on
 * first use behind a flag, as a later reading could catch the object in mid-swing. LoopingScale
 * reaches the object through Read and Write, which LoopingScaleCanvas directs to the rectangle's
 * size. OffsetTransform uses one timer for its delay and its move in turn.
 */
#include "game/ui/behaviours/looping.h"

#include "game/ui/behaviours/place.h"

COMPONENT(LoopingScale, TimedBehaviour, scaleDuration, scaleDurationMin, scaleDurationMax, defaultScale, loopScaleEnd,
          scaleEndMultiplier, scaleCurve, isAutoStart, isRandomDuration, isRandomStartScale, isScaleEndMultiplier,
          useObjectDefaultScale, ScaleWithLooping, (void())Deactivate)
COMPONENT(LoopingScaleCanvas, LoopingScale)
COMPONENT(LoopingTransition, TimedBehaviour, parentTransition, offset, duration, screenAspectOffset, screenAspectDuration,
          transitionCurve, isAutoStart, isRandomStartPosition, isAllDirections, (void())Activate, ResetPosition)
COMPONENT(OffsetTransform, TimedBehaviour, duration, startDelay, offset, offsetMin, offsetMax, transitionCurve, isAutoStart,
          isLooping, isRandomOffset, Activate, ResetToDefault, ResetToEndPoint)

// ---- LoopingScale

void LoopingScale::OnStart() {
    // Its owner may have started it already, and that run is left alone.
    if (IsActive()) return;
    if (isAutoStart) return ScaleWithLooping();
    Deactivate();
}

void LoopingScale::Init() {
    if (std::exchange(m_IsInitialized, true)) return;
    if (useObjectDefaultScale) defaultScale = Read();
    // Needs the default from the line above: 2 with a multiplier of 1.5 ends at 3.
    if (isScaleEndMultiplier) loopScaleEnd = defaultScale * scaleEndMultiplier;
    if (isRandomDuration) scaleDuration = Random::Float(scaleDurationMin, scaleDurationMax);
    m_StartScale = m_EndScale = defaultScale;
}

void LoopingScale::ScaleWithLooping() {
    Init();
    m_StartScale = defaultScale;
    m_EndScale = loopScaleEnd;
    Run(scaleDuration, ERepeat::Endless);
    // Follows Run, which begins the timer anew. Objects with equal durations then don't pulse in
    // step.
    if (isRandomStartScale) m_Timer.SetElapsed(Random::Float(0, scaleDuration));
    RefreshScaleByCurve();
}

void LoopingScale::Deactivate(bool isBackToDefault) {
    Init();
    if (isBackToDefault) Write(defaultScale);
    TimedBehaviour::Deactivate();
}

void LoopingScale::RefreshScaleByCurve() {
    Init();
    m_Timer.SetDuration(scaleDuration);  // owners change the pace while it runs
    Write(Blend(m_StartScale, m_EndScale, scaleCurve));
}

Vector2 LoopingScaleCanvas::Read() const { return RectTransform::Of(Owner()).Size(); }

void LoopingScaleCanvas::Write(Vector2 size) { RectTransform::Of(Owner()).SetSize(size); }

// ---- LoopingTransition

void LoopingTransition::OnStart() {
    Init();
    // One with a parentTransition starts even without isAutoStart.
    if (!IsActive() && (parentTransition || isAutoStart)) Activate();
}

void LoopingTransition::Init() {
    if (std::exchange(m_IsInitialized, true)) return;
    m_DefaultPos = Place::Of(Owner());
}

void LoopingTransition::Activate(bool isRandomStart) {
    Init();
    m_Offset = offset + screenAspectOffset.Current();
    const float seconds = duration + screenAspectDuration.Current();
    Run(seconds, ERepeat::Endless);
    if (isRandomStart) m_Timer.SetElapsed(Random::Float(0, seconds));
}

void LoopingTransition::ResetPosition() { WriteOwnAxes(m_DefaultPos); }

void LoopingTransition::Apply() {
    // Just the elapsed time is taken over. Its share of the curve still comes from its own
    // duration, so both are at the same point only if their durations are equal.
    if (parentTransition) m_Timer.SetElapsed(parentTransition->Elapsed());
    const Vector3 place = Blend(m_DefaultPos, m_DefaultPos + m_Offset, transitionCurve);
    if (isAllDirections) return Place::Set(Owner(), place);
    WriteOwnAxes(place);
}

void LoopingTransition::WriteOwnAxes(Vector3 place) {
    const Vector3 now = Place::Of(Owner());
    // An axis without an offset keeps its present value, so something else can move the object
    // along it.
    Place::SetXY(Owner(), {m_Offset.x != 0 ? place.x : now.x, m_Offset.y != 0 ? place.y : now.y});
}

// ---- OffsetTransform

void OffsetTransform::Init() {
    if (std::exchange(m_Initialized, true)) return;
    m_DefaultPosition = Place::Of(Owner());
    UpdateStartPosition();
    // Activate comes back to Init through ChooseEndPoint; the flag set above ends that circle.
    if (isAutoStart) Activate();
}

void OffsetTransform::Activate() {
    ChooseEndPoint();
    // The start point has been taken by now, so a shift during the delay is lost when the move
    // begins.
    m_IsDelayed = startDelay > 0;
    Run(m_IsDelayed ? startDelay : duration);
}

void OffsetTransform::UpdateStartPosition() { m_StartPosition = Place::Of(Owner()).XY(); }

void OffsetTransform::ResetToDefault() {
    Init();
    // After Init, which may itself have set off a move through isAutoStart.
    Deactivate();
    Place::Set(Owner(), m_DefaultPosition);
}

void OffsetTransform::ResetToEndPoint() {
    ChooseEndPoint();
    Deactivate();
    Place::Set(Owner(), m_EndPosition);
}

void OffsetTransform::ChooseEndPoint() {
    Init();
    UpdateStartPosition();
    m_EndPosition = m_StartPosition;
    m_EndPosition +=
        isRandomOffset ? Vector2{Random::Float(offsetMin.x, offsetMax.x), Random::Float(offsetMin.y, offsetMax.y)} : offset;
}

void OffsetTransform::Apply() {
    if (!m_IsDelayed) Place::Set(Owner(), Blend(m_StartPosition, m_EndPosition, transitionCurve));
}

void OffsetTransform::OnFinished() {
    // The first finish ends the delay and starts the move proper.
    if (std::exchange(m_IsDelayed, false)) return Run(duration);
    // The next round starts from the place reached: with a curve that ends at 1 and an offset of
    // 5, it goes from 0 to 5, then to 10. The delay and a random offset come anew too.
    if (isLooping) Activate();
}
