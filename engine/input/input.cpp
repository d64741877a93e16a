/*
 * Collects what devices report between two frames and hands it to the game as one fixed state per
 * frame. InputFeed writes keys, wheel and pointer into `coming` and fingers into a list; its
 * BeginFrame moves `coming` to `present` and turns the fingers into touches. Input then only
 * reads, apart from the typing switch, so its answers about keys and touches stay the same
 * throughout a frame. The mouse goes the same way as a finger.
 */
#include "engine/input/input.h"

#include <bitset>
#include <limits>

#include "engine/device/screen.h"

ENUM(EKey, None, Return, KeypadEnter, Space, Escape, Backspace, Delete, Tab, Left, Right, Up, Down, Home, End, Shift, Control,
     Alt, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Digit0, Digit1, Digit2, Digit3, Digit4,
     Digit5, Digit6, Digit7, Digit8, Digit9, MaxCount)

namespace {
// Mouse buttons act as fingers with ids of their own, from the very end of the range.
constexpr int64_t MouseFinger = std::numeric_limits<int64_t>::min(), SecondMouseFinger = MouseFinger + 1;
constexpr float SecondFingerInches = 0.6f;  // above the first, when it moves along

struct Finger {
    int64_t deviceId;
    Touch touch;     // as the last frame saw it; before its first frame, where it came down
    Vector2 latest;  // as the device reported it last
    bool isShown = false;
    std::optional<ETouchPhase> end;
};

using KeySet = std::bitset<static_cast<size_t>(EKey::MaxCount)>;

struct Controls {
    KeySet held, pressed, released;
    std::vector<Keystroke> keystrokes;
    Vector2 pointer;
    float wheel = 0;
};

struct State {
    std::vector<Finger> fingers;
    std::vector<Touch> touches;
    Controls present, coming;
    bool isSecondFingerMirrored = false, isTyping = false;
};
PerRun<State> input;

size_t Bit(EKey key) { return static_cast<size_t>(key); }

Finger* FingerOnScreen(int64_t deviceId) {
    // Skips fingers that have ended: they stay listed until a frame has shown their end, and the
    // same device id may already be down again.
    const auto found = std::ranges::find_if(input->fingers, [=](const Finger& f) { return f.deviceId == deviceId && !f.end; });
    return found == input->fingers.end() ? nullptr : &*found;
}

// Needs fewer than MostFingers in the list, or the search would find no free bit; FingerDown
// checks that first.
int LowestFreeId() {
    std::bitset<Input::MostFingers> taken;
    for (const Finger& finger : input->fingers) taken[finger.touch.id] = true;
    int id = 0;
    while (taken[id]) ++id;
    return id;
}

// A device's finger that comes down again while the game still sees its last touch waits, so that it keeps its id and a
// quick double tap never looks like two fingers.
bool IsWaiting(const Finger& finger) {
    return !finger.isShown && &*std::ranges::find(input->fingers, finger.deviceId, &Finger::deviceId) != &finger;
}

void Advance(Finger& finger) {
    // The first frame shows the touch where it came down, whatever happened since. Down at (100,
    // 200) and moved to (130, 200) before that frame, it appears at 100, and the next frame brings
    // a delta of (30, 0). A tap shorter than a frame is thus still seen to begin and to end.
    if (!std::exchange(finger.isShown, true)) return;
    Touch& touch = finger.touch;
    touch.delta = finger.latest - touch.position;
    touch.position = finger.latest;
    touch.phase = finger.end.value_or(touch.delta == Vector2() ? ETouchPhase::Stationary : ETouchPhase::Moved);
}

// On a screen of 1920 × 1080 with the mouse at (500, 300), the mirrored finger is at (1420, 780).
// The other kind is 60 pixels higher at 100 dpi, at (500, 360).
Vector2 SecondFingerPosition(Vector2 mouse) {
    return input->isSecondFingerMirrored ? Screen::Size() - mouse : mouse + Vector2{0, SecondFingerInches * Screen::Dpi()};
}
}  // namespace

std::span<const Touch> Input::Touches() { return input->touches; }
Vector2 Input::PointerPosition() { return input->present.pointer; }
float Input::Wheel() { return input->present.wheel; }
bool Input::WasPressed(EKey key) { return input->present.pressed[Bit(key)]; }
bool Input::WasReleased(EKey key) { return input->present.released[Bit(key)]; }
bool Input::IsHeld(EKey key) { return input->present.held[Bit(key)]; }
std::span<const Keystroke> Input::Keystrokes() { return input->present.keystrokes; }
void Input::SetTyping(bool isTyping) { input->isTyping = isTyping; }
bool Input::IsTyping() { return input->isTyping; }

