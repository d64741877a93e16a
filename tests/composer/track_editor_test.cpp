// Fingers on the note grid.

#include "engine/device/screen.h"
#include "game/composer/sequencer_transport.h"
#include "game/music/song/sequencer_play_progress.h"
#include "game/progression/profile/profile_manager.h"
#include "tests/composer/composer_test.h"
#include "tests/driver/pixels.h"
#include "tests/driver/screen_check.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST_F(ComposerTest, TapsKeepToColumnsOverlapsAndWhatTheInstrumentPlaysAtOnce) {
    // The steps with the bass below rest on this: it takes one note per column.
    ASSERT_FALSE(InstrumentManager::IsEnableSequencerChords(Bass));
    Open(SongOf(1, {{Piano, {{0, 10, 6}}}, {Bass, {{0, 4, 8}}}, {Drums, {}}}));
    hands.EditTrack(0);
    // With quarters a tap goes to the start of its beat, so column 7 means 4. A note there would
    // meet the one that lasts until step 6, and is refused.
    hands.TapCell(7, 10);  // a quarter here would overlap the tail
    // Column 3 means 0, where one note lies already. Rows 11 and 12 make three at once, and row 13
    // is refused as the fourth, so two notes are heard.
    for (const int row : {11, 12, 13}) hands.TapCell(3, row);
    EXPECT_EQ(Shown(), (Notes{{0, 10, 6}, {0, 11, 4}, {0, 12, 4}}));
    EXPECT_EQ(SoundLog::Notes().size(), 2u);
    EXPECT_EQ(SoundLog::Notes().back().note, ToInt(InstrumentManager::Instance()->GetNote(Piano, 12)));
    // Step 5 is the last of the long note, and a tap anywhere on a note removes it.
    hands.TapCell(5, 10);
    hands.Tap("Eighths", 0);
    // With eighths, column 11 goes to 10.
    hands.TapCell(11, 10);
    EXPECT_EQ(Shown(), (Notes{{0, 11, 4}, {0, 12, 4}, {10, 10, 2}}));
    EXPECT_EQ(SaveManager::Instance()->GetSequencerNoteLength(), 2);
    EXPECT_THAT(analytics.events, Contains(HasSubstr("SequencerRemoveNote")));
    EXPECT_THAT(ProfileManager::Instance()->GetInstrumentNotePlaysComposer(), Contains(testing::FieldsAre(Piano, 4)));
    hands.BackToList();

    hands.EditTrack(1);
    // Only notes that begin together count. The tap on column 0 is refused because of the bass
    // note there, but the one on column 2 is taken, although that note still sounds.
    hands.TapCell(0, 5), hands.TapCell(2, 5);
    EXPECT_EQ(Shown(), (Notes{{0, 4, 8}, {2, 5, 2}}));
    hands.BackToList();

    hands.EditTrack(2);
    // Drums have no limit of three, so all four rows are taken.
    for (const int row : {0, 1, 2, 3}) hands.TapCell(0, row);
    EXPECT_EQ(Shown().size(), 4u);
    hands.Tap("Wipe Button");
    hands.Tap("Wipe Question/Pop-up/Window/Buttons/Yes Button");
    EXPECT_THAT(Model().GetTrack(3)->Notes(), IsEmpty());
    EXPECT_EQ(Model().GetTrack(2)->Notes().size(), 2u);
}

TEST_F(ComposerTest, ADragMovesOrStretchesANoteAsFarAsThereIsRoom) {
    Open(SongOf(1, {{Piano, {{0, 10, 4}, {12, 10, 4}}}}));
    hands.EditTrack(0);
    struct Case {
        Vector2 from, to;
        Notes notes;
    };
    // The cases build on each other, as each starts from the notes the one before left. In the
    // fifth, a drag by five columns goes to the beat at 4. In the last, the note of length 8 moves
    // to 12 and would end at 20, so it is cut to 4 at the end of the bar.
    const Case cases[] = {
        {{3, 10}, {6, 11}, {{0, 10, 7}, {12, 10, 4}}},    // its end stretches it, in any row
        {{6, 10}, {14, 10}, {{0, 10, 12}, {12, 10, 4}}},  // up to the next
        {{11, 10}, {0, 10}, {{0, 10, 4}, {12, 10, 4}}},   // and never below a quarter
        {{1, 10}, {13, 10}, {{0, 10, 4}, {12, 10, 4}}},   // onto another: back
        {{1, 10}, {6, 12}, {{4, 12, 4}, {12, 10, 4}}},   {{7, 12}, {11, 12}, {{4, 12, 8}, {12, 10, 4}}},
        {{5, 12}, {13, 13}, {{12, 10, 4}, {12, 13, 4}}},  // cut at the song's end
    };
    for (const auto& [from, to, notes] : cases) {
        hands.Drag(from, to);
        EXPECT_EQ(Shown(), notes) << "from " << from.x << " to " << to.x;
        // The editor's notes and the song's must agree after every drag, also after one that was
        // refused.
        EXPECT_EQ(Model().GetTrack(1)->Notes(), notes);
    }
    EXPECT_FALSE(hands.List().IsSongSaved());
}

