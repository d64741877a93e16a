#pragma once

#include "game/core/util/per_aspect.h"
#include "game/ui/behaviours/timed_behaviour.h"

class TransparentScale;

// Moves its object through the world, from where it is to where another one stands. It keeps the z of its first frame.
class LinearTransform : public TimedBehaviour {
public:
    float duration = 0.5f;
    Ref<Object> startPoint, endPoint;
    Curve transitionToStartCurve, transitionToEndCurve;  // a move that cuts one to the start short keeps that curve

    void MoveToStartPoint() { MoveToStartPoint(duration); }
    void MoveToStartPoint(float seconds);
    virtual void MoveToEndPoint() { MoveToEndPoint(duration); }
    void MoveToEndPoint(float seconds) { MoveToCustomPoint(*endPoint, seconds); }
    void MoveToCustomPoint(const Object& target, float seconds);
    void Activate();                                       // the last move again, from where that began
    void Clear();                                          // stops, on `startPoint`
    void SetOffset(Vector2 offset) { m_Offset = offset; }  // added to the targets of later moves

    bool IsCloseToEndPoint() const { return m_Timer.Share() > 0.75f; }

protected:
    void OnStart() override { m_MyPosZ = Owner().Position().z; }
    void OnReset() override { Deactivate(); }
    void Apply() override;

private:
    Vector2 m_StartPos, m_EndPos, m_Offset;
    float m_MyPosZ = 0;
    bool m_IsTransitionToStart = false;
};

// Moves its object to a point of its parent, at a local z of 0.
class LinearLocalTransform : public TimedBehaviour {
public:
    Curve curveMovement;

    void Activate(Vector2 localTargetPos, float duration);

protected:
    void OnReset() override { Deactivate(); }
    void Apply() override { Owner().SetLocalPosition(Blend(m_StartPos, m_EndPos, curveMovement)); }

private:
    Vector2 m_StartPos, m_EndPos;
};

// Slides a piece of the interface between where it was placed and an end point.
class LinearTransformCanvas : public TimedBehaviour {
public:
    PerAspect<float> duration{0.3f, 0.3f, 0.3f, 0.3f, 0};  // 0 on the widest screens: as on the next narrower ones
    Curve transitionToStartCurve, transitionToEndCurve;
    Ref<Object> endPointTransform;  // lends its anchored position; none: its own place
    PerAspect<Vector2> endPointOffset;
    bool isLooping = false;

    // A flight instead, between two things in the world that may move. Its object is made inactive at the end.
    bool isExactPositions = false;
    Ref<Object> startPointExact;
    std::vector<Ref<Object>> endPointExact;
    PerAspect<int> exactPositionIndex;  // which of those; the widest screens take that of the next narrower ones
    float durationWait = 0;             // before MoveWithExactPosition fades in

    Ref<TransparentScale> imageTransparentScaler;  // fades it in before a flight, and out after any move

    void Init();  // fixes both points; comes by itself with the first frame or operation
    void MoveToEndPoint() { MoveTo(EDirection::ToEnd); }
    void MoveToStartPoint() { MoveTo(EDirection::ToStart); }
    void MoveWithExactPosition();
    void SmoothDeactivate();  // fades out first, if it can
    void Clear();             // stops, on the start point
    void SetToEndPoint();

    float Duration() const;
    int GetExactPositionIndex() const;
    Vector2 WayToStart() const;  // from where it is now

protected:
    void OnStart() override { Init(); }
    void Apply() override;
    void OnFinished() override;

private:
    enum class EDirection { None, ToStart, ToEnd };
    enum class EPhase { Waiting, FadingIn, Moving, FadingOut };

    void MoveTo(EDirection direction);
    void Enter(EPhase phase);
    void Move();
    void End();

    Vector2 m_DefaultStartPos, m_DefaultEndPos, m_MoveStartPos, m_MoveEndPos;
    EDirection m_Direction = EDirection::None;
    EPhase m_Phase = EPhase::Moving;
    bool m_Initialized = false;
};
