#pragma once

#include "game/puzzle/screen/covered_button.h"

// The pause menu's way back to the map, covered while the level must not be left.
class ButtonPuzzleExit : public SingletonComponent<ButtonPuzzleExit, CoveredButton> {
public:
    void UpdateVisuals();
    void EnableButton(bool enable) { EnableButtonInteraction(enable, true); }
};
