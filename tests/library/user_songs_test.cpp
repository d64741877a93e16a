// The store of the player's own songs.

#include "engine/data/preferences.h"
#include "engine/data/unicode.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/library/songs/stored_songs.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/song_json.h"
#include "tests/backend/online_game_test.h"
#include "tests/driver/game_test.h"

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;

namespace {
// Every test starts in the hub with the game running. Songs() asks for the manager at each call,
// so nothing is held across a restart.
class UserSongsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player.GoToHub();
    }

    static UserSongManager& Songs() { return *UserSongManager::Instance(); }

    // The smallest song with a note in it. The column tells versions apart: Riff(4) differs from
    // Riff() in nothing but where its note begins.
    static SequencerSong Riff(int column = 0) {
        SequencerSong song{{.songLengthBars = 1, .activeTracks = 1, .tempo = 99.9f, .scale = NoteScale::MaxCount},
                           {{"Guitar_Rock", 1, 1}}};
        song.songTracksData[0].AddNote({column, 3, 4});
        return song;
    }
};
}  // namespace

TEST_F(UserSongsTest, AnyNameComesBackAndABrokenSongCostsNoOther) {
    // The names contain what the stored text itself is made of, such as quotes, braces and "}..",
    // so a reader that merely searches for these would split a song in the wrong place.
    const std::vector<std::string> names{"a}..{b", "\"\\\"", "broken", "..", "🎵{", "}"};
    for (const std::string& name : names) Songs().UpdateMySong(name, Riff());
    // A level count that is no number makes this one song unreadable, while its text stays well
    // formed.
    Songs().GetMySongDataWithName("broken")->mapLevelCount = "xyz";
    Songs().SaveMySongs();
    // Puts a song that breaks off inside its name in front of the whole ones. The reader has to
    // find its way back to the next song.
    Save().SetUserSongDataNew("{\"songName\":\"cut off}.." + Save().GetUserSongDataNew());
    player.RestartGame();
    EXPECT_THAT(Songs().GetMySongNames(), ElementsAre("a}..{b", "\"\\\"", "..", "🎵{", "}"));
    for (const UserSongData& song : Songs().UserSongs()) EXPECT_EQ(SequencerSong(song), Riff());
    // What can't be read is kept aside as text rather than lost.
    EXPECT_THAT(Preferences::GetString("UserSongsUnreadable"), testing::AllOf(HasSubstr("xyz"), HasSubstr("cut off")));
}

TEST_F(UserSongsTest, LoadingMendsWhatItCanAndMakesRoomForAllNotes) {
    UserSongData stored;
    stored.jsonMainData = SongJson::SettingsText(Riff().songMainData);
    // Column 40 lies in the third bar of 16 columns, far outside the single bar that the settings
    // claim.
    stored.jsonTracksData = SongJson::TracksText(Riff(40).songTracksData);
    stored.songGenre = "pop", stored.likes = "-3", stored.songName = "a/b";
    UserSongData song = *UserSongData::FromText(stored.Text());
    // An unknown genre becomes Rock, negative likes become 0, a level count that was never set
    // reads as -1, and tempo 99.9 is cut to 99.
    EXPECT_EQ(std::tuple(song.songGenre, song.Likes(), song.MapLevelCount(), song.GetSongTempo()), std::tuple("Rock", 0, -1, 99));
    EXPECT_EQ(song.songMainData.songLengthBars, 4);
    EXPECT_FALSE(song.IsEmpty());
    song.CreateServerPath();
    // The slash would divide the path, so a letter or digit takes its place.
    EXPECT_THAT(song.GetServerPath(), testing::MatchesRegex("a[0-9A-Za-z]b"));
}

TEST_F(UserSongsTest, AnEditedSongsEarlierVersionDoesNotComeBackWithTheRecord) {
    Songs().UpdateMySong("Riff", Riff());
    Songs().UpdateMySong("Other", Riff());
    const std::string inRecord = Save().GetUserSongDataNew();
    Songs().ReplaceMySong("Riff", Riff(4));
    // With nothing new in the record, a reload changes nothing and says so.
    EXPECT_FALSE(Songs().ReloadMyNewSongs());
    // Brings the version from before the edit back into the record, as a merge with an older copy
    // would.
    Save().SetUserSongDataNew(UniteSongs(inRecord, Save().GetUserSongDataNew()));
    EXPECT_TRUE(Songs().ReloadMyNewSongs());
    // The edited song now stands behind the other one.
    EXPECT_THAT(Songs().GetMySongNames(), ElementsAre("Other", "Riff"));
    EXPECT_EQ(SequencerSong(*Songs().GetMySongDataWithName("Riff")), Riff(4));
}

