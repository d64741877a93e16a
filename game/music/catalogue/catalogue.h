#pragma once

#include <memory>

#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/song_data.h"

// What the catalogue's file holds: eight JSON lists cut apart at ".....", of packs, melodies and the six kinds of puzzle.
struct Catalogue {
    std::vector<SongData> songs;                        // by world, player level and price
    std::vector<std::unique_ptr<MelodyData>> melodies;  // the shortest first
    std::vector<std::unique_ptr<PuzzleData>> puzzles;   // kind by kind, in the file's order

    // Keeps only the packs that can be played to their end, and names the others in one warning.
    static Catalogue Read(std::string_view text);
};
