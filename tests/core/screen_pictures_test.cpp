/*
 * Draws real pictures of the game and judges them by their pixels, by the texture memory they
 * need, and by whether their textures are loaded. The fixture starts the game, takes pictures at
 * each of the ScreenShapes and measures the graphics memory. The memory tests walk through screens
 * and puzzles in one running game and hold each step against the same budget. The last test builds
 * the drawing batches directly and asks each texture whether it is ready.
 */
#include "engine/drawing/batch.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/graphics_card.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_arrival.h"
#include "game/flow/settings_pop_up.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/ui/widgets/progress_bar.h"
#include "tests/driver/game_test.h"
#include "tests/driver/mock_ups.h"
#include "tests/driver/pixels.h"
#include "tests/driver/pupil.h"
#include "tests/driver/screen_check.h"

namespace {
class ScreenPicturesTest : public GameTest {
protected:
    static constexpr int64_t BudgetInMegabytes = 56;

    // Draws a frame first, so that the textures of the present screen are loaded before they are
    // counted. The division drops the rest: 56,999,999 bytes still count as 56 and fit the budget.
    int64_t Megabytes() {
        player.Frames(1, Engine::EPicture::Draw);
        return GraphicsCard::LoadedBytes() / 1'000'000;
    }

    // The comparison is strict, so a value of 0 waits until the bar has moved at all. A failed
    // ASSERT_TRUE ends this helper but not the test that called it.
    void LaunchUntilTheBarIsAt(float value) {
        player.LaunchGame();
        ASSERT_TRUE(player.WaitUntil([=] { return ProgressBarInstance::Instance()->ProgressValue() > value; }));
    }

    // Collects four colours for each screen shape, from the outermost pixels; the last column is
    // width - 1. Scenery that is too narrow or too low shows there first. The width goes into the
    // picture's name to keep the shapes apart.
    std::vector<Color> CornersOf(std::string_view name) {
        std::vector<Color> corners;
        for (const auto [width, height] : ScreenShapes) {
            player.SetScreen(width, height);
            const Picture picture = player.Picture(Join(name, "_", width));
            for (const int x : {0, width - 1}) corners.insert(corners.end(), {picture.At(x, 0), picture.At(x, height - 1)});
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
    // Black counts as a corner that nothing covers, so no corner may look like it.
    const auto areCovered = testing::Each(testing::Not(LooksLike(Color::Black())));
    LaunchUntilTheBarIsAt(0);
    EXPECT_THAT(CornersOf("launch"), areCovered);
    ExpectSoundAtEveryShape(player, "splash", {"Debug Line"});  // it has words only for developers
    player.WaitForScreen();
    EXPECT_THAT(CornersOf("welcome"), areCovered);

    GUIController::Instance()->Concert();
    // Holds the arrival for two real seconds, because the cover would otherwise open too soon for
    // pictures in several shapes. The cover needs about 0.65 seconds to close, so the 1.5 seconds
    // below fall within the hold. The row must exist before the next frame runs, and it does,
    // since no frame passes after Concert().
    const SceneArrivalRow slow({.scene = ESceneType::Concert, .prepare = []() -> Routine { co_await RealSeconds(2); }});
    player.Wait(1.5f);
    EXPECT_THAT(CornersOf("cover"), testing::Each(LooksLike(Color(0x3a / 255.f, 0x57 / 255.f, 0xbd / 255.f))));
    player.WaitForScreen();
    EXPECT_THAT(CornersOf("concert"), areCovered);
    player.GoTo(ESceneType::Sequencer);
    EXPECT_THAT(CornersOf("composer"), areCovered);
}

// One after the other, so that what a scene leaves behind counts against the next.
TEST_F(ScreenPicturesTest, EveryScreenFitsIntoTheMemoryOfACheapTablet) {
    player.SetScreen(1920, 1080);
    LaunchUntilTheBarIsAt(0);
    EXPECT_LE(Megabytes(), BudgetInMegabytes) << "launch";
    player.WaitForScreen();
    EXPECT_LE(Megabytes(), BudgetInMegabytes) << "welcome";
    using enum ESceneType;
    // Going on without a new launch is what makes leftovers visible. The hub comes last, as its
    // button opens the settings measured below.
    for (const ESceneType scene : {MapPop, Concert, Sequencer, Hub}) {
        player.GoTo(scene);
        EXPECT_LE(Megabytes(), BudgetInMegabytes) << Enum::Name(scene);
    }
    ASSERT_TRUE(player.Tap("Settings Button"));
    player.Wait(1);
    EXPECT_LE(Megabytes(), BudgetInMegabytes) << "settings";
}

// A level keeps the pictures of its earlier puzzles; a success and the pause menu add theirs.
TEST_F(ScreenPicturesTest, SoDoesALevelOfEveryWorldAndOneWithPhrases) {
    using enum EWorldType;
    player.SetScreen(1920, 1080);
    Pupil pupil(player);
    for (const auto& [world, kind] : {std::pair{Natural, ELevelType::RiverMelody},
                                      {Pop, ELevelType::RiverMelody},
                                      {Classic, ELevelType::RiverMelody},
                                      {Classic, ELevelType::Compose},
                                      {Rock, ELevelType::RiverMelody},
                                      {Electronic, ELevelType::RiverMelody}}) {
        SCOPED_TRACE(Join(Enum::Name(world), " ", Enum::Name(kind)));
        const LevelChoice found = pupil.FindPuzzle(kind, false, world);
        pupil.StartLevel({.pack = found.pack, .level = found.level, .isOnPillars = false});
        pupil.WaitUntilReady();
        // Each puzzle before the last is measured and then skipped, which is quick but still
        // brings in its pictures. The last one is solved properly below, so that the pictures of a
        // success are loaded as well.
        while (!PuzzleController::Instance()->IsLastPuzzleScreenStart()) {
            EXPECT_LE(Megabytes(), BudgetInMegabytes) << "puzzle " << Game().currentPuzzleNumber;
            BirdieBaseController::Instance()->CheatSkipPuzzle();
            pupil.LeavePuzzle();
            pupil.WaitUntilReady();
        }
        pupil.SolvePuzzle();
        // The result is dropped on purpose: the call is needed for the frame it draws, which loads
        // the pictures of the success before the pause menu covers them.
        Megabytes();
        ASSERT_TRUE(player.Tap("Pause Button"));
        player.Wait(0.5f);
        EXPECT_LE(Megabytes(), BudgetInMegabytes) << "paused at the end";
    }
}

TEST_F(ScreenPicturesTest, AfterASwitchNoPictureInAWindowWaitsForAFile) {
    const auto isAllThere = [](bool inFullSize) {
        Batch batch;
        batch.waitsForPages = inFullSize;
        Drawing::Build(batch);
        // Runs without a texture have no file to wait for and count as ready. A single texture
        // that is not ready makes the answer false.
        return std::ranges::all_of(batch.Runs(), [](const Batch::Run& run) { return !run.texture || run.texture->IsReady(); });
    };
    player.SetScreen(960, 540);
    player.GoTo(ESceneType::MapPop);
    player.Frames(1, Engine::EPicture::Draw);
    // Moves the view to a part of the map that the frame above did not show, so its pictures must
    // have been loaded before anyone looked at them.
    Camera::Main()->Owner().SetPositionXY({30, 0});
    EXPECT_TRUE(isAllThere(true)) << "the far end of the map";

    SettingsPopUp::Instance()->ShowPopUp(false);
    player.Wait(1);
    EXPECT_FALSE(isAllThere(true)) << "a closed pop-up takes no room";
    EXPECT_TRUE(isAllThere(false)) << "but has its stand-ins";
}
