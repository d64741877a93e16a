// A song's way through the composer into the save, and back.

#include <random>

#include "engine/device/screen.h"
#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "game/composer/pop_ups/sequencer_settings_pop_up.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/economy/instruments/instrument_selection.h"
#include "game/library/songs/sequencer_import_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/ui/styles/paper_button.h"
#include "tests/composer/composer_test.h"
#include "tests/driver/effect_watch.h"
#include "tests/driver/published_songs.h"
#include "tests/driver/screen_check.h"

using testing::ElementsAre;
using testing::UnorderedElementsAreArray;

namespace {
constexpr const char* CloseSettings = "Song Settings/Pop-up/Window/Close Button";
// Reversing the song and removing a track both ask through this button. The exit and reset
// questions have paths of their own.
constexpr const char* Confirm = "Confirmation Canvas/Pop-up/Window/Buttons/Yes Button";
}  // namespace

// Every value that is compared after the restart comes from what the taps made, so a step that
// goes missing anywhere between the grid, the settings, the pop-up and the stored file shows up in
// one of the comparisons at the end.
TEST_F(ComposerTest, ASongIsMadeByFingersSavedAndTheSameAfterARestart) {
    GoToHub();
    InstrumentManager::Instance()->ReceiveAllInstruments();
    hands.Enter();
    hands.EditTrack(0);
    // The rows are counted from the corner of the visible part, so the taps land on the screen
    // wherever the grid is scrolled to.
    const int row = int(hands.View().Corner().y);
    hands.TapCell(0, row), hands.TapCell(4, row + 2), hands.TapCell(8, row + 4);
    // The note at step 8 covers steps 8 to 11. Pulling its last step from 11 to 15 makes it 15 - 8
    // + 1 = 8 steps long, which is checked after the restart.
    hands.Drag({11, float(row + 4)}, {15, float(row + 4)});
    hands.BackToList();
    hands.Tap("Add Track");
    hands.Tap("Guitars Card");
    hands.Tap("Instrument Card_Acoustic guitar");
    // A new song has two tracks already, so the added guitar is the third and has index 2.
    hands.EditTrack(2);
    hands.TapCell(4, int(hands.View().Corner().y) + 1);
    hands.BackToList();
    hands.Tap("Song Settings Button");
    hands.Tap("Bars/Minus", 0), hands.Tap("Beats/Plus", 0), hands.Tap("Key/Plus", 0), hands.Tap("Key/Plus", 0),
        hands.Tap("Scale/Plus", 0);
    hands.Tap(CloseSettings, 1);
    hands.Tap("Exit Button");
    hands.Tap("Exit Question/Pop-up/Window/Buttons/Yes Button", 1);
    EXPECT_EQ(player.Find<InputField>("Save Song/Pop-up/Window/Song Name").GetText(), "My Song 01");
    // Quotes, braces and a character beyond the basic plane would break a store that doesn't
    // escape names. The two spaces typed behind it must be gone from the stored name.
    const std::string name = "\"Hi\" }..{ 🎵";
    player.Type("Save Song/Pop-up/Window/Song Name", name + "  ");
    // The song is copied before it is saved, because the engine that holds the model is stopped
    // before the comparison.
    const SequencerSong made = Model().Song();
    const EffectWatch watch;
    hands.Tap("New Button");
    EXPECT_THAT(watch.Heard(), testing::Contains("sounds/soundUnlock"));
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);

    player.StopEngine();
    GoToHub();
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre(name));
    hands.Enter();
    EXPECT_EQ(Model().Song(), made);
    EXPECT_EQ(made.songMainData, (SequencerMainData{2, 3, 120, false, ETimeSignature::ThreeByFour, NoteScale::MaxCount,
                                                    ScaleType::Minor, Note::D1}));
    // Rows are steps of the scale, not fixed pitches. The rows were two apart, so with the key
    // moved up to D and the scale set to minor they sound as D, F and A.
    std::vector<Note> tune;
    for (const GridNote& note : made.songTracksData[0].Notes()) {
        tune.push_back(InstrumentManager::Instance()->GetNote(made.songTracksData[0].instrumentName, note.gridY));
    }
    EXPECT_THAT(tune, ElementsAre(Note::D4, Note::F4, Note::A4));
    EXPECT_EQ(made.songTracksData[0].Notes().back().length, 8);
    EXPECT_EQ(made.songTracksData[2].Notes().size(), 1u);
}

