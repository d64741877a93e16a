#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/ui/widgets/progress_bar.h"
#include "tests/driver/game_test.h"
#include "tests/driver/mock_ups.h"
#include "tests/driver/pixels.h"

// The characters move, and buttons that would do nothing yet are left out: hence the tolerances.
namespace {
class ScreenPicturesTest : public GameTest, public testing::WithParamInterface<int> {
protected:
    void SetUp() override { player.SetScreen(GetParam(), 1080); }

    Picture Shot(std::string_view name) { return player.Picture(Join(name, "_", GetParam())); }
    float ShareUnlike(std::string_view mockUp) { return ShareThatDiffers(Shot(mockUp), MockUp(mockUp, GetParam())); }

    int CornersLeftBare(const Picture& picture) const {
        int count = 0;
        for (const int x : {0, GetParam() - 1}) {
            for (const int y : {0, 1079}) count += Difference(picture.At(x, y), Color::Black()) < 0.03f;
        }
        return count;
    }
};
}  // namespace

TEST_P(ScreenPicturesTest, TheFirstScreensLookLikeTheirMockUpsAndNothingShowsThroughTheCover) {
    player.LaunchGame();
    ASSERT_TRUE(player.WaitUntil([] { return ProgressBarInstance::Instance()->ProgressValue() > 0.6f; }));
    EXPECT_LT(ShareUnlike("launch"), 0.1f);
    player.WaitForScreen();
    EXPECT_LT(ShareUnlike("welcome"), 0.1f);

    GUIController::Instance()->Concert();
    player.Wait(0.3f);
    Shot("fader_closing");
    ASSERT_TRUE(player.WaitUntil([] { return SceneLauncher::IsSceneLoading() && !Scene::Main(); }));
    const Picture covered = Shot("fader_closed");
    for (const int x : {0, GetParam() - 1})
        EXPECT_THAT(covered.At(x, 540), LooksLike(Color(0x3a / 255.f, 0x57 / 255.f, 0xbd / 255.f)));
    player.WaitForScreen();
    EXPECT_EQ(CornersLeftBare(Shot("concert")), 0);
    player.GoTo(ESceneType::Sequencer);
    EXPECT_EQ(CornersLeftBare(Shot("composer")), 0);
}

INSTANTIATE_TEST_SUITE_P(Widths, ScreenPicturesTest, testing::Values(1920, 1440, 2400));
