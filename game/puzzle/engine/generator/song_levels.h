#pragma once

#include <span>

#include "game/puzzle/engine/generator/song_records.h"

class PuzzleSongAnalyzeManager;
struct MySongTrackAnalyze;

// A song's records in levels: each track begins one, drums stay together, and all phrases make the last.
struct SongLevels : SongRecords {
    std::vector<std::vector<PuzzleData*>> levels = {};
    std::vector<int> mapLevels = {};  // the places of those that have something to play
    int notesPerBar = 4;

    // Throws where they are too many for a map.
    static SongLevels Divide(SongRecords records, std::span<const MySongTrackAnalyze> tracks,
                             const PuzzleSongAnalyzeManager& rules);
    // How a track's melodies, intervals and chords are spread: as evenly as can be, and none alone in a level.
    static std::vector<int> DivideMelodyPuzzlesToLevels(int puzzles, int perLevelMax);
};
