/*
 * Drives the library screen by taps and checks its lists, previews, search, scoreboards and the
 * ways into and back from each mode. A test usually goes to the hub, adds own songs, opens the
 * library and then reads the result from the singletons that the screen works on: the sequencer
 * for the loaded song, the save for purchases, the popups for their messages. These outlive a
 * change of scene, so tests wait for the next screen before they look. The sound log keeps
 * growing, so its size is noted before the sounds that count.
 */
#include <gmock/gmock.h>

#include "engine/sound/sound_log.h"
#include "game/backend/account/game_services_manager.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/sound/music_manager.h"
#include "game/economy/instruments/required_instrument_pop_up.h"
#include "game/library/packs/song_pack_mode_pop_up.h"
#include "game/library/scoreboards/scoreboard_screen.h"
#include "game/library/scoreboards/scoreboard_selection.h"
#include "game/library/screen/author_panel.h"
#include "game/library/screen/export_custom_song_pack_pop_up.h"
#include "game/library/screen/info_bubble_go_to_library.h"
#include "game/library/screen/publish_song_rename_pop_up.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/ui/bubbles/common_hint_bubble.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/ui/popups/message_pop_up.h"
#include "game/ui/styles/paper_button.h"
#include "tests/driver/library_test.h"
#include "tests/driver/recording.h"
#include "tests/driver/screen_check.h"
#include "tests/driver/test_backend.h"

using testing::Contains, testing::ElementsAre, testing::IsEmpty;

class LibraryTest : public LibraryWays {
protected:
    LibraryTest() { player.SetScreen(960, 540); }

    // The place counts in the manager's own order, and the id comes back as a copy that stays
    // valid if the list changes.
    static std::string PublishedId(int place) { return Published().PublishedSongs()[place].uniqueId; }
};

TEST_F(LibraryTest, EveryListIsSoundAtEveryShape) {
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        // The engine stops after the size is set, so that the hub comes up anew at this shape.
        player.StopEngine();
        player.GoToHub();
        // Own songs outlast each round, so only the first one sees the empty house and the empty
        // library, and the three songs are added once.
        if (Own().UserSongs().empty()) player.Picture("library_house");
        OpenLibrary();
        if (Own().UserSongs().empty()) {
            ExpectSoundAtEveryShape(player, "library_empty");
            for (const char* name : {"c", "A very long name for such a little song", "b"}) AddOwnSong(name);
        }
        // The songs were added in another order, so this also shows that the list sorts by name.
        EXPECT_THAT(NamesShown(), ElementsAre(testing::StartsWith("A very"), "b", "c"));
        ExpectSoundScreen(player, "library_own");

        PublishSongRenamePopUp::Instance()->ShowPopUp(Own().GetMySongId("b"), false);
        player.Wait(0.5f);
        ExpectSoundScreen(player, "publish_rename");
        // Each popup must be closed before the next step, since it lies over the library.
        Tap("Keep Name Button");
        ExportCustomSongPackPopUp::Instance()->ShowPopUp(Own().GetMySongId("b"));
        player.Wait(0.5f);
        ExpectSoundScreen(player, "export_pack");
        Tap("Export Custom Song Pack Canvas/Pop-up/Window/Close Button");

        // One song is bought and the other need not be, so the picture can show both kinds of row.
        Save().PurchaseMyNewSong(PublishedId(0));
        OpenTab("Published");
        // Tapping the names in two rows must move one author panel, not open a second.
        for (const int place : {0, 1}) Tap(*SongRow(PublishedId(place)).Child("Names"));
        EXPECT_EQ(Object::FindAll<AuthorPanel>().size(), 1);
        EXPECT_TRUE(player.Find("Author Panel/Content").IsActive());
        TapOn(PublishedId(1), "Preview");
        ExpectSoundScreen(player, "library_published");
        Tap("Search Button");
        ExpectSoundScreen(player, "library_search");
        // A tap in the corner, outside the search, puts it away before the tab is changed.
        player.TapAt({5, 5});
        player.Wait(0.5f);
        OpenTab("Templates");
        ExpectSoundScreen(player, "library_templates");
        Tap("Songs Page/Back Button");
        EXPECT_FALSE(LibraryScreen::Instance()->IsOpen());
        ScoreboardSelection::Instance()->Open();
        ExpectSoundScreen(player, "scoreboards");
    }
    EXPECT_THAT(analytics.events, Contains(testing::HasSubstr("OpenMainLibrary")));
}

