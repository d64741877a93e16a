#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/presence.h"
#include "game/flow/settings_pop_up.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/tutorials/hint_hand.h"
#include "game/tutorials/taps/tutorial_circle_fader.h"
#include "tests/driver/daily_presents.h"
#include "tests/driver/imitator.h"
#include "tests/driver/puzzle_test.h"
#include "tests/driver/screen_check.h"

namespace {
class FirstWayTest : public PuzzleTest {
protected:
    void ArriveInHubAsNewcomer() {
        const LoadingStepRow welcomed({.state = ELoadingState::Ready, .start = [] {
                                           GameController::Instance()->SkipFirstTimeFlow();
                                           SaveManager::Instance()->SaveTutorial_FTUE(EFirstTimeUserExperience::SelectHubIsland);
                                       }});
        ASSERT_EQ(player.StartGame(), ESceneType::Hub);
    }

    Imitator child{player};
};

class FirstWayAtEveryShapeTest : public FirstWayTest, public testing::WithParamInterface<std::pair<int, int>> {};

TEST_P(FirstWayAtEveryShapeTest, TheHandLeadsFromTheHubThroughTheFirstPuzzleAndThenLeavesTheWayAlone) {
    player.SetScreen(GetParam().first, GetParam().second);
    const DailyPresents wanted;
    ArriveInHubAsNewcomer();
    int taps = 0;
    if (GetParam().first == 720) child.onPress = [&] { player.Picture(Join("first_way_", ++taps)); };
    child.ImitateUntil(SceneLauncher::IsPuzzle, 10);
    child.onPress = nullptr;
    child.ImitateUntil([] { return GameController::Instance()->currentPuzzleNumber == 1; });

    for (const ESceneType scene : {ESceneType::MapUniversal, ESceneType::Hub}) {
        player.GoTo(scene);
        EXPECT_FALSE(player.WaitUntil([] { return !Imitator::SeenHands().empty() || IsAnyActive<TutorialCircleFader>(); }, 3));
    }
}

INSTANTIATE_TEST_SUITE_P(Shapes, FirstWayAtEveryShapeTest, testing::ValuesIn(ScreenShapes));

TEST_F(FirstWayTest, TheIslandsDimmerGivesWayToAnyTapAndComesAgainAfterAKill) {
    ArriveInHubAsNewcomer();
    child.WaitForPress();
    ASSERT_TRUE(IsAnyActive<TutorialCircleFader>());
    player.Tap("Settings Button");
    EXPECT_TRUE(IsAnyOpen<SettingsPopUp>());
    EXPECT_FALSE(IsAnyActive<TutorialCircleFader>());
    EXPECT_TRUE(Imitator::SeenHands().empty());

    player.StopEngine();
    ASSERT_EQ(player.StartGame(), ESceneType::Hub);
    EXPECT_TRUE(child.WaitForPress());
}
}  // namespace
