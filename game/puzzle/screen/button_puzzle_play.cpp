/*
 * Asks every frame whether the bird waits for a tap, and shows or hides the button when the answer
 * changes. Its place is chosen just before it scales up, so it doesn't jump about while it is
 * shown. A click is handed to the bird as a touch on its collider.
 */
#include "game/puzzle/screen/button_puzzle_play.h"

#include "engine/interface/button.h"
#include "engine/interface/rect_transform.h"
#include "engine/physics/physics.h"
#include "game/keyboards/keyboards.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/ui/behaviours/single_scale.h"

COMPONENT(ButtonPuzzlePlay, Component, button, scaler, OnClick)

namespace {
// Half would end at the button's edge; the other 0.02 is a margin. A width of 100 gives a reach of
// 52.
constexpr float Room = 0.52f;  // of its width, from its middle

bool IsBirdWaiting() {
    const auto puzzle = PuzzleBaseController::Instance();
    const auto bird = BirdieController::Instance();
    const VirtualInstrumentManager* keyboard = ActiveKeyboard();
    if (!puzzle || !bird || !bird->IsReady() || puzzle->IsPuzzleSolved() || (keyboard && keyboard->IsInSight())) return false;
    return !PuzzleScreenController::Instance()->GetWorldInput().IsPaused();
}
}  // namespace

void ButtonPuzzlePlay::OnFrame() {
    const bool isWanted = IsBirdWaiting();
    // The button's own state remembers the last answer, so the scaling starts once per change and
    // not anew in every frame.
    if (button->IsOn() == isWanted) return;
    button->SetOn(isWanted);
    if (!isWanted) return scaler->ScaleDown();
    ChoosePlace();
    scaler->ScaleUp();
}

// The lower right corner, or above a creature that stands there. On the left it would cover the bird and a river's blocks.
void ButtonPuzzlePlay::ChoosePlace() {
    RectTransform& place = RectTransform::Of(Owner());
    const auto moveTo = [&](float height, float lift) {
        place.SetAnchor({{1, height}, {1, height}});
        place.SetAnchoredPosition({place.AnchoredPosition().x, lift});
    };
    // The anchored x is negative, counted from the right edge. Negated, it gives the same gap at
    // the bottom: x = -80 lifts the button by 80.
    moveTo(0, -place.AnchoredPosition().x);
    // Physics needs world units, so a point shifted by the reach is converted through the parent
    // and its distance measured.
    const float reach =
        Distance(Owner().Position(), Owner().Parent()->ToWorld(Owner().LocalPosition() + Vector3(place.Width() * Room, 0)));
    // Tests the place where the button now is, so the move to the corner has to come first. A
    // creature there sends it to half the height.
    if (Physics::At(Owner().Position().XY(), PuzzleScreenController::Instance()->GetWorldInput().npcMask, reach)) moveTo(0.5f, 0);
}

float ButtonPuzzlePlay::CornerSize() const {
    const RectTransform& place = *Get<RectTransform>();
    // Subtracting the negative x adds the gap at the edge: a width of 100 with x = -80 gives 52 +
    // 80 = 132.
    return place.Width() * Room - place.AnchoredPosition().x;
}

void ButtonPuzzlePlay::OnClick() {
    // Asked again, since the answer may have changed after the last frame's check.
    if (IsBirdWaiting()) BirdieController::Instance()->OnColliderTouchUp(&Owner());
}
