#pragma once

#include "game/core/context/game_controller.h"

// IsPuzzleKind(ELevelType::Interval, ELevelType::Chord): the puzzle on the screen is one of these.
bool IsPuzzleKind(std::same_as<ELevelType> auto... kinds) {
    return ((GameController::Instance()->currentLevelType == kinds) || ...);
}

inline bool IsRiverPuzzleKind() { return IsRiver(GameController::Instance()->currentLevelType); }
