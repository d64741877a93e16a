#pragma once

#include "game/concert/concert.h"

// The bar on top of the keyboard that a puzzle offers: the drum pads over a river, else the piano.
class PuzzleInstrumentTopPanel : public VirtualInstrumentTopPanel {
public:
    void RefreshContent(ELevelType puzzleType) override;
    void UpdateToggleKeyColors() override;
    void OnClose() override;
    void OnToggleEffects() override;
    void OnToggleKeyColors() override;

private:
    VirtualInstrumentManager* Keyboard() const;  // may be none

    bool m_IsRhythmPuzzle = false;
};
