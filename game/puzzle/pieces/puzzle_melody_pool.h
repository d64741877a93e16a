#pragma once

#include "engine/objects/component.h"

class SequencerTrackNoteController;

// The phrases of a puzzle, each laid into a note table once and given a player. Blocks keep the index.
class PuzzleMelodyPool : public SingletonComponent<PuzzleMelodyPool> {
public:
    PuzzleMelodyPool();
    ~PuzzleMelodyPool() override;

    int AddMelody(std::string_view melodyName, std::string_view instrumentName);  // a known name keeps its index
    int GetMelodyIndex(std::string_view melodyName) const;                        // -1 for none
    void Clear();

    SequencerTrackNoteController& GetMelodyNotesController(int melodyIndex) const;
    float GetMelodyGridSlotCountX(int melodyIndex) const;
    float GetMelodyGridSlotCountX(std::string_view melodyName) const;  // 0 for none
    float GetMelodyDuration(int melodyIndex) const;
    float GetMelodyDurationWithTailBlocks(int melodyIndex, float tailLengthMultiplier) const;
    void UpdateMelodyTempo(int index);

    void PlayMelody(int melodyIndex, Object* playEffectTransform = nullptr);  // from its beginning
    void StopMelody(int melodyIndex);
    void PauseMelodies();
    void ResumeMelodies();

protected:
    void OnFrame() override;

private:
    struct PuzzleMelodyPlayback;

    PuzzleMelodyPlayback* Find(int index) const;

    std::vector<std::unique_ptr<PuzzleMelodyPlayback>> m_MelodyPlaybackData;
};