TEST_F(ComposerTest, ASixteenthIsLargeEnoughForAFingerAtEveryShape) {
    for (const auto [width, height] : {ScreenShapes[0], ScreenShapes[2]}) {
        player.SetScreen(width, height);
        player.RestartGame();
        // Step 240 is the start of bar 16. The note lies far off in both directions, so the editor
        // cannot simply open on a view of every note.
        const GridNote farAway{240, 25, 4};
        Open(SongOf(16, {{Piano, {{0, 10, 4}, farAway}}}));
        hands.EditTrack(0);
        EXPECT_GT(hands.View().Size(), hands.View().defaultSize);
        hands.Tap("Sixteenths", 0);
        EXPECT_GE(std::min(hands.View().Cell().x, hands.View().Cell().y), 72);
        // The last tap meets the sixteenth set by the first and removes it, without touching its
        // neighbour at step 6.
        hands.TapCell(5, 11), hands.TapCell(6, 11), hands.TapCell(7, 12), hands.TapCell(5, 11);
        EXPECT_EQ(Shown(), (Notes{{0, 10, 4}, {6, 11, 1}, {7, 12, 1}, farAway}));

        hands.Tap("Quarters", 0);
        // The middle of the note at step 7, moved 22 pixels to the right. A finger that misses a
        // small note by so little still means that note, so it is removed and no quarter appears
        // at 8.
        player.TapAt(hands.PixelOf(7.5f, 12.5f) + Vector2{22, 0});  // 44 of 1080 beside it, in the next beat
        EXPECT_EQ(Shown(), (Notes{{0, 10, 4}, {6, 11, 1}, farAway}));
    }
}

TEST_F(ComposerTest, TheViewIsSwipedPinchedAndWheeledWithoutANoteBeingSet) {
    Open(SongOf(16, {{Piano, {{0, 10, 4}}}}));
    hands.EditTrack(0);
    const GridView& view = hands.View();
    const Vector2 middle = Screen::Size() / 2;
    // Lifting the finger does not stop the view. It glides on for more than four columns and comes
    // to rest on a whole row.
    player.Swipe(middle, middle + Vector2{-200, 60}, 6);
    const float letGo = view.Corner().x;
    player.Wait(2);
    EXPECT_GT(view.Corner().x, letGo + 4);
    EXPECT_EQ(view.Corner().y, 10);

    // The fingers begin 100 pixels apart and end 200 apart. Both are down before either moves, so
    // this is a pinch and not a swipe.
    player.Press(middle - Vector2{50, 0}, 0), player.Press(middle + Vector2{50, 0}, 1);
    player.MoveTogether({{0, middle - Vector2{100, 0}}, {1, middle + Vector2{100, 0}}}, 5);
    player.Lift(0), player.Lift(1);
    EXPECT_NEAR(view.Size(), 2.5f, 0.01f);
    player.TurnWheel(middle, -2);
    EXPECT_GT(view.Size(), 3);
    for (int tap = 0; tap < 12; ++tap) hands.Tap("Zoom Out Button", 0.1f);
    player.Wait(1);
    // 16 bars are 256 steps. However often one zooms out, the view goes no further than the whole
    // song.
    EXPECT_NEAR(view.ToPlace(view.area).x, 256, 0.1f);
    EXPECT_EQ(Shown(), (Notes{{0, 10, 4}}));
    EXPECT_TRUE(hands.List().IsSongSaved());
}