// Six rounds of random edits, each ended in one of three ways: rounds 0 and 3 pause and quit, 1
// and 4 pause and are killed, 2 and 5 are killed without a pause. After each, the next start must
// show the same notes, while the stored song is untouched.
TEST_F(ComposerTest, WhatLiesOnTheDeskOutlivesClosingAndKillsAndTheStoredSongStaysAsItWas) {
    // The fixed seed gives the same taps in each run, so a failure can be repeated.
    std::mt19937 random(13);
    const auto somewhere = [&] {
        // Points lie between 15% and 94% of the width and between 1% and 40% of the height.
        return Screen::Size() * Vector2{0.15f + float(random() % 80) / 100, float(random() % 40 + 1) / 100};
    };
    const SequencerSong stored = SongOf(2, {{Piano, {{0, 10, 4}}}});
    Open(stored);
    Notes onDesk = Model().GetTrack(1)->Notes();
    for (int round = 0; round < 6; ++round) {
        hands.EditTrack(0);
        EXPECT_EQ(Shown(), onDesk) << round;
        // In odd rounds the edits are made while the song plays.
        if (round % 2) hands.Tap("Play Button", 0);
        for (int edit = 0; edit < 25; ++edit) {
            const Vector2 from = somewhere();
            // About two of three gestures are taps, the others swipes that may draw, move or
            // stretch notes.
            if (random() % 3) {
                player.TapAt(from);
            } else {
                player.Swipe(from, somewhere(), 3);
            }
        }
        hands.Tap("Stop Button", 0);
        hands.TapCell(int(hands.View().Corner().x) + 4, int(hands.View().Corner().y) + 6);
        const size_t count = Shown().size();
        // The highest note is moved one row down, and the finger stays on it. The maximum needs at
        // least one visible note.
        const GridNote top = std::ranges::max(Shown(), {}, &GridNote::gridY);
        hands.Hold({float(top.gridX), float(top.gridY)}, {float(top.gridX), float(top.gridY - 1)});
        if (round % 3 == 2) player.Lift(), player.Wait(2.1f);  // a kill without a word finds the desk of two seconds ago
        // Here the finger is still down when the game is paused, so a half-finished move has to be
        // put away as well.
        if (round % 3 != 2) player.Pause();
        onDesk = Shown();
        // A note in the middle of a move must be neither lost nor stored twice.
        EXPECT_EQ(onDesk.size(), count);
        round % 3 == 0 ? player.Quit() : player.StopEngine();
        GoToHub();
        // The edits of all rounds stay one song beside the stored one. A new entry for each start
        // would give "Tune 02" and so on.
        ASSERT_THAT(Library().GetMySongNames(), ElementsAre("Tune", "Tune 01"));
        EXPECT_EQ(Library().UserSongs()[0].WholeSong(), stored);
        hands.Enter();
    }
    // Leaving without saving removes "Tune 01", and the next visit opens the stored song again.
    LeaveWithoutSaving();
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Tune"));
    hands.Enter();
    EXPECT_EQ(Model().Song(), stored);
}

// The song has an instrument that doesn't exist here, a note far above the other rows and more
// tracks than the list shows. None of them may get lost when a visible note is added and the song
// is saved.
TEST_F(ComposerTest, WhatThisBuildCannotPlayOrShowComesThroughOpeningEditingAndSaving) {
    SequencerSong song = SongOf(1, {{"Harp_Of_Tomorrow", {{2, 40, 2}}}, {Piano, {{0, 10, 4}, {4, 100, 4}}}});
    // The counter is raised before it is used, so the drums get the track numbers 3 to 10 behind
    // the harp and the piano.
    for (int more = 0; more < 8; ++more)
        song.songTracksData.emplace_back(Drums, ++song.songMainData.activeTracks, 0.5f).AddNote({more, 0, 1});
    Open(song);
    EXPECT_EQ(hands.List().ActiveTracks().size(), 8u);
    EXPECT_FALSE(hands.List().addTrackPanel->IsActive());
    // The first row of the list is the piano, the second track of the song: the unknown harp has
    // no row. That's why the expected change below is made to index 1.
    hands.EditTrack(0);
    hands.TapCell(8, 11);
    player.Quit();

    GoToHub();
    hands.Enter();
    hands.Tap("Save Button");
    hands.Tap("Replace Button");
    song.songTracksData[1].SetNotes({{0, 10, 4}, {8, 11, 4}, {4, 100, 4}});
    EXPECT_EQ(Library().GetMySongDataWithName("Tune")->WholeSong(), song);
    // The entry itself has nine tracks and WholeSong gives ten, so code that reads only
    // songTracksData misses one.
    EXPECT_EQ(Library().GetMySongDataWithName("Tune")->songTracksData.size(), 9u);
}

