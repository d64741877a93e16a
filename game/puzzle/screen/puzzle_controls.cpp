/*
 * Switches the controls of the puzzle's HUD and works out where they rest on the screen. The
 * switches do nothing where their control is absent, while Places needs the pause menu, the zoom
 * parent and the HUD's buttons to exist. It measures in the HUD's units and then converts to
 * shares of the screen's height, counted from the lower left corner.
 */
#include "game/puzzle/screen/puzzle_controls.h"

#include "engine/interface/button.h"
#include "engine/interface/rect_transform.h"
#include "game/core/camera/camera_swipe.h"
#include "game/core/context/tuner.h"
#include "game/core/util/presence.h"
#include "game/economy/heart_container.h"
#include "game/keyboards/button_piano_keyboard.h"
#include "game/puzzle/screen/button_puzzle_enable_zoom.h"
#include "game/puzzle/screen/button_puzzle_play.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/screen/puzzle_tempo_slider.h"
#include "game/puzzle/screen/puzzle_zoom_parent_controller.h"
#include "game/ui/behaviours/linear_transform.h"

namespace {

// Null also while no zoom parent is active, so its callers then leave the buttons as they are.
PuzzleZoomParentController* ActiveZoom() {
    return IsAnyActive<PuzzleZoomParentController>() ? PuzzleZoomParentController::Instance() : nullptr;
}

// In the HUD's units, from the middle of that.
Rect RestingPlace(const Object& button, const Object& hud) {
    Vector2 middle;
    // Climbs from the button to the HUD and adds up the local positions, so the button has to lie
    // below that HUD in the tree. Scales and rotations on the way are not counted.
    for (const Object* part = &button; part != &hud; part = part->Parent()) {
        middle += part->LocalPosition().XY();
        // A part that has slid away is counted at its start, so the result does not depend on
        // whether the control is in view just now.
        if (const auto slide = part->Get<LinearTransformCanvas>()) middle += slide->WayToStart();
    }
    const Rect around = RectTransform::LocalRectOf(button);
    return {around.min + middle, around.max + middle};
}

}  // namespace

void PuzzleControls::ShowKeyboardButton() {
    if (const auto button = ButtonPianoKeyboard::Instance()) button->Show(false);
}

void PuzzleControls::HideKeyboardButton(bool immediate) {
    if (const auto button = ButtonPianoKeyboard::Instance()) button->Hide(immediate);
}

void PuzzleControls::EnableTempoButton(bool enable) {
    if (const auto slider = PuzzleTempoSlider::Instance()) slider->EnableButtonInteraction(enable, false);
}

void PuzzleControls::EnableZoomButtons(bool enable) {
    if (PuzzleZoomParentController* zoom = ActiveZoom()) zoom->EnableButtonInteraction(enable, false);
}

void PuzzleControls::ClearZoom() {
    if (PuzzleZoomParentController* zoom = ActiveZoom()) zoom->Clear();
}

// Both switches change together, the world's input and the puzzle's own; without a screen
// controller neither does.
void PuzzleControls::EnablePuzzleInput(bool enable) {
    const auto screen = PuzzleScreenController::Instance();
    if (!screen) return;
    screen->EnableWorldInput(enable);
    screen->SetPuzzleInputEnabled(enable);
}

PuzzleButtons PuzzleControls::Places() {
    const PuzzlePauseMenuController& menu = *PuzzlePauseMenuController::Instance();
    const Object& hud = menu.Owner();
    const Rect screen = RectTransform::LocalRectOf(hud);
    const auto share = [&](const Rect& place) {
        // Both axes are divided by the height, which keeps shapes in proportion: on a screen of
        // 1600 by 800, x runs from 0 to 2 and y from 0 to 1.
        return Rect{(place.min - screen.min) / screen.Height(), (place.max - screen.min) / screen.Height()};
    };
    const auto placeOf = [&](const Object& button) { return share(RestingPlace(button, hud)); };

    // Inactive objects are searched too, since the places are also wanted while a button is
    // hidden.
    const float corner = hud.GetInChildren<ButtonPuzzlePlay>(EFind::AlsoInactive)->CornerSize();
    const int pixels = Tuner::Instance()->pixelToWorldUnitScreenHeight.Current();
    // For the play button a square in the lower right corner stands in: with a corner size of 200
    // on that screen it spans 1.75 to 2 across and 0 to 0.25 up.
    return {.pause = placeOf(menu.buttonPause->Owner()),
            .keyboard = placeOf(hud.GetInChildren<ButtonPianoKeyboard>(EFind::AlsoInactive)->Owner()),
            .zoom = placeOf(PuzzleZoomParentController::Instance()->buttonToggle->Owner()),
            .hearts = placeOf(hud.GetInChildren<HeartContainer>(EFind::AlsoInactive)->effectLostHeartMove->Owner()),
            .play = share({{screen.max.x - corner, screen.min.y}, {screen.max.x, screen.min.y + corner}}),
            .row = CameraUtils::GetWorldSpaceUnits(0.5f, menu.pauseButtonAreaPixels, pixels)};
}
