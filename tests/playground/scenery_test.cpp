/*
 * Compares the playground with its mock-up at three widths, then checks that the backdrop is drawn
 * from a kept picture while the waves go on moving.
 */
#include "engine/drawing/still_scenery.h"
#include "tests/driver/engine_test.h"
#include "tests/driver/mock_ups.h"

namespace {
using PlaygroundSceneryTest = EngineTest;
}

TEST_F(PlaygroundSceneryTest, LooksLikeTheMockUpOnEveryScreen) {
    player.LoadScene("playground");
    for (const auto& [width, name] : {std::pair{1920, "16_9"}, {1440, "4_3"}, {2400, "20_9"}}) {
        player.SetScreen(width, 1080);
        // Less than one hundredth of the picture may differ.
        EXPECT_LT(ShareThatDiffers(player.Picture(Join("playground_", name)), MockUp("puzzle_scale", width)), 0.01f) << name;
    }
}

TEST_F(PlaygroundSceneryTest, TheBackdropIsKeptWhileWaterAndCloudsMove) {
    player.SetScreen(480, 270);
    player.LoadScene("playground");
    // Taken before the frames run, as the start from which the wave must have moved by more than
    // 0.02.
    const float waveX = player.Find("Meadow/Wave 1").Position().x;
    player.Frames(20, Engine::EPicture::Draw);
    EXPECT_TRUE(player.Find<StillScenery>("Backdrop").ShowsKeptPicture());
    EXPECT_GT(player.Find("Meadow/Wave 1").Position().x, waveX + 0.02f);
}
