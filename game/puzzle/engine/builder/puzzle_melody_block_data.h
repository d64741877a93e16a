#pragma once

#include <string>

#include "game/music/theory/note.h"

// One phrase of a puzzle whose phrases are put in order.
struct PuzzleMelodyBlockData {
    int melodyId = -1;  // -1 for an empty bar
    std::string melodyName = {};
    Note solutionNote = Note::Z;           // no pitch: it tells the puzzle's different phrases apart, from 0
    float melodyTailLengthMultiplier = 0;  // the rest after it, in quarter notes
};