TEST_F(LibraryTest, TheCopiesOfASongAreToldApartAlsoOnATablet) {
    player.SetScreen(960, 720);
    player.StopEngine();
    player.GoToHub();
    for (const char* name : {"Space Hamster", "Space Hamster 01", "Space Hamster 02", "Space Hamster 02_1"}) AddOwnSong(name);
    OpenLibrary();
    player.Picture("library_copies");
    // A long name is shortened before its ending, because only the ending tells the copies apart.
    EXPECT_THAT(NamesShown(),
                ElementsAre("Space Hamster", testing::EndsWith("… 01"), testing::EndsWith("… 02"), testing::EndsWith("… 02_1")));
}

TEST_F(LibraryTest, ASongIsHeardAndEachModeLeadsBackToItsPlace) {
    player.GoToHub();
    OpenLibrary("Published");
    // Far enough down that the list has to scroll; the check of the place below makes sure of it.
    const std::string id = PublishedId(17);
    const size_t notesBefore = SoundLog::Notes().size();
    Tap(ButtonOf(id, "Preview"), 2);
    EXPECT_GT(SoundLog::Notes().size(), notesBefore);
    // The hub's music must be silent while a song is heard.
    EXPECT_FALSE(MusicManager::Instance()->IsMusicPlaying());
    EXPECT_EQ(SequencerManager::Instance()->Tempo(), Published().GetPublishedSongData(id)->songMainData.tempo);

    TapOn(id, "Select");
    // Remembered before the first mode, and expected again after each of the three ways back.
    const float place = Rows().Scrolled();
    ASSERT_GT(place, 1000);
    // Pairs each button with the check for its scene; the type is spelled out so that the braces
    // can be read as pairs of a name and a function.
    for (const auto& [mode, arrives] : {std::pair<const char*, bool (*)()>{"Puzzles", SceneLauncher::IsMap},
                                        {"Concert", SceneLauncher::IsConcert},
                                        {"Composer", SceneLauncher::IsSequencer}}) {
        SCOPED_TRACE(mode);
        Tap(Join("Choices/", mode, " Button"), 0);
        WaitForNextScreen();
        ASSERT_TRUE(arrives());
        player.Wait(1);
        // The scene alone is not enough: the sequencer must also hold this song's notes.
        EXPECT_EQ(SequencerManager::Instance()->Tracks().at(0)->Notes(),
                  Published().GetPublishedSongData(id)->songTracksData[0].Notes());
        GUIController::Instance()->Hub();
        WaitForNextScreen();
        ASSERT_TRUE(LibraryScreen::Instance()->IsOpenPublishedSongs() && SongPackModePopUp::Instance()->IsOpen());
        EXPECT_FLOAT_EQ(Rows().Scrolled(), place);
        EXPECT_TRUE(SequencerManager::Instance()->IsMySong()) << "or the next practice run or task would take its name";
        player.Wait(0.3f);
    }
    for (const char* button : {"Song Pack Mode Canvas/Pop-up/Window/Close Button", "Songs Page/Back Button"}) Tap(button);
    OpenLibrary();  // the hub takes touches again
    EXPECT_THAT(analytics.events, Contains(testing::StartsWith("PublishedSongSelectAction_Composer")));
}

