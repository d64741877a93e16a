#pragma once

#include "game/puzzle/types/bird/birdie_base_controller.h"

class RiverController;

// The bird of the rivers: it jumps over what swims, from the left, and sinks the first wrong block.
class BirdieRiverController : public BirdieBaseController {
public:
    void Init(PuzzleBaseController& levelController) override;
    void Activate() override;

protected:
    const Objects& FindMelodyAnswerObjects() override;
    bool AnswerEqualsSolution(const Objects& answer) override;  // only with every step
    void PrepareNoteMovementForJumping() override;
    void LandOn(int index) override;
    void UpdatePuzzleTrackNotes() override {}
    void SetDefaultMass() override;
    void DeactivateNoteCollisionSounds() override;
    void ActivateNoteCollisionSounds() override;
    void FinalNoteBlockJump(bool isCorrect) override;
    void ReadyForNextTry() override;

private:
    RiverController& River() const;
    void GatherFromSlots();
    void GatherFromWater();
    void EndAtGap();
    bool IsBeyondGap(int index) const;  // it isn't reached yet, whatever it is
    bool LeavesGap(int index) const;    // before it
    bool LiesAtLaterStep(int index) const;
    bool IsAnswerAfloat() const;
    bool IsRiverCalm() const;
    void PlanJumps();
    Routine StartJumping();
    void EndJumps();
    void SinkWrongBlock(NoteObject& block);
    void UpdateRiverTrackNotes(bool answerIsCorrect, int lastIndex);
    void EnableFixedWaterNoteFloat(bool enable);

    EOutcome m_Outcome = EOutcome::Incomplete;
    float m_DefaultMass = 1;
    int m_LastJumpIndex = 0, m_PreviousLandingIndex = -1;
};
