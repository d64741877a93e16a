#pragma once

#include "game/puzzle/engine/builder/melody_puzzle_controller.h"

// Builds a dictation: a block for each slot of the melody, and decoys.
class FixedMeloDictController : public MelodyPuzzleController {
public:
    virtual void Create(const PuzzleMelodyData& record);
    Routine ShootNotes() override { return ShootNotesWithIntroShuffle(); }

protected:
    void BuildGround() override { BuildBridgeGround(); }

    virtual void CreateFloatingNotes();

private:
    void CreateDecoys();
};

// The same with a pillar for each open step, and without free blocks.
class FixedMeloDictPillarController : public FixedMeloDictController {
public:
    void Create(const PuzzleMelodyData& record) override;

protected:
    bool IsFixedStep(int index) override { return IsBelongsToFixedNotesPool(m_SolutionNotes.at(index)); }
    void BuildRest(Vector3 position, float lengthMultiplier) override;
    void BuildOpenStep(Vector3 position, const NoteGroup& noteGroup, float lengthMultiplier) override;
    void CreateFloatingNotes() override {}
};
