#pragma once

#include "game/puzzle/types/bird/birdie_base_controller.h"

// The bird of the compose puzzle: it hops along each phrase block, a hop for each of its notes.
class BirdieSongArrangeController : public BirdieBaseController {
public:
    void Activate() override;

protected:
    bool AnswerEqualsSolution(const Objects& answer) override;
    void SetTotalSongScrollindDuration() override;
    void LandOn(int index) override;

private:
    int LastBlockToJumpOn() const;
    Routine StartJumping();
    Routine JumpWithWrongAnswer(Ref<Object> block);
    void IncompleteAnswer();
    void TurnBack();
    Routine FirstNoteEmpty();

    int m_LastNoteIndex = 0, m_Landings = 0;
    bool m_AnswerIsCorrect = false, m_HasLandedOnWrongBlock = false;
};
