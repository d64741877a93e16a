#pragma once

#include "tests/driver/game_test.h"
#include "tests/driver/picture_strip.h"
#include "tests/driver/pupil.h"

// The whole game, and a pupil to play it:  pupil.StartPuzzle(ELevelType::Chord);  pupil.SolvePuzzle();
class PuzzleTest : public GameTest {
protected:
    Pupil pupil{player};
};
