#pragma once

#include "game/puzzle/cards/pause_card.h"

// Asks before a level is left, where that costs a heart.
class ExitLevelPopUp : public SingletonComponent<ExitLevelPopUp, PauseCard> {
public:
    void ShowPopUp(bool isFaderImmediate);
    void OnYes();
    void OnNo();
    void OnExit() override { OnNo(); }

protected:
    void OnClosed() override;
    void EnableCanvas(bool enable) override;

private:
    bool m_IsAnswerYesAction = false;
};
