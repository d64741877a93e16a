/*
 * Tests what the game offers from a server's packs and templates, what an account may change
 * there, and whether all that ships can be opened. The first fixture holds a TestBackend that the
 * tests write and read directly while the game goes through its managers, so that both sides can
 * be compared. The second fixture runs once for each mode: EachOpens starts a song, and ExpectOpen
 * waits for its scene, checks it and returns to the hub for the next one.
 */
#include "engine/sound/sound_log.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/library/packs/cache_custom_song_items.h"
#include "game/library/packs/song_pack_mode_pop_up.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/ui/popups/message_pop_up.h"
#include "tests/driver/library_test.h"
#include "tests/driver/test_backend.h"

class BackendPacksTest : public LibraryWays {
protected:
    static ServerCustomSongPackManager& Packs() { return *ServerCustomSongPackManager::Instance(); }
    static ServerSongTemplateManager& Templates() { return *ServerSongTemplateManager::Instance(); }

    // Flattens packs and templates into sorted lines, so that two states compare equal whatever
    // order the managers keep. It reads the managers, not the backend, and so shows what the game
    // itself would offer.
    static std::vector<std::string> AllThatIsOffered() {
        std::vector<std::string> all;
        for (const CustomSongPackData& pack : Packs().CustomSongPacks()) {
            all.push_back(Join(pack.songId, pack.songName, int(pack.songGenre), int(pack.difficulty), pack.mapLevelCount,
                               pack.jsonTracksData));
        }
        for (const SongTemplateData& each : Templates().Templates()) all.push_back(each.serverPath + each.jsonTracksData);
        std::ranges::sort(all);
        return all;
    }
    // The account must exist, and have its rank, before the sign-in. The developer's switch is
    // saved in both cases, so the rank alone separates the test that may export from the one that
    // is refused.
    void StartAsDeveloper(bool isAdministrator) {
        backend.CreateAccount("dev@example.org", Password);
        if (isAdministrator) backend.MakeAdministrator("dev@example.org");
        player.GoToHub();
        SignInAs("dev");
        Save().SaveData("DeveloperCustomSongsEnabled", "True");
        // The space at the end is there on purpose: the template exported from this song is
        // expected to be named without it.
        songId = AddOwnSong("Zebra Walk ");
        OpenLibrary();
    }
    // Fills in a form that is already open and submits it; difficulty and genre stay as the test
    // has set them.
    void ExportPack(std::string_view name) {
        player.Type("Pack Name", name);
        player.Type("Pack Artist", "Anna");
        Tap("Submit Button", 1);
    }

    TestBackend backend;
    // Empty until StartAsDeveloper has added the song; the export steps find its row by this id.
    std::string songId;
};

TEST_F(BackendPacksTest, WithoutAnAnswerTheCopiesHoldTheSamePacksAndTemplates) {
    // Neither JSON text can be parsed, so this pack must be passed over without taking the others
    // with it.
    backend.Write("songPacks/Broken",
                  {{"songId", "2"}, {"songDifficulty", "Easy"}, {"jsonMainData", "{"}, {"jsonTracksData", "["}});
    // The songId ties this record to pack 14, not its key, and its difficulty must show in the
    // item's text.
    backend.Write("songDifficulty/a", {{"songId", "14"}, {"songDifficulty", "Hard"}});
    player.GoToHub();
    const std::vector<std::string> online = AllThatIsOffered();
    EXPECT_EQ(Packs().CustomSongPacks().size() + 2, backend.Read("songPacks").Root().Size()) << "the broken one, and the next id";
    EXPECT_EQ(Templates().Templates().size(), backend.Read("songTemplates").Root().Size());
    EXPECT_EQ(CacheCustomSongItems::Instance()->GetSongItem(EWorldType::Natural, 14, ESongMode::Default)->DifficultyText(),
              "[Hard]");

    // Only paths that begin with "song" fail, which covers songPacks, songTemplates and
    // songDifficulty; other calls are still answered.
    backend.trouble = [](const BackendRequest& call) {
        return call.path.starts_with("song") ? ELineTrouble::Fail : ELineTrouble::None;
    };
    // First the server is there but its song calls fail, then it cannot be reached at all. The
    // restart makes the game load its lists anew, so they have to come from the copies.
    for (const bool isReachable : {true, false}) {
        backend.isReachable = isReachable;
        player.RestartGame();
        EXPECT_EQ(AllThatIsOffered(), online);
    }
    player.Wait(0.3f);
    OpenIsland();
    Select(14);
    Tap("Choices/Puzzles Button", 0);
    ASSERT_EQ(WaitForNextScreen(), ESceneType::MapUniversal);
    SeeResults();
    EnterFromMap(1);
    pupil.PlayLevel();
    SeeResults();
    EXPECT_EQ(LevelUnderBird(), 2);
}

