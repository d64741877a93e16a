/*
 * Drives the hub with simulated fingers and checks what then shows: the island in front, its name,
 * sky, notice and marks, the corner buildings, and the pop-ups a touch may open. The fixture turns
 * fractions of the screen into pixels, swipes the sphere of islands by one step and brings up the
 * hub for a given player level. A test puts its state into the save and then enters or refreshes
 * the hub, so the scene has to show what the save says. Waits between a gesture and its check let
 * turns and fades end, and where a check follows at once, the state in mid-movement is what
 * counts.
 */
#include <gmock/gmock.h>

#include "engine/device/screen.h"
#include "engine/drawing/animation/animator.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text/world_text.h"
#include "engine/interface/text.h"
#include "game/backend/account/player_name_pop_ups.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/util/presence.h"
#include "game/economy/wheel/spin_wheel.h"
#include "game/flow/settings_pop_up.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/challenge/daily_challenge_pop_up.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_mini_games.h"
#include "game/world/hub/hub_sphere.h"
#include "game/world/hub/hub_world_object.h"
#include "game/world/scenery/sheets.h"
#include "tests/driver/map_test.h"
#include "tests/driver/picture_strip.h"
#include "tests/driver/screen_check.h"
#include "tests/driver/test_backend.h"

using enum EWorldType;

namespace {
class HubTest : public MapTest {
protected:
    static HubSphere& Sphere() { return *HubSphere::Instance(); }
    static EWorldType InFront() { return Sphere().IslandOnFocus().worldType; }
    // Takes fractions of the screen, so that one gesture fits every resolution: at 960 by 540,
    // At(0.6f, 0.5f) is the pixel (576, 270).
    static Vector2 At(float x, float y) { return Screen::Size() * Vector2{x, y}; }

    // Both swipes cover a fifth of the width at mid height, 192 pixels of 960, and the tests count
    // on each turning the sphere by exactly one island.
    void SwipeLeft() { player.Swipe(At(0.6f, 0.5f), At(0.4f, 0.5f), 5); }
    void SwipeRight() { player.Swipe(At(0.4f, 0.5f), At(0.6f, 0.5f), 5); }
    // Saving the level while the hub is up is followed by a trip through the empty scene, so the
    // checks see a hub that was entered with that level already in the save.
    void ArriveAsPlayerOfLevel(int level) {
        player.GoToHub();
        Save().SavePlayerLevel(level);
        player.GoTo(ESceneType::EmptyScene);
        player.GoToHub();
        player.Wait(1);
    }
    // A hidden bubble reads as an empty notice, even if an old title is still in its text.
    std::string Notice() const {
        return player.Find("Notice/Bubble").IsActive() ? player.Find<Text>("Notice/Bubble/Sheet/Title").GetText() : "";
    }
};
}  // namespace

TEST_F(HubTest, ItFitsEveryScreenAndItsArrowsKeepClearOfTheBuildings) {
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        // The engine is stopped once the new size is set, so the hub is built for each shape from
        // the start instead of being resized.
        player.StopEngine();
        player.GoToHub();
        player.Wait(1.5f);
        ExpectSoundScreen(player, "hub_main");
        // Both sprites have air around their paper.
        const float building = player.Find("Practice Building").ToWorld({1.1f, 0}).x;
        // The offsets are in each object's own space: 1.1 to the right of the building's origin
        // and 0.22 to the left of the arrow's. The building's edge has to lie left of the arrow's.
        EXPECT_LT(building, player.Find("Left Arrow").ToWorld({-0.22f, 0}).x) << width;
    }
}

TEST_F(HubTest, TheBannersArrowsFetchTheIslandOnTheirSide) {
    ArriveAsPlayerOfLevel(1);
    // The taps build on one another: from Natural the right arrow brings Pop, the left one goes
    // back to Natural, and the next left one reaches Electronic on the other side.
    const std::pair<const char*, EWorldType> taps[] = {{"Right Arrow", Pop}, {"Left Arrow", Natural}, {"Left Arrow", Electronic}};
    for (const auto& [arrow, world] : taps) {
        EXPECT_TRUE(player.Tap(Join("World Banner/", arrow)));
        player.Wait(1);
        EXPECT_EQ(InFront(), world);
    }
}

