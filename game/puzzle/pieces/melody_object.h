#pragma once

#include "game/puzzle/pieces/note_object.h"

class ProgressBarPuzzleMelody;
class PuzzleBaseController;
struct PuzzleMelodyBlockData;

// A phrase block: a whole melody, which a tap starts and stops. Its note only tells it from the other phrases.
class MelodyObject : public NoteObject {
public:
    Ref<ProgressBarPuzzleMelody> playProgressBar;

    void SetPhrase(const PuzzleMelodyBlockData& phrase, std::string_view instrument);
    using NoteObject::SetNote;
    void SetNote(Note note) override { noteGroup = {{note}}; }
    void SetComposePuzzleController(PuzzleBaseController* builder);
    void ShowPicture(int picture);  // one of PuzzleScreenController::PhraseBlockSpriteCount
    void UpdateTempo();

    int MelodyPoolIndex() const { return m_MelodyPoolIndex; }
    float MelodyTailLengthMultiplier() const { return m_TailLengthMultiplier; }            // the rest after it, in quarter notes
    float MelodyDuration() const;                                                          // without the rest after it
    std::vector<float>& ListNoteLengthMultiplier() { return m_ListNoteLengthMultiplier; }  // of each step
    std::vector<bool>& ListValidNotes() { return m_ListValidNotes; }                       // false for a rest

    void PlayAtVolume(float volume) override;
    void PlayMelody();
    void StopMelody();
    bool IsPlaying() const { return m_IsPlaying; }
    void ShowProgressBar(float songDuration);
    void StopProgressBar();

    void OnColliderTouchDown(Object* clicker) override;
    void OnColliderTouchUp(Object* clicker) override;

protected:
    void OnFrame() override;
    void OnContactBegin(const Contact& contact) override { StandUpToHeldBlock(contact); }

private:
    Ref<PuzzleBaseController> m_ComposePuzzleController;
    std::vector<float> m_ListNoteLengthMultiplier;
    std::vector<bool> m_ListValidNotes;
    int m_MelodyPoolIndex = -1;
    float m_TailLengthMultiplier = 0, m_PlayTimer = 0;
    bool m_IsPlaying = false;
};
