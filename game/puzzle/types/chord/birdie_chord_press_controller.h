#pragma once

#include "game/puzzle/types/bird/birdie_base_controller.h"

class SnakebroController;

// The bird of the chord puzzle: it jumps onto the snake and presses it down.
class BirdieChordPressController : public BirdieBaseController {
public:
    void Init(PuzzleBaseController& levelController) override;
    void Activate() override;
    void PuzzleVictoryFlyAway() override;
    void RefreshNoteFaces() override;
    void JumpOffPress(bool answerIsCorrect);  // the press is over

protected:
    void OnLateFrame() override;
    Routine JumpIntoScene() override;
    void OpenEndScenario() override;

private:
    Routine JumpOnSnakebro();
    Routine JumpOnChordPress();
    Routine JumpBack(bool isWrong);

    Ref<SnakebroController> m_SnakeController;
    bool m_IsRiding = false;
};
