#pragma once

#include "game/concert/concert.h"

// The piano or the drum pads, whichever is out in the puzzle; mostly none.
inline VirtualInstrumentManager* ShowingPuzzleKeyboard() {
    if (const auto piano = PuzzlePianoKeyboardManager::Instance(); piano && piano->IsActive() && piano->IsShowing()) return piano;
    if (const auto pads = PuzzleDrumKeyboardManager::Instance(); pads && pads->IsActive() && pads->IsShowing()) return pads;
    return nullptr;
}
