#include "game/core/scenes/gui_controller.h"
#include "game/progression/progression.h"
#include "game/ui/widgets/progress_bar.h"
#include "tests/driver/game_test.h"
#include "tests/driver/mock_ups.h"
#include "tests/driver/pixels.h"

namespace {
class ScreenPicturesTest : public GameTest {
protected:
    void LaunchUntilTheBarIsAt(float value) {
        player.LaunchGame();
        ASSERT_TRUE(player.WaitUntil([=] { return ProgressBarInstance::Instance()->ProgressValue() > value; }));
    }

    // Takes the screen at 4:3, 16:9 and 20:9.
    std::vector<Color> CornersOf(std::string_view name) {
        std::vector<Color> corners;
        for (const int width : {720, 960, 1200}) {
            player.SetScreen(width, 540);
            const Picture picture = player.Picture(Join(name, "_", width));
            for (const int x : {0, width - 1}) corners.insert(corners.end(), {picture.At(x, 0), picture.At(x, 539)});
        }
        return corners;
    }
};
}  // namespace

// The characters move, and a button that would do nothing yet is left out: hence the tolerance.
TEST_F(ScreenPicturesTest, TheFirstScreensLookLikeTheirMockUps) {
    LaunchUntilTheBarIsAt(0.6f);
    EXPECT_LT(ShareThatDiffers(player.Picture("launch"), MockUp("launch")), 0.1f);
    player.WaitForScreen();
    EXPECT_LT(ShareThatDiffers(player.Picture("welcome"), MockUp("welcome")), 0.1f);
}

TEST_F(ScreenPicturesTest, SceneryAndCoverFillScreensOfEveryShape) {
    const auto areCovered = testing::Each(testing::Not(LooksLike(Color::Black())));
    LaunchUntilTheBarIsAt(0);
    EXPECT_THAT(CornersOf("launch"), areCovered);
    player.WaitForScreen();
    EXPECT_THAT(CornersOf("welcome"), areCovered);

    GUIController::Instance()->Concert();
    DailyRewardsManager::Instance()->isLoading = true;  // holds the switch
    player.Wait(1.5f);
    EXPECT_THAT(CornersOf("cover"), testing::Each(LooksLike(Color(0x3a / 255.f, 0x57 / 255.f, 0xbd / 255.f))));
    DailyRewardsManager::Instance()->isLoading = false;
    player.WaitForScreen();
    EXPECT_THAT(CornersOf("concert"), areCovered);
    player.GoTo(ESceneType::Sequencer);
    EXPECT_THAT(CornersOf("composer"), areCovered);
}