TEST_F(ComposerTest, TracksAreReversedGivenOtherInstrumentsAndRemovedButNeverTheLast) {
    const Notes tune{{0, 4, 4}, {8, 4, 4}, {8, 6, 4}};
    GoToHub();
    InstrumentManager::Instance()->ReceiveAllInstruments();
    Open(SongOf(4, {{Piano, tune}, {Bass, {{0, 4, 4}, {2, 5, 2}}}}));
    hands.Tap("Reverse Button");
    hands.Tap(Confirm);
    // Four bars have 64 steps, and a reversed note begins at 64 - start - length: 64 - 0 - 4 = 60
    // and 64 - 8 - 4 = 52.
    EXPECT_EQ(Model().GetTrack(1)->Notes(), (Notes{{52, 4, 4}, {52, 6, 4}, {60, 4, 4}}));
    // Both notes would begin at 60, as 64 - 0 - 4 and 64 - 2 - 2 are equal. The one in row 4
    // begins a step later and is a step shorter, so it still ends at 64.
    EXPECT_EQ(Model().GetTrack(2)->Notes(), (Notes{{60, 5, 2}, {61, 4, 3}}));  // a bass begins one note at a time
    // This button turns round a single track, so a second reversal has to give back exactly the
    // first tune.
    hands.TapInRow(0, "Mixer Button");
    hands.TapInRow(0, "Slot/Mixer/Backwards Button");
    EXPECT_EQ(Model().GetTrack(1)->Notes(), tune);

    hands.TapInRow(0, "Mixer Button");
    hands.TapInRow(0, "Slot/Mixer/Instrument Button");
    hands.Tap("Bass Card");
    // The choice is made directly instead of by a tap on a card. The notes are moved to the new
    // instrument over several frames, hence the wait before they are read.
    InstrumentSelection::Instance()->OnSelectInstrument(Bass);
    player.Wait(0.5f);
    EXPECT_THAT(Model().GetTrackInstrumentNames(), ElementsAre(Bass, Bass));
    EXPECT_EQ(Model().GetTrack(1)->Notes(), (Notes{{0, 4, 4}}));

    hands.TapInRow(0, "Mixer Button");
    hands.TapInRow(0, "Slot/Mixer/Remove Button");
    hands.Tap(Confirm);
    ASSERT_EQ(hands.List().ActiveTracks().size(), 1u);
    // Two notes show that the right track is gone: the removed one had a single note left. The
    // remaining track has moved up from number 2 to number 1.
    EXPECT_EQ(Model().GetTrack(1)->Notes().size(), 2u);
    EXPECT_FALSE(hands.List().ActiveTracks()[0]->buttonRemoveTrack->IsActive());
}

// The model keeps notes that lie behind the end, and only saving leaves them out. The note at step
// 48 begins the fourth bar of a song with 16 steps in a bar.
TEST_F(ComposerTest, NotesBeyondAShortenedSongComeBackWithItsLengthButAreNotSaved) {
    Open(SongOf(4, {{Piano, {{0, 10, 4}, {48, 10, 4}}}}));
    hands.Tap("Song Settings Button");
    hands.Tap("Bars/Minus", 0);
    // The pause falls into the time when the song is short, so putting it away mustn't cut the
    // hidden note off either.
    player.Pause(), player.Resume();
    // With three beats a bar has 12 steps, so four bars end at 4 * 12 = 48. The length in bars is
    // back, but the note at step 48 is still just outside.
    hands.Tap("Bars/Plus", 0), hands.Tap("Beats/Plus", 0);
    hands.Tap(CloseSettings);
    EXPECT_EQ(Model().GetTrack(1)->Notes().size(), 2u);
    hands.Tap("Save Button");
    hands.Tap("Replace Button");
    EXPECT_EQ(Library().GetMySongDataWithName("Tune")->songTracksData[0].Notes(), (Notes{{0, 10, 4}}));
    EXPECT_EQ(Library().GetMySongDataWithName("Tune")->songMainData.songLengthBars, 4);
    hands.Tap("Song Settings Button");
    hands.Tap("Beats/Plus", 0);
    hands.Tap(CloseSettings);
    // Saving has cut the stored song only: the song on the desk still has its second note.
    EXPECT_EQ(Model().GetTrack(1)->Notes().size(), 2u);
}