TEST_F(BackendPacksTest, APackThatGivesNoLevelsSaysSoAndLeadsBackToTheList) {
    player.GoToHub();
    // A changed copy of pack 14 under the same id, so that selecting 14 meets a pack without
    // notes.
    CustomSongPackData silent = *Packs().GetSongPack(14);
    for (SequencerTrackData& track : silent.songTracksData) track.SetNotes({});
    // The pack carries its tracks twice, parsed and as text, so the text has to be made again to
    // match the emptied tracks.
    silent.jsonTracksData = SongJson::TracksText(silent.songTracksData);
    Packs().AddCustomSongPackItem(silent);
    player.Wait(0.3f);
    OpenIsland();
    Select(14);
    Tap("Choices/Puzzles Button", 1);
    ASSERT_TRUE(MessagePopUp::Instance()->IsOpen());
    Tap("OK Button", 1.5f);
    EXPECT_TRUE(SceneLauncher::IsHub() && List().IsOpen());
    // A start that fails must not leave the pack marked as bought.
    EXPECT_FALSE(Save().IsSongPackPurchased(14, silent.difficulty, ESongMode::Default));
}

TEST_F(BackendPacksTest, AnAdministratorExportsAndRemovesAPackAndATemplate) {
    StartAsDeveloper(true);
    TapOn(songId, "Export");
    // One step back leads to Hard, as the key of the record below shows.
    Tap("Difficulty/Previous Button", 0.1f);
    const int genre = static_cast<int>(Own().GetMySongDataWithId(songId)->Genre());
    // The form begins at the song's own genre, so as many steps back as its enum value reach value
    // 0: a genre of 3 takes three taps. The key below names that genre Universal.
    for (int step = 0; step < genre; ++step) Tap("Genre/Previous Button", 0.1f);
    // The name becomes part of a path, where a slash would begin a new level, so the form must
    // warn instead of exporting.
    ExportPack("a/b");
    EXPECT_TRUE(player.Find("Export Form/Warning").IsActive());
    // Read before the export, which uses up this id and raises the counter by one.
    const int newId = std::stoi(backend.Read("songPacks/_nextSongId").Root().AsText().value());
    ExportPack("A Zebra Walk ");
    // The key drops the spaces inside the name, while the stored name loses only the one at its
    // end.
    auto record = backend.ReadRecord("songPacks/Universal_Hard_AZebraWalk");
    // Joined without gaps: for id 50 the text is "50A Zebra WalkFalse2", a pack not yet released,
    // with two levels.
    EXPECT_EQ(Join(record["songId"], record["songName"], record["isReleased"], record["mapLevels"]),
              Join(newId, "A Zebra WalkFalse2"));
    EXPECT_EQ(backend.Read("songPacks/_nextSongId").Root().AsText(), std::to_string(newId + 1));

    Packs().isPushCustomSongDifficulty = true;
    // The serverPath becomes the key under songDifficulty, so the record is looked for at
    // songDifficulty/Zebra.
    Packs().difficultyOverrides = {{.serverPath = "Zebra", .songId = newId, .difficulty = ESongDifficulty::Medium}};
    Packs().LoadCustomSongDifficulty();
    player.Wait(0.3f);
    EXPECT_EQ(backend.ReadRecord("songDifficulty/Zebra"),
              (TestBackend::Record{{"songId", std::to_string(newId)}, {"songDifficulty", "Medium"}}));

    // The first round creates the template. The second meets the same name again and must show the
    // warning.
    for (const bool isTaken : {false, true}) {
        TapOn(songId, "Export");
        Tap("Mode/Next Button", 0.1f);
        Tap("Submit Button", 1);
        EXPECT_EQ(player.Find("Export Form/Warning").IsActive(), isTaken);
    }
    EXPECT_EQ(backend.ReadRecord("songTemplates/Beats_ZebraWalk")["name"], "Zebra Walk");
    Tap("Export Custom Song Pack Canvas/Pop-up/Window/Close Button");
    OpenTab("Templates");
    const auto zebra = Templates().GetTemplateData("Zebra Walk", ESongTemplateCategory::Beats);
    // The pointer leads into the manager's own list, so subtracting the list's start gives the
    // index: the third template has index 2 and stands in row 3.
    const int row = static_cast<int>(zebra - Templates().Templates().data()) + 1;  // below its heading
    Rows().ScrollTo(row);
    Tap(*Rows().RowAt(row)->Child("Buttons/Delete Button"));
    Confirm();
    // A record that is gone reads as an empty one.
    EXPECT_TRUE(backend.ReadRecord("songTemplates/Beats_ZebraWalk").empty());
    EXPECT_THAT(NamesShown(), testing::Not(testing::Contains("Zebra Walk")));

    Tap("Songs Page/Back Button");
    OpenIsland();
    Tap(*Row(newId).Child("Remove Button"));
    Confirm();
    EXPECT_TRUE(backend.ReadRecord("songPacks/Universal_Hard_AZebraWalk").empty());
    // The item must leave the cache as well, without a restart.
    EXPECT_FALSE(CacheCustomSongItems::Instance()->GetSongItem(EWorldType::Natural, newId, ESongMode::Default));
}

