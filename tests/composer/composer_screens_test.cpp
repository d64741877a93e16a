// How the composer looks, and what leads through it.

#include <random>

#include "engine/data/files.h"
#include "engine/device/screen.h"
#include "engine/interface/input_field.h"
#include "game/composer/editor/sequencer_editor_tutorial.h"
#include "game/composer/pop_ups/sequencer_settings_pop_up.h"
#include "game/composer/recording/record_video.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/economy/instruments/instrument_selection.h"
#include "game/economy/purchase/purchase_pop_up.h"
#include "game/tutorials/taps/tutorial_button_tap.h"
#include "game/ui/bubbles/common_message_box_manager.h"
#include "tests/composer/composer_test.h"
#include "tests/driver/screen_check.h"

using testing::IsEmpty;

// Opens one four-bar song at each screen shape and visits the composer, its pop-ups and the track
// editor in turn. Every stop must lead back to the screen it was opened from, because the next
// button is looked for there.
TEST_F(ComposerTest, EveryScreenAndPopUpIsSoundAtEveryShape) {
    // Step, row and length of each note, with sixteen steps to a bar. The tune has no gap: every
    // note begins where the one before ends, and the last, at 52 with length 12, ends at 64, the
    // end of bar four.
    Notes tune{{0, 14, 4},  {4, 14, 4},  {8, 18, 4},  {12, 18, 4}, {16, 19, 2}, {18, 19, 2}, {20, 19, 4}, {24, 18, 8},
               {32, 17, 4}, {36, 17, 1}, {37, 18, 1}, {38, 17, 2}, {40, 16, 4}, {44, 16, 4}, {48, 15, 4}, {52, 14, 12}};
    Notes beat, bass, chords;
    // A drum stroke every second step: row 0 on 0, 8, 16 and so on, row 1 on 4, 12, 20, and row 4
    // on those between.
    for (int step = 0; step < 64; step += 2) beat.push_back({step, step % 8 == 0 ? 0 : step % 8 == 4 ? 1 : 4, 2});
    for (int step = 0; step < 64; step += 8) bass.push_back({step, 5 + step % 5, 6});
    // Three notes make one chord per bar. Note 4 gives step 4 / 3 * 16 = 16 and row 5 + 1 * 3 + 1
    // * 2 = 10, so the rows alternate between 5, 7, 9 and 8, 10, 12.
    for (int note = 0; note < 12; ++note) chords.push_back({note / 3 * 16, 5 + note / 3 % 2 * 3 + note % 3 * 2, 14});
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        player.RestartGame();
        Open(SongOf(4, {{Piano, tune}, {Bass, bass}, {"Guitar_Acoustic", chords}, {Drums, beat}}));
        hands.TapInRow(1, "Mixer Button");
        hands.Tap("Play Button", 1.02f);
        ExpectSoundScreen(player, "composer", {"Sheet"});  // the open mixer lies on the middle of its row
        hands.TapInRow(1, "Mixer Button");
        // The last argument names what closes the thing just looked at. A help page is closed by a
        // tap on itself, a pop-up by a button of its window.
        const auto check = [&](std::string_view button, std::string_view name, std::string_view back) {
            hands.Tap(button);
            ExpectSoundScreen(player, name);
            hands.Tap(back);
        };
        check("Help Button", "composer_help", "Main Help");
        check("Song Settings Button", "composer_settings", "Song Settings/Pop-up/Window/Close Button");
        check("Save Button", "composer_save", "Save Song/Pop-up/Window/Close Button");
        check("Record Button", "composer_record", "Record/Pop-up/Window/Close Button");
        check("New Song Button", "composer_reset", "Reset Question/Pop-up/Window/Buttons/Back Button");
        // A saved song is left without a question, so it has to count as changed before Exit is
        // tapped.
        hands.List().SetSongChanged();
        check("Exit Button", "composer_exit", "Exit Question/Pop-up/Window/Buttons/Back Button");

        hands.EditTrack(0);
        hands.Tap("Play Button", 1.02f);
        ExpectSoundScreen(player, "track_editor");
        hands.Tap("Stop Button", 0);
        check("Editor Help Button", "track_editor_help", "Editor Help");
        check("Wipe Button", "track_editor_wipe", "Wipe Question/Pop-up/Window/Buttons/Back Button");
        // Sixteenths, the pentatonic marks and the tempo panel are switched on together, so that
        // one look covers them in combination.
        hands.Tap("Sixteenths", 0);
        hands.Tap("Pentatonic", 0);
        hands.Tap("Tempo Button");
        ExpectSoundScreen(player, "track_editor_sixteenths");
        // The chosen note length goes into the save, so it is set back to quarters before the next
        // shape has its turn.
        hands.Tap("Quarters", 0);
    }
}