// Each change of scale, key, length or instrument may drop notes, but going back to the first
// settings must bring all of them back, as long as nothing was written in between.
TEST_F(ComposerTest, TryingScalesKeysLengthsAndInstrumentsCostsNoNotes) {
    const auto change = [&](std::initializer_list<const char*> steppers) {
        hands.Tap("Song Settings Button");
        for (const char* stepper : steppers) hands.Tap(stepper, 0);
        hands.Tap(CloseSettings, 1);
    };
    const auto give = [&](const char* category, const char* instrument) {
        hands.TapInRow(0, "Mixer Button");
        hands.TapInRow(0, "Slot/Mixer/Instrument Button");
        hands.Tap(category);
        InstrumentSelection::Instance()->OnSelectInstrument(instrument);
        player.Wait(0.5f);
    };
    const SequencerSong written =
        SongOf(4, {{Piano, {{0, 17, 4}, {0, 19, 4}, {4, 20, 4}, {8, 0, 4}, {60, 20, 4}}}, {Bass, {{0, 6, 4}, {4, 3, 4}}}});
    GoToHub();
    InstrumentManager::Instance()->ReceiveAllInstruments();
    Open(written);
    change({"Scale/Plus", "Scale/Plus", "Bars/Minus"});  // to a pentatonic, which has no F and no B
    // Fewer than four of the five notes means that at least two are gone. Without such a loss the
    // way back would prove nothing.
    EXPECT_LT(Model().GetTrack(1)->Notes().size(), 4u);
    give("Bass Card", Bass);
    change({"Key/Minus"});
    EXPECT_LT(Model().GetTrack(1)->Notes().size(), 3u);
    // The way back takes the changes in another order than the way there, so the notes can't
    // depend on undoing them one by one.
    change({"Key/Plus", "Scale/Minus", "Scale/Minus", "Bars/Plus"});
    give("Keys Card", Piano);
    // The tracks are compared first, so that a failure tells which one has lost notes.
    for (const int track : {0, 1}) EXPECT_EQ(Model().Tracks()[track]->Notes(), written.songTracksData[track].Notes());
    EXPECT_EQ(Model().Song(), written);

    // What was written meanwhile stays, and what was dropped before it stays away.
    change({"Scale/Plus", "Scale/Plus"});
    // The edit is made in the second track only. It still makes the present notes of the whole
    // song the ones that count, so the first track doesn't get its dropped notes back.
    hands.EditTrack(1);
    hands.TapCell(32, int(hands.View().Corner().y) + 1);
    hands.BackToList();
    change({"Scale/Minus", "Scale/Minus"});
    EXPECT_EQ(Model().GetTrack(2)->Notes().back().gridX, 32);
    EXPECT_LT(Model().GetTrack(1)->Notes().size(), 5u);
}

// Sixteen bars are the longest choice, so one more step leads to the shortest, and one back to
// sixteen. The last note ends with the song: 252 + 4 = 16 * 16.
TEST_F(ComposerTest, GoingRoundTheLengthsCostsNoNotes) {
    const SequencerSong song = SongOf(16, {{Piano, {{0, 10, 4}, {252, 10, 4}}}});
    Open(song);
    hands.Tap("Song Settings Button");
    player.Tap("Bars/Plus");
    EXPECT_EQ(Model().SongLength(), Model().settingsOptionSongLength.front());
    player.Tap("Bars/Minus");
    hands.Tap(CloseSettings);
    EXPECT_EQ(Model().Song(), song);

    player.Quit();
    GoToHub();
    // Asking for a new song is the moment when edits on the desk would be put into the library. As
    // the song is the same as before, no "Tune 01" may appear.
    Model().isEmptySong = true;
    player.GoTo(ESceneType::Sequencer);
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Tune")) << "nothing has changed";
}

// Unlike saving, putting a song away keeps the notes behind its end, even through a kill.
TEST_F(ComposerTest, AShortenedSongThatIsPutAwayAndKilledKeepsItsNotes) {
    Open(SongOf(16, {{Piano, {{0, 10, 4}, {252, 10, 4}}}}));
    for (const bool isNamed : {true, false}) {
        // In the second round the song it was made from is gone, and "Tune 01" has to keep the
        // hidden note on its own.
        if (!isNamed) Library().RemoveMySong("Tune");
        hands.Tap("Song Settings Button");
        hands.Tap("Bars/Plus", 0);
        hands.Tap(CloseSettings, 1);
        player.Pause();
        const std::string id = Library().GetMySongId("Tune 01");
        // Pausing twice without an edit must leave the same entry, not replace it with an equal
        // one under a new id.
        player.Resume(), player.Pause();
        EXPECT_EQ(Library().GetMySongId("Tune 01"), id) << "or another device that goes on with it has two";
        player.StopEngine();
        GoToHub();
        hands.Enter();
        EXPECT_EQ(Model().GetTrack(1)->Notes().size(), 2u) << isNamed;
    }
}

// While the notes are moved to another instrument, the model is between two states. A pause at
// that moment must store the scale that the player chose.
TEST_F(ComposerTest, AKillAfterAnotherInstrumentWasChosenLeavesTheScaleOnTheDesk) {
    Open(SongOf(2, {{Piano, {{0, 17, 4}}}}));
    hands.Tap("Song Settings Button");
    hands.Tap("Scale/Plus", 0);
    hands.Tap(CloseSettings, 1);
    const ScaleType chosen = Model().ScaleType();
    InstrumentManager::Instance()->ReceiveAllInstruments();
    hands.TapInRow(0, "Mixer Button");
    hands.TapInRow(0, "Slot/Mixer/Instrument Button");
    hands.Tap("Bass Card");
    InstrumentSelection::Instance()->OnSelectInstrument(Bass);
    // The pause has to come during the move. If it came after it, the test would pass without
    // testing anything.
    ASSERT_TRUE(player.WaitUntil([] { return Model().IsTransposingTracks(); }));
    player.Pause(), player.Resume();
    player.Wait(2.1f);
    player.StopEngine();
    GoToHub();
    hands.Enter();
    EXPECT_EQ(Model().ScaleType(), chosen);
}