TEST_F(BackendPacksTest, TheDevelopersSwitchAloneChangesNothing) {
    StartAsDeveloper(false);
    const std::vector<std::string> before = AllThatIsOffered();
    // Also closes the message, which would otherwise stand in the way of the next step.
    const auto expectRefusal = [&] {
        EXPECT_THAT(MessagePopUp::Instance()->textMessage->GetText(), testing::StartsWith("Your account may not"));
        Tap("OK Button");
    };
    TapOn(songId, "Export");
    ExportPack("Zebra");
    expectRefusal();
    Tap("Export Custom Song Pack Canvas/Pop-up/Window/Close Button");
    OpenTab("Templates");
    Tap(*Rows().RowAt(1)->Child("Buttons/Delete Button"));
    Confirm();
    expectRefusal();
    // The game's own lists must keep what the server refused to delete or add.
    EXPECT_EQ(AllThatIsOffered(), before);
}

// ---- All that ships, in each of its modes. The way back to the hub is tested elsewhere, so it is left out here.

class ShippedSongsTest : public LibraryWays, public testing::WithParamInterface<ESongPackActionEvent> {
protected:
    // Its ASSERTs leave only this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE to stop
    // the test as well.
    void ExpectOpen(const SequencerSong& song) {
        // Counted before the scene opens, so that notes from its very start are included.
        const size_t notesBefore = SoundLog::All().size();
        const ESceneType scene = WaitForNextScreen();
        player.Wait(0.5f);
        const auto tracks = SequencerManager::Instance()->Tracks();
        ASSERT_EQ(tracks.size(), song.songTracksData.size());
        EXPECT_EQ(tracks.back()->Notes(), song.songTracksData.back().Notes());
        if (GetParam() == ESongPackActionEvent::Puzzles) {
            ASSERT_TRUE(SceneLauncher::IsMap());
            // value() throws if the song cannot be cut into levels, which fails the test here.
            const int lastLevel = MySongAnalyzeManager::Instance()->CountMapLevels(song).value();
            // The last level stands for the rest: a map with too few drums has none for it.
            EXPECT_NO_THROW(Drum(lastLevel)) << "the map has a drum for each level";
        } else if (GetParam() == ESongPackActionEvent::Performance) {
            ASSERT_EQ(scene, ESceneType::Concert);
            // At least four new notes have to sound within eight seconds.
            EXPECT_TRUE(player.WaitUntil([=] { return SoundLog::All().size() > notesBefore + 3; }, 8));
        } else {
            ASSERT_EQ(scene, ESceneType::Sequencer);
        }
        player.GoToHub();
        // The library can come back with this pop-up open, and the next song needs it out of the
        // way.
        SongPackModePopUp::Instance()->ForceClose();
    }
};

TEST_P(ShippedSongsTest, EachOpens) {
    player.GoToHub();
    OpenLibrary("Published");
    const std::vector songs(Published().PublishedSongs().begin(), Published().PublishedSongs().end());
    // Without this, an empty list would pass, since the loop would check nothing.
    ASSERT_GE(songs.size(), 40);
    for (const UserSongData& listed : songs) {
        SCOPED_TRACE(listed.songName);
        SongActions::Instance()->OnMySongItemSelect({listed.uniqueId, true}, true);
        player.Frames(2);
        // The enum says Performance where the button says Concert; the other two names agree.
        Tap(Join("Choices/", GetParam() == ESongPackActionEvent::Performance ? "Concert" : Enum::Name(GetParam()), " Button"), 0);
        ASSERT_NO_FATAL_FAILURE(ExpectOpen(*Published().GetPublishedSongData(listed.uniqueId)));
    }
    for (const SongTemplateData& each : ServerSongTemplateManager::Instance()->Templates()) {
        // Templates open only in the composer, so the other modes leave at the first one.
        if (GetParam() != ESongPackActionEvent::Composer) break;
        SCOPED_TRACE(each.name);
        SongActions::Instance()->OnSongTemplateItemSelect(each);
        ASSERT_NO_FATAL_FAILURE(ExpectOpen(each));
    }
    for (const CustomSongPackData& pack : ServerCustomSongPackManager::Instance()->CustomSongPacks()) {
        SCOPED_TRACE(pack.songName);
        // The level count stored with the pack must agree with what the analysis makes of its
        // notes.
        EXPECT_EQ(MySongAnalyzeManager::Instance()->CountMapLevels(pack), pack.mapLevelCount);
        // Bought, and its intro switched off, so that ProcessAction leads straight to the scene.
        Save().PurchaseSongPack(pack.songId, pack.difficulty, ESongMode::Default);
        Save().SaveSongPackPerformanceIntro(pack.songId, pack.difficulty, ESongMode::Default, false);
        CacheCustomSongItems::Instance()->GetSongItem(pack.songGenre, pack.songId, ESongMode::Default)->ProcessAction(GetParam());
        ASSERT_NO_FATAL_FAILURE(ExpectOpen(pack));
    }
}

INSTANTIATE_TEST_SUITE_P(Modes, ShippedSongsTest,
                         testing::Values(ESongPackActionEvent::Puzzles, ESongPackActionEvent::Performance,
                                         ESongPackActionEvent::Composer));