TEST_F(LibraryTest, NewSongsAndTemplatesOpenInTheComposerAndAnEmptySongOnlyThere) {
    player.GoToHub();
    SequencerSong empty = Tune();
    // The track stays and only its notes go, so the song is empty without lacking a track.
    empty.songTracksData[0].SetNotes({});
    const std::string emptyId = AddOwnSong("Nothing yet", empty);
    OpenLibrary();
    TapOn(emptyId, "Publish");
    EXPECT_EQ(MessagePopUp::Instance()->textMessage->GetText(), "This song is empty.");
    Tap("OK Button");
    TapOn(emptyId, "Select");
    // Both taps must leave the popup open, with the reason in its text.
    for (const char* button : {"Choices/Puzzles Button", "Choices/Concert Button"}) Tap(button);
    ASSERT_TRUE(SongPackModePopUp::Instance()->IsOpen());
    EXPECT_EQ(SongPackModePopUp::Instance()->textUnlockInfo->GetText(), "Add some notes first.");
    ExpectSoundAtEveryShape(player, "library_empty_song");
    Tap("Song Pack Mode Canvas/Pop-up/Window/Close Button");

    Tap("New Song Button", 0);
    ASSERT_EQ(WaitForNextScreen(), ESceneType::Sequencer);
    player.Wait(1);
    EXPECT_TRUE(SequencerManager::Instance()->IsNewSong());
    player.GoToHub();
    ASSERT_TRUE(LibraryScreen::Instance()->IsOpenMySongs());
    player.Wait(0.3f);

    OpenTab("Templates");
    const SongTemplateData second = ServerSongTemplateManager::Instance()->Templates()[1];
    // Index 1 stands in row 2, because row 0 is a heading.
    Tap(*Rows().RowAt(2)->Child("Buttons/Select Button"), 0);
    ASSERT_EQ(WaitForNextScreen(), ESceneType::Sequencer);
    player.Wait(1);
    EXPECT_EQ(SequencerManager::Instance()->Tracks().at(0)->Notes(), second.songTracksData[0].Notes());
    player.GoToHub();
    // Opening a template makes an own song of its name, which the list shows on the way back.
    EXPECT_THAT(NamesShown(), Contains(second.name));
}

TEST_F(LibraryTest, ASongThatGivesNoLevelsOrCannotBeCutSaysSoAndTheLibraryStays) {
    TestBackend backend;
    player.GoToHub();
    const std::string id = AddOwnSong("Odd");
    OpenLibrary();
    const struct {
        // No tracks give a plain message and no report; 501 are too many for a map and give an
        // error with one report to the server.
        int tracks;  // each begins a level, and no map has so many
        std::string message;
        size_t reports;
    } cases[] = {{0, "Add some notes first.", 0}, {501, "Error\nhad occured\nin this puzzle set", 1}};
    for (const auto& [tracks, message, reports] : cases) {
        // A reference into the stored song, so the tracks can be changed while its popup is open.
        std::vector<SequencerTrackData>& stored = Own().GetMySongDataWithId(id)->songTracksData;
        // The row is selected with a playable tune, and only then are the tracks replaced, so the
        // popup opens as for a normal song and the trouble comes at the Puzzles button.
        stored = Tune().songTracksData;
        TapOn(id, "Select");
        stored.clear();
        for (int track = 0; track < tracks; ++track) {
            // The three pitches spell the track's number in base 8, so no two tracks share a
            // melody: track 500 gets 7 + 4, 7 + 6 and 7 + 7, that is 11, 13 and 14.
            stored.emplace_back("Piano_Upright", track + 1, 1)
                .SetNotes({{0, 7 + track % 8, 4}, {4, 7 + track / 8 % 8, 4}, {8, 7 + track / 64, 4}});
        }
        Tap("Choices/Puzzles Button", 1.5f);
        ASSERT_TRUE(MessagePopUp::Instance()->IsOpen() && LibraryScreen::Instance()->IsOpen());
        EXPECT_EQ(MessagePopUp::Instance()->textMessage->GetText(), message);
        EXPECT_EQ(backend.Read("errorReports/mySong/createPuzzles").Root().Size(), reports);
        // A song that gave no puzzles must not count as bought.
        EXPECT_FALSE(Save().IsMyNewSongPurchased(id));
        Tap("OK Button");
    }
}

TEST_F(LibraryTest, APreviewSoundsItsNotesOnTheBeatUntilTheTabChanges) {
    player.GoToHub();
    const std::string id = AddOwnSong("Scale");
    OpenLibrary();
    SoundRecorder recorder;
    // The index of the first note that the preview will add to the log.
    const size_t mark = SoundLog::Notes().size();
    Tap(ButtonOf(id, "Preview"), 2.5f);
    const Recording heard = recorder.Take();
    // At tempo 160 a beat lasts 0.375 seconds, so the fifth note comes at 1.5 seconds, well within
    // the 2.5 that are recorded.
    const double start = SoundLog::Notes().at(mark).time, beat = 60.0 / 160;
    for (int index = 0; index < 5; ++index) {  // the fifth is the first again
        const HandOver note = SoundLog::Notes().at(mark + index);
        // The log and the recording number their notes 24 apart.
        const int key = note.note + 24;
        EXPECT_NEAR(note.time, start + index * beat, 1e-6);
        // The window ends 0.3 seconds after the note begins, before the next one at 0.375, so the
        // key found in the sound belongs to this note.
        EXPECT_THAT(heard.Between(note.time + 0.1, note.time + 0.3).Keys(key - 5, key + 5), Contains(key)) << index;
    }
    // A peak of 1 or more would mean that the sound is clipped.
    EXPECT_LT(heard.Peak(), 1);

    OpenTab("Templates");
    // Counted after the tab has changed; a second later not one note may have been added.
    const size_t notesAtStop = SoundLog::Notes().size();
    player.Wait(1);
    EXPECT_EQ(SoundLog::Notes().size(), notesAtStop);
    EXPECT_TRUE(MusicManager::Instance()->IsMusicPlaying());
}

