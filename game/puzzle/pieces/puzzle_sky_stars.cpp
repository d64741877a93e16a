/*
 * Init switches the whole object on or off, so an empty validGenres keeps it hidden in each world.
 */
#include "game/puzzle/pieces/puzzle_sky_stars.h"

#include "game/puzzle/engine/records/tuner_puzzles.h"

COMPONENT(PuzzleSkyStars, Component, validGenres)

void PuzzleSkyStars::Init(EWorldType worldType) {
    Owner().SetActive(!TunerPuzzles::Instance()->isSimplePuzzleBackground && std::ranges::count(validGenres, worldType) > 0);
}
