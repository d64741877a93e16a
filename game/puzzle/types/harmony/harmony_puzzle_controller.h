#pragma once

#include "game/puzzle/engine/builder/puzzle_base_controller.h"

// What the builders of intervals and chords share: notes that sound together, slots above each other, no line and no grid.
class HarmonyPuzzleController : public PuzzleBaseController {
public:
    int GetTotalNoteCount() const override;
    void SetDictationPosition() override;  // at its spawner: the ground is laid out by hand
    Routine ShootNotes() override { return ShootNotesWithIntroShuffle(); }

protected:
    void InitAsLastThing() override;

    static Note TakeRoot(Note recordRoot);             // for Z one is drawn; no later draw of the level gives it again
    static Note ScaleNoteAbove(Note root, int steps);  // Z outside the scale
    static bool IsPlayable(Note note);
    void AddSlot(SnapController& slot, Note correctNote);  // one that the ground holds
};