TEST_F(HubTest, ASwipeThatBeginsOnABuildingOpensNothing) {
    player.SetScreen(1280, 720);
    player.GoToHub();
    player.Wait(1);
    for (const char* building : {"Daily Sign", "Spin Wheel", "Practice Building", "Composer Building"}) {
        const Vector2 at = player.PixelOf(building);
        // The finger lands on the building and leaves 50 pixels to the left, so the press hits the
        // building although the gesture is a swipe.
        player.Swipe(at, at - Vector2{50, 0});
        player.Wait(1);
        EXPECT_FALSE(CanvasHubManager::IsGameUiActive() || IsAnyShowing<DailyChallengePopUp>()) << building;
    }
}

TEST_F(HubTest, EachSwipeTurnsOneIslandWithItsNameSkyAndNoticeAndTheHubOpensWhereItWasLeft) {
    player.SetScreen(960, 540);
    ArriveAsPlayerOfLevel(2);
    // The sky of the starting island, kept to show that the colours change on the way round and
    // come back with the last swipe.
    const std::vector<Color> firstSky = player.Find<SkyRings>("Hub Scenery/Sky").colors;
    // One row for each left swipe, in the order in which the islands come to the front. The world
    // that the enum calls Natural is shown as Universal and closes the circle. At level 2 Rock and
    // Electronica are still locked and have no notice.
    const struct {
        std::string name, notice;
        bool isLocked;
    } round[] = {{"Pop", "Join the street parade!", false},
                 {"Classical", "Play with Beethoven!", false},
                 {"Rock", "", true},
                 {"Electronica", "", true},
                 {"Universal", "Wake up Frère Jacques!", false}};
    PictureStrip strip(player, "hub_round");
    for (const auto& [name, notice, isLocked] : round) {
        SwipeLeft();
        // The first picture catches the turn just after the finger lifts, the second the island at
        // rest.
        strip.Add();
        player.Wait(0.6f);
        strip.Add();
        EXPECT_EQ(player.Find<WorldText>("World Name").GetText(), name);
        EXPECT_EQ(Notice(), notice);
        EXPECT_NEAR(Sphere().IslandOnFocus().Owner().Position().x, 0, 0.01f);
        EXPECT_NEAR(Sphere().IslandOnFocus().Owner().LocalScale().x, 1.02f, 0.005f);
        EXPECT_EQ(Sphere().IslandOnFocus().spriteLocked->Owner().IsActive(), isLocked);
        EXPECT_EQ(std::ranges::count_if(Sphere().hubWorlds, [](const auto& island) { return island->IsVisible(); }), 3);
        // Compares two truth values, so the sky must match the first one at Universal and must
        // differ at the other four stops.
        EXPECT_EQ(player.Find<SkyRings>("Hub Scenery/Sky").colors == firstSky, name == "Universal");
    }
    // The remainder folds a full circle to 0 in either direction, 360 as well as -360, so the
    // check holds whether the angle is wrapped or keeps adding up.
    EXPECT_NEAR(std::remainder(Sphere().CurrentAngle(), 360), 0, 0.01f);

    // A hundredth of the width, 9.6 pixels of 960, is too short for a swipe and must not start a
    // turn.
    player.Swipe(At(0.5f, 0.9f), At(0.51f, 0.9f));
    EXPECT_FALSE(Sphere().IsRotating());
    // No wait between the two, so the second may arrive while the first still turns the sphere.
    // Both must count: from Universal past Electronica to Rock.
    SwipeRight();
    SwipeRight();
    player.Wait(0.6f);
    EXPECT_EQ(InFront(), Rock);
    EXPECT_TRUE(player.Find<Animator>("Rock Island").IsOn());
    player.Wait(0.5f);  // the disk isn't written to while the hub turns
    player.StopEngine();
    player.GoToHub();
    // Nothing is swiped after the restart, so the island has to come back from the stored data.
    EXPECT_EQ(InFront(), Rock);
    EXPECT_NEAR(player.Find("Rock Island").Position().x, 0, 0.01f);
}

