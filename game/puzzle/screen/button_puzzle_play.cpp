#include "game/puzzle/screen/button_puzzle_play.h"

#include "engine/interface/button.h"
#include "engine/interface/rect_transform.h"
#include "engine/physics/physics.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/screen/puzzle_keyboard.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/ui/behaviours/single_scale.h"

COMPONENT(ButtonPuzzlePlay, Component, button, scaler, OnClick)

namespace {
constexpr float Room = 0.7f;  // of its width, from its middle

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
    if (!isWanted) return scaler->ScaleDown();
    ChooseCorner();
    scaler->ScaleUp();
}

void ButtonPuzzlePlay::ChooseCorner() {
    RectTransform& place = RectTransform::Of(Owner());
    const Vector2 inset{std::abs(place.AnchoredPosition().x), place.AnchoredPosition().y};
    const auto moveTo = [&](float side) {
        place.SetAnchor({{side, 0}, {side, 0}});
        place.SetAnchoredPosition({side == 0 ? inset.x : -inset.x, inset.y});
    };
    moveTo(1);
    const float reach =
        Distance(Owner().Position(), Owner().Parent()->ToWorld(Owner().LocalPosition() + Vector3(place.Width() * Room, 0)));
    if (Physics::At(Owner().Position().XY(), PuzzleScreenController::Instance()->GetWorldInput().npcMask, reach)) moveTo(0);
}

void ButtonPuzzlePlay::OnClick() {
    if (IsBirdWaiting()) BirdieController::Instance()->OnColliderTouchUp(&Owner());
}
