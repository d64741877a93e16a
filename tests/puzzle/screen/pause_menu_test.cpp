/*
 * Opens the pause menu at all sorts of moments and checks that the world really stands still and
 * can go on afterwards. The same button opens and closes the menu, so many tests tap it twice.
 * Three things are watched together: whether the menu is open, whether time is paused and whether
 * the world listens to touches; under a pop-up the menu is closed while time stays paused. Other
 * tests leave by the map button and look at what was saved, or send the whole game to the
 * background and back.
 */
#include <random>

#include "engine/data/files.h"
#include "engine/interface/button.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/flow/settings_pop_up.h"
#include "game/keyboards/keyboards.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/puzzle/engine/level/puzzle_level_timer.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/melody/button_one_by_one_mode.h"
#include "tests/driver/mock_ups.h"
#include "tests/driver/screen_check.h"
#include "tests/puzzle/screen/screen_test.h"

using namespace testing;
using PauseMenuTest = PuzzleScreenTest;

TEST_F(PauseMenuTest, ItHoldsBirdClockAndMusicInTheMiddleOfAnAnswerWhichThenGoesOn) {
    pupil.StartPuzzle(ELevelType::Melody);
    pupil.PlaceAnswer();
    Tap("Play Button");
    player.Wait(1);
    Tap("Pause Button");
    const Vector3 bird = BirdieController::Instance()->MyPosition();
    const float levelTime = PuzzleLevelTimerManager::Instance()->GetLevelTime();
    // Sounds are counted from here, so those made before the menu opened do not disturb the check
    // for silence.
    const size_t mark = Pupil::SoundMark();
    player.Wait(3);
    EXPECT_EQ(BirdieController::Instance()->MyPosition(), bird);
    EXPECT_EQ(PuzzleLevelTimerManager::Instance()->GetLevelTime(), levelTime);
    EXPECT_THAT(Pupil::HeardSince(mark), IsEmpty());

    Tap("Pause Button");
    // Closing the menu does not by itself free the world: the bird has not finished, and the pupil
    // must not change the answer under it.
    EXPECT_FALSE(IsWorldListening()) << "while the bird is on its way";
    EXPECT_TRUE(pupil.WaitForVerdict());
    EXPECT_THAT(Pupil::HeardSince(mark), Not(IsEmpty()));
}

TEST_F(PauseMenuTest, TheExtremeShuffleRestsWhileTheBirdJumpsAlsoAfterIt) {
    using EState = PuzzleNoteShuffleManager::EState;
    LevelChoice extreme = pupil.FindPuzzle(ELevelType::Melody);
    extreme.mode = ESongMode::Extreme;
    pupil.StartLevel(extreme);
    pupil.PlaceAnswer();
    // Waits until a shuffle is about to begin, the moment at which sending the bird has to hold it
    // back.
    pupil.Await("the shuffle", [] { return PuzzleNoteShuffleManager::Instance()->State() == EState::GettingReady; });
    pupil.SendBird();
    pupil.Wait(0.5f);
    // Opens the menu and closes it again. Resuming must not wake the shuffle while the bird is
    // still jumping.
    Tap("Pause Button"), Tap("Pause Button");
    bool hasSpun = false;
    // Looks after each frame and keeps a yes, because a spin could begin and end before the
    // verdict is in.
    pupil.afterFrame = [&] { hasSpun |= PuzzleNoteShuffleManager::Instance()->State() == EState::SpinAround; };
    EXPECT_TRUE(pupil.WaitForVerdict());
    EXPECT_FALSE(hasSpun);
}

TEST_F(PauseMenuTest, ItsPopUpsLeadBackToItAndOnlyItsOwnButtonResumes) {
    pupil.StartPuzzle(ELevelType::Stairs);
    Tap("Pause Button");
    EXPECT_FALSE(player.CanTouch("Tempo Button") || player.CanTouch("Zoom In Button") || IsWorldListening());
    // Both pop-ups are tried without and with the fader, since the way back to the menu must not
    // depend on it.
    for (const auto& [option, hasFader] : {std::pair("Pause Menu/Settings Button", false),
                                           {"Song Button", false},
                                           {"Pause Menu/Settings Button", true},
                                           {"Song Button", true}}) {
        SCOPED_TRACE(option);
        Tuner::Instance()->isPuzzlePauseMenuFader = hasFader;
        Tap(option);
        // Coming back from the background opens the menu in plain play, but here a pop-up is
        // already open and must stay the only one.
        player.Pause(), player.Resume();
        EXPECT_FALSE(Menu().IsOpen());
        EXPECT_TRUE(Time::IsPaused());
        // A tap beside the pop-up closes it. The menu has to return, and the game must not resume
        // by that tap.
        player.TapAt({30, 30});
        player.Wait(1);
        EXPECT_TRUE(Menu().IsOpen() && Time::IsPaused() && !IsWorldListening());
    }
    const float levelTime = PuzzleLevelTimerManager::Instance()->GetLevelTime();
    Tap("Pause Button");
    // The clock must have moved on, which shows that time runs again and not just that the menu is
    // gone.
    EXPECT_GT(PuzzleLevelTimerManager::Instance()->GetLevelTime(), levelTime);
    pupil.SolvePuzzle();
}