// This goes to the hub through the player and not through the fixture's GoToHub, which would
// switch off the very hints that are tested here.
TEST_F(ComposerTest, AHandPointsAtHelpAndThenAtTheFirstTrack) {
    player.SetScreen(1200, 540);
    player.GoToHub();
    hands.Enter();
    const TutorialButtonTap& trackHint = *hands.List().tutorialTapTrack;
    EXPECT_TRUE(player.Find<TutorialButtonTap>("Main Bar/Info Hint").IsActive());
    EXPECT_FALSE(trackHint.IsActive());
    // Help has to be opened and closed before the second hint comes: the two hints follow each
    // other and are not shown side by side.
    hands.Tap("Help Button");
    hands.Tap("Main Help");
    EXPECT_TRUE(trackHint.IsActive());
    player.Picture("composer_first_visit");
    // Playing hides the hint without using it up, so it is back after Stop. Opening a track does
    // use it up, as the last check shows after the return to the list.
    hands.Tap("Play Button");
    EXPECT_FALSE(trackHint.IsActive());
    hands.Tap("Stop Button");
    EXPECT_TRUE(trackHint.IsActive());
    hands.EditTrack(1);
    player.Picture("track_editor_drums");
    EXPECT_FLOAT_EQ(hands.View().ToPlace(hands.View().area).y, 7);  // each sound of the kit is in view
    hands.BackToList();
    EXPECT_FALSE(trackHint.IsActive());
}

// Walks through the three steps in order: a tap adds a note, a drag moves it, a tap removes it. In
// between come gestures that must not count, and the step or the view is checked to have stayed.
TEST_F(ComposerTest, TheEditorsLessonGoesFromAddingOverMovingToRemoving) {
    hands.takesLesson = true;
    Open(SongOf(1, {{Piano, {}}}));
    hands.EditTrack(0);
    SequencerEditorTutorial& lesson = *SequencerEditorTutorial::Instance();
    // The row is taken from the view and not fixed, so the cells used below are in sight wherever
    // the editor opens.
    const float bottom = hands.View().Corner().y, row = bottom + 4;
    player.Wait(1);
    player.Picture("track_editor_lesson_begins");
    // A swipe over empty cells would normally scroll the grid. During the lesson the lower edge
    // has to stay where it is.
    hands.Drag({0, row}, {0, row + 2});
    EXPECT_EQ(hands.View().Corner().y, bottom);
    hands.TapCell(4, int(row));
    player.Wait(1.5f);
    player.Picture("track_editor_lesson");
    // This drag ends one row above the lower edge and is refused. The next one takes the note from
    // step 4 again, so the note must still lie there.
    hands.Drag({4, row}, {8, bottom + 1});
    EXPECT_EQ(lesson.CurrentTutorialStep(), ETutorialStep::SwipeToDragNote);
    hands.Drag({4, row}, {8, row});
    player.Wait(1.5f);
    EXPECT_EQ(lesson.CurrentTutorialStep(), ETutorialStep::TapToRemoveNote);
    // The note was dropped on step 8, so this tap hits and removes it. That ends the lesson and
    // clears its last flag, and the editor opened once more below begins no new one.
    hands.TapCell(8, int(row));
    EXPECT_FALSE(lesson.IsRunning() || SaveManager::Instance()->IsTutorialSequencerEditorTapToRemove());
    hands.BackToList();
    hands.EditTrack(0);
    EXPECT_FALSE(lesson.IsRunning());
}

// The lesson is broken off in three ways: by removing the note it needs, by closing its message
// and by leaving for the hub. None may leave a message behind.
TEST_F(ComposerTest, TheEditorsLessonHoldsNobodyFast) {
    hands.takesLesson = true;
    Open(SongOf(1, {{"Drum_Djembe", {}}, {Piano, {{0, 10, 4}}}}));
    const SequencerEditorTutorial& lesson = *SequencerEditorTutorial::Instance();
    const CommonMessageBoxManager& message = *CommonMessageBoxManager::Instance();
    // Setting the first step's flag anew lets the lesson begin several times within one test. It
    // counts as begun when it runs and its message can be seen.
    const auto begin = [&](int row) {
        SaveManager::Instance()->SetTutorialSequencerEditor(ETutorialStep::TapToAddNote, true);
        hands.EditTrack(row);
        player.Wait(1);
        return lesson.IsRunning() && message.IsVisible();
    };
    // The wait gives the lesson time to go on to its next step before anything is checked.
    const auto tap = [&](int step, int row) { hands.TapCell(step, row), player.Wait(1.5f); };
    EXPECT_FALSE(begin(1));  // a track with notes
    hands.BackToList();

    ASSERT_TRUE(begin(0));
    // The first tap adds a note at step 4, and the second, on the same cell, removes it again.
    // With nothing left to move the lesson ends instead of waiting for a drag.
    tap(4, 1), tap(4, 1);  // the note that was to be moved is gone
    EXPECT_FALSE(lesson.IsRunning() || message.IsVisible());
    hands.BackToList();

    ASSERT_TRUE(begin(0));
    // Closing the message counts as having seen the lesson: it stops, and the flag for adding is
    // cleared as well.
    CommonMessageBoxManager::Instance()->OnClose();
    player.Frames(2);
    EXPECT_FALSE(lesson.IsRunning() || SaveManager::Instance()->IsTutorialSequencerEditorTapToAdd());
    hands.BackToList();

    ASSERT_TRUE(begin(0));
    tap(4, 1);
    hands.Drag({4, 1}, {8, 1});  // a kit of two rows has room above the message
    player.Wait(1.5f);
    EXPECT_EQ(lesson.CurrentTutorialStep(), ETutorialStep::TapToRemoveNote);
    // The lesson still waits for its last tap here, so its message is open when the scene is left.
    player.GoToHub();
    EXPECT_FALSE(message.IsVisible());
}