TEST_F(HubTest, AnOwnSongInALockedWorldDoesNotTurnTheHub) {
    ArriveAsPlayerOfLevel(1);
    // Rock is locked for this player. Having been on its map must not make it the island in front.
    player.GoTo(ESceneType::MapRock);
    player.GoToHub();
    EXPECT_EQ(InFront(), Natural);
}

TEST_F(HubTest, SongsThatALevelUpHasOpenedMarkTheirIslandUntilTheyAreSeen) {
    player.GoToHub();
    Save().SetScreenVisitedLibrary(true);
    Save().ReloadPlayerData();
    // Changes the catalogue's own entries through references: songs of Pop and Classic now need
    // level 2 and the rest level 1, so the step to level 2 opens songs in just these two worlds.
    for (SongData& song : SongDataManager::Instance()->GetSongPacks()) {
        song.playerLevel = song.WorldType() == Pop || song.WorldType() == Classic ? 2 : 1;
    }
    Save().SavePlayerLevel(2);
    SongDataManager::Instance()->ShowExclamationsOnPlayerLevelUp();
    const auto isMarked = [&](std::string_view place) { return player.Find(Join(place, "/New Mark")).IsActive(); };
    // In the first round a visit to the Pop map leaves the mark in place, and opening the island's
    // song list clears it. The second round loads the hub again to show that the mark stays away,
    // while Classical, whose list was not opened, keeps its own.
    for (const bool isSeen : {false, true}) {
        player.GoTo(ESceneType::MapPop);
        player.GoToHub();
        player.Wait(1);
        EXPECT_NE(isMarked("Pop Island"), isSeen);
        EXPECT_TRUE(isMarked("Classical Island"));
        EXPECT_FALSE(isMarked("Universal Island") || isMarked("Rock Island") || isMarked("Library Building"));
        if (isSeen) break;
        player.Picture("hub_new_songs");
        ASSERT_TRUE(player.Tap("Pop Island"));
        player.Wait(1);
        EXPECT_TRUE(IsAnyOpen<SongSelectionPopUp>());
        EXPECT_FALSE(isMarked("Pop Island"));
    }
}

TEST_F(HubTest, AWorldIsBroughtToTheFrontByTheShorterWay) {
    player.GoToHub();
    // Natural is in front already, so this request must not start a turn.
    Sphere().BringToFocus(Natural);
    player.Wait(0.2f);
    EXPECT_FALSE(Sphere().IsRotating());
    // Pairs a target with the island in front 0.2 seconds into the turn. The circle runs Natural,
    // Pop, Classic, Rock, Electronic, so Natural to Classic passes Pop in two steps, not three the
    // other way, and Natural to Rock passes Electronic. Each row starts where the one before it
    // ended.
    for (const auto& [world, over] : {std::pair{Classic, Pop}, {Natural, Pop}, {Rock, Electronic}}) {
        Sphere().BringToFocus(world);
        player.Wait(0.2f);
        EXPECT_EQ(InFront(), over);
        player.Wait(0.2f);
        ASSERT_TRUE(Sphere().IsRotating());
        // Cuts the turn short while it still runs; the target must be in front and centred at
        // once.
        Sphere().FinishRotation(true);
        EXPECT_EQ(InFront(), world);
        EXPECT_NEAR(Sphere().IslandOnFocus().Owner().Position().x, 0, 0.01f);
    }
}

