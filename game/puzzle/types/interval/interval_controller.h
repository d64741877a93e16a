#pragma once

#include "game/puzzle/types/harmony/harmony_puzzle_controller.h"

class PuzzleIntervalData;

// Builds an interval puzzle: the lower note is pinned, and the upper one is to be found for the slot above it.
class IntervalController : public HarmonyPuzzleController {
public:
    void Create(const PuzzleIntervalData& puzzleDetails);

    void SetIsIntroDictation(bool isIntro) override;  // while it holds, the mole rings again and again

    // The upper note and the scale notes above it; for those that the instrument lacks, some from below.
    static std::vector<Note> ChooseFloatingNotes(Note lower, Note upper, int count);

protected:
    void OnDestroy() override;
    void BuildGround() override { BuildIntervalGround(); }
    void InitIntervalTapTutorial() override;
    void InitNoteDragSnapTutorial() override;

private:
    void CreateFixedNoteAndSlot(Note lower, Note upper);
    void ShowName(const NoteGroup& interval);
    Routine StartIntroDictation(float delayTime);

    Ref<Object> m_SolutionNoteObject;
    Objects m_Stairs;  // on the screen's canvas
};