TEST_F(PauseMenuTest, TheScreenshotShowsThePuzzleWithoutItsControlsAndIsShared) {
    player.SetScreen(960, 540);
    pupil.StartPuzzle(ELevelType::Stairs);
    Tap("Pause Button");
    const Picture withMenu = player.Look();
    Tap("Screenshot Button");
    ASSERT_THAT(player.Shared(), ElementsAre(Sharing{.file = "screenshot.png"}));
    const Picture shot = Picture::Decode(Files::Read("screenshot.png").value()).value();
    // Compares squares of 30 by 30 pixels; taking 15 off each coordinate puts the given point in
    // their middle.
    const auto differenceAt = [&](Vector2 middle) {
        return ShareThatDiffers(PartOf(shot, middle - Vector2{15, 15}, 30, 30),
                                PartOf(withMenu, middle - Vector2{15, 15}, 30, 30));
    };
    // Where the controls and the menu's title lie, the shot has to differ from the screen with the
    // menu by more than 30 percent.
    for (const char* name : {"Pause Button", "Song Button", "Hearts", "Game Paused"})
        EXPECT_GT(differenceAt(player.PixelOf(name)), 0.3f) << name;
    // The middle of a 960 by 540 screen has to look the same in both, so hiding the controls must
    // not disturb the scene.
    EXPECT_LT(differenceAt({480, 270}), 0.01f);
    // The controls were hidden just for the picture: the menu must be back, usable, and time still
    // paused.
    EXPECT_TRUE(Menu().IsOpen() && Time::IsPaused());
    EXPECT_TRUE(player.CanTouch("Map Button") && player.CanTouch("Pause Button"));
}

TEST_F(PauseMenuTest, TheMapButtonLeavesForFreeButNotFromTheTutorial) {
    pupil.StartPuzzle(ELevelType::Stairs, false, EWorldType::Rock);
    const int tempo = Game().currentPuzzleTempo;
    Tap("Tempo Button");
    player.Drag("Tempo Slider", 1);
    Tap("Pause Button");
    ASSERT_TRUE(player.Tap("Map Button"));
    EXPECT_EQ(player.WaitForScreen(), ESceneType::MapRock);
    EXPECT_FALSE(Time::IsPaused());
    EXPECT_TRUE(Save().IsFullHearts());
    // The slider was pulled to its end before leaving, so this shows that the changed tempo does
    // not outlive the puzzle.
    EXPECT_EQ(Game().currentPuzzleTempo, tempo);
    // Exactly one report of quitting: leaving by the map must not be counted twice.
    EXPECT_THAT(analytics.events, Contains(StartsWith("PuzzleQuit")).Times(1));

    pupil.StartLevel({.pack = 1});
    Tap("Pause Button");
    player.TapAt(player.PixelOf("Map Button"));
    EXPECT_FALSE(Menu().IsExitingPuzzle());
}

TEST_F(PauseMenuTest, APuzzleThatIsLeftDuringTheLastJumpIsSolved) {
    pupil.StartPuzzle(ELevelType::Stairs);
    // Noted before leaving, as they are needed to look up the saved state after the level is gone.
    const int pack = Game().currentSongPackID, level = Game().currentLevelNumber, puzzle = Game().currentPuzzleNumber;
    pupil.PlaceAnswer();
    pupil.SendBird();
    pupil.Await("the last block", [] { return Pupil::Puzzle().IsPuzzleSolved(); });
    Tap("Pause Button");
    // The puzzle on the screen already counts as solved, but nothing is saved yet. Leaving now has
    // to save it, or the pupil would lose a finished puzzle.
    EXPECT_FALSE(IsSolved(Save().GetPuzzleState(pack, level, puzzle)));
    player.Tap("Map Button");
    player.WaitForScreen();
    EXPECT_TRUE(IsSolved(Save().GetPuzzleState(pack, level, puzzle)));
}

TEST_F(PauseMenuTest, APracticeRunThatIsLeftCountsAsBrokenOffAndLeadsToTheHub) {
    pupil.StartLevel({});
    Tap("Pause Button");
    // The level starts as a normal one and becomes a practice run by this pack number, which the
    // next line confirms.
    Game().currentSongPackID = -1;
    ASSERT_TRUE(SongDataManager::IsCurrentlyPracticeMode());
    player.Tap("Map Button");
    ASSERT_TRUE(player.WaitUntil([] { return !Pupil::IsInLevel(); }));
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);
    // Expects a single run in the record, marked as not completed.
    EXPECT_THAT(PracticeModeManager::Instance()->GetPlayerPracticeRunData(),
                ElementsAre(Property(&PlayerPracticeRunData::IsCompleted, false)));
}

