#pragma once

#include <span>

#include "game/music/catalogue/melody_data.h"

class PuzzleData;

// Melodies made up by chance, which look like a given one.
namespace DecoyMelodies {
// Of so many sixteenths, with notes and lengths as texts only. A similar one begins as the template does.
// It differs from the template wherever that is possible.
MelodyData CreateRandomMelody(EInstrumentCategory instrumentCategory, const MelodyData& templateMelody, int melodyGridCount,
                              bool isEnabledSimilarMelody);

// Gives each compose puzzle of a level its decoys; in the catalogue they take the place of the last level's.
void CreateExtraMelodies(std::span<PuzzleData* const> puzzles);
}  // namespace DecoyMelodies
