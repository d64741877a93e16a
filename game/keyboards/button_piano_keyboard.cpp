/*
 * Brings the button that opens the on-screen instrument into view or sends it away, with a picture
 * that suits the active keyboard's instrument. The keyboard is looked up anew on each call, so no
 * pointer to it is kept between calls.
 */
#include "game/keyboards/button_piano_keyboard.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/button.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/keyboards/keyboards.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/ui/behaviours/linear_transform.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(ButtonPianoKeyboard, Component, buttonScript, linearTransformButton, iconPiano, iconDrums, OnClick)

void ButtonPianoKeyboard::Show(bool immediate) {
    const VirtualInstrumentManager* keyboard = ActiveKeyboard();
    if (!keyboard || keyboard->IsShowing()) return;
    // The daily flag counts only in a puzzle scene; elsewhere the button may still come.
    if (SceneLauncher::IsPuzzle() && DailyChallengeManager::Instance()->isDailyChallenge) return;
    Get<PaperButton>()->SetIcon(InstrumentManager::IsDrumInstrument(keyboard->InstrumentName()) ? iconDrums : iconPiano);
    buttonScript->SetOn(true);
    if (immediate) return linearTransformButton->Clear();
    // The start point is the place in view and the end point the hidden one, so Show moves
    // backwards along the transform.
    linearTransformButton->MoveToStartPoint();
}

void ButtonPianoKeyboard::Hide(bool immediate) {
    buttonScript->SetOn(false);
    if (immediate) return linearTransformButton->SetToEndPoint();
    linearTransformButton->MoveToEndPoint();
}

void ButtonPianoKeyboard::OnClick() {
    if (VirtualInstrumentManager* keyboard = ActiveKeyboard()) keyboard->OnPianoButtonClick();
}
