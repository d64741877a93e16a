#pragma once

#include <array>

#include "game/puzzle/types/harmony/harmony_puzzle_controller.h"

class PuzzleChordData;
class SnakebroController;

// Builds a chord puzzle: root, third and fifth belong into the snake's slots, of which some are filled already.
class ChordPressController : public HarmonyPuzzleController {
public:
    void Create(const PuzzleChordData& puzzleDetails);
    void SetPuzzleSolved() override;
    SnakebroController& SnakeController() const;

    // ---- The notes from which decoys are drawn: of the scale, playable, and not of the chord
    void SetFloatingNotesWithMaxOffset(int offset);  // scale steps below the root and above the fifth
    void AddToFloatingNotesPool(int scaleNotesStartIndex, int scaleNotesEndIndex);

protected:
    void BuildGround() override;
    void InitTutorials() override;
    void InitNoteDragSnapTutorial() override;

private:
    static std::array<bool, 3> ChooseFixedNotes(const PuzzleChordData& record);
    void CreateAnswer(const PuzzleChordData& record);
    void PinIntoSlot(SnapController& slot, Note note);
    void CreateFloatingNotes(int decoyCount);

    Ref<SnakebroController> m_SnakeController;
    std::vector<Note> m_FloatingNotesPool;
};
