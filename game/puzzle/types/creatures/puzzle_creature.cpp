/*
 * Gives puzzle creatures their hops, tweets, effects and tap hint, and leaves the looks and the
 * dictation itself to derived classes. OnPuzzleStarted sets the flag that allows landing sounds,
 * and OnPuzzleSolved may end the clicking. The timed parts are routines that can outlive the
 * objects they use, so those are held as Ref and tested again after a wait.
 */
#include "game/puzzle/types/creatures/puzzle_creature.h"

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/physics/rigid_body.h"
#include "game/core/context/tuner.h"
#include "game/core/sound/sound_manager.h"
#include "game/keyboards/keyboards.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/ui/buttons/disabled_sprite.h"

COMPONENT(PuzzleCreature, PuzzleNpcController, animator, idleHopForceMin, idleHopForceMax, dictationReadyEffect,
          parentDictationPlayEffect, tutorialFader, tutorialEffect, tutorialHandTarget)

void PuzzleCreature::OnContactBegin(const Contact&) {
    // Contacts before the start stay silent, and so do those during a dictation, where they would
    // sound into the music.
    if (m_PuzzleStarted && !IsPlayingDictation()) SoundManager::Instance()->PlaySoundNpcLanding(Random::Float(0.1f, 0.15f));
}

void PuzzleCreature::OnPuzzleStarted() {
    m_PuzzleStarted = true;
    ShowIdle();
}

void PuzzleCreature::OnPuzzleSolved() {
    // With the end scenario enabled the creature can still be clicked after the solution.
    if (!Tuner::Instance()->enablePuzzleEndScenario) m_IsClickable = false;
    ShowPuzzleSolved();
}

Routine PuzzleCreature::DoIdleHops(int hopCount) {
    const Ref<RigidBody> body = Get<RigidBody>();
    for (int hop = 0; body && hop < hopCount; ++hop) {
        // Replaces the speed, so a hop does not add to an earlier one. It ends once the vertical
        // speed is exactly zero; the range must therefore stay above zero, or a hop would be over
        // at once.
        body->velocity = {0, Random::Float(idleHopForceMin, idleHopForceMax)};
        while (body && body->velocity.y != 0) co_await Step();
    }
}

Routine PuzzleCreature::IdleReaction() {
    PlayTweetSound();
    // Not awaited: this routine ends after half a second, whether or not both hops are done.
    DoIdleHops(2);
    co_await Seconds(0.5f);
}

Routine PuzzleCreature::TweetAfterDelay(float delayTime) {
    co_await Seconds(delayTime);
    PlayTweetSound();
}

Routine PuzzleCreature::TweetJumpAfterDelay(float delayTime) {
    co_await TweetAfterDelay(delayTime);
    // Awaited, so the routine lasts until the creature has finished its hop.
    co_await DoIdleHops(1);
}

void PuzzleCreature::PlayTweetSound() { SoundManager::Instance()->PlaySoundNpcTweet(); }

void PuzzleCreature::PlayDictationReadyEffect(bool isPlayEffect) {
    for (const Ref<ParticleSystem>& effect : dictationReadyEffect) {
        if (isPlayEffect) {
            effect->Play();
        } else {
            effect->StopAndClear();
        }
    }
}

void PuzzleCreature::EnablePlayingAnimation(bool enable) {
    if (animator) animator->SetBool("isPlaying", enable);
}

Routine PuzzleCreature::ReleasePianoKeys() {
    const Ref<PuzzlePianoKeyboardManager> piano = PuzzlePianoKeyboardManager::Instance();
    while (piano && piano->IsActiveKeyColorFade()) co_await Step();
    // Waits for the fade before the colours go, and tests again because the keyboard may have gone
    // meanwhile.
    if (piano) piano->DisableKeyColors();
}

// ---- The tap hint

void PuzzleCreature::ShowDictationTutorial() {
    if (const auto puzzle = PuzzleBaseController::Instance()) {
        // Stays off until HideDictationTutorial turns it on again, so each showing needs its
        // hiding.
        puzzle->EnablePlayerCameraInput(false);
        puzzle->ShowDefaultZoom();
    }
    if (tutorialFader) {
        tutorialFader->DisableColor();
        tutorialFader->EnableSprites(true);
        tutorialFader->SetFadeIn();
    }
    // The invitation to tap would otherwise play on beside the effect of the hint.
    ClearDictationEffects();
    if (tutorialEffect) tutorialEffect->Play();
}

void PuzzleCreature::HideDictationTutorial() {
    if (tutorialFader) tutorialFader->SetFadeOut();
    if (tutorialEffect) tutorialEffect->StopAndClear();
    // Does not depend on the fader or the effect, so the camera is given back even where both are
    // none.
    if (const auto puzzle = PuzzleBaseController::Instance()) puzzle->EnablePlayerCameraInput(true);
}
