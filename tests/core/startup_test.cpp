#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/splash_screen.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/ui/widgets/progress_bar.h"
#include "tests/driver/game_test.h"
#include "tests/driver/pupil.h"
#include "tests/driver/recording.h"

using namespace testing;
using StartUpTest = GameTest;

TEST_F(StartUpTest, WhoHasSeenTheWelcomeButNoSongGoesOverTheFirstPuzzleToTheHubAndEachRestartKeepsThePlace) {
    EXPECT_EQ(player.StartGame(), ESceneType::WelcomeScreen);
    EXPECT_FALSE(Scene::Named("FirstScreen") || Scene::Named("Splash"));
    EXPECT_EQ(player.RestartGame(), ESceneType::WelcomeScreen);

    GameController::Instance()->SkipWelcomeScreen();
    EXPECT_EQ(player.RestartGame(), ESceneType::Puzzle);
    player.StopEngine();
    EXPECT_EQ(player.RestartGame(), ESceneType::Puzzle);
    EXPECT_EQ(GameController::Instance()->currentSongPackID, 1);
    EXPECT_EQ(GameController::Instance()->currentLevelNumber, 1);

    Pupil(player).PlayLevel();
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);
    player.StopEngine();
    EXPECT_EQ(player.RestartGame(), ESceneType::Hub);
}

TEST_F(StartUpTest, WhoIsSentThroughTheTutorialAgainGetsOutOfIt) {
    player.GoToHub();
    SaveManager::Instance()->SaveData("TutorialFirstTime", "damaged");
    ASSERT_EQ(player.RestartGame(), ESceneType::Puzzle);
    Pupil(player).PlayLevel();
    player.WaitForScreen();
    EXPECT_EQ(player.RestartGame(), ESceneType::Hub);
}

TEST_F(StartUpTest, TheBarOnlyGrowsAndIsFullWhenEverythingIsLoaded) {
    player.LaunchGame();
    player.Frames();
    EXPECT_EQ(player.Find<Text>("Loading Message").GetText(), "Tuning the instruments …");

    std::vector<float> values;
    ASSERT_TRUE(player.WaitUntil([&] {
        if (const auto bar = ProgressBarInstance::Instance()) values.push_back(bar->ProgressValue());
        return !ProgressBarInstance::Instance();
    }));
    EXPECT_TRUE(std::ranges::is_sorted(values));
    EXPECT_EQ(values.front(), 0);
    EXPECT_EQ(values.back(), 1);
    EXPECT_TRUE(InstrumentManager::Instance()->Initialized());
    EXPECT_NE(SaveManager::Instance()->GetDeviceID(), "");
    EXPECT_NE(SaveManager::Instance()->FirstPlayTimestamp(), 0);
    EXPECT_THAT(analytics.events, IsSupersetOf({"SplashScreen_ConnectToServer", "SplashScreen_Ready"}));
}

TEST_F(StartUpTest, AStepLastsWhileOneOfItsRowsIsBusyAndStepsRunInTheirOrder) {
    static std::string calls;
    static bool isBusy;
    calls = "", isBusy = true;
    const LoadingStepRow later({.state = ELoadingState::DatabaseCustomSongPacks, .start = [] { calls += "later "; }});
    const LoadingStepRow second({.state = ELoadingState::ApplyServerData, .finish = [] { calls += "finish "; }, .order = 1});
    const LoadingStepRow first(
        {.state = ELoadingState::ApplyServerData, .start = [] { calls += "start "; }, .isBusy = [] { return isBusy; }});

    player.LaunchGame();
    player.Wait(20);
    EXPECT_EQ(calls, "start ");
    EXPECT_EQ(SplashScreen::Instance()->CurrentLoadingState(), ELoadingState::ApplyServerData);
    isBusy = false;
    player.WaitForScreen();
    EXPECT_EQ(calls, "start finish later ");
}
