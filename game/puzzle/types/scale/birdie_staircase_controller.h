#pragma once

#include "game/puzzle/types/bird/birdie_base_controller.h"

// The bird of scales and dictations: it jumps along the steps as far as they are right, and onto the first wrong one.
class BirdieStaircaseController : public BirdieBaseController {
public:
    void Activate() override;

protected:
    void LandOn(int index) override;
    bool AnswerEqualsSolution(const Objects& answer) override;  // a wrong block counts before an earlier empty slot

private:
    bool IsRightBlock(const NoteObject& block, int index) const;
    void PlanJumps();
    Routine StartJumping();
    void TakeOff();
    void OnWrongAnswer(NoteObject& block);
    void ThrowOut(NoteObject& block);

    EOutcome m_Outcome = EOutcome::Incomplete;
    int m_LastJumpIndex = 0;
    bool m_AnswerIsCorrect = false;
};