// With the way back set to the results of a task, the song belongs to the task. No trace of it may
// reach the player's own songs, and Exit leaves at once.
TEST_F(ComposerTest, TheSongOfAStudyTaskCannotBeResetAndIsNeitherSavedNorAskedFor) {
    GoToHub();
    GameController::Instance()->wayBack = {.to = EWayBack::ComposeResults};
    hands.Enter();
    player.Tap("New Song Button");
    player.Wait(0.5f);
    hands.List().SetSongChanged();
    // A pause normally stores an unsaved song under an id of its own. For a task the library has
    // to stay empty, although the song counts as changed.
    player.Pause(), player.Resume();
    EXPECT_THAT(Library().GetMySongNames(), IsEmpty());
    // No time is waited after the tap, so the request to switch scenes must come from the tap
    // itself and not from an answer to a question.
    hands.Tap("Exit Button", 0);
    EXPECT_TRUE(GUIController::Instance()->IsSwitchRequested());
}

TEST_F(ComposerTest, TheSixthTrackIsBoughtOnceAndIsFreeAtSchool) {
    // Five tracks are in use, so the next one would be the sixth, the one that has to be unlocked.
    Open(SongOf(1, {{Piano, {}}, {Bass, {}}, {Drums, {}}, {Piano, {}}, {Bass, {}}}));
    SaveManager& save = *SaveManager::Instance();
    // One of the two panels must be active and the other not. The answer tells which, and a state
    // with both or neither fails here.
    const auto canAdd = [&] {
        EXPECT_NE(hands.List().addTrackPanel->IsActive(), hands.List().unlockTracksPanel->IsActive());
        return hands.List().addTrackPanel->IsActive();
    };
    // The loop ends with a player who is not at school, so the purchase below starts from the
    // locked state.
    for (const bool isAtSchool : {true, false}) {
        save.SetStudyGroupStudent(isAtSchool);
        hands.List().SwitchToMainScreen();
        player.Wait(0.2f);
        EXPECT_EQ(canAdd(), isAtSchool);
    }
    const int price = Tuner::Instance()->sequencerUnlockTracksCost;
    save.AddPlayerDiamonds(price);
    // The balance is read after the price was added, so the check after the purchase holds
    // whatever the player owned before, and shows that the price was taken once.
    const int diamonds = save.PlayerDiamonds();
    player.Swipe(Screen::Size() * Vector2{0.5f, 0.2f}, Screen::Size() * Vector2{0.5f, 0.6f}, 5);
    player.Wait(1);
    hands.Tap("Unlock Tracks");
    ExpectSoundAtEveryShape(player, "composer_unlock_tracks");
    // The first tap on the panel does not lead to the purchase yet. The second one below does.
    EXPECT_FALSE(PurchasePopUp::Instance()->IsOpen());
    hands.Tap("Unlock Tracks");
    player.Picture("composer_buy_tracks");
    hands.Tap("Buy Button", 2);
    EXPECT_EQ(save.PlayerDiamonds(), diamonds - price);
    EXPECT_TRUE(canAdd());
    hands.Tap("Add Track");
    EXPECT_TRUE(InstrumentSelection::Instance()->IsOpen());
}

