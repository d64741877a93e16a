#pragma once

#include <string>
#include <vector>

// One part of a level's accompaniment: the melodies of a puzzle that was solved earlier.
struct PuzzleBackgroundTrack {
    std::string instrument;
    std::vector<int> melodyIds;     // one for each bar or phrase; -1 is an empty bar
    std::vector<float> tails = {};  // the rest after each phrase, in quarter notes
};