TEST_F(ComposerTest, TheViewFollowsThePlayheadWhichAFingerMoves) {
    Open(SongOf(8, {{Piano, {{0, 10, 4}}}}));
    const PlayClock& clock = *SequencerPlayProgress::Instance();
    // The tap lands in the middle of the ruler: 8 bars are 128 steps, so the playhead goes to 64.
    hands.Tap("Main Bar/Ruler", 0.1f);
    EXPECT_NEAR(clock.CurrentGridSlotValue(), 64, 0.1);

    hands.EditTrack(0);
    hands.Tap("Play Button", 0.1f);
    player.Press(player.PixelOf("Editor Bar/Ruler"));
    player.Move({Screen::Size().x, 0}, 0, 3);
    const double held = clock.CurrentGridSlotValue();
    // The song is playing, but a finger on the ruler holds the playhead until it is lifted.
    player.Wait(0.3f);
    EXPECT_EQ(clock.CurrentGridSlotValue(), held);
    player.Lift();
    player.Wait(1);
    // One second at tempo 120 is 8 sixteenths.
    EXPECT_NEAR(clock.CurrentGridSlotValue(), held + 8, 0.5);
    // While it plays, the view keeps the playhead in its middle. Stop takes it back to the start
    // of the song.
    EXPECT_NEAR(hands.View().ToPlace(hands.View().area / 2).x, clock.CurrentGridSlotValue(), 0.1);
    hands.Tap("Stop Button", 0.1f);
    EXPECT_EQ(hands.View().Corner().x, 0);
}

TEST_F(ComposerTest, AChromaticSongMarksOneScaleAndIsSavedAsBeingInIt) {
    SequencerSong song = SongOf(1, {{Piano, {{0, 24, 4}}}});
    song.songMainData.SetScale(ScaleType::Chromatic, Note::C1);
    GoToHub();
    SaveManager::Instance()->SaveNoteFaceType(ENoteFaceType::NoteLetter);
    Open(song);
    hands.EditTrack(0);
    EXPECT_FALSE(player.Find("Editor/Pentatonic").IsActive());
    // The later choice replaces the earlier one. Minor on C has D sharp and not E, while major has
    // E, so the two notes checked below tell them apart.
    hands.Tap("Editor/Major", 0), hands.Tap("Editor/Minor", 0);
    const auto isMarked = [&](Note note) {
        return hands.Editor().grid->IsRowHighlighted(InstrumentManager::Instance()->GetNoteGridY(Piano, note));
    };
    EXPECT_TRUE(isMarked(Note::D4_Sharp) && !isMarked(Note::E4));
    hands.TapCell(4, 27);
    ExpectSoundAtEveryShape(player, "track_editor_chromatic");
    hands.BackToList();
    hands.Tap("Save Button");
    hands.Tap("Replace Button");
    // The song stays chromatic to play, but its entry in the library names the scale that was
    // marked.
    EXPECT_EQ(Library().GetMySongDataWithName("Tune")->songInfoScaleType, "Minor");
}

TEST_F(ComposerTest, PlayBeginsAnewWhereThePlayheadWasPulledToTheEnd) {
    Open(SongOf(2, {{Piano, {{0, 10, 4}}}}));
    const PlayClock& clock = *SequencerPlayProgress::Instance();
    hands.Tap("Loop Button", 0);
    const Vector2 ruler = player.PixelOf("Main Bar/Ruler");
    // Pulls the playhead to the right edge, the end of the song. With the loop off nothing is left
    // to play from there, so Play starts from 0 and reaches step 4 after half a second.
    player.Swipe(ruler, {Screen::Size().x, ruler.y}, 3);
    hands.Tap("Play Button", 0.5f);
    EXPECT_TRUE(clock.IsPlaying());
    EXPECT_NEAR(clock.CurrentGridSlotValue(), 4, 0.3);
}

TEST_F(ComposerTest, AnEighthIsMovedWhereverItIsTakenAndWhatIsRefusedIsShown) {
    Open(SongOf(1, {{Piano, {{0, 10, 2}, {8, 8, 4}, {8, 10, 4}, {8, 12, 4}}}}));
    hands.EditTrack(0);
    hands.Tap("Eighths", 0);
    const GridNote last{8, 8, 4};
    // On a quarter this end would stretch the note. An eighth is too short to have an end of its
    // own, so it moves by the two columns of the drag.
    hands.Drag({1, 10}, {3, 10});  // by its right half
    EXPECT_EQ(Shown()[0], (GridNote{2, 10, 2}));

    const size_t count = SoundLog::All().size();
    const ::Picture before = player.Look();
    // Three notes already begin at step 8, so a fourth is refused. The player must notice it:
    // something sounds and the picture changes, while the notes stay as they were.
    hands.TapCell(8, 14);
    player.Frames(4);
    EXPECT_EQ(Shown().size(), 4u);
    EXPECT_EQ(Shown()[1], last);
    EXPECT_GT(SoundLog::All().size(), count);
    EXPECT_GT(Difference(player.Look(), before), 0.3f);
    player.Picture("track_editor_refusal");
}

