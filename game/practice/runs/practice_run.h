#pragma once

#include <map>

#include "game/music/song/sequencer_song.h"

// A run as it was composed.
struct PracticeRun {
    SequencerSong song;
    int intervalDegree = 0;          // of an interval run: 3 for thirds
    int forcedMelodyPuzzleBars = 0;  // by its pattern; 0 for none
    bool isPlayerProgress = false;   // its beats follow from the player's good runs
};

// What keeps one run from being like the last. It lasts until the game is closed.
struct RunVariety {
    std::vector<int> eighthLimits;  // these three are bags: each value comes once before any comes again
    std::map<ESongDifficulty, std::vector<int>> uniqueIntervals, uniqueChords;
    int previousEighthLimit = 0;
    bool wasLowered = false;  // the last progression that could have been
    int sameFormCount = 0;
};
