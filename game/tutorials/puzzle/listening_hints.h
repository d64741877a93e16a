#pragma once
// The hints that show how to hear the blocks. The bird's run ends each of them.

#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"

// Walks once over the steps that stand, at the song's pace. A tap on any of them ends it.
class ScaleNoteTapsTutorialController : public PuzzleTutorialController {
public:
    void Init(const PuzzleHintTargets& targets) override;

protected:
    float StartDelay() const override { return 0.35f; }
    Routine Demonstrate() override;
    void OnDemonstrationEnd() override { m_IsOver = true; }
    bool IsTutorialDone() override { return m_IsOver || IsBirdRunning(); }

private:
    std::vector<Ref<NoteObject>> m_FixedNotes;
    bool m_IsOver = false;
};

// Two hands press the pinned note and the block that completes the interval, until the child has touched both.
class IntervalTapTutorialController : public PuzzleTutorialController {
protected:
    void OnBegin() override;
    Routine Demonstrate() override;
    bool IsTutorialDone() override;

private:
    bool m_IsNoteOneTapped = false, m_IsNoteTwoTapped = false;
};

// Pulls the snake's head, until the child has done so. The head knows the hint by the name of its object.
class DragonHeadTutorialController : public PuzzleTutorialController {
public:
    Vector3 offsetDragonHeadTap, offsetDragonHeadDrag;  // from where the head rests

protected:
    void OnBegin() override;
    Routine Demonstrate() override;
    void OnDemonstrationEnd() override;
    bool IsTutorialDone() override;
};

// Taps the notes of the right chord from the root up, until the child has done so in that order.
class ChordTripleTapTutorialController : public PuzzleTutorialController {
protected:
    void OnBegin() override { m_IsEnableSounds = false; }
    float StartDelay() const override { return 0.3f; }
    bool IsHeldUp() const override;
    Routine Demonstrate() override;
    bool IsTutorialDone() override;

private:
    void TakeNotes();
    void SetNoteTapped(const NoteObject* block);

    std::vector<Ref<NoteObject>> m_CurrentlySnappedNotes;
    size_t m_TappedCount = 0;
};