void InputFeed::FingerDown(int64_t finger, Vector2 position) {
    // A second press without a release in between ends the earlier touch first.
    FingerUp(finger);
    if (std::ssize(input->fingers) >= Input::MostFingers) return;
    const auto earlier = std::ranges::find(input->fingers, finger, &Finger::deviceId);
    // Takes over the id of its earlier touch if that is still listed. IsWaiting holds the new one
    // back until the old one is erased, so the two never share an id within one frame.
    const int id = earlier != input->fingers.end() ? earlier->touch.id : LowestFreeId();
    input->fingers.push_back({finger, {id, position}, position});
    input->coming.pointer = position;
}

void InputFeed::FingerMove(int64_t finger, Vector2 position) {
    if (Finger* found = FingerOnScreen(finger)) found->latest = input->coming.pointer = position;
}

void InputFeed::FingerUp(int64_t finger) {
    if (Finger* found = FingerOnScreen(finger)) found->end = ETouchPhase::Ended;
}

std::optional<Vector2> InputFeed::FingerPosition(int64_t finger) {
    const Finger* found = FingerOnScreen(finger);
    return found ? std::optional(found->latest) : std::nullopt;
}

void InputFeed::CancelAll() {
    // value_or keeps the end of a finger that was already lifted; only those still down are
    // canceled.
    for (Finger& finger : input->fingers) finger.end = finger.end.value_or(ETouchPhase::Canceled);
    input->coming.released |= std::exchange(input->coming.held, {});
}

void InputFeed::MouseButton(bool isDown, Vector2 position) {
    if (isDown) {
        const KeySet& held = input->coming.held;
        // Settled at the press and kept while dragging, so letting go of Control doesn't make the
        // second finger jump.
        input->isSecondFingerMirrored = held[Bit(EKey::Control)];
        FingerDown(MouseFinger, position);
        if (held[Bit(EKey::Control)] || held[Bit(EKey::Shift)]) FingerDown(SecondMouseFinger, SecondFingerPosition(position));
    }
    // Moves before lifting, as FingerMove no longer finds a finger that has ended and the last
    // stretch would be lost.
    MouseMove(position);
    if (!isDown) {
        FingerUp(MouseFinger);
        FingerUp(SecondMouseFinger);
    }
}

void InputFeed::MouseMove(Vector2 position) {
    FingerMove(SecondMouseFinger, SecondFingerPosition(position));
    FingerMove(MouseFinger, position);
    // With no button down neither finger is found, and this alone moves the pointer.
    input->coming.pointer = position;
}

void InputFeed::Wheel(float notches) { input->coming.wheel += notches; }

void InputFeed::Key(EKey key, bool isDown) {
    if (key == EKey::None) return;
    Controls& coming = input->coming;
    // Comes before the check below, so a key that repeats while held gives more keystrokes but no
    // second press.
    if (isDown) coming.keystrokes.push_back({key});
    if (coming.held[Bit(key)] == isDown) return;
    coming.held[Bit(key)] = isDown;
    (isDown ? coming.pressed : coming.released)[Bit(key)] = true;
}

void InputFeed::Text(std::string text) {
    if (input->isTyping) input->coming.keystrokes.push_back({EKey::None, std::move(text)});
}

void InputFeed::BeginFrame() {
    // Held keys and the pointer carry over; presses, releases, keystrokes and the wheel start
    // empty. A key struck and let go between two frames is therefore both pressed and released in
    // the next, though not held.
    input->present = std::exchange(input->coming, {.held = input->coming.held, .pointer = input->coming.pointer});
    input->touches.clear();
    for (Finger& finger : input->fingers) {
        if (IsWaiting(finger)) continue;
        Advance(finger);
        input->touches.push_back(finger.touch);
    }
    // Comes after the touches were copied, so the game sees each ending for one frame before the
    // finger's id is free again.
    std::erase_if(input->fingers, [](const Finger& finger) { return finger.touch.IsOver(); });
    if (!input->touches.empty() || !input->present.keystrokes.empty()) Screen::KeepAwake();
}
