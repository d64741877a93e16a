#pragma once

#include "game/ui/popups/pop_up_controller.h"

// A pop-up that a puzzle's pause menu opens: the puzzle falls silent, and the menu comes back afterwards.
class PauseCard : public PopUpController {
public:
    void OnExit() override;

protected:
    void OpenOverPuzzle(bool isFaderImmediate);  // on another screen it only opens
    void OnClosed() override;
    void EnableWorldInput(bool enable) override;
};
