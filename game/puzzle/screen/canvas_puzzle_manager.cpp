/*
 * Switches the HUD's canvas and the tutorial's visuals together, so that neither is left over a
 * pop-up.
 */
#include "game/puzzle/screen/canvas_puzzle_manager.h"

#include "engine/interface/canvas_group.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"

COMPONENT(CanvasPuzzleManager, Component, canvasPuzzleMain)

void CanvasPuzzleManager::ShowMain(bool isShown) {
    // The canvas is switched even where there is no tutorial manager.
    if (const auto hints = PuzzleTutorialManager::Instance()) hints->EnableTutorialVisuals(isShown);
    if (isShown) return EnableCanvas(*canvasPuzzleMain);
    DisableCanvas(*canvasPuzzleMain);
}
