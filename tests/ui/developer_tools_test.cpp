/*
 * Tries the cheat gestures on a map and the measuring overlays from launch on, switching both
 * through the Tuner. A gesture that works is recognised by the change of screen it requests, and
 * its effect is then read from the save. The overlay test slows the real machine down with sleeps,
 * because the game's own clock would not show the delay.
 */
#include <thread>

#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/debug/debug_helpers.h"
#include "game/ui/debug/debug_overlays.h"
#include "tests/ui/pop_up_test.h"

namespace {
constexpr ECommonAsset Overlays[] = {ECommonAsset::DebugFrameRate, ECommonAsset::DebugNotchArea,
                                     ECommonAsset::DebugSceneLoadTime};
constexpr Vector2 Spot{960, 800};

void Dawdle() { std::this_thread::sleep_for(std::chrono::milliseconds(50)); }

class DeveloperToolsTest : public PopUpTest {
protected:
    // The two single cheats are switched on in either case, so with enableCheats false that one
    // switch has to hold them both back. Pack 4 is the one whose levels are read from the save
    // later.
    void GoToMapWithCheats(bool enableCheats) {
        Tuner::Instance()->enableCheats = enableCheats;
        Tuner::Instance()->enableCheatReset = Tuner::Instance()->enableCheatUnlockAll = true;
        GameController::Instance()->currentWorldType = EWorldType::Pop;
        GameController::Instance()->currentSongPackID = 4;
        player.GoTo(ESceneType::MapPop);
    }
    void TapTimes(int count, Vector2 pixel = Spot) {
        for (int tap = 0; tap < count; ++tap) player.TapAt(pixel);
    }
    // The finger travels to liftAt first and rests there for the given time, so a different liftAt
    // makes a long press that has moved.
    void Hold(float seconds, Vector2 liftAt = Spot) {
        player.Press(Spot);
        player.Move(liftAt, 0, 10);
        player.Wait(seconds);
        player.Lift();
    }
    // The map is already on screen when the gesture is made. Without the check for a requested
    // switch, an ignored gesture would pass for a finished reload.
    void WaitForTheMapAgain() {
        EXPECT_TRUE(HasFired());
        EXPECT_TRUE(player.WaitUntil([&] { return player.WaitForScreen() == ESceneType::MapPop; }));
    }

    static bool HasFired() { return GUIController::Instance()->IsSwitchRequested(); }
};
}  // namespace

TEST_F(DeveloperToolsTest, AsShippedNoOverlayShowsAndNoGestureCheats) {
    // Writes the Tuner's own value back, so the shipped setting decides. Seven taps and six
    // seconds are what sets the cheats off in the tests below.
    GoToMapWithCheats(Tuner::Instance()->enableCheats);
    for (const ECommonAsset overlay : Overlays) EXPECT_FALSE(CommonAssetsManager::Instance()->IsCanvasEnabled(overlay));
    TapTimes(7);
    Hold(6);
    EXPECT_FALSE(HasFired());
}

TEST_F(DeveloperToolsTest, AQuickRunOfTapsOnOneSpotOpensEveryLevel) {
    GoToMapWithCheats(true);
    // Seven taps in a row are needed. Six, one 300 pixels away and six more do not add up, and
    // neither do the six after a second's pause; the next tap is the seventh of that last run.
    TapTimes(6);
    TapTimes(1, Spot + Vector2{300, 0});
    TapTimes(6);
    player.Wait(1);
    TapTimes(6);
    EXPECT_FALSE(HasFired());
    TapTimes(1);
    WaitForTheMapAgain();
    EXPECT_EQ(SaveManager::Instance()->GetPuzzleState(4, 3, 0), LevelState::unlocked);
}

TEST_F(DeveloperToolsTest, OnlyALongPressThatMovesNothingEmptiesTheSave) {
    SaveManager::Instance()->SavePlayerLevel(9);
    GoToMapWithCheats(true);
    // Two seconds are too short, and six do not count with a finger that has moved 400 pixels. The
    // level of 9 saved above makes the reset to 1 visible.
    Hold(2);
    Hold(6, Spot - Vector2{400, 0});
    EXPECT_FALSE(HasFired());
    player.Wait(2);
    Hold(6);
    WaitForTheMapAgain();
    EXPECT_EQ(SaveManager::Instance()->PlayerLevel(), 1);
}

TEST_F(DeveloperToolsTest, SwitchedOnTheOverlaysMeasureTheMachineAndLetFingersThrough) {
    player.SetScreen(960, 540);
    player.Quit();
    player.LaunchGame();
    // Catches the Tuner as soon as it exists, so that the switches and the delay are in place
    // before the first screen has loaded.
    ASSERT_TRUE(player.WaitUntil(Tuner::Instance));
    Tuner& tuner = *Tuner::Instance();
    tuner.outputFramerate = tuner.outputCustomMessage = tuner.debugNotchArea = tuner.debugSceneLoadingTime = true;
    SceneLauncher::OnFinishLoading().Add(&tuner, Dawdle);
    player.WaitForScreen();
    for (const ECommonAsset overlay : Overlays) EXPECT_TRUE(CommonAssetsManager::Instance()->IsCanvasEnabled(overlay));
    EXPECT_EQ(TextOf("Load Times/Scene/Value"), "Hub");
    // Dawdle sleeps for 50 ms when loading finishes, so both spans must come to at least 0.05 s.
    for (const char* span : {"Load Times/Total/Value", "Load Times/Input/Value"}) EXPECT_GE(std::stof(TextOf(span)), 0.05f);

    Debug_Timer::Instance()->ShowResults();
    EXPECT_FALSE(player.HasLogged("Debug duration: "));
    Debug_Timer::Instance()->ActivateTimer();
    for (int picture = 0; picture < 10; ++picture) {
        player.Look();
        Dawdle();
    }
    // A sleep of 50 ms with each picture allows at most 20 pictures a second.
    EXPECT_LT(std::stoi(TextOf("Frame Rate/Value")), 40);  // while the game's own clock counts 60
    Debug_Timer::Instance()->ShowResults();
    EXPECT_TRUE(player.HasLogged("Debug duration: "));

    Debug_Framerate::Instance()->ShowCustomMessage("Hello");
    player.Picture("developer_overlays");
    EXPECT_TRUE(player.Tap("Settings Button"));
}