TEST_F(ComposerTest, TheTempoSliderStaysWhileItIsUsedAndTheTapThatClosesItEditsNothing) {
    Open(SongOf(1, {{Piano, {{0, 10, 4}}}}));
    hands.EditTrack(0);
    hands.Tap("Loop Button", 0);
    hands.Tap("Play Button", 0);
    hands.Tap("Tempo Button", 0.5f);
    player.Press(player.PixelOf("Tempo Panel/Tempo"));
    // Longer than the panel stays open when left alone, and longer than the one bar of 2 s, so the
    // song stops while the slider is still held.
    player.Wait(5);
    EXPECT_TRUE(SequencerPlayProgress::Instance()->IsStopped());
    EXPECT_TRUE(player.Find("Tempo Panel").IsActive());
    player.Lift();
    // The first tap outside is used up by closing the panel. The same tap a moment later sets the
    // note.
    hands.TapCell(8, 11);
    EXPECT_FALSE(player.Find("Tempo Panel").IsActive());
    EXPECT_EQ(Shown().size(), 1u);
    player.Wait(0.5f);
    hands.TapCell(8, 11);
    EXPECT_EQ(Shown().size(), 2u);
}

TEST_F(ComposerTest, TheEditorTakesUpANewSizeOfTheWindow) {
    const auto open = [&](int width) {
        player.SetScreen(width, 720);
        Open(SongOf(4, {{Piano, {{0, 10, 4}}}}));
        hands.EditTrack(0);
    };
    const auto zoomOut = [&] {
        for (int tap = 0; tap < 12; ++tap) hands.Tap("Zoom Out Button", 0.1f);
    };
    // Opened wide and then made narrow: the end of the song, step 64, must still come into view by
    // swiping. An editor that kept the old width would stop too early.
    open(1600);
    player.SetScreen(960, 720);
    zoomOut();
    const Vector2 middle = Screen::Size() / 2;
    for (int swipe = 0; swipe < 12; ++swipe) player.Swipe(middle + Vector2{200, 0}, middle - Vector2{200, 0}), player.Wait(0.5f);
    EXPECT_LE(hands.PixelOf(64, 0).x, Screen::Width());
    player.Quit();

    // The other way round: in the wider window there is room to the right of the song's end. A tap
    // halfway between the end and the edge must not set a note.
    open(960);
    zoomOut();
    player.Wait(1);
    player.SetScreen(1600, 720);
    player.Wait(0.3f);
    player.TapAt({(hands.PixelOf(64, 0).x + Screen::Width()) / 2, 100});
    EXPECT_EQ(Shown().size(), 1u);
}

TEST_F(ComposerTest, TheRowsAreAsHighOnEveryPhoneOfOneShape) {
    std::vector<float> heights;  // in pixels
    for (const int width : {2340, 2400}) {
        player.SetScreen(width, 1080);
        Open(SongOf(4, {{Piano, {{0, 10, 4}}}}));
        hands.EditTrack(0);
        // The height of one row, measured as the distance between two neighbouring ones.
        heights.push_back(hands.PixelOf(0, 8).y - hands.PixelOf(0, 7).y);
        player.Quit();
    }
    EXPECT_NEAR(heights[0], heights[1], 5);
}

TEST_F(ComposerTest, DrumNotesBearTheirDrumWhereOthersBearLetters) {
    GoToHub();
    SaveManager::Instance()->SaveNoteFaceType(ENoteFaceType::NoteLetter);
    Notes beat;
    // Seven rows, one beat apart, with quarters on the even rows and eighths on the odd ones, so
    // that both widths are seen with a drum on them.
    for (int row = 0; row < 7; ++row) beat.push_back({row * 4, row, row % 2 ? 2 : 4});
    Open(SongOf(2, {{Drums, beat}}));
    hands.EditTrack(0);
    ExpectSoundAtEveryShape(player, "track_editor_drum_letters");
}
