#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

// Shows the stars below it in the worlds that have some, unless the puzzles' background is the simple one.
class PuzzleSkyStars : public Component {
public:
    std::vector<EWorldType> validGenres;

    void Init(EWorldType worldType);
};