TEST_F(HubTest, ANoticeWaitsForTheGuideAndGivesWayToTheNextSong) {
    ArriveAsPlayerOfLevel(3);
    // Turning away and back brings the island to the front anew after a change of the save. The
    // notice is read without a wait, so it must be right as soon as the swipes are done.
    const auto look = [&] {
        SwipeLeft();
        SwipeRight();
        return Notice();
    };
    Save().SaveTutorial_FTUE(EFirstTimeUserExperience::SelectFirstSong);
    EXPECT_EQ(look(), "");
    Save().SaveTutorial_FTUE(EFirstTimeUserExperience::Finished);
    EXPECT_EQ(look(), "Wake up Frère Jacques!");
    player.Wait(0.5f);
    player.Tap("First Song Button");
    ASSERT_EQ(player.WaitForScreen(), ESceneType::MapUniversal);
    SeeResults();
    EnterFromMap(1);
    pupil.PlayLevel();
    player.WaitForScreen();
    player.GoToHub();
    player.Wait(1);
    EXPECT_EQ(look(), "Reach for the little star!");
    EXPECT_FALSE(player.Find("First Song Button").IsActive());
    // The pack goes straight into the save, without a visit to a shop or map, so the new notice
    // can come from the save alone.
    Save().PurchaseSongPack(2, ESongDifficulty::Hard, ESongMode::Extreme);
    EXPECT_EQ(look(), "Travel with songs!");
}

TEST_F(HubTest, TheCornerOffersTheChallengeOrTheSchoolAndTheWheelWhileItIsOpen) {
    TestBackend backend;
    player.GoToHub();
    SpinWheel& wheel = *SpinWheel::Instance();
    player.Wait(1);
    EXPECT_EQ(HubMiniGames::Instance()->SoloState(), HubMiniGames::ESoloState::Idle);
    player.Tap("Daily Sign");
    EXPECT_TRUE(DailyChallengePopUp::Instance()->IsOpen());
    DailyChallengePopUp::Instance()->OnExit();

    Save().LockDownSpinWheel();
    player.Wait(2.3f);
    // Ten minutes of lock less 2.3 seconds leave 597.7 seconds, shown as 598, which is 09:58.
    EXPECT_EQ(player.Find<WorldText>("Spin Wheel/Countdown/Time").GetText(), "09:58");
    player.Picture("hub_wheel_locked");
    player.Tap("Spin Wheel");
    EXPECT_FALSE(wheel.IsOpen());
    // Ten minutes away outlast what is left of the lock, so the same tap that did nothing before
    // now opens the wheel.
    player.StayAway(TimeSpan::FromMinutes(10));
    player.Wait(0.3f);
    player.Tap("Spin Wheel");
    EXPECT_TRUE(wheel.IsOpen());
    player.Wait(0.3f);
    player.Tap("Wheel Page/Back Button");

    SignInAs("robin");
    Save().SetStudyGroupStudent(true);
    // The hub is open already, so it is sent to its main page again to take up the sign-in and the
    // study group.
    CanvasHubManager::Instance()->GoToHubMain();
    EXPECT_FALSE(player.Find("Daily Sign").IsActive());
    // Offline comes first, so that the loop ends with a line and the taps on the school below can
    // go through.
    for (const bool isReachable : {false, true}) {
        backend.isReachable = isReachable;
        player.Wait(1.5f);
        EXPECT_NE(player.Find<SpriteRenderer>("School/No Line/Sign").IsOn(), isReachable);
        if (!isReachable) player.Picture("hub_school_offline");
    }
    // Declining comes first, because it has to leave the hub usable for a second tap on the
    // school. With a name the groups screen opens and the hub's input is switched off.
    for (const bool givesName : {false, true}) {
        player.Tap("School");
        player.Wait(0.5f);
        ASSERT_TRUE(IsAnyOpen<PlayerNameIngamePopUp>());
        PlayerNameIngamePopUp& question = *PlayerNameIngamePopUp::Instance();
        if (givesName) player.Type(question.Owner().Path() + "/Window/Name/Field", "Robin");
        player.Tap(*question.Owner().DeepChild(givesName ? "Save Name Button" : "Later Button"));
        player.Wait(1.5f);
        EXPECT_EQ(IsAnyOpen<UserGroupsScreen>(), givesName);
        EXPECT_NE(GUIController::Instance()->IsEnabledInputController(), givesName);
    }
}