TEST_F(LibraryTest, TheTutorialsBubbleLeadsIntoIt) {
    player.GoToHub();
    Object& canvas = *player.Find("Scoreboard Button").Parent();
    // The test makes the bubble itself, on the canvas that holds the hub's buttons, and it must
    // stay hidden until it is shown.
    InfoBubbleGoToLibrary& bubble =
        *Instantiate(*Asset<Template>::Load("library/info_bubble"), {.parent = &canvas}).Get<InfoBubbleGoToLibrary>();
    player.Wait(0.3f);
    EXPECT_FALSE(bubble.IsShowing());
    bubble.Show();
    player.Wait(0.5f);
    Tap(bubble.Owner());
    EXPECT_TRUE(LibraryScreen::Instance()->IsOpenMySongs());
}

TEST_F(LibraryTest, OfTwoOwnSongsOfOneNameTheTappedOneIsOpenedAndDeleted) {
    player.GoToHub();
    // The names are the same but the tunes differ, so the notes tell which of the two was opened.
    const std::string first = AddOwnSong("Twin", Tune(10)), second = AddOwnSong("Twin", Tune(14));
    OpenLibrary();
    ASSERT_EQ(Open(second, "Composer"), ESceneType::Sequencer);
    player.Wait(1);
    EXPECT_EQ(SequencerManager::Instance()->Tracks().at(0)->Notes(), Tune(14).songTracksData[0].Notes());
    player.GoToHub();
    player.Wait(0.3f);
    Tap("Song Pack Mode Canvas/Pop-up/Window/Close Button");
    TapOn(first, "Delete");
    // The button that agrees wears the style of a "No".
    EXPECT_EQ(ConfirmationPopUp::Instance()->buttonYes->type, EGuiButtonType::No) << "it throws a song away";
    Confirm();
    // The restart shows that the deletion was stored and did not only change the list in memory.
    player.RestartGame();
    EXPECT_TRUE(!Own().IsMySongId(first) && Own().IsMySongId(second));
}

TEST_F(LibraryTest, WhatLiesUnsavedOnTheComposersDeskStaysWhileOtherSongsAreHeardAndDeleted) {
    player.GoToHub();
    const std::string other = AddOwnSong("Other");
    AddOwnSong("Tune");
    // Makes "Tune" the song that the composer opens with.
    Save().SetMySequencerSong("Tune");
    player.GoTo(ESceneType::Sequencer);
    SequencerManager::Instance()->SetTempo(99);
    // The tempo was set past the screen, so the screen has to be told that something is unsaved.
    SequencerScreenMain::Instance()->SetSongChanged();
    player.GoToHub();
    OpenLibrary();
    // The concert loads another song into the same sequencer, which must not cost the child the
    // unsaved work.
    Open(other, "Concert");
    player.GoToHub();
    player.Wait(0.3f);
    Tap("Song Pack Mode Canvas/Pop-up/Window/Close Button");
    TapOn(other, "Delete");
    Confirm();
    player.GoTo(ESceneType::Sequencer);
    EXPECT_EQ(SequencerManager::Instance()->Tempo(), 99);
    // The changed tune lies beside the original as "Tune 01", and "Other" is gone.
    EXPECT_THAT(Own().GetMySongNames(), ElementsAre("Tune", "Tune 01"));
}

