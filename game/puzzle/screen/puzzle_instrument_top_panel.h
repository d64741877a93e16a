#pragma once

#include "game/keyboards/virtual_instrument_top_panel.h"

// The bar on top of the keyboard that a puzzle offers: the drum pads over a river, else the piano.
class PuzzleInstrumentTopPanel : public VirtualInstrumentTopPanel {
public:
    void RefreshContent(ELevelType puzzleType) override;
    void OnToggleEffects() override;
    void OnToggleKeyColors() override;
};
