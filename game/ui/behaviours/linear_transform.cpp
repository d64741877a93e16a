/*
 * Moves objects along curves: an operation notes the end points and starts the timer, and Apply
 * blends between them. LinearTransformCanvas puts phases around this, from Waiting through
 * FadingIn to Moving and FadingOut. Enter starts the timer for a phase, OnFinished leads on from
 * Waiting and Moving, and Apply watches for the end of a fade. MoveTo, Clear and the like call
 * Init first, because they rely on the points that it fixes.
 */
#include "game/ui/behaviours/linear_transform.h"

#include "game/ui/behaviours/place.h"
#include "game/ui/behaviours/transparent_scale.h"

COMPONENT(LinearTransform, TimedBehaviour, duration, startPoint, endPoint, transitionToStartCurve, transitionToEndCurve,
          (void())MoveToStartPoint, (void())MoveToEndPoint, Clear)
COMPONENT(LinearLocalTransform, TimedBehaviour, curveMovement)
COMPONENT(LinearTransformCanvas, TimedBehaviour, duration, transitionToStartCurve, transitionToEndCurve, endPointTransform,
          endPointOffset, isLooping, isExactPositions, startPointExact, endPointExact, exactPositionIndex, durationWait,
          imageTransparentScaler, MoveToEndPoint, MoveToStartPoint, MoveWithExactPosition, SmoothDeactivate, Clear, SetToEndPoint)

// ---- LinearTransform

void LinearTransform::MoveToStartPoint(float seconds) {
    MoveToCustomPoint(*startPoint, seconds);
    // Has to follow the call above, since Activate clears the flag when no move is running.
    m_IsTransitionToStart = true;
}

void LinearTransform::MoveToCustomPoint(const Object& target, float seconds) {
    m_StartPos = Owner().Position().XY();
    // Read once: a target that moves on later isn't followed.
    m_EndPos = target.Position().XY() + m_Offset;
    m_Timer.SetDuration(seconds);
    Activate();
}

void LinearTransform::Activate() {
    // Asked before RunAgain starts the timer. A move from rest thus takes the end curve, and one
    // that interrupts a move to the start keeps the start curve.
    m_IsTransitionToStart &= IsActive();
    RunAgain();
}

void LinearTransform::Clear() {
    Owner().SetPosition(startPoint->Position());
    Deactivate();
}

void LinearTransform::Apply() {
    const Curve& curve = m_IsTransitionToStart ? transitionToStartCurve : transitionToEndCurve;
    Owner().SetPosition({Blend(m_StartPos, m_EndPos, curve), m_MyPosZ});
}

// ---- LinearLocalTransform

void LinearLocalTransform::Activate(Vector2 localTargetPos, float duration) {
    m_StartPos = Owner().LocalPosition().XY();
    m_EndPos = localTargetPos;
    Run(duration);
}

// ---- LinearTransformCanvas

void LinearTransformCanvas::Init() {
    if (std::exchange(m_Initialized, true)) return;
    // Comes before the places are read, so that the default start is the exact one.
    if (isExactPositions) Owner().SetPosition(startPointExact->Position());

    m_MoveStartPos = m_MoveEndPos = m_DefaultStartPos = Place::Of(Owner()).XY();
    // Without an endPointTransform, a start of (10, 0) and an offset of (0, 50) give an end of
    // (10, 50).
    m_DefaultEndPos = (endPointTransform ? Place::Of(*endPointTransform).XY() : m_DefaultStartPos) + endPointOffset.Current();
}

void LinearTransformCanvas::MoveTo(EDirection direction) {
    Init();
    // From the present place, so turning round in mid-move makes no jump.
    m_MoveStartPos = Place::Of(Owner()).XY();
    m_MoveEndPos = direction == EDirection::ToStart ? m_DefaultStartPos : m_DefaultEndPos;
    m_Direction = direction;
    Enter(EPhase::Moving);
}

void LinearTransformCanvas::MoveWithExactPosition() {
    Init();
    if (!IsActive()) m_Direction = EDirection::None;
    Enter(EPhase::Waiting);
}

void LinearTransformCanvas::SmoothDeactivate() {
    // While it waits, nothing has been faded in that could fade out. The phase keeps its last
    // value after a stop, hence the question whether it is active.
    if (!imageTransparentScaler || (IsActive() && m_Phase == EPhase::Waiting)) return End();
    imageTransparentScaler->ScaleDown();
    Enter(EPhase::FadingOut);
}

void LinearTransformCanvas::Clear() {
    Init();
    Place::SetXY(Owner(), m_DefaultStartPos);
    Deactivate();
}

void LinearTransformCanvas::SetToEndPoint() {
    Init();
    Place::SetXY(Owner(), m_DefaultEndPos);
    Deactivate();
}

float LinearTransformCanvas::Duration() const { return duration.Current(duration.sonyXperia != 0); }

int LinearTransformCanvas::GetExactPositionIndex() const {
    // A lone end point serves all aspects, whatever index is set for them.
    if (endPointExact.size() == 1) return 0;
    return exactPositionIndex.Current(/*hasWidest=*/false);
}

Vector2 LinearTransformCanvas::WayToStart() const {
    return m_Initialized ? m_DefaultStartPos - Place::Of(Owner()).XY() : Vector2();
}

void LinearTransformCanvas::Enter(EPhase phase) {
    m_Phase = phase;
    switch (phase) {
        case EPhase::Waiting: return Run(durationWait);
        case EPhase::Moving: return Run(Duration(), isLooping ? ERepeat::Restart : ERepeat::Once);
        // The run serves just to have Apply called, which looks whether the scaler is still busy.
        default: return Run(0, ERepeat::Endless);  // for as long as the fade takes
    }
}

void LinearTransformCanvas::Apply() {
    if (m_Phase == EPhase::Moving) return Move();
    if (imageTransparentScaler && imageTransparentScaler->IsScaling()) return;
    if (m_Phase == EPhase::FadingIn) return Enter(EPhase::Moving);
    if (m_Phase == EPhase::FadingOut) End();
}

void LinearTransformCanvas::OnFinished() {
    if (m_Phase == EPhase::Moving) return SmoothDeactivate();
    if (imageTransparentScaler) imageTransparentScaler->ScaleUp(true);
    Enter(imageTransparentScaler ? EPhase::FadingIn : EPhase::Moving);
}

void LinearTransformCanvas::Move() {
    const Curve& curve = m_Direction == EDirection::ToStart ? transitionToStartCurve : transitionToEndCurve;
    if (!isExactPositions) return Place::SetXY(Owner(), Blend(m_MoveStartPos, m_MoveEndPos, curve));

    // Both ends are read anew on each call, so the flight follows them. An index beyond the list
    // throws; an empty entry leaves the object where it is.
    const Object* end = endPointExact.at(GetExactPositionIndex());
    if (startPointExact && end) Owner().SetPosition(Blend(startPointExact->Position(), end->Position(), curve));
}

void LinearTransformCanvas::End() {
    Deactivate();
    if (isExactPositions) Owner().SetActive(false);
}
