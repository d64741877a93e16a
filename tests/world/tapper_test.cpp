/*
 * Hands the player and a test backend to a Tapper for three runs, numbered 1 to 3, and fails with
 * the error and the tapper's diary if one throws.
 */
#include "tests/driver/tapper.h"

#include "tests/driver/game_test.h"

namespace {
// ./tapper does this for a day and a night.
class TapperTest : public GameTest, public testing::WithParamInterface<int> {};
TEST_P(TapperTest, RandomFingersBreakNothing) {
    TestBackend backend;
    Tapper tapper(player, backend, GetParam());
    try {
        tapper.Play(240);
    } catch (const std::exception& error) {
        FAIL() << error.what() << ", after " << testing::PrintToString(tapper.Diary());
    }
}
INSTANTIATE_TEST_SUITE_P(, TapperTest, testing::Values(1, 2, 3));
}  // namespace
