#pragma once

#include "game/puzzle/engine/generator/my_song_puzzle.h"
#include "game/puzzle/engine/generator/track_bars.h"

class PuzzleSongAnalyzeManager;

// The bars of a song, grouped into puzzles.
struct SongMaterial {
    std::vector<MySongPuzzle> puzzles;  // in the order of play, with all that repeats
    // For each track: false for a group of bars that sounds, true for each bar of a silent one.
    std::vector<std::vector<bool>> emptyBarOrder;

    // Throws where the rules give groups that run past the last bar.
    static SongMaterial Of(std::span<const MySongTrackAnalyze> tracks, const BarGrid& grid,
                           const PuzzleSongAnalyzeManager& rules);
};