TEST_F(ComposerTest, AKillWhileTheSettingsAreOpenLeavesThemOnTheDesk) {
    Open(SongOf(4, {{Piano, {{0, 10, 4}, {48, 10, 4}}}}));
    // The second round goes on with the settings of the first, so a key and a length are tried
    // both alone and together.
    for (const char* stepper : {"Key/Plus", "Bars/Minus"}) {
        hands.Tap("Song Settings Button");
        hands.Tap(stepper, 0);
        player.Pause(), player.Resume();
        hands.Tap(CloseSettings, 1);
        player.Pause();
        // This is a copy, as the model's own settings don't outlive the engine.
        const SequencerMainData settings = *Model().MainData();
        player.StopEngine();
        GoToHub();
        hands.Enter();
        EXPECT_EQ(*Model().MainData(), settings) << stepper;
        // The changed settings must count as unsaved after the restart too, or the composer would
        // let them go without asking.
        EXPECT_FALSE(hands.List().IsSongSaved());
    }
}

// When another song takes the desk, the edits that lie there become a song in the library. This is
// done once for a stored song and once for an imported one.
TEST_F(ComposerTest, UnsavedEditsMakeRoomForAnotherSongAsSongsOfTheirOwn) {
    const SequencerSong song = SongOf(1, {{Piano, {{0, 10, 4}}}});
    const auto editAndClose = [&] {
        hands.EditTrack(0);
        // Each edit is put away on its own. The second has to renew the entry of the first, which
        // is why one song with three notes is expected and not two.
        for (const int step : {4, 8}) hands.TapCell(step, 11), player.Pause(), player.Resume();
        player.Quit();
        GoToHub();
    };
    Open(song);
    ListPublishedSong(Library().GetMySongId("Tune"), "Tune", song);
    editAndClose();
    // The import takes the place of the edited "Tune" on the desk, whose edits must be in the
    // library by then.
    Model().ImportPracticeData(song);
    player.GoTo(ESceneType::Sequencer);
    player.Wait(1);
    editAndClose();
    SaveManager::Instance()->SetMySequencerSong("Tune");
    hands.Enter();
    EXPECT_EQ(Model().Song(), song);

    ASSERT_THAT(Library().GetMySongNames(), ElementsAre("Tune", "Tune 01", "Practice"));
    EXPECT_EQ(SequencerSong(Library().UserSongs()[0]), song);
    for (const int copy : {1, 2}) EXPECT_EQ(Library().UserSongs()[copy].songTracksData.at(0).Notes().size(), 3u);
}

// Changes to "Tune" are kept as "Tune 01" until they are saved or dropped. The four parts below
// end this state in different ways: by a save under the second name, by replacing the first, by a
// new name from elsewhere, and by the loss of the first song.
TEST_F(ComposerTest, ChangesToASavedSongAreOneSongBesideItUntilTheChildDecides) {
    const SequencerSong song = SongOf(1, {{Piano, {{0, 10, 4}}}});
    const auto change = [&] {
        Open(song);
        hands.EditTrack(0);
        for (const int step : {4, 8}) hands.TapCell(step, 11), player.Pause(), player.Resume();
        GoToHub();  // as a reconnection does
        EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Tune", "Tune 01"));
    };
    // Both names lead to the changed notes: choosing the stored song opens its unsaved changes,
    // not the song without them.
    const auto comeBackTo = [&](const char* name) {
        SaveManager::Instance()->SetMySequencerSong(name);
        hands.Enter();
        EXPECT_EQ(Model().GetTrack(1)->Notes().size(), 3u);
        EXPECT_FALSE(hands.List().IsSongSaved());
    };
    const auto notesOf = [&](const char* name) {
        return Library().GetMySongDataWithName(name)->songTracksData.at(0).Notes().size();
    };
    const auto save = [&](const char* name, const char* button) {
        hands.Tap("Exit Button");
        hands.Tap("Exit Question/Pop-up/Window/Buttons/Yes Button", 1);
        // The suggestion is the name of the song that was changed, even if the changes were opened
        // as "Tune 01".
        EXPECT_EQ(player.Find<InputField>("Save Song/Pop-up/Window/Song Name").GetText(), "Tune");
        player.Type("Save Song/Pop-up/Window/Song Name", name);
        hands.Tap(button);
        player.WaitForScreen();
    };
    change();
    comeBackTo("Tune");
    // The name is taken only by the changes themselves, so it's free for them. The entry becomes a
    // song of its own, and "Tune" keeps its one note.
    save("Tune 01", "New Button");
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Tune", "Tune 01"));
    EXPECT_EQ(notesOf("Tune"), 1u);
    Library().RemoveMySong("Tune 01");

    change();
    comeBackTo("Tune 01");
    // Replacing the first song also removes the entry of the changes, so one song with three notes
    // is left.
    save("Tune", "Replace Button");
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Tune"));
    EXPECT_EQ(notesOf("Tune"), 3u);
    Library().RemoveMySong("Tune");

    change();
    Library().RenameMySong("Tune 01", "Air");
    hands.Enter();
    EXPECT_TRUE(hands.List().IsSongSaved()) << "it has a name of its own";
    GoToHub();
    Library().RemoveMySong("Air");

    change();
    Library().RemoveMySong("Tune");
    hands.Enter();
    hands.Tap("Exit Button");
    // The scene ends without a question. There is no other song to go back to, so leaving mustn't
    // drop this one.
    player.WaitForScreen();
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Tune 01")) << "all that is left of it";
}

