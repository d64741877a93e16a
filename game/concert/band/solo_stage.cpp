/*
 * Runs the player's bird as a state machine. Rest picks the state to return to from two flags,
 * whether music plays and whether the bird is on its podium, and SwitchState is the one place that
 * changes state, stopping the running move and swapping the animator's parameter. A touch on the
 * podium becomes a tap or a swipe: taps start a jump at once, while a swipe is buffered until the
 * bird is at rest. Moves set the height of soloJumpParent, and the clips of special animations
 * report their end through SpecialAnimationEndEvent.
 */
#include "game/concert/band/solo_stage.h"

#include "engine/drawing/animation/animator.h"
#include "engine/input/input.h"
#include "game/analytics/events/concert_events.h"
#include "game/concert/stage/performance_manager.h"
#include "game/concert/stage/performance_play_progress.h"
#include "game/core/input/swipe_recognition.h"
#include "game/ui/behaviours/params.h"
#include "game/ui/behaviours/timed_behaviour.h"
#include "game/ui/widgets/player_accessories.h"

ENUM(ESoloConcertAnimEvent, Invalid, FlipFaceDirection, FinishedShuffleRight, FinishedShuffleLeft, FinishedBackFlip)
COMPONENT(SoloStage, Component, myAnimator, soloJumpParent, facing, audienceTimeMin, audienceTimeMax, bandPlayJumpTimeMin,
          bandPlayJumpTimeMax, hopHeight, hopDuration, jumpOffsetY, jumpDurationUp, jumpDurationDown, jumpCurveUp, jumpCurveDown,
          OnColliderTouchDown, OnColliderTouchUp)
COMPONENT(SoloStageAnimEvents, Component, soloScript, AlertObservers)

namespace {
constexpr AnimationId Singing = AnimationParam::showActive;
}

void SoloStage::OnStart() {
    myAnimator->Get<PlayerAccessories>()->InitEffects();
    PerformancePlayProgress::Instance()->onNextSongBar.Add(this, [this] {
        // Only while it sings: a jump or a shuffle handles its own facing.
        if (m_CurrentState == EState::BandPlay) Face(!m_IsFacingLeft);
    });
}

void SoloStage::OnFrame() {
    // The animator must see a parameter fall before the same move can come again.
    if (std::exchange(m_IsSpecialAnimationEnding, false)) return;
    const bool isAtRest = m_CurrentState == EState::Idle || m_CurrentState == EState::BandPlay;
    // The buffer is emptied before the move starts, so one swipe plays once. A swipe made during a
    // jump waits here until Rest has run.
    if (isAtRest && m_BufferAnimation) PlaySpecialAnimation(*std::exchange(m_BufferAnimation, std::nullopt));
    if (m_IsValidSoloTouchDown) ReadSwipe();
}

// ---- Where it is

void SoloStage::PlaceAt(const Object& place, bool isOnPodium) {
    Owner().SetPositionXY(place.Position().XY());
    Owner().SetLocalScale(place.LocalScale());
    m_IsOnPodium = isOnPodium;
    Rest();
}

Routine SoloStage::IntroWalk(Ref<Object> podium, float duration) {
    // Walk is not among the states SetMusic interrupts, so music may start on the way and PlaceAt
    // takes it up on arrival.
    SwitchState(EState::Walk, AnimationParam::walking);
    const Vector3 from = Owner().Position(), size = Owner().LocalScale();
    Face(podium->Position().x < from.x);
    Timer timer;
    // The pass in which the time runs out skips the body, so it is PlaceAt below that sets the
    // exact place and size.
    for (timer.Start(duration); !timer.Advance(Time::Delta());) {
        Owner().SetPositionXY(Lerp(from, podium->Position(), timer.Share()).XY());
        Owner().SetLocalScale(Lerp(size, podium->LocalScale(), timer.Share()));
        co_await Frame();
    }
    PlaceAt(*podium, true);
}

void SoloStage::SetMusic(bool isPlaying) {
    m_IsPlaying = isPlaying;
    // The other states run to their end and call Rest themselves, which then reads the new flag.
    if (m_CurrentState == EState::Idle || m_CurrentState == EState::Audience || m_CurrentState == EState::BandPlay) Rest();
}

void SoloStage::Rest() {
    if (!m_IsPlaying) return SwitchState(EState::Idle, {});
    if (m_IsOnPodium) {
        SwitchState(EState::BandPlay, Singing);
        // Assigned after SwitchState, which stops whatever m_Move holds.
        m_Move = HopNowAndThen(bandPlayJumpTimeMin, bandPlayJumpTimeMax);
    } else {
        SwitchState(EState::Audience, {});
        m_Move = HopNowAndThen(audienceTimeMin, audienceTimeMax);
    }
}

void SoloStage::SwitchState(EState nextState, std::optional<AnimationId> animation) {
    m_CurrentState = nextState;
    // Stopped before the height is reset, or a hop under way would lift the bird again.
    m_Move.Stop();
    // A tap jump keeps the present height, because TapJump starts from it.
    if (nextState != EState::TapJump) soloJumpParent->SetLocalPositionXY({});
    // The old parameter falls before the new one rises, so no more than one of them is set at a
    // time.
    if (m_Animation) myAnimator->SetBool(*m_Animation, false);
    m_Animation = animation;
    if (m_Animation) myAnimator->SetBool(*m_Animation, true);
}