TEST_F(LibraryTest, WhatTheComposerHasStoredUnaskedIsOneSongAndStaysWhenTheChildChoosesIt) {
    const auto changeAndPause = [&](float tempo) {
        SequencerManager::Instance()->SetTempo(tempo);
        SequencerScreenMain::Instance()->SetSongChanged();
        // A pause makes the composer store its work unasked, since a paused game may never come
        // back.
        player.Pause(), player.Resume();
    };
    player.GoToHub();
    AddOwnSong("Moon");
    Save().SetMySequencerSong("Moon");
    player.GoTo(ESceneType::Sequencer);
    // Stores the change as "Moon 01" and leaves "Moon" as it was.
    changeAndPause(97);
    player.GoToHub();
    OpenLibrary();
    // From here on the stored copy is a song that the child has chosen, no longer a mere safety
    // copy.
    Open(Own().GetMySongId("Moon 01"), "Composer");
    player.GoToHub();
    player.Wait(0.3f);
    Tap("Song Pack Mode Canvas/Pop-up/Window/Close Button");
    Tap("Songs Page/Back Button");
    player.GoTo(ESceneType::Sequencer);
    EXPECT_EQ(SequencerScreenMain::Instance()->StoredName(), "Moon 01") << "or \"Don't save\" takes it away";
    player.GoToHub();
    OpenLibrary();
    // Two rounds, because a second change must go into "Moon 01" again and not make a "Moon 02".
    for (const int tempo : {98, 99}) {
        Open(Own().GetMySongId("Moon 01"), "Composer");
        player.Wait(1);
        changeAndPause(float(tempo));
        Tap("Exit Button", 0);
        EXPECT_EQ(WaitForNextScreen(), ESceneType::Hub) << "nothing is unsaved";
        player.Wait(0.3f);
        EXPECT_THAT(Own().GetMySongNames(), ElementsAre("Moon", "Moon 01"));
        EXPECT_EQ(Own().GetMySongDataWithName("Moon 01")->GetSongTempo(), tempo);
    }
}

TEST_F(LibraryTest, TheMapOfASongThatAnotherDeviceRenamesLeadsToItInTheComposer) {
    player.GoToHub();
    const std::string id = AddOwnSong("Moon");
    OpenLibrary();
    ASSERT_NE(Open(id, "Puzzles"), ESceneType::Hub);
    SeeResults();
    Own().RenameMySongWithId(id, "Sun");
    // A new song takes the old name, so a map that looked for its song by name would open this
    // one. Expecting "Sun" shows that it goes by the id.
    AddOwnSong("Moon", Tune(10));
    TapOnMap(player.Find("Composer Signpost"));
    ASSERT_EQ(WaitForNextScreen(), ESceneType::Sequencer);
    player.Wait(0.5f);
    EXPECT_EQ(SequencerScreenMain::Instance()->StoredName(), "Sun");
}

TEST_F(LibraryTest, ASearchFindsByTheBeginningOfANameInAnyLetterCase) {
    player.GoToHub();
    OpenLibrary("Published");
    const std::vector<std::string> plain = NamesShown();
    Search("Song", "sPACE h");
    EXPECT_THAT(NamesShown(), ElementsAre("Space Hamster"));
    Tap("Cancel Search Button");
    // Cancelling must bring back the whole list in its old order.
    EXPECT_EQ(NamesShown(), plain);

    std::vector<std::string> hers;
    for (const UserSongData& song : Published().PublishedSongs()) {
        // The expected names are gathered in the list's own order, which the search has to keep.
        if (song.userName == "Lulu Spoon") hers.push_back(song.songName);
    }
    Search("Player", "lulu");
    EXPECT_EQ(NamesShown(), hers);
    // "spoon" begins only the second word of "Lulu Spoon", so it must find nothing.
    player.Type("Search Field", "spoon");
    Tap("Start Search Button");
    EXPECT_TRUE(player.Find("No Songs").IsActive());
    // Leaving the tab and coming back ends the search.
    OpenTab("New");
    OpenTab("Published");
    EXPECT_EQ(NamesShown(), plain);
    EXPECT_THAT(analytics.events, Contains("SharedSong_Search_Username lulu"));
}