// Leaving without saving normally removes the entry of the changes. It must stay once it is no
// longer marked as made from another song.
TEST_F(ComposerTest, ASongThatWasChosenOnAnotherDeviceStaysWhenThisOneDropsTheChangesThatItBeganAs) {
    Open(SongOf(1, {{Piano, {{0, 10, 4}}}}));
    hands.EditTrack(0);
    hands.TapCell(4, 11), player.Pause(), player.Resume();
    // This stands for the other device: without madeFrom the entry is a song in its own right.
    Library().GetMySongDataWithName("Tune 01")->madeFrom.clear();
    Library().SaveMySongs();
    hands.TapCell(8, 11), player.Pause(), player.Resume();
    hands.BackToList();
    LeaveWithoutSaving();
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Tune", "Tune 01"));
    hands.Enter();
    EXPECT_EQ(hands.List().StoredName(), "Tune");
}

TEST_F(ComposerTest, AVersionThatAnotherDeviceHasNamedStaysWhenANewerOneIsPutAway) {
    Open(SongOf(1, {{Piano, {{0, 10, 4}}}}));
    hands.EditTrack(0);
    hands.TapCell(4, 11), player.Pause(), player.Resume();
    // The second note is only on the desk here. The library's "Tune 01" still has the state of the
    // last pause when it gets its new name.
    hands.TapCell(8, 11), player.Wait(2.1f);  // until it is on the desk
    Library().RenameMySong("Tune 01", "Air");
    player.Pause();
    // The newer notes get an entry of their own instead of being written into "Air", which keeps
    // its place in the list.
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Tune", "Air", "Tune 01"));
}

TEST_F(ComposerTest, ANewSongIsOneSongUnderTheNameThatItGetsHereOrOnAnotherDevice) {
    GoToHub();
    hands.Store(SongOf(1, {}), "Rain");
    Model().isEmptySong = true;
    player.GoTo(ESceneType::Sequencer);
    player.Wait(1);
    // The song is marked as changed without an edit, so that the pause puts it into the library
    // while its notes stay the same.
    hands.List().SetSongChanged();
    player.Pause(), player.Resume();
    const std::string id = Library().GetMySongId("My Song 01");
    Library().RenameMySongWithId(id, "Snow");
    hands.Tap("Save Button");
    EXPECT_EQ(player.Find<InputField>("Save Song/Pop-up/Window/Song Name").GetText(), "Snow");
    player.Type("Save Song/Pop-up/Window/Song Name", "Rain");
    hands.Tap("Replace Button");
    // Two songs become one: "Snow" takes the name, and the earlier "Rain" is replaced. The id
    // shows which of them is left.
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Rain"));
    EXPECT_EQ(Library().GetMySongId("Rain"), id) << "no note has changed";
}

TEST_F(ComposerTest, ANewSongThatGetsItsNameOnAnotherDeviceWhileItIsAskedForHereIsNotDoubled) {
    GoToHub();
    hands.Enter();
    hands.List().SetSongChanged();
    player.Pause(), player.Resume();
    hands.Tap("Save Button");
    // The pop-up is already open with the old name. Saving under it must rename the entry back and
    // not add a second one beside "Snow".
    Library().RenameMySong("My Song 01", "Snow");
    hands.Tap("Replace Button");
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("My Song 01"));
}

TEST_F(ComposerTest, ASongThatAnotherDeviceRenamesOrSavesMeanwhileIsNeitherDoubledNorOverwritten) {
    Open(SongOf(1, {{Piano, {{0, 10, 4}}}}));
    hands.Tap("Save Button");
    // Only the name has changed, so the composer has to find its song as "Dew" and give it the
    // typed name again.
    Library().RenameMySong("Tune", "Dew");
    player.Type("Save Song/Pop-up/Window/Song Name", "Tune");
    hands.Tap("Replace Button");
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Tune"));

    hands.List().SetSongChanged();
    // Now the content is another one. "Tune" belongs to the other device's song, so the composer
    // suggests a free name and both stay.
    Library().ReplaceMySong("Tune", SongOf(1, {{Bass, {}}}));
    hands.Tap("Save Button");
    EXPECT_EQ(player.Find<InputField>("Save Song/Pop-up/Window/Song Name").GetText(), "Tune 01");
    hands.Tap("New Button");
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Tune", "Tune 01"));
}

