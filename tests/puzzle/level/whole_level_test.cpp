#include "tests/driver/level_exam.h"
#include "tests/driver/puzzle_test.h"

namespace {
// A sample with every kind, world, mode and shape of screen; ./levels plays them all.
const LevelChoice Sample[]{
    {.pack = 1, .level = 1},
    {.pack = 4, .level = 1, .mode = ESongMode::Extreme, .isOnPillars = false},
    {.pack = 6, .level = 1, .isOnPillars = true},
    {.pack = 9, .level = 6},
    {.pack = 10, .level = 1, .mode = ESongMode::Extreme},
};

class WholeLevelTest : public PuzzleTest, public testing::WithParamInterface<int> {};

TEST_P(WholeLevelTest, IsPlayedByEarToItsReward) {
    SetScreenShape(player, GetParam());
    ExamineLevel(pupil, Sample[GetParam()]);
}

// With a river whose blocks need a second column on the bank, and a snake whose slots stand on each other.
TEST_F(PuzzleTest, OnASmallPhoneTheHandLeadsThroughALevel) {
    player.SetScreen(1600, 720, 319);
    FollowHand(pupil, {.pack = 5, .level = 4});
}

INSTANTIATE_TEST_SUITE_P(Levels, WholeLevelTest, testing::Range(0, static_cast<int>(std::size(Sample))));
}  // namespace