TEST_F(PauseMenuTest, ComingBackOpensItOnlyInPlainPlay) {
    pupil.StartPuzzle(ELevelType::Stairs);
    // Sends the game to the background and back, and reports whether that opened the menu. If so
    // it closes it again, so the next case starts from plain play.
    const auto opensMenu = [&] {
        player.Pause(), player.Resume();
        if (!Menu().IsOpen()) return false;
        Tap("Pause Button");
        return true;
    };

    player.Wait(0.5f);
    Tap("Keyboard Button");
    ASSERT_TRUE(ShowingKeyboard());
    EXPECT_TRUE(opensMenu());
    // The menu takes the keyboard's place, and closing the menu does not bring the keyboard back.
    EXPECT_FALSE(ShowingKeyboard());
    LostHeartsPopUp::Instance()->ShowPopUp();
    EXPECT_FALSE(opensMenu());
    LostHeartsPopUp::Instance()->Clear();
    GUIController::Instance()->Hub();
    // The way to the hub has begun; a menu opened now would stand in the way of the change of
    // screens.
    player.Frames(5);
    EXPECT_FALSE(opensMenu());
}

TEST_F(PauseMenuTest, ComingBackAtAnyMomentOfTheWalkInLeavesAWayOn) {
    // From the first moment of the new screen to three seconds later, so the interruption falls
    // into different stages of the walk-in.
    for (const float seconds : {0.f, 0.7f, 1.6f, 3.f}) {
        SCOPED_TRACE(seconds);
        pupil.EnterLevel(pupil.FindPuzzle(ELevelType::Stairs));
        player.WaitForScreen();
        player.Wait(seconds);
        player.Pause(), player.Resume();
        ASSERT_TRUE(Menu().IsOpen());
        Tap("Pause Button");
        // If the pause broke off the walk-in for good, the pupil would never become ready and the
        // test would end here.
        pupil.WaitUntilReady();
        EXPECT_TRUE(IsWorldListening());
    }
}

TEST_F(PauseMenuTest, AfterHammeringOnAllButtonsThePuzzleCanStillBeSolved) {
    // A fixed seed gives the same presses in each run. The numbers are used with a plain
    // remainder, because the output of mt19937 is fixed by the standard while that of the
    // library's distributions is not.
    std::mt19937 dice(7);
    for (const ELevelType kind : {ELevelType::Melody, ELevelType::RiverMelody, ELevelType::Chord, ELevelType::Compose}) {
        SCOPED_TRACE(Enum::Name(kind));
        pupil.StartPuzzle(kind);
        std::vector<Button*> buttons = player.Find("Puzzle HUD").GetAllInChildren<Button>();
        // The map button would leave the puzzle that is to be solved in the end, so it is taken
        // out together with the screenshot button.
        std::erase_if(buttons,
                      [](Button* button) { return button == Menu().buttonBackToMap || button == Menu().buttonScreenshot; });
        for (int press = 0; press < 80; ++press) {
            const Button& button = *buttons[dice() % buttons.size()];
            if (button.Owner().Name() == "Keyboard Button" && Menu().IsOpen()) continue;  // the way to the map lies over it
            // One press in eight, on average, goes to the corner instead, where it can close a
            // pop-up.
            player.Press(dice() % 8 == 0 ? Vector2{30, 30} : player.PixelOf(button.Owner()));
            // The finger stays down for 0 to 11 frames, and up to 19 pass before the next press,
            // so presses also fall into running animations.
            player.Frames(dice() % 12);
            // The comma binds both calls to the condition. The game goes to the background while
            // the finger is still down.
            if (dice() % 20 == 0) player.Pause(), player.Resume();
            player.Lift();
            player.Frames(dice() % 20);
        }
        player.Wait(1);
        // Paused time without an open menu means that a pop-up is on top. It must go first, since
        // it leads back to the menu, which is closed after that.
        if (!Menu().IsOpen() && Time::IsPaused()) player.TapAt({30, 30});  // beside a pop-up
        player.Wait(1);
        if (Menu().IsOpen()) Tap("Pause Button");
        ASSERT_TRUE(player.WaitUntil([] { return BirdieController::Instance()->IsReady(); }));
        const ButtonOneByOneMode& help = *ButtonOneByOneMode::Instance();
        // The help may be on but not usable for a while, so the test waits until it is either off
        // or can be switched off.
        ASSERT_TRUE(player.WaitUntil([&] { return !help.IsModeOn() || help.IsUsable(); }));
        if (help.IsModeOn()) Tap("One By One Button");  // the pupil wants the whole tune
        pupil.SolvePuzzle();
    }
}

TEST_F(PauseMenuTest, ItIsSoundOnEveryScreen) {
    for (const auto& [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        // The engine is stopped after the size is set, so the puzzle is built anew for each shape
        // and not merely resized.
        player.StopEngine();
        pupil.StartPuzzle(ELevelType::Melody, false, EWorldType::Pop);
        Tap("Tempo Button");
        ExpectSoundScreen(player, "puzzle_hud");
        // Closes the tempo slider again, so that the picture of the menu is taken without it.
        Tap("Tempo Button");
        Tap("Pause Button");
        ExpectSoundScreen(player, "puzzle_pause");
    }
}