TEST_F(LibraryTest, WithoutTheLineOrAtASchoolOnlyOwnSongsAndTemplatesShow) {
    player.GoToHub();
    const std::string id = AddOwnSong("Mine");
    OpenLibrary("New");
    Tap("Hint Button");
    EXPECT_TRUE(CommonHintBubble::Instance()->IsShowing());
    Tap("Hint/Bubble/Close Button");
    Tuner::Instance()->isForceOfflineMode = true;
    // The line goes while the list is open, and a second is enough for the screen to notice and
    // empty it.
    player.Wait(1);
    EXPECT_THAT(NamesShown(), IsEmpty());
    ExpectSoundAtEveryShape(player, "library_offline");
    OpenTab("My Songs");
    // Without the line an own song can be neither published nor deleted.
    EXPECT_FALSE(ButtonOf(id, "Publish").IsActive() || ButtonOf(id, "Delete").IsActive());

    Tuner::Instance()->isForceOfflineMode = false;
    Save().SetDisablePublishedSongs(true);
    player.Wait(1);
    LibraryScreen::Instance()->ShowPublishedSongs();  // as a message of the hub may ask
    // Asked for published songs that are switched off, the screen shows the own ones instead.
    EXPECT_THAT(NamesShown(), ElementsAre("Mine"));
    EXPECT_FALSE(player.Find("Published Tab").IsActive() || player.Find("New Tab").IsActive());
    // With the line back deleting is allowed again, while publishing stays hidden.
    EXPECT_TRUE(!ButtonOf(id, "Publish").IsActive() && ButtonOf(id, "Delete").IsActive());
}

TEST_F(LibraryTest, APublishedSongGoesOnOnceItsMissingInstrumentIsBought) {
    player.GoToHub();
    OpenLibrary("Published");
    const std::string id = PublishedId(0), instrument = Own().GetSharedSongInstruments(id).at(0);
    // Taken away first, so that the concert has to ask for it.
    Save().SetInstrumentPurchased(instrument, false);
    TapOn(id, "Select");
    Tap("Choices/Concert Button", 1);
    ASSERT_TRUE(RequiredInstrumentPopUp::Instance()->IsOpen());
    // Written straight into the save in place of a purchase; the popup is then closed and told to
    // go on with the song it had held up.
    Save().SetInstrumentPurchased(instrument, true);
    RequiredInstrumentPopUp::Instance()->StraightClose();
    RequiredInstrumentPopUp::Instance()->ShowPreviousSong();
    EXPECT_EQ(WaitForNextScreen(), ESceneType::Concert);
}

TEST_F(LibraryTest, TheScoreboardsOpenByTheirSwitchAndListTheRankingsThatThereAre) {
    player.GoToHub();
    EXPECT_FALSE(player.Find("Scoreboard Button").IsActive());
    Tuner& tuner = *Tuner::Instance();
    // All three switches are set together, as the button is hidden by default.
    tuner.enableGameServices = tuner.enableGooglePlayGames = tuner.enableHubButtonLeaderboard = true;
    SongLeaderboard extreme;
    extreme.songId = 14, extreme.songDifficulty = ESongDifficulty::Easy, extreme.songMode = ESongMode::Extreme;
    GameServicesManager::Instance()->leaderboards_Song_Time_Attack = {extreme};
    // By way of another scene, so that the hub is built anew and reads the switches and the
    // rankings.
    player.GoTo(ESceneType::EmptyScene);
    player.GoToHub();
    Tap("Scoreboard Button");
    Tap(*player.Find<ReusingList>("Rankings").RowAt(1)->Child("Times Button"));
    EXPECT_EQ(player.Find<Text>("Scoreboard/Name").GetText(), "This Old Man [Easy]");

    // The times are in milliseconds, and hundredths are cut, not rounded: 3'599'999 shows as
    // 59:59:99, and one millisecond more adds the hours. The second player has no name, so the id
    // "b" is shown, and rank 1200 gets a dot.
    player.Find<ScoreboardScreen>("Scoreboard").Show("Song", {{"a", "Mila", 1, 3'599'999}, {"b", {}, 1200, 3'600'000}}, "b");
    ExpectSoundAtEveryShape(player, "scoreboard");
    std::vector<std::string> words;
    for (const Text* text : player.Find("Times/Rows").GetAllInChildren<Text>()) words.push_back(text->GetText());
    EXPECT_THAT(words, ElementsAre("#1", "Mila", "59:59:99", "#1.200", "b", "01:00:00:00"));
    // One tap leaves the scoreboard and the next the list of rankings; only then can the hub's
    // island be tapped.
    for (int tap = 0; tap < 2; ++tap) Tap("Scoreboard Page/Back Button");
    OpenIsland();
    EXPECT_TRUE(List().IsOpen());
}
