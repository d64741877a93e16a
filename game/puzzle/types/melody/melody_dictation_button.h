#pragma once

#include <span>

#include "game/music/theory/note.h"
#include "game/puzzle/engine/builder/puzzle_melody_block_data.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"
#include "game/puzzle/types/melody/dictation_playback.h"

class MelodyData;

// Plays what the child has to find, and lets each step pulse as it sounds.
class MelodyDictationButton : public PuzzleCreature {
public:
    Ref<BeatAnimationController> myBeatAnimation;  // may be none

    void TakeInstrument(std::string_view instrumentId);  // with the animal that plays it

    // ---- From the builder; each replaces the dictation
    void SetSolutionNotes(const MelodyData& melody);
    void SetSolutionNotes(std::span<const NoteGroup> quarterNotes);
    void SetSolutionNotes(std::span<const PuzzleMelodyBlockData> phrases);  // they are in the melody pool; with empty bars
    void SetChordNotes(std::span<const Note> notes);

    // ---- Playing. The last three tell whether they did anything.
    void OnClicked();
    bool PauseDictation();
    bool ResumeDictation();
    bool StopDictation() override;

    bool IsPlayingDictation() const override { return m_IsPlayingDictation; }
    bool IsReady() const { return m_IsReady; }  // a tap would start it
    void SetReady(bool isReady) { m_IsReady = isReady; }
    BeatAnimationController* BeatAnimation() const;

protected:
    void OnCreate() override;
    void OnStart() override { SetupCharacter(); }
    void OnFrame() override;

    virtual void ShowProgressBar(float /*duration*/) {}
    virtual void StopProgressBar() {}
    virtual bool IsActiveProgressBar() const { return false; }

private:
    struct Phrase {
        int startX = 0, endX = 0;  // the last column of its tail
        int poolIndex = -1;        // of its melody; -1 for an empty bar
    };

    void SetNotes(std::span<const NoteGroup> groups, std::span<const float> lengths);
    void BeginDictation(int width);
    Routine PlaySolution();
    void PlayCurrentStep();
    void StartPlayback();
    void Rest();
    void UpdateSnapGuideEffects(int gridX);

    DictationNoteController m_NoteController;
    DictationAudioController m_AudioController;
    std::vector<Phrase> m_Phrases;
    bool m_IsReady = false, m_IsPlayingDictation = false;
};