// At 2400 by 1080 a height of 576 keeps the screen's shape for a width of 1280: 1280 * 1080 / 2400
// = 576.
TEST_F(ComposerTest, AVideoWouldHaveTheScreensShapeButNoneIsRecorded) {
    player.SetScreen(2400, 1080);
    player.StartEngine();
    RecordVideo& video = Object::Create("Video").AddComponent<RecordVideo>();
    EXPECT_EQ(video.VideoHeight(), 576);
    video.OnRecord();
    EXPECT_FALSE(video.IsRecording());

    // Any content will do, as the file is handed on and not decoded. What counts is that it is
    // shared under the name given below.
    ASSERT_TRUE(Files::Write("film.tmp", "frames"));
    video.OnVideo("film.tmp");
    player.Frames(2);
    EXPECT_THAT(player.Shared(), testing::ElementsAre(Sharing{.file = "tavelo.mp4"}));
    EXPECT_TRUE(video.IsShareDialogOpen());
}

TEST_F(ComposerTest, AHailOfFingersBreaksNothingAndEachPauseKeepsWhatItLeft) {
    // The fixed seed makes each run draw the same moves, so the move number printed with a failure
    // leads back to the same place.
    std::mt19937 random(7);
    const auto share = [&] { return float(random() % 1000) / 1000; };
    // The braces have their values worked out from left to right, which keeps the order of the
    // draws the same everywhere. One touch in three lands at 93 % of the height, the others at any
    // height.
    const auto somewhere = [&] { return Screen::Size() * Vector2{share(), random() % 3 ? share() : 0.93f}; };
    GoToHub();
    InstrumentManager::Instance()->ReceiveAllInstruments();
    Open(SongOf(1, {{Piano, {{0, 10, 4}, {4, 12, 8}}}, {Drums, {{0, 0, 4}}}, {Bass, {{8, 4, 2}}}}));
    for (int move = 0; move < 5000; ++move) {
        // A touch may have led out of the composer. Without the way back, the remaining moves
        // would be spent in the hub.
        if (SceneLauncher::IsHub()) player.GoTo(ESceneType::Sequencer);
        const int finger = random() % 8 == 0;
        // A finger that is up is pressed. One that is down moves in one case of four and is lifted
        // otherwise, so no finger is pressed twice without a lift between. The second finger gets
        // one move in eight.
        if (!InputFeed::FingerPosition(finger)) {
            player.Press(somewhere(), finger);
        } else if (random() % 4 == 0) {
            player.Move(somewhere(), finger, 2);
        } else {
            player.Lift(finger);
        }
        // About one move in 300 goes on to a pause, which makes some 17 pauses in 5000 moves.
        if (random() % 300 > 0) continue;
        player.Pause();
        // Null when nothing is stored under that id, and then there is nothing to compare.
        const UserSongData* kept = Library().GetMySongDataWithId(SaveManager::Instance()->UnnamedSequencerSong());
        // A song on its way out is not compared, as the model may no longer hold what was stored.
        const bool isLeaving = !SceneLauncher::IsSequencer() || GUIController::Instance()->IsSwitchRequested();
        // While the settings are open, the stored song must still have the notes beyond a
        // shortened end. Otherwise it is compared with the song cut at its end. The pop-up may not
        // exist yet, so its instance is tested first.
        const bool isTrying = SequencerSettingsPopUp::Instance() && SequencerSettingsPopUp::Instance()->IsShowing();
        if (kept && !isLeaving)
            EXPECT_EQ(kept->WholeSong().songTracksData, (isTrying ? Model().Song() : Model().SongToItsEnd()).songTracksData)
                << move;
        player.Resume();
    }
    // Shows that the touches did reach the grid. Without it the test would also pass if no note
    // had ever been set.
    EXPECT_THAT(analytics.events, testing::Contains(testing::HasSubstr("SequencerAddNote")));
}

// The page is opened at one size and then taken through the other shapes while it stays open, so
// its layout has to be renewed and not just built well once.
TEST_F(ComposerTest, TheOpenHelpFollowsTheWindow) {
    player.SetScreen(960, 540);
    Open(SongOf(4, {{Piano, {{0, 10, 4}}}}));
    hands.Tap("Help Button", 1.5f);
    ExpectSoundAtEveryShape(player, "composer_help_resized");
}

TEST_F(ComposerTest, TypingReplacesTheNameThatIsProposed) {
    Open(SongOf(1, {{Piano, {{0, 10, 4}}}}));
    hands.Tap("Save Button");
    hands.Tap("Save Song/Pop-up/Window/Song Name", 0.1f);
    player.Picture("composer_name_selected");
    player.TypeText("Rain");
    EXPECT_EQ(player.Find<InputField>("Save Song/Pop-up/Window/Song Name").GetText(), "Rain");
    // The second tap goes into a name the player typed. With the cursor sent to the end, the
    // letter is added to Rain and does not replace it.
    hands.Tap("Save Song/Pop-up/Window/Song Name", 0.1f);
    player.PressKey(EKey::End);
    player.TypeText("y");
    EXPECT_EQ(player.Find<InputField>("Save Song/Pop-up/Window/Song Name").GetText(), "Rainy");
}