TEST_F(HubTest, OnlyAStillTapOnTheOpenIslandInFrontOpensItsSongs) {
    ArriveAsPlayerOfLevel(2);
    player.Tap("Pop Island");
    const Vector2 island = player.PixelOf("Universal Island");
    player.Swipe(island, island + Vector2{0, 60});
    // The sphere is told to turn away and back under a resting finger. Universal ends up in front
    // again, but the press no longer counts as a still tap.
    player.Press(island);
    Sphere().OnSwipeLeft();
    Sphere().OnSwipeRight();
    player.Lift();
    SwipeRight();
    player.Wait(0.6f);
    // Also judges the gestures above: had one of them turned the sphere for good, another island
    // would be in front now.
    ASSERT_EQ(InFront(), Electronic);
    EXPECT_TRUE(player.Tap("Electronic Island"));
    player.Wait(0.1f);
    EXPECT_FALSE(IsAnyShowing<SongSelectionPopUp>());

    SwipeLeft();
    player.Wait(0.6f);
    ASSERT_EQ(InFront(), Natural);
    // The pixel taken earlier still fits, as Universal is in front again. A drift of 20 pixels
    // passes as a tap, where the 60 pixels above did not.
    player.Swipe(island, island + Vector2{20, 0});  // a child's tap wobbles
    EXPECT_TRUE(IsAnyShowing<SongSelectionPopUp>());
    EXPECT_FALSE(player.Find("Left Corner").IsActive() || player.CanTouch("Settings Button"));
}

TEST_F(HubTest, TwoFingersOrADoubleTapOpenOneScreenAndLeaveTheHubAlive) {
    const std::string things[] = {"Universal Island", "Settings Button", "Info Button", "First Song Button"};
    for (const std::string& first : things) {
        for (const std::string& second : things) {
            SCOPED_TRACE(first + " and " + second);
            player.StopEngine();
            player.GoToHub();
            player.Wait(1);
            const Vector2 one = player.PixelOf(first), other = player.PixelOf(second);
            player.Press(one, 0);
            // The same thing twice is a double tap, so the first finger lifts before the second
            // lands. Two different things are held together and then released one after the other.
            if (first == second) player.Lift(0);
            player.Press(other, 1);
            if (first != second) player.Lift(0);
            player.Lift(1);
            const EWorldType world = InFront();
            player.Swipe(At(0.6f, 0.02f), At(0.4f, 0.02f), 4);
            EXPECT_EQ(InFront(), world) << "a swipe during a fade";
            const bool isLeaving = GUIController::Instance()->IsSwitchRequested();
            // Adds up three truth values: a scene switch, the song list and the settings. A sum of
            // 0 would mean that both touches were lost, 2 that both opened something.
            EXPECT_EQ(isLeaving + IsAnyShowing<SongSelectionPopUp>() + IsAnyShowing<SettingsPopUp>(), 1);

            player.Wait(1);
            // The comma keeps both calls under the if: the scene on its way has to arrive before
            // the hub can be asked for again.
            if (isLeaving) player.WaitForScreen(), player.GoToHub();
            if (IsAnyOpen<SongSelectionPopUp>()) player.Tap(*player.Find("Song Selection Canvas").DeepChild("Back Button"));
            if (IsAnyOpen<SettingsPopUp>()) player.Tap(*SettingsPopUp::Instance()->Owner().DeepChild("Close Button"));
            player.Wait(1);
            SwipeLeft();
            SwipeRight();
            // Read right after the swipes, while the sphere must still be turning, to show that
            // the hub takes gestures and touches again.
            EXPECT_TRUE(Sphere().IsRotating() && player.CanTouch("Settings Button"));
        }
    }
}
