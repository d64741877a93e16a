#pragma once

#include "game/puzzle/engine/builder/puzzle_base_controller.h"

class PuzzleMelodyData;

// The base of the builders whose solution is a melody: the dictation, and the phrases to be put in order.
class MelodyPuzzleController : public PuzzleBaseController {
protected:
    void BuildLine();                                     // the steps; the free blocks and InitAsLastThing are left to the kind
    void BuildDictation(const PuzzleMelodyData& record);  // the same for a melody of the catalogue
    void InitMelody() override;
    void InitNoteDragSnapTutorial() override;
    virtual void BuildGridNoteData();  // the creature learns the melody
    virtual void BuildNoteSnaps();

    // What BuildNoteSnaps makes of each step, in order.
    virtual bool IsFixedStep(int index);  // of one that sounds; uses the pool of fixed notes up
    virtual void BuildRest(Vector3 position, float lengthMultiplier) { CreateEmptyNote(position, lengthMultiplier); }
    virtual void BuildOpenStep(Vector3 position, const NoteGroup& noteGroup, float lengthMultiplier);

    int GetExtraNotesAmount() const;

    std::vector<float> m_ExtraNoteLengthPool;  // that decoys take in turn

private:
    void SetExtraNoteLengthPool();

    int m_DefaultExtraNotesAmount = 0, m_MelodyLength = 0, m_MelodyId = 0;
};
