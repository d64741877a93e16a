#pragma once

#include "game/ui/canvas_helpers.h"

// Hides the puzzle's HUD, and a hint's hand, while a pop-up covers them.
class CanvasPuzzleManager : public SingletonComponent<CanvasPuzzleManager, CanvasManager> {
public:
    Ref<CanvasGroup> canvasPuzzleMain;

    void GoToPuzzleMain() { ShowMain(true); }
    void GoToGameSettings() { ShowMain(false); }
    void GoToExitLevel() { ShowMain(false); }
    void GoToLostHearts() { ShowMain(false); }
    void GoToGiftInstrument() { ShowMain(false); }
    void GoToSongInfo() { ShowMain(false); }

protected:
    void OnStart() override { GoToPuzzleMain(); }

private:
    void ShowMain(bool isShown);
};
