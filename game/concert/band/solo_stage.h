#pragma once

#include "engine/drawing/animation/animation.h"
#include "engine/drawing/animation/curve.h"
#include "engine/objects/component.h"

class Animator;

enum class ESoloConcertAnimEvent { Invalid, FlipFaceDirection, FinishedShuffleRight, FinishedShuffleLeft, FinishedBackFlip };

// The player's bird in a concert. It sings and turns with each bar, jumps when it is tapped, and answers a swipe with a back
// flip or a shuffle. In a pack's intro it first bounces in the audience, and then walks to its podium.
class SoloStage : public Component {
public:
    enum class EState { Idle, Audience, Walk, BandPlay, TapJump, SpecialAnimation };

    Ref<Animator> myAnimator;
    Ref<Object> soloJumpParent, facing;
    float audienceTimeMin = 1.5f, audienceTimeMax = 3, bandPlayJumpTimeMin = 0.75f, bandPlayJumpTimeMax = 2;  // between hops
    float hopHeight = 0.4f, hopDuration = 0.3f;
    float jumpOffsetY = 7, jumpDurationUp = 0.1f, jumpDurationDown = 0.25f;
    Curve jumpCurveUp, jumpCurveDown;

    void PlaceAt(const Object& place, bool isOnPodium);  // and at its size
    Routine IntroWalk(Ref<Object> podium, float duration);
    void SetMusic(bool isPlaying);
    EState State() const { return m_CurrentState; }

    void OnColliderTouchDown(Object* touch);
    void OnColliderTouchUp(Object* touch);
    void SpecialAnimationEndEvent(ESoloConcertAnimEvent animEvent);

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Rest();
    void SwitchState(EState nextState, std::optional<AnimationId> animation);
    void TapAction();
    void ReadSwipe();
    void PlaySpecialAnimation(AnimationId animation);
    void Face(bool isLeft);
    Routine HopNowAndThen(float waitMin, float waitMax);
    Routine TapJump();
    Routine MoveToHeight(float height, float duration, Curve curve);

    EState m_CurrentState = EState::Idle;
    RoutineHandle m_Move;
    std::optional<AnimationId> m_Animation, m_BufferAnimation;  // the second is the latest swipe's, until its turn comes
    bool m_IsPlaying = false, m_IsOnPodium = false, m_IsFacingLeft = false;
    bool m_IsValidSoloTouchDown = false, m_IsSpecialAnimationEnding = false;
};

// On the animator's object, which hears the clips' events.
class SoloStageAnimEvents : public Component {
public:
    Ref<SoloStage> soloScript;

    void AlertObservers(ESoloConcertAnimEvent eventType) { soloScript->SpecialAnimationEndEvent(eventType); }
};
