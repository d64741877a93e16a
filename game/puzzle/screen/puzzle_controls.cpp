#include "game/puzzle/screen/puzzle_controls.h"

#include "game/core/util/presence.h"
#include "game/keyboards/button_piano_keyboard.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/screen/puzzle_tempo_slider.h"
#include "game/puzzle/screen/puzzle_zoom_parent_controller.h"

namespace {

PuzzleZoomParentController* ActiveZoom() {
    return IsAnyActive<PuzzleZoomParentController>() ? PuzzleZoomParentController::Instance() : nullptr;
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

void PuzzleControls::EnablePuzzleInput(bool enable) {
    const auto screen = PuzzleScreenController::Instance();
    if (!screen) return;
    screen->EnableWorldInput(enable);
    screen->SetPuzzleInputEnabled(enable);
}
