#pragma once

#include "game/ui/canvas_helpers.h"

// Hides the puzzle's HUD, and a hint's hand, while a pop-up covers them.
class CanvasPuzzleManager : public SingletonComponent<CanvasPuzzleManager, CanvasManager> {
public:
    Ref<CanvasGroup> canvasPuzzleMain;

    void ShowMain(bool isShown);

protected:
    void OnStart() override { ShowMain(true); }
};
