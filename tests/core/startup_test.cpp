/*
 * Starts the whole game again and again and checks which screen comes first, how the loading bar
 * and its steps advance, and that a failing piece doesn't keep the player out. To see a place
 * kept, a test leads the player a little further and restarts. For failures, a component that
 * throws is put into the content files instead of the real one, or loading steps are added that
 * throw or never end; the start must still reach the welcome screen.
 */
#include <fstream>

#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/first_scene_logic.h"
#include "game/core/startup/splash_screen.h"
#include "game/folders.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/widgets/progress_bar.h"
#include "tests/driver/game_test.h"
#include "tests/driver/pupil.h"
#include "tests/driver/recording.h"

using namespace testing;

// Fails in one hook, before its base has had its turn.
template <class Base>
struct Stumbling : Base {
    // Name of the hook that throws, filled in from the content file by the test that swaps the
    // component in.
    std::string in;

protected:
    void OnCreate() override { Stumble("OnCreate"), Base::OnCreate(); }
    void OnStart() override { Stumble("OnStart"), Base::OnStart(); }

private:
    void Stumble(std::string_view here) const {
        if (in == here) throw std::runtime_error("it stumbles");
    }
};
// Each needs a type name of its own, since the content files name components that way, as in
// "StumblingServerManager".
struct StumblingFirstSceneLogic : Stumbling<FirstSceneLogic> {};
struct StumblingServerManager : Stumbling<ServerManager> {};
struct StumblingSceneLauncher : Stumbling<SceneLauncher> {};
struct StumblingCommonAssetsManager : Stumbling<CommonAssetsManager> {};
struct StumblingSplashScreen : Stumbling<SplashScreen> {};
COMPONENT(StumblingFirstSceneLogic, FirstSceneLogic, in)
COMPONENT(StumblingServerManager, ServerManager, in)
COMPONENT(StumblingSceneLauncher, SceneLauncher, in)
COMPONENT(StumblingCommonAssetsManager, CommonAssetsManager, in)
COMPONENT(StumblingSplashScreen, SplashScreen, in)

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
    // This value sends a player who had reached the hub back to the puzzle; one level played must
    // be enough to lead out again.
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
    // Reads the bar at each check and ends once it is gone. The bar has to exist at the first
    // check, or the list would stay empty and front() have nothing to return.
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
    // Static, so that the lambdas below reach them without a capture; they outlive the test body,
    // hence the reset.
    static std::string calls;
    static bool isBusy;
    calls = "", isBusy = true;
    // Declared in the reverse of the expected order, so that the order of declaration can't make
    // the test pass: the state decides first, then the order within it.
    const LoadingStepRow later({.state = ELoadingState::DatabaseCustomSongPacks, .start = [] { calls += "later "; }});
    const LoadingStepRow second({.state = ELoadingState::ApplyServerData, .finish = [] { calls += "finish "; }, .order = 1});
    const LoadingStepRow first(
        {.state = ELoadingState::ApplyServerData, .start = [] { calls += "start "; }, .isBusy = [] { return isBusy; }});

    player.LaunchGame();
    // Even after 20 seconds the busy row holds back both the finish of its own step and the start
    // of the next.
    player.Wait(20);
    EXPECT_EQ(calls, "start ");
    EXPECT_EQ(SplashScreen::Instance()->CurrentLoadingState(), ELoadingState::ApplyServerData);
    isBusy = false;
    player.WaitForScreen();
    EXPECT_EQ(calls, "start finish later ");
}

TEST_F(StartUpTest, AManagerThatStumblesKeepsNoChildFromTheFirstScreen) {
    struct Case {
        const char *file, *manager, *hook;
    };
    const Case cases[] = {{"scenes/first_screen.json", "FirstSceneLogic", "OnStart"},
                          {"templates/core/server_manager.json", "ServerManager", "OnCreate"},
                          {"templates/core/scene_launcher.json", "SceneLauncher", "OnStart"},
                          {"scenes/common_assets.json", "CommonAssetsManager", "OnCreate"},
                          {"scenes/splash.json", "SplashScreen", "OnStart"}};
    for (const auto& [file, manager, hook] : cases) {
        SCOPED_TRACE(manager);
        std::stringstream original;
        original << std::ifstream(SourceFolder() + "/content/" + file).rdbuf();
        const std::string text = original.str(), key = Join('"', manager, "\": {");
        const size_t place = text.find(key);
        ASSERT_NE(place, text.npos) << file;
        std::string stumbling = text;
        // Turns "ServerManager": { into "StumblingServerManager": { "in": "OnCreate", and leaves
        // the fields that followed the brace in place.
        stumbling.replace(place, key.size(), Join("\"Stumbling", manager, R"(": { "in": ")", hook, "\", "));
        player.WriteContent(file, stumbling);
        player.StartEngine();
        EXPECT_EQ(player.StartGame(), ESceneType::WelcomeScreen);
        EXPECT_LT(Time::Real(), 45);
        EXPECT_TRUE(player.Tap("Next Button"));
        EXPECT_THAT(player.TakeFaults(), Contains(HasSubstr("it stumbles")));
        // Puts the file back, so that the next case has a single stumbling manager again.
        player.WriteContent(file, text);
    }
}

TEST_F(StartUpTest, AStepThatFailsOrNeverEndsIsPassedOver) {
    const auto fail = [] { throw std::runtime_error("a step"); };
    std::vector<std::unique_ptr<LoadingStepRow>> rows;
    for (const ELoadingState state : Enum::Values<ELoadingState>()) {
        rows.push_back(std::make_unique<LoadingStepRow>(LoadingStep{.state = state, .start = fail, .finish = fail}));
    }
    // Never stops being busy, so only giving up on the step lets the start get past it.
    const LoadingStepRow endless({.state = ELoadingState::SongPreviews, .isBusy = [] { return true; }});
    EXPECT_EQ(player.StartGame(), ESceneType::WelcomeScreen);
    EXPECT_LT(Time::Real(), 45);
    // Every state has a row that throws the same error, yet one fault is all that may be reported.
    EXPECT_THAT(player.TakeFaults(), SizeIs(1));
}
