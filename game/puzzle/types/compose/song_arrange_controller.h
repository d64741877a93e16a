/*
 * Declares the builder of compose puzzles, which fills in the building and music steps of
 * MelodyPuzzleController from one ComposePlan. Create is the entry: it stores the plan and the
 * instrument, which the overridden steps then read.
 */
#pragma once

#include <map>

#include "game/puzzle/engine/builder/melody_puzzle_controller.h"
#include "game/puzzle/types/compose/compose_plan.h"

class MelodyObject;
class PuzzleComposeData;

// Builds a compose puzzle: a row of slots for the phrases of a song, and above it their blocks among decoys.
class SongArrangeController : public MelodyPuzzleController {
public:
    void Create(const PuzzleComposeData& record);

    // Counts fixed phrases but no empty bars: 4 phrases, one of them fixed, and 2 decoys give 6.
    int GetTotalNoteCount() const override { return m_Plan.PhraseCount() + static_cast<int>(m_Plan.decoys.size()); }
    void UpdateNoteBlockTempo() override;
    void StopNoteBlockMelodies() override;
    using MelodyPuzzleController::UpdatePuzzleTrackNotes;
    void UpdatePuzzleTrackNotes(const Objects& stepObjects) override;
    void PlayPuzzleTracks() override;

protected:
    void BuildGround() override { BuildBridgeGround(); }
    void InitMelody() override;
    void BuildGridNoteData() override;
    void BuildNoteSnaps() override;
    void SetPuzzleTracks() override;

private:
    void CreatePhraseBlockSprites();
    void CreateFloatingNotes();
    void CreateFloatingBlock(const PuzzleMelodyBlockData& phrase, int number);
    void CreateFixedBlock(const PuzzleMelodyBlockData& phrase, Vector3 position);
    MelodyObject& CreateBlock(const PuzzleMelodyBlockData& phrase, Vector3 position);
    void PlaceFloatingNotes();

    ComposePlan m_Plan;
    std::string m_InstrumentName;
    // Filled before the first block is made, with one entry for all blocks of a melody.
    std::map<int, int> m_PhraseBlockSprites;  // by melody
    // Loose and fixed blocks alike, added by CreateBlock, so tempo and stop calls reach both.
    std::vector<Ref<MelodyObject>> m_MelodyObjects;
};