TEST_F(UserSongsTest, OfOneSongTheCopyHoldsThatTheChildChoseByItselfOrWhoseLevelsAreCounted) {
    const std::string stale = R"({"uniqueId":"a","songName":"Riff","mapLevelCount":"-1","madeFrom":"b"})";
    // Both copies share the id "a" and so are one song. The first known copy wins for having no
    // "madeFrom", the second for its level count of 3 against -1.
    for (const char* known : {R"({"uniqueId":"a","songName":"Riff","mapLevelCount":"-1"})",
                              R"({"uniqueId":"a","songName":"Riff","mapLevelCount":"3","madeFrom":"b"})"}) {
        // Either order of the arguments gives the same copy, so it doesn't matter which side is
        // merged into which.
        EXPECT_EQ(UniteSongs(stale, known), known);
        EXPECT_EQ(UniteSongs(known, stale), known);
    }
}

TEST_F(UserSongsTest, SongsOfTheEarlierFormatAreTakenOverOnce) {
    Songs().UpdateMySong("Intro", Riff());
    // The earlier format is name, settings and tracks, joined by two dots.
    const std::string old =
        Join("Intro..", SongJson::SettingsText(Riff().songMainData), "..", SongJson::TracksText(Riff().songTracksData));
    const std::vector<std::string> expected{"Intro", "Intro_OLD", "IntroOLD_2", "IntroOLD_3"};
    // The first store has two readable songs between broken ones, which join the existing Intro to
    // make 3. The second store then adds one more to these, which makes 4.
    for (const auto& [store, count] : {std::pair{Join(old, "..Bad..x..y..", old, "..Half..{}"), 3}, {old, 4}}) {
        Save().SetUserSongData(store);
        Save().SetTransferOldSongs(true);
        // The second start must find the transfer done; otherwise the songs would be added again
        // under further names.
        for (int start = 0; start < 2; ++start) {
            player.RestartGame();
            EXPECT_THAT(Songs().GetMySongNames(), ElementsAreArray(expected.data(), count));
        }
    }
}

using UserSongsOnlineTest = OnlineGameTest;

TEST_F(UserSongsOnlineTest, WhatOneDeviceEditsOrDeletesTheOtherDoesNotBringBack) {
    const auto songs = [] { return UserSongManager::Instance(); };
    // A data folder of its own makes the game another device. Saving has to finish before the game
    // quits, or the next device wouldn't find the changes.
    const auto moveTo = [&](const std::string& device) {
        AwaitSaving();
        player.Quit();
        player.settings.dataFolder = device;
        player.StartGame();
    };
    SequencerSong song{{.songLengthBars = 1, .activeTracks = 1, .tempo = 100, .scale = NoteScale::MaxCount},
                       {{"Guitar_Rock", 1, 1}}};
    // A copy, since moveTo overwrites the setting.
    const std::string first = player.settings.dataFolder;
    SignInAs("anna");
    for (const char* name : {"Edited", "Deleted"}) songs()->UpdateMySong(name, song);

    moveTo(first + "-second");
    SignInAs("anna");
    player.WaitForScreen();
    song.songTracksData[0].AddNote({0, 3, 4});
    songs()->ReplaceMySong("Edited", song);
    songs()->RemoveMySong("Deleted");

    // This folder still holds both songs as they were before the other device's changes, which now
    // have to win.
    moveTo(first);
    ASSERT_THAT(songs()->GetMySongNames(), ElementsAre("Edited"));
    EXPECT_EQ(SequencerSong(songs()->UserSongs()[0]), song);
}

TEST_F(UserSongsOnlineTest, AnotherDevicesSongOfTheSameNameDoesNotTakeTheDesk) {
    const SequencerSong song{{.songLengthBars = 1, .activeTracks = 1, .tempo = 100, .scale = NoteScale::MaxCount},
                             {{"Guitar_Rock", 1, 1}}};
    SignInAs("anna");
    UserSongManager::Instance()->UpdateMySong("Tune", song);
    Save().SetMySequencerSong("Tune");
    AwaitSaving();
    player.GoTo(ESceneType::Sequencer);
    SequencerManager::Instance()->SetTempo(140);
    // Marks the tempo of 140 as an unsaved change, which the song arriving next must not replace.
    SequencerScreenMain::Instance()->SetSongChanged();
    // Same name but another id: this is a different song, not a newer version of the player's.
    backend.Write(RecordOf("anna"), {{"UserSongDataNew", R"({"uniqueId":"other","songName":"Tune"})"}});
    player.StayAway(TimeSpan::FromDays(1));
    AwaitConnection();
    player.GoTo(ESceneType::Sequencer);
    EXPECT_EQ(SequencerManager::Instance()->Tempo(), 140);
    SequencerScreenMain::Instance()->ExitToHub();  // without saving
    player.WaitForScreen();
    player.GoTo(ESceneType::Sequencer);
    // With the change given up, the desk shows the player's own song at tempo 100 again.
    EXPECT_EQ(SequencerManager::Instance()->Song(), song);
}
