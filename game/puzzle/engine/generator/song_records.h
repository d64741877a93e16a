#pragma once

#include <memory>

#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/puzzle_data.h"

struct SongMaterial;

// A song's material as records, without what repeats. They have no level and no number yet.
struct SongRecords {
    std::vector<std::unique_ptr<PuzzleData>> records;  // in the order of play; last, one of phrases for each track
    std::vector<MelodyData> melodies;                  // that they name; the catalogue must get them

    static SongRecords Of(const SongMaterial& material, std::string_view songId);
};
