/*
 * Swaps the hearts for a continue button and back through one shared method, and a click on the
 * button sends the bird away.
 */
#include "game/puzzle/screen/button_puzzle_end_continue.h"

#include "engine/interface/button.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/ui/behaviours/looping.h"

COMPONENT(ButtonPuzzleEndContinue, Component, parentHeart, parentButton, myButton, effectLoopingScale, OnClick)

void ButtonPuzzleEndContinue::Show() {
    SetShowing(true);
    effectLoopingScale->ScaleWithLooping();
}

void ButtonPuzzleEndContinue::SetShowing(bool isShowing) {
    parentHeart->SetActive(!isShowing);
    parentButton->SetActive(isShowing);
    myButton->SetOn(isShowing);
}

void ButtonPuzzleEndContinue::OnClick() {
    // Switched off before the bird is told, so that a second click can't send it off again; the
    // next Show switches it back on.
    myButton->SetOn(false);
    if (const auto bird = BirdieBaseController::Instance()) bird->PuzzleVictoryFlyAway();  // which ends the scenario
}
