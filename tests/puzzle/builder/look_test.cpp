/*
 * Plays a Stairs level from entry to solution while a strip of pictures is taken.
 */
#include "tests/driver/puzzle_test.h"
TEST_F(PuzzleTest, ZzScale) {
    PictureStrip strip(player, "zz_scale");
    pupil.EnterLevel(pupil.FindPuzzle(ELevelType::Stairs));
    pupil.afterFrame = strip.Every(1.2f, 18);
    pupil.WaitUntilReady();
    player.Picture("zz_scale_ready");
    pupil.SolvePuzzle();
}
