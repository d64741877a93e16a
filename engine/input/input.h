#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "engine/data/math.h"

enum class ETouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
    int id = 0;        // the lowest that was free when the finger came down; the left mouse button is a finger too
    Vector2 position;  // pixels from the lower left
    Vector2 delta;     // since the last frame
    ETouchPhase phase = ETouchPhase::Began;

    bool IsOver() const { return phase == ETouchPhase::Ended || phase == ETouchPhase::Canceled; }
};

// clang-format off
enum class EKey {
    None, Return, KeypadEnter, Space, Escape, Backspace, Delete, Tab, Left, Right, Up, Down, Home, End, Shift, Control, Alt,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, MaxCount
};
// clang-format on

// A key that went down or repeats, or else letters that were typed.
struct Keystroke {
    EKey key = EKey::None;
    std::string text;
};

// What the player did in this frame. It stands still from the frame's beginning to its end.
namespace Input {
inline constexpr int MostFingers = 100;  // ids stay below it: MIDI keys count from there

// In the order in which they came down, resting and just lifted ones too. A tap within one frame ends in the next.
std::span<const Touch> Touches();
Vector2 PointerPosition();  // of the mouse, or of the finger that was reported last
float Wheel();              // notches away from the player

bool WasPressed(EKey key);
bool WasReleased(EKey key);
bool IsHeld(EKey key);
std::span<const Keystroke> Keystrokes();  // in their order, for whoever edits a text

void SetTyping(bool isTyping);  // shows or hides the keyboard of a touch screen; letters arrive only while it is set
bool IsTyping();
}  // namespace Input

// Where the window and the test driver report. What they report shows in the next frame.
namespace InputFeed {
// `finger` is any number by which the device tells its fingers apart.
void FingerDown(int64_t finger, Vector2 position);
void FingerMove(int64_t finger, Vector2 position);
void FingerUp(int64_t finger);
std::optional<Vector2> FingerPosition(int64_t finger);  // none unless it is down
void CancelAll();                                       // fingers and keys, when the game goes to the background

// With Control held the button puts down a second finger, mirrored at the screen's middle, for a pinch; with Shift one
// that moves along.
void MouseButton(bool isDown, Vector2 position);
void MouseMove(Vector2 position);
void Wheel(float notches);

void Key(EKey key, bool isDown);  // down once more is a repeat
void Text(std::string text);

void BeginFrame();
}  // namespace InputFeed
