#pragma once

#include <array>
#include <span>

#include "game/music/theory/note.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"
#include "game/types/piece_types.h"

class BearpantsHeadController;
class BearpantsTailController;
class BeatAnimationController;
class BirdieController;
class IntervalAnimalHandController;
class NoteObject;
class SnapController;

// The mole of the interval puzzle. It holds the lower note in its left hand and the upper one in its right, and rings them.
class IntervalAnimalController : public SingletonComponent<IntervalAnimalController, PuzzleCreature> {
public:
    std::vector<Note> answer;
    Ref<IntervalAnimalHandController> leftHand, rightHand;
    Ref<BearpantsHeadController> head;  // may be none, as the next two
    Ref<BearpantsTailController> tail;
    Ref<BeatAnimationController> myBeatAnimation;
    bool isClapAnimation = true;  // else the beat animation moves it

    void SetAnswer(std::span<const Note> newAnswer);
    void SetFixedNote(NoteObject* fixedNote);
    void SetSnapController(SnapController* slot);
    void SetBirdie(BirdieController* birdie);

    // ---- Playing
    void OnColliderTouchDown(Object* touch);  // five times both notes, then the lower, then the upper
    void Play();                              // both, whatever the count
    void EnableRepeatPlay(bool enable);
    void PlaySnappedNotes(EffectType effect);  // the child's answer
    bool StopDictation() override;
    bool IsPlayingDictation() const override { return m_IsPlayingDictation; }
    void StopPlayAnimation() override;

    // ---- Looks
    void OnBirdieReady(bool ready) override;
    void ShowIdle() override;
    void ShowAction() { PlayDictationReadyEffect(false); }
    void ShowPuzzleSolved() override { StopAllDictationPlayEffects(); }
    void ClearDictationEffects() override;
    void StopAllDictationPlayEffects();
    void ShowNextDictationPlayEffect();
    void EnableDictationReadyEffect(bool enable);

protected:
    bool NewestWins() const override { return true; }
    void OnStart() override;

private:
    enum class EHands { Both, Lower, Upper };

    Routine PlayHeldNotes(EHands hands, bool isDictationGuideEffect);
    Routine RepeatPlayHeldNotes();
    EHands HandsByTouches() const;
    std::span<const Note> NotesOf(EHands hands) const;
    void Ring(EHands hands);
    void PulseGuides(EHands hands);
    void StartPlayAnimation();
    void StopAll();
    BeatAnimationController* BeatInPlaceOfClaps() const;

    Ref<BirdieController> m_BirdieController;
    Ref<NoteObject> m_FixedNoteObject;
    Ref<SnapController> m_SnapController;
    std::string m_CurrentInstrument;
    int m_Touches = 0;
    bool m_IsPlayingDictation = false;
};
