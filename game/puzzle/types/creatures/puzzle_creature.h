#pragma once

#include "game/puzzle/types/creatures/puzzle_npc_controller.h"

class Animator;
class DisabledSprite;
class ParticleSystem;
class RigidBody;

// What the musician of a dictation and the mole of an interval have in common: they hop, tweet, invite a tap and follow the bird.
class PuzzleCreature : public PuzzleNpcController {
public:
    Ref<Animator> animator;  // with "isPlaying"; may be none
    float idleHopForceMin = 3, idleHopForceMax = 5;
    std::vector<Ref<ParticleSystem>> dictationReadyEffect;  // while it waits for a tap
    Ref<Object> parentDictationPlayEffect;
    Ref<DisabledSprite> tutorialFader;  // the screen's, lent by the hints; like the next two it may be none
    Ref<ParticleSystem> tutorialEffect;
    Ref<Object> tutorialHandTarget;

    // ---- From the bird
    void OnPuzzleStarted();
    virtual void OnBirdieReady(bool ready) = 0;
    void OnPuzzleSolved();
    virtual bool StopDictation() = 0;  // false where nothing played
    virtual bool IsPlayingDictation() const = 0;
    virtual void StopPlayAnimation() {}  // when the bird has come to rest

    Routine DoIdleHops(int hopCount);
    Routine IdleReaction();
    Routine TweetAfterDelay(float delayTime);
    Routine TweetJumpAfterDelay(float delayTime);
    void PlayTweetSound();

    // ---- Looks
    virtual void ShowIdle() = 0;
    virtual void ShowPuzzleSolved() = 0;
    void PlayDictationReadyEffect(bool isPlayEffect);
    virtual void ClearDictationEffects() { PlayDictationReadyEffect(false); }
    void EnablePlayingAnimation(bool enable);

    // ---- The tap hint
    void ShowDictationTutorial();  // holds the camera at its default view
    void HideDictationTutorial();

    Vector3 GetPosition() const { return Owner().Position(); }

protected:
    void OnContactBegin(const Contact& contact) override;

    Routine ReleasePianoKeys();  // once those that it has shown have faded

    bool m_PuzzleStarted = false, m_IsClickable = true;
};
