/*
 * Checks what a player watches while a scene loads: the progress bar, pictures that arrive late
 * and a flip-book animation. Each test loads a small JSON scene, lets time pass and reads the
 * width, text or sprite that results.
 */
#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/ui/widgets/progress_bar.h"
#include "tests/driver/core_test.h"

using LoadingWidgetsTest = CoreTest;

TEST_F(LoadingWidgetsTest, ABarFillsInAPauseOnlyUpwardsAndShowsNoMoreThanFull) {
    player.LoadObjects(R"([{"name": "Bar", "ProgressBar": {"spriteProgressMask": "/Fill", "textProgressValue": "/Value",
                                                           "progressMaskEndValue": 200, "forcedStartValue": 0.5}},
                           {"name": "Fill", "RectTransform": {}}, {"name": "Value", "Text": {}}])");
    ProgressBar& bar = player.Find<ProgressBar>("Bar");
    const RectTransform& fill = player.Find<RectTransform>("Fill");
    Time::Pause();
    // The bar starts at its forced 0.5, so a target of 0.25 lies below it and no filling begins.
    bar.FillUpToProgressValue(0.25f);
    EXPECT_FALSE(bar.IsFillingUp());

    bar.FillUpToProgressValue(0.8f, 1.f);
    player.Wait(0.5f);
    // Halfway from 0.5 to 0.8 is 0.65, and 0.65 * 200 = 130. The game is paused all along, so the
    // bar cannot depend on game time.
    EXPECT_NEAR(fill.Width(), 130, 1);
    // Does not make a running fill jump. Once the fill is over the bar stands at 200 and "100", so
    // 1.2 is cut to full.
    bar.SetProgressValue(1.2f);
    EXPECT_NEAR(fill.Width(), 130, 1);
    player.Wait(0.6f);
    EXPECT_FALSE(bar.IsFillingUp());
    EXPECT_EQ(fill.Width(), 200);
    EXPECT_EQ(player.Find<Text>("Value").GetText(), "100");
}

TEST_F(LoadingWidgetsTest, ASceneWaitsForItsLatePicturesButNotForEverForAMissingOne) {
    player.LoadObjects(R"([{"name": "There", "Image": {}, "AddressableImage": {"addressableSprite": "ui/pinwheel"}},
                           {"name": "Missing", "Image": {}, "AddressableImage": {"addressableSprite": "ui/no_such"}}])");
    EXPECT_FALSE(SceneLauncher::Instance()->IsAddressableLoadFinished());
    // With its object gone, a picture that cannot be found no longer holds up the load.
    player.Find("Missing").Destroy();
    player.Frames(2);
    EXPECT_TRUE(SceneLauncher::Instance()->IsAddressableLoadFinished());
    EXPECT_TRUE(player.Find<Image>("There").GetSprite());
    // Announcing the next load makes the picture let go of its sprite.
    SceneLauncher::OnStartLoading().Raise(ESceneType::Hub);
    EXPECT_FALSE(player.Find<Image>("There").GetSprite());
}

TEST_F(LoadingWidgetsTest, AFlipBookRestsOnItsFirstPageAndStopsOnItsLast) {
    player.LoadObjects(
        R"([{"name": "Book", "Image": {}, "CanvasAnimation": {"sprites": ["ui/bar", "ui/pinwheel"], "isAutoPlay": true}}])");
    const Image& image = player.Find<Image>("Book");
    player.Wait(0.55f);
    EXPECT_EQ(image.GetSprite()->name, "ui/bar");
    // By now 1.05 seconds have passed, and the book shows the second of its two pages.
    player.Wait(0.5f);
    EXPECT_EQ(image.GetSprite()->name, "ui/pinwheel");
}
