/*
 * Replaces the base's tapping loop with press, slide, release and fade-out, then a return to the
 * start. Without a swipe set, the hand stays in place and only presses.
 */
#include "game/tutorials/taps/tutorial_tap_swipe.h"

#include "game/core/sound/sound_manager.h"
#include "game/ui/behaviours/place.h"

COMPONENT(TutorialTapSwipe, TutorialButtonTap, fadePauseDuration, loopPauseDuration, swipeDragDuration)

void TutorialTapSwipe::ResetPosition() {
    if (m_Swipe) Place::SetXY(Owner(), m_Swipe->start);
}

Routine TutorialTapSwipe::Demonstrate(bool isFastShow) {
    if (!isFastShow) co_await Seconds(fadePauseDuration);
    while (true) {
        co_await FlickAndHold();
        co_await Seconds(HoldTime);
        co_await OnCheckPopUpStates();
        if (m_Swipe) co_await SwipeDrag();
        co_await OnCheckPopUpStates();
        co_await ReleaseFlick();
        co_await OnCheckPopUpStates();
        // The fade-out comes before ResetPosition, since the hand would otherwise be seen to jump
        // back.
        co_await FadeHand(1, 0);
        co_await Seconds(fadePauseDuration);
        co_await OnCheckPopUpStates();
        ResetPosition();
        if (loopPauseDuration > 0) co_await Seconds(loopPauseDuration);
        co_await OnFadeInSprite();
        co_await Seconds(fadePauseDuration);
        co_await OnCheckPopUpStates();
    }
}

Routine TutorialTapSwipe::SwipeDrag() {
    if (IsAudible()) SoundManager::Instance()->PlaySoundTutorialTapDrag();
    // With the default 0.5 seconds, the hand is a fifth of the way along after 0.1. A duration of
    // 0 skips the loop, so nothing is divided by it.
    for (float time = 0; time < swipeDragDuration;) {
        co_await Step();
        time += Time::Delta();
        Place::SetXY(Owner(), Lerp(m_Swipe->start, m_Swipe->end, time / swipeDragDuration));
    }
}
