#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/types/river/water_physics.h"
#include "tests/driver/puzzle_test.h"

namespace {
class RiverTest : public PuzzleTest {};

TEST_F(RiverTest, Look) {
    pupil.EnterLevel(pupil.FindPuzzle(ELevelType::RiverMelody));
    PictureStrip strip(player, "river");
    pupil.afterFrame = strip.Every(1.6f, 18);
    pupil.SolvePuzzle();
}
}  // namespace
