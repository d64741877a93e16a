#pragma once

#include "game/puzzle/engine/builder/puzzle_base_controller.h"

class PuzzleScaleData;

// Builds a scale as a staircase in which some steps are missing.
class StaircaseController : public PuzzleBaseController {
public:
    virtual void Create(const PuzzleScaleData& record);
    Routine ShootNotes() override { return ShootNotesWithIntroShuffle(); }

protected:
    void BuildGround() override { BuildBridgeGround(); }
    void InitNoteDragSnapTutorial() override;

    virtual void BuildMissingStep(Vector3 position, Note note) { CreateSnap(position, note, 1); }
    virtual void CreateFloatingNotes(int decoyCount);

private:
    void BuildSolution(int stepCount);
    std::vector<Note> ChooseMissingNotes(const PuzzleScaleData& record, int missingCount) const;
    void BuildFixedNotes(const std::vector<Note>& missingNotes);
};

// The same with a pillar for each missing step, and without free blocks.
class StaircasePillarController : public StaircaseController {
public:
    void Create(const PuzzleScaleData& record) override;

protected:
    void BuildMissingStep(Vector3 position, Note note) override;
    void CreateFloatingNotes(int /*decoyCount*/) override {}
};
