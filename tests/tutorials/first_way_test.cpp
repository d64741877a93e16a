/*
 * Follows the hint hand from the hub into the first song as a child would who does nothing but
 * what the hand shows. The Imitator copies the hand's presses until a condition holds, and the
 * tests look at the scene, the saved step, the hands and the circle fader in between. Progress
 * lives in the SaveManager, so the tests that stop the engine and start it again check that the
 * hand finds its way from the save. Nearly all of them begin in ArriveInHubAsNewcomer, which sets
 * the guide to SelectHubIsland during startup.
 */
#include "engine/device/screen.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/presence.h"
#include "game/flow/settings_pop_up.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/tutorials/ftue_tutorial_manager.h"
#include "game/tutorials/hint_hand.h"
#include "game/tutorials/taps/tutorial_button_tap.h"
#include "game/tutorials/taps/tutorial_circle_fader.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_sphere.h"
#include "game/world/hub/hub_world_object.h"
#include "tests/driver/hub_greetings.h"
#include "tests/driver/imitator.h"
#include "tests/driver/puzzle_test.h"
#include "tests/driver/screen_check.h"

namespace {
class FirstWayTest : public PuzzleTest {
protected:
    // The loading row is a local that lives through this one StartGame, and its start function
    // skips the first-time flow and then saves the step. Later starts in a test go by the save. A
    // failed ASSERT in here leaves just this helper, not the test that called it.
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

TEST_P(FirstWayAtEveryShapeTest, TheHandLeadsFromTheHubThroughTheFirstPuzzleUntilTwoLevelsAreFinished) {
    player.SetScreen(GetParam().first, GetParam().second);
    const DailyPresents wanted;
    ArriveInHubAsNewcomer();
    int taps = 0;
    // Pictures are taken at one width alone, numbered by tap: first_way_1, first_way_2 and so on.
    if (GetParam().first == 720) child.onPress = [&] { player.Picture(Join("first_way_", ++taps)); };
    child.ImitateUntil(SceneLauncher::IsPuzzle, 10);
    EXPECT_EQ(GameController::Instance()->currentSongPackID, 2) << "the first lessons";
    child.onPress = nullptr;
    // Reaching puzzle number 1 shows that the hand has led through the one before it.
    child.ImitateUntil([] { return GameController::Instance()->currentPuzzleNumber == 1; });

    // The levels aren't played: their stars are saved and the guide is told directly. The hand
    // must press on the map before each of the two is finished, and the loop further down expects
    // it in neither scene afterwards.
    for (const int level : {1, 2}) {
        player.GoTo(ESceneType::MapUniversal);
        EXPECT_TRUE(child.WaitForPress()) << "before level " << level << " is finished";
        SaveManager::Instance()->SaveLevelStars(level, 1);
        FTUE_Tutorial_Manager::Instance()->MapLevelCompleted();
    }
    for (const ESceneType scene : {ESceneType::Hub, ESceneType::MapUniversal}) {
        player.GoTo(scene);
        // Passes when the wait runs out, so a hand or a fader that comes late is caught as well.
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

    // The tap on the settings did not follow the guide, so after a new start the hand has to press
    // again.
    player.StopEngine();
    ASSERT_EQ(player.StartGame(), ESceneType::Hub);
    EXPECT_TRUE(child.WaitForPress());
}

TEST_F(FirstWayTest, AfterAnOwnSongOnALockedIslandTheHandShowsAnOpenOne) {
    ArriveInHubAsNewcomer();
    SaveManager::Instance()->SaveLatestAccessedWorld(EWorldType::Classic);
    player.Frames();
    player.StopEngine();
    ASSERT_EQ(player.StartGame(), ESceneType::Hub);
    ASSERT_TRUE(child.WaitForPress());
    // At the moment of the press, the island in front must have its lock picture switched off,
    // though the saved world was a locked one.
    EXPECT_FALSE(HubSphere::Instance()->IslandOnFocus().spriteLocked->Owner().IsActive());
}

TEST_F(FirstWayTest, SoItDoesForAChildWhoTurnsTheHubBeforeTheHandComes) {
    ArriveInHubAsNewcomer();
    player.Wait(0.5f);
    // Used twice: to know when the first turn has brought an open island to the front, and to
    // check that one is there when the hand presses after the second.
    const auto isOpenOneInFront = [] { return !HubSphere::Instance()->IslandOnFocus().IsLocked(); };
    ASSERT_TRUE(player.Tap("Left Arrow"));
    ASSERT_TRUE(player.WaitUntil(isOpenOneInFront, 5));
    ASSERT_TRUE(player.Tap("Left Arrow"));  // again, as the hub turns back
    ASSERT_TRUE(child.WaitForPress());
    EXPECT_TRUE(isOpenOneInFront());
}

// From the second start on it stands before the hub, once the welcome knows an age.
TEST_F(FirstWayTest, TheHandLeadsAChildPastTheQuestionForGrownUps) {
    ArriveInHubAsNewcomer();
    SaveManager::Instance()->SetPlayerAge(6);
    player.Quit();
    player.LaunchGame();
    // The condition ends the wait, so a true result means that the hand pressed before the hub was
    // reached.
    ASSERT_TRUE(child.WaitForPress(SceneLauncher::IsHub));
    child.ImitateUntil(SceneLauncher::IsHub, 1);
}

TEST_F(FirstWayTest, TheHandLeavesTheSchoolInTheLightForAClass) {
    ArriveInHubAsNewcomer();
    SaveManager::Instance()->SetMultiAccountEnabled(true);
    SaveManager::Instance()->SetStudyGroupStudent(true);
    // Leaving for the map and coming back enters the hub anew with the two class settings in
    // place.
    player.GoTo(ESceneType::MapUniversal);
    player.GoTo(ESceneType::Hub);
    EXPECT_TRUE(child.WaitForPress());
    EXPECT_FALSE(IsAnyActive<TutorialCircleFader>());
}

TEST_F(FirstWayTest, AfterAKillAtEachTapTheHandLeadsOnFromTheHub) {
    const HubMessages wanted;
    ArriveInHubAsNewcomer();
    // Each round starts the game again and allows one tap more. If the way takes three taps, the
    // engine is stopped after one and after two, and the third round reaches the puzzle and ends
    // the loop.
    for (int tapsBeforeKill = 1; !SceneLauncher::IsPuzzle(); ++tapsBeforeKill) {
        SCOPED_TRACE(tapsBeforeKill);
        player.StopEngine();
        ASSERT_EQ(player.StartGame(), ESceneType::Hub);
        int taps = 0;
        child.onPress = [&] { ++taps; };
        child.ImitateUntil([&] { return taps == tapsBeforeKill || SceneLauncher::IsPuzzle(); });
        // Waits for the next press or for the puzzle, so that the next stop falls into a hint that
        // is already showing, and the loop's condition sees a puzzle that was still loading.
        child.WaitForPress(SceneLauncher::IsPuzzle);
    }
}

// What a child meets who can't read: the result, the map, and the next day the way back into the same song.
TEST_F(FirstWayTest, TheHandLeadsOnFromTheFirstLevelAndOnTheNextDaysBackIntoItsSong) {
    const DailyPresents presents;
    const HubMessages messages;
    player.SetScreen(960, 720);
    ArriveInHubAsNewcomer();
    int taps = 0;
    child.onPress = [&] { player.Picture(Join("way_on_", ++taps)); };
    child.ImitateUntil(SceneLauncher::IsPuzzle);
    // The pupil plays the first level without the hand, which then takes over at the result and
    // has to lead into level 2.
    pupil.PlayLevel();
    child.ImitateUntil(SceneLauncher::IsPuzzle);
    EXPECT_EQ(GameController::Instance()->currentLevelNumber, 2);

    for (const int day : {2, 3}) {  // on the third a message asks for the song
        player.Quit();
        player.StayAway(TimeSpan::FromDays(1));
        ASSERT_EQ(player.StartGame(), ESceneType::Hub);
        // Gives each day its own picture numbers: day 2 starts with way_on_201, day 3 with
        // way_on_301. Level 2 is entered but not played, so both days must lead to it.
        taps = day * 100;
        child.ImitateUntil(SceneLauncher::IsPuzzle, 10);
        EXPECT_EQ(GameController::Instance()->currentSongPackID, 2) << "on day " << day;
        EXPECT_EQ(GameController::Instance()->currentLevelNumber, 2) << "on day " << day;
    }
}

TEST_F(FirstWayTest, BackFromTheListTheIslandsHandIsThereAgain) {
    ArriveInHubAsNewcomer();
    // The main canvas of the hub goes off when the list of songs opens, which makes it the sign
    // that the island was tapped.
    child.ImitateUntil([] { return !CanvasHubManager::Instance()->IsHubMainCanvasEnabled(); });
    child.WaitForPress();
    EXPECT_FALSE(IsAnyActive<TutorialCircleFader>());
    SongSelectionPopUp::Instance()->OnButtonExit();
    child.ImitateUntil(SceneLauncher::IsPuzzle, 10);
}

TEST_F(FirstWayTest, TheHandLeadsHomeFromTheMapOfTheGuidesSong) {
    player.GoToHub();
    SaveManager::Instance()->SaveTutorial_FTUE(EFirstTimeUserExperience::BackToHub);
    player.GoTo(ESceneType::MapUniversal);
    child.ImitateUntil(SceneLauncher::IsHub, 1);
    // Arriving in the hub is what moves the step on from BackToHub, not the tap itself.
    EXPECT_EQ(SaveManager::Instance()->TutorialState_FTUE(), EFirstTimeUserExperience::SelectHubIsland);
}

TEST_F(FirstWayTest, AfterAStrayTouchOrAPauseAnywhereOnTheWayTheHandComesBack) {
    ArriveInHubAsNewcomer();
    int taps = 0;
    child.onPress = [&] { ++taps; };
    // WaitForPress returns false once the puzzle is there, which ends the loop. In between, each
    // hand is disturbed and then has to come back and be followed.
    while (child.WaitForPress(SceneLauncher::IsPuzzle)) {
        SCOPED_TRACE(taps);
        // Ends the test if the hand leads in a circle without reaching a puzzle.
        ASSERT_LT(taps, 10);
        // The island's waits for the next visit.
        if (taps > 0 && Imitator::SeenHands().at(0)->Get<TutorialButtonTap>()->isEndedByAnyTouch) {
            // A place near the edge of the screen, as shares of its size: on 1200 by 540 it is
            // about 420, 529.
            player.TapAt(Screen::Size() * Vector2{0.35f, 0.98f});
            EXPECT_TRUE(Imitator::SeenHands().empty() && !IsAnyActive<TutorialCircleFader>());
        }
        player.Pause();
        player.Resume();
        // The count is copied as it stands now, while taps goes on growing, so this ends with the
        // next press that is followed.
        child.ImitateUntil([&, before = taps] { return taps > before; });
    }
}
}  // namespace
