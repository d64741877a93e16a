#include "game/puzzle/screen/button_puzzle_play.h"

#include "engine/interface/button.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/screen/puzzle_keyboard.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/ui/behaviours/single_scale.h"

COMPONENT(ButtonPuzzlePlay, Component, button, scaler, OnClick)

namespace {
bool IsBirdWaiting() {
    const auto puzzle = PuzzleBaseController::Instance();
    const auto bird = BirdieController::Instance();
    if (!puzzle || !bird || !bird->IsReady() || puzzle->IsPuzzleSolved() || ShowingPuzzleKeyboard()) return false;
    return !PuzzleScreenController::Instance()->GetWorldInput().IsPaused();
}
}  // namespace

void ButtonPuzzlePlay::OnFrame() {
    const bool isWanted = IsBirdWaiting();
    if (button->IsOn() == isWanted) return;
    button->SetOn(isWanted);
    if (isWanted) return scaler->ScaleUp();
    scaler->ScaleDown();
}

void ButtonPuzzlePlay::OnClick() {
    if (IsBirdWaiting()) BirdieController::Instance()->OnColliderTouchUp(&Owner());
}
