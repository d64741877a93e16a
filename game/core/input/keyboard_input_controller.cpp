/*
 * Polls the keyboard once a frame and keeps at most one key, so a press lasts until the next frame
 * unless its owner clears it sooner.
 */
#include "game/core/input/keyboard_input_controller.h"

#include "engine/input/input.h"

ENUM(EKeyboardInput, Invalid, Return, Space, Escape)
COMPONENT(KeyboardInputController, Component)

namespace {
EKeyboardInput PressedKey() {
    // When several go down in one frame, Return beats Space and Space beats Escape.
    if (Input::WasPressed(EKey::Return) || Input::WasPressed(EKey::KeypadEnter)) return EKeyboardInput::Return;
    if (Input::WasPressed(EKey::Space)) return EKeyboardInput::Space;
    if (Input::WasPressed(EKey::Escape)) return EKeyboardInput::Escape;
    return EKeyboardInput::Invalid;
}
}  // namespace

void KeyboardInputController::OnFrame() { m_CurrentInput = PressedKey(); }
