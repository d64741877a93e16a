#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

class Grabbable;
class NoteObject;
class PuzzleShuffleSpinner;

// Shakes the free blocks, whirls them round in a ring and throws them out again: once as a puzzle begins, and in the
// Extreme mode again and again.
class PuzzleNoteShuffleManager : public SingletonComponent<PuzzleNoteShuffleManager> {
public:
    enum class EState { Invalid, Intro, GettingReady, GatherTogether, SpinAround, SwitchPlace, BackToNormal, FreeNotesAndFinish };

    Ref<PuzzleShuffleSpinner> shuffleSpinner;  // none: the scene's
    Curve curveNoteShakeAreaShrink, curveSpeedGettingReady, curveSpeedSwitchPlace;
    float durationIntroMin = 5, durationIntroMax = 9;  // between two shuffles
    float durationGettingReadyMin = 4, durationGettingReadyMax = 4;
    float durationGatherTogether = 0.4f, durationSpinAround = 1;
    float durationSwitchPlaceIntro = 0.1f, durationSwitchPlaceGameplay = 0.1f;
    float noteSpeedGettingReady = 1000, noteSpeedSwitchPlace = 3.5f;
    float noteMoveAreaShrinkMax = 0.025f;
    float noteShuffleScatterForceIntro = 570, noteShuffleScatterForceGameplay = 570;
    int noteCountMin = 2;

    void SetNoteObjects(std::span<const Ref<Object>> noteObjects);  // for each puzzle
    void PuzzleIntroShuffle();
    void Activate();  // as the puzzle starts
    void Deactivate() { SwitchState(EState::Invalid); }
    void Pause() { m_IsPaused = true; }  // a ring that has begun to gather runs to its end
    void Continue();                     // once the bird is back, if it is jumping
    void RestartShuffleLogic();
    void PuzzleFinished() { SwitchState(EState::FreeNotesAndFinish); }
    void SetShuffleAreaRadius();
    void SwitchState(EState nextState);

    EState State() const { return m_State; }
    bool IsPuzzleIntro() const { return m_IsPuzzleIntro; }
    bool IsAvailableFloatingNotes() const;
    static bool IsValidNoteBlockToShuffle(const Grabbable& noteGrabbable);

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void SetGettingReady();
    void SetGatherTogether();
    void SetSwitchPlace();
    void SetBackToNormal();
    void SetFreeNotesAndFinish();
    void Shake();
    void SpeedUpThrownBlocks(float share);
    void CalmDown();
    void JoinRing(NoteObject& block);
    void LeaveRing(NoteObject& block);
    float SpinSeconds() const { return m_IsPuzzleIntro ? durationSpinAround / 2 : durationSpinAround; }
    std::vector<NoteObject*> Blocks() const;  // those that still exist
    std::vector<NoteObject*> BlocksInRing() const;

    std::vector<Ref<NoteObject>> m_NoteObject;
    Ref<Object> m_DefaultNoteParent;
    EState m_State = EState::Invalid;
    Timer m_Timer;  // of the state
    bool m_IsPuzzleIntro = false, m_IsPaused = false;
};