TEST_F(ComposerTest, ANewSongThatIsPutAwayOrKilledStandsInTheLibraryOnce) {
    GoToHub();
    hands.Enter();
    hands.EditTrack(0);
    // A tap on an empty cell writes a note, and a second tap on the same cell takes it away.
    const auto placeNote = [&](int step) { hands.TapCell(step, int(hands.View().Corner().y) + 1); };
    for (const int step : {0, 4}) {
        placeNote(step);
        player.Pause(), player.Resume();
    }
    const std::string id = Library().GetMySongId("My Song 01");
    // The note is written and taken back, so the song is as it was at the last pause and must keep
    // its id.
    placeNote(8), placeNote(8);
    player.Pause(), player.Resume();
    EXPECT_EQ(Library().GetMySongId("My Song 01"), id) << "its stars are kept with the id";
    placeNote(8);
    player.Wait(2.1f);  // until it is on the desk
    player.StopEngine();
    GoToHub();
    ASSERT_THAT(Library().GetMySongNames(), ElementsAre("My Song 01"));
    // The third note was on the desk only when the engine stopped. The next start brings it into
    // the existing entry, not into a second song.
    EXPECT_EQ(Library().UserSongs()[0].songTracksData[0].Notes().size(), 3u);
    const std::string idOfAll = Library().UserSongs()[0].uniqueId;
    hands.Enter();
    hands.Tap("Save Button");
    player.Type("Save Song/Pop-up/Window/Song Name", "Rain");
    hands.Tap("New Button");
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Rain"));
    EXPECT_EQ(Library().UserSongs()[0].uniqueId, idOfAll) << "a name costs no stars";
}

// A song's id stays as long as its content does, whatever its name is. Changed content gets a new
// id, and a published song can't be replaced at all.
TEST_F(ComposerTest, SavingReplacesOrCopiesAndLeavesAPublishedSongAlone) {
    const auto saveAs = [&](std::string_view name, std::string_view button) {
        hands.Tap("Save Button");
        player.Type("Save Song/Pop-up/Window/Song Name", name);
        // The result of the tap is ignored, as the last call below uses a name that can't be
        // saved.
        player.Tap(button);
        player.Wait(0.5f);
    };
    const SequencerSong song = SongOf(1, {{Piano, {{0, 10, 4}}}});
    Open(song);
    const std::string id = Library().GetMySongId("Tune");
    saveAs("Air", "Replace Button");
    hands.List().SetSongChanged();  // and each change was taken back
    saveAs("Air", "Replace Button");
    EXPECT_EQ(Library().GetMySongId("Air"), id);
    // A real change at last: the tempo is part of the content, so the same save now gives a new
    // id.
    Model().SetTempo(99);
    hands.List().SetSongChanged();
    saveAs("Air", "Replace Button");
    EXPECT_NE(Library().GetMySongId("Air"), id);
    saveAs(std::string(45, 'x'), "New Button");
    // Names are cut to 40 characters, so 45 typed ones leave 40. The new button leaves "Air" in
    // place and adds a copy.
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Air", std::string(40, 'x')));

    hands.Tap("Save Button");
    player.Type("Save Song/Pop-up/Window/Song Name", "Air");
    ExpectSoundAtEveryShape(player, "composer_save_taken");
    EXPECT_EQ(player.Find<PaperButton>("Replace Button").Label(), "Replace it");
    EXPECT_EQ(player.Find<PaperButton>("Replace Button").type, EGuiButtonType::No) << "it throws a song away";
    hands.Tap("Save Song/Pop-up/Window/Close Button");
    EXPECT_EQ(Library().UserSongs().size(), 2u);

    ListPublishedSong(Library().GetMySongId("Air"), "Air", song);
    saveAs("Air", "Replace Button");
    EXPECT_TRUE(player.Find("Save Song/Pop-up/Window/Warning").IsActiveInTree());
    EXPECT_EQ(Library().UserSongs().size(), 2u);
}

// Changes to a published song can only become a new song. The taken name is refused with a reason,
// and a longer one is accepted.
TEST_F(ComposerTest, WhoChangesAPublishedSongIsToldWhyItsNameIsTakenAndSavesANewOne) {
    const SequencerSong song = SongOf(1, {{Piano, {{0, 10, 4}}}});
    Open(song);
    ListPublishedSong(Library().GetMySongId("Tune"), "Tune", song);
    Model().SetTempo(99);
    hands.List().SetSongChanged();
    hands.Tap("Save Button");
    EXPECT_FALSE(player.Find("Replace Button").IsActiveInTree()) << "a new song has one button";
    player.Type("Save Song/Pop-up/Window/Song Name", "Tune");
    EXPECT_EQ(TextOf("Save Song/Pop-up/Window/Warning"), "A published song has this name.");
    ExpectSoundAtEveryShape(player, "composer_save_published");
    player.Type("Save Song/Pop-up/Window/Song Name", "ful");  // behind what is there
    hands.Tap("New Button");
    EXPECT_THAT(Library().GetMySongNames(), UnorderedElementsAreArray({"Tune", "Tuneful"}));
    EXPECT_NE(Library().GetMySongDataWithName("Tune")->GetSongTempo(), 99);
}

