#pragma once

#include "engine/device/screen.h"
#include "tests/driver/player.h"

// Swipes to the right with two fingers, as a grown-up who has read the gate's words.
inline void PassParentGate(Player& player) {
    const Vector2 size = Screen::Size();
    player.Press(size * Vector2{0.3f, 0.45f}, 0);
    player.Press(size * Vector2{0.3f, 0.55f}, 1);
    player.MoveTogether({{0, size * Vector2{0.7f, 0.45f}}, {1, size * Vector2{0.7f, 0.55f}}}, 12);
    player.Lift(0);
    player.Lift(1);
    player.Wait(1);
}