void SoloStage::Face(bool isLeft) {
    m_IsFacingLeft = isLeft;
    facing->SetLocalRotation(Quaternion::FromAngles({0, isLeft ? 180.f : 0.f, 0}));
}

// ---- Taps

void SoloStage::OnColliderTouchDown(Object*) {
    if (!m_IsOnPodium) return;
    // On the ground the touch may still become a swipe, so the tap waits for the finger to lift.
    // In the air it counts at once, which lets quick taps follow each other.
    m_IsValidSoloTouchDown = m_CurrentState != EState::TapJump;
    if (!m_IsValidSoloTouchDown) TapAction();
}

void SoloStage::OnColliderTouchUp(Object*) {
    // ReadSwipe clears the flag when it has seen a swipe, so lifting that finger isn't taken for a
    // tap as well.
    if (std::exchange(m_IsValidSoloTouchDown, false)) TapAction();
}

void SoloStage::TapAction() {
    PerformanceManager& concert = *PerformanceManager::Instance();
    concert.OnHideTempoSlider();
    // A special animation can't be broken off by a tap, though the tempo slider is hidden all the
    // same.
    if (m_CurrentState == EState::SpecialAnimation) return;
    SwitchState(EState::TapJump, AnimationParam::flying);
    m_Move = TapJump();
    concert.CountSongPackPlay();
    concert.Report(&ConcertEvents::SendPerformanceSoloJumpEvent);
}

// One that begins in the air is shorter.
Routine SoloStage::TapJump() {
    // With jumpOffsetY 7 and the bird at 3.5, the share is 0.5, and a rise of 0.1 seconds takes
    // 0.05. From the ground the share is 1.
    const float share = 1 - soloJumpParent->LocalPosition().y / jumpOffsetY;
    co_await MoveToHeight(jumpOffsetY, jumpDurationUp * share, jumpCurveUp);
    Face(!m_IsFacingLeft);
    co_await MoveToHeight(0, jumpDurationDown, jumpCurveDown);
    Rest();
}

Routine SoloStage::HopNowAndThen(float waitMin, float waitMax) {
    while (true) {
        co_await Seconds(Random::Float(waitMin, waitMax));
        // Half of hopDuration goes up and half down: 0.15 seconds each at the default of 0.3.
        co_await MoveToHeight(hopHeight, hopDuration / 2, jumpCurveUp);
        co_await MoveToHeight(0, hopDuration / 2, jumpCurveDown);
    }
}

Routine SoloStage::MoveToHeight(float height, float duration, Curve curve) {
    const float from = soloJumpParent->LocalPosition().y;
    Timer timer;
    for (timer.Start(duration); timer.IsRunning();) {
        // Waits before it moves, unlike IntroWalk, so that the step which ends the timer still
        // sets the height.
        co_await Frame();
        timer.Advance(Time::Delta());
        soloJumpParent->SetLocalPositionXY({0, Lerp(from, height, curve.Evaluate(timer.Share()))});
    }
}

// ---- Swipes

void SoloStage::ReadSwipe() {
    const SwipeRecognition& swipes = *SwipeRecognition::Instance();
    // Up wins over left, and left over right, when several are reported in one frame.
    if (swipes.GetSwipeUp() > 0) {
        m_BufferAnimation = AnimationParam::back_flip;
    } else if (swipes.GetSwipeLeft() > 0) {
        m_BufferAnimation = AnimationParam::side_shuffle_walk_left;
    } else if (swipes.GetSwipeRight() > 0) {
        m_BufferAnimation = AnimationParam::side_shuffle_walk_right;
    } else if (!Input::Touches().empty()) {
        // The finger is still down and hasn't swiped: it may yet do either, so the touch stays
        // valid.
        return;
    }
    m_IsValidSoloTouchDown = false;
}

void SoloStage::PlaySpecialAnimation(AnimationId animation) {
    SwitchState(EState::SpecialAnimation, animation);
    // A shuffle faces the way it goes, whereas a back flip keeps the side the bird had.
    if (animation != AnimationParam::back_flip) Face(animation == AnimationParam::side_shuffle_walk_left);
}

void SoloStage::SpecialAnimationEndEvent(ESoloConcertAnimEvent animEvent) {
    using enum ESoloConcertAnimEvent;
    // PlaceAt or IntroWalk may have cut the move short, and a late event of its clip must not
    // disturb the new state.
    if (m_CurrentState != EState::SpecialAnimation) return;
    if (animEvent == FlipFaceDirection) return Face(!m_IsFacingLeft);
    // Sets the side outright, whatever flips the clip has asked for on the way.
    if (animEvent != FinishedBackFlip) Face(animEvent == FinishedShuffleLeft);
    Rest();
    // Rest has just lowered the parameter. The next OnFrame uses up this flag and returns, so a
    // buffered repeat of the same shuffle raises it one frame later at the earliest.
    m_IsSpecialAnimationEnding = true;
}
