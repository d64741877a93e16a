#pragma once

#include "engine/objects/component.h"

class Button;

// Lets the pause menu's way back to the map lie flat while the level must not be left.
class ButtonPuzzleExit : public SingletonComponent<ButtonPuzzleExit> {
public:
    Ref<Button> button;

    void UpdateVisuals();
    void EnableButton(bool enable);
};
