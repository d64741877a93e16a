#pragma once

#include "game/core/input/basic_input.h"

// A finger that comes down on the open keyboard is the keyboard's until it lifts; all others are the stage's.
class ConcertScreenInput : public BasicInput {
public:
    void OnButtonDown(Vector2 screenPoint, int touchId) override;
    void OnButtonHold(Vector2 screenPoint, int touchId) override;
    void OnButtonUp(Vector2 screenPoint, int touchId) override;
    bool WantsTouchAt(Vector2 screenPoint) override;
};