TEST_F(ComposerTest, ASongOfAnotherDeviceThatComesWhileTheNameIsAskedForStays) {
    // It stands for the library of another device coming in, which may happen at any time, even
    // under an open pop-up.
    const auto bring = [](const char* name) { Library().AddMySongToList(name, SongOf(1, {})), Library().SaveMySongs(); };
    GoToHub();
    hands.Enter();
    hands.Tap("Save Button");
    bring("My Song 01");
    EXPECT_FALSE(player.Find<Button>("New Button").IsInteractable()) << "it would take the other's place";
    player.Type("Save Song/Pop-up/Window/Song Name", "Rain");
    hands.Tap("New Button");

    hands.Tap("Save Button");
    // The composer's own song moves aside and another one takes its old name. The save must go by
    // the song and not by the name: "Rain_1" becomes "Air", and the new "Rain" stays.
    Library().RenameMySong("Rain", "Rain_1");
    bring("Rain");
    player.Type("Save Song/Pop-up/Window/Song Name", "Air");
    hands.Tap("Replace Button");
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("My Song 01", "Air", "Rain"));
}

TEST_F(ComposerTest, AResetBeginsANewSongWithItsSettingsAndOnlyTheChildsChoiceDropsEdits) {
    Open(SongOf(1, {{Piano, {{0, 10, 4}}}}));
    const std::string id = Library().GetMySongId("Tune");
    hands.List().SetSongChanged();
    hands.Tap("New Song Button");
    hands.Tap("Reset Question/Pop-up/Window/Buttons/Yes Button", 3);
    EXPECT_TRUE(SequencerSettingsPopUp::Instance()->IsOpen() && Model().IsNewSong());
    hands.Tap("Key/Minus", 0);
    hands.Tap(CloseSettings);
    // The keys go round: one below the first is B of the same octave.
    EXPECT_EQ(Model().ScaleKey(), Note::B1);
    LeaveWithoutSaving();
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Tune"));
    EXPECT_EQ(Library().GetMySongId("Tune"), id);

    // A reconnection brings another device's song of the same name, and ends the scene.
    hands.Enter();
    hands.List().SetSongChanged();
    Library().UpdateMySong("My Song 01", SongOf(1, {{Bass, {}}}));
    player.GoToHub();
    hands.Enter();
    // The unsaved song wanted the name that the other device's song now has, so it gets a further
    // number instead of overwriting it.
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Tune", "My Song 01", "My Song 01 01"));
}

TEST_F(ComposerTest, EveryShippedPackOpensAsASong) {
    GoToHub();
    for (const SongData& pack : SongDataManager::Instance()->GetSongPacks()) {
        SequencerImportSongManager::Instance()->AnalyzeAndExport(pack.songId);
        ASSERT_FALSE(Model().Tracks().empty()) << pack.songId;
        EXPECT_EQ(Model().Tempo(), float(pack.tempo));
        EXPECT_EQ(Model().TimeSignature(), ETimeSignature::FourByFour);
        for (const SequencerTrackData* track : Model().Tracks()) {
            const size_t notes = track->Notes().size();
            EXPECT_GT(notes, 0u);
            // A composer track that is built from the exported data must take all of its notes. A
            // note outside its grid or in conflict with another would lower the count.
            EXPECT_EQ(SequencerTrack(track->trackNumber).Notes().size(), notes) << pack.songId << " " << track->instrumentName;
            // Tracks with the instrument of the first track are louder than the accompaniment.
            EXPECT_FLOAT_EQ(track->trackVolume, track->instrumentName == Model().GetTrack(1)->instrumentName ? 0.75f : 0.65f);
        }
    }
    // The model still has the last pack of the loop, and this one goes on into the composer.
    Model().SetImportedSongName("Pack");
    SequencerImportSongManager::Instance()->OnImportSong(3);
    player.Wait(3);
    EXPECT_EQ(hands.List().ActiveTracks().size(), Model().Tracks().size());
    player.Picture("composer_pack");
    const size_t tracks = Model().Tracks().size();
    hands.List().SetSongChanged();
    player.Pause();
    player.StopEngine();
    GoToHub();
    hands.Enter();
    EXPECT_EQ(Model().Tracks().size(), tracks);
    // Only the edited import is in the library, as an unsaved song with a number behind its name.
    // The import alone has stored no "Pack".
    EXPECT_THAT(Library().GetMySongNames(), ElementsAre("Pack 01"));
    EXPECT_EQ(hands.List().Name(), "Pack 01");
}
