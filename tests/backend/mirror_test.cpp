/*
 * Checks that the save on a device and its record on a test backend come together again after
 * whatever has parted them. Changes made through Save() are collected and sent, and an online
 * start merges the save with what the record holds by then. Tests typically change one side, often
 * with the line down, let WriteRecord play the other device or a restored server, restart, and
 * compare Save() with Record(). `account` and the data folder stand for the player and the device,
 * and have to be set before the restart that shall use them.
 */
#include <filesystem>

#include "engine/data/preferences.h"
#include "engine/data/unicode.h"
#include "engine/device/secrets.h"
#include "game/core/context/tuner.h"
#include "game/core/save/device_counts.h"
#include "game/core/save/save_store.h"
#include "game/library/songs/stored_songs.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/song_json.h"
#include "tests/core/save/save_fixture.h"

using testing::Contains;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::Key;
using testing::Not;
using testing::Pair;

namespace {
class MirrorTest : public SaveTest {
protected:
    void SetUp() override {
        RestartOnline();
        // The start has made calls of its own, which the tests that count calls must not see.
        backend.calls.clear();
    }
    void SwitchTo(std::string name) {
        account = std::move(name);
        RestartOnline();
    }
    // With the line gone, and on the disk.
    void SaveUnsent(const std::function<void()>& change) {
        // The line goes before the change, so that none of it gets out, and returns only after the
        // engine has stopped. The next online start is then the first that can send it.
        backend.isReachable = false;
        change();
        player.Frames();
        player.StopEngine();
        backend.isReachable = true;
    }
    void ShareDevice(bool isShared) {
        Save().SetMultiAccountEnabled(isShared);
        player.Frames();
    }
    // As a kill in the composer does.
    void LeaveOnDesk(std::string_view name) {
        // The song lies on the desk only; the list of songs doesn't have it yet.
        Save().SetNewSequencerSong(UserSongManager::Instance()->MakeMySong(name, {}).Text());
        player.Frames();
    }
    // Starts the game on that device and hands out the manager of this start. The tests use the
    // reference before they restart again.
    UserSongManager& SongsOn(const std::string& device) {
        player.settings.dataFolder = device;
        RestartOnline();
        UserSongManager::Instance()->Init();
        return *UserSongManager::Instance();
    }
};

// A different number of changes makes another version of the song with the same id.
std::string Song(std::string_view id, std::string_view name, int changes = 0) {
    return Join(R"({"uniqueId":")", id, R"(","songName":")", name, R"(","changes":)", changes, "}");
}
}  // namespace

TEST_F(MirrorTest, WritesOfASecondGoAsOneUpdateAlsoWhileTheGamesTimeStandsStill) {
    // The game's clock stands still from here on, so the sending must go by another one.
    Time::Pause();
    for (int coin = 0; coin < 30; ++coin) {
        Save().AddPlayerCoins(1);
        player.Frames();
    }
    Save().SaveData("Own.Key", "up");
    Save().SaveData("Kept", "here", true);
    Settle();
    ASSERT_LE(backend.calls.size(), 2u) << "one a second";
    // The update names its keys in order and writes Own.Key with an underscore, as a point is not
    // allowed in a path. The comma at the end makes sure that the number is compared whole.
    EXPECT_THAT(backend.calls.back().value, HasSubstr(Join(R"("Own_Key":"up","PlayerCoins":")", StarterCoins() + 30, R"(",)")));
    EXPECT_TRUE(player.WaitUntil([] { return !Server().IsSavingToDatabase(); }));

    Save().AddPlayerCoins(1);
    std::string read;
    // The coin has just been added and is not sent yet, so the answer shows whether the read
    // overtook the write.
    Server().DatabaseDefault()->Read(RecordPath() + "/PlayerCoins",
                                     Reply([&](const Answer& answer) { read = answer.value.Root().Text(); }));
    player.Frames(3);
    EXPECT_EQ(read, Join(StarterCoins() + 31)) << "any other call sends them first";
}

TEST_F(MirrorTest, ABadValueCostsOnlyItselfAndNoOlderValueOvertakesANewer) {
    backend.delayFrames = 30;
    Save().SaveData("Bad#Key", "1");
    // Longer than the 4 MiB that a text may have. The store refuses an update as a whole, so the
    // stars and coins must still find their way beside this one.
    Save().SaveData("Huge", std::string(4'200'000, 'x'));
    Save().AddPlayerStars(3);
    Save().AddPlayerCoins(1);
    // The first coin is on its way, with an answer 30 frames off, when the second is added. Should
    // the two writes change places, the record would end one coin short.
    Save().FlushData();
    Save().AddPlayerCoins(1);
    Server().SendSaveWrites();
    player.Wait(3);
    EXPECT_THAT(Record(), IsSupersetOf(TestBackend::Record{{"PlayerStars", "3"}, {"PlayerCoins", Join(StarterCoins() + 2)}}));
    EXPECT_TRUE(player.HasLogged("refused the value of Huge") && player.HasLogged("Bad#Key"));
}

TEST_F(MirrorTest, AChangeThatDidNotArriveGoesUpLater) {
    // Each mishap adds exactly one coin and leaves the line working, so the loop can ask for one
    // coin more after any of them.
    const std::pair<const char*, std::function<void()>> mishaps[] = {
        {"killed before it was sent",
         [&] {
             Save().AddPlayerCoins(1), player.Frames();
             RestartOnline();
         }},
        {"lost on the way",
         [&] {
             // Only the next call is lost; the restart after it has a line again.
             backend.nextCalls = {ELineTrouble::Stall};
             Save().AddPlayerCoins(1), player.Wait(20);
             RestartOnline();
         }},
        {"line down for a while",
         [&] {
             backend.isReachable = false;
             Save().AddPlayerCoins(1), Settle();
             backend.isReachable = true;
         }},
        {"refused, since the server has no room for more today",
         [&] {
             // Writes are answered with an error, while other calls get through to the backend as
             // usual.
             backend.intercept = [](const BackendRequest& call) {
                 return call.IsWrite() ? std::optional(BackendResponse{.error = "there is no room"}) : std::nullopt;
             };
             backend.calls.clear();
             Save().AddPlayerCoins(1), player.Wait(20);
             EXPECT_LE(backend.calls.size(), 2u) << "it is not asked again and again";
             // The pause catches the write of the star under way. The refusal is lifted before the
             // game goes on, so the coin has to go up without a further change.
             Save().AddPlayerStars(1), player.Pause();  // that answer is still to come
             backend.intercept = {};
             player.Resume();
         }},
        {"saved in the background",
         [&] {
             // The coin is added and flushed while the game is paused, when no frames run that
             // would send it later.
             player.Pause();
             Save().AddPlayerCoins(1), Save().FlushData();
             player.Resume();
         }},
    };
    for (const auto& [name, mishap] : mishaps) {
        const int coins = Save().PlayerCoins();
        mishap();
        Settle();
        EXPECT_EQ(Record()["PlayerCoins"], Join(coins + 1)) << name;
    }
}

TEST_F(MirrorTest, QuittingSendsWhatIsCollectedAndNothingIsSentTwice) {
    Save().AddPlayerCoins(1);
    const int coins = Save().PlayerCoins();
    // The answer comes 90 frames late, so quitting has to wait for it instead of just sending.
    backend.delayFrames = 90;
    player.Quit();
    backend.delayFrames = 0;
    EXPECT_EQ(Record()["PlayerCoins"], Join(coins));
    // Another device has spent or earned meanwhile. If the quit had not noted that its write
    // arrived, the restart would count that coin again and not end at 900.
    WriteRecord({{"PlayerCoins", "900"}});
    RestartOnline();
    EXPECT_EQ(Save().PlayerCoins(), 900);
    backend.calls.clear();
    RestartOnline();
    const auto isPurse = [](const BackendRequest& call) { return call.value.find("PlayerCoins") != std::string::npos; };
    EXPECT_EQ(std::ranges::count_if(backend.calls, isPurse), 0) << "nothing has changed";
}

TEST_F(MirrorTest, TwoDevicesOfOneAccountEndWithTheFurtherProgressTheLastWalletAndAllSongs) {
    // A name that holds the very text which parts two songs in the list. It must come through the
    // merge in one piece.
    const std::string oddName = "la}..{la";
    // The state that both devices share before they go apart.
    Save().SaveMyNewSongLevelStars("song", 1, 1);
    Save().SavePianoKeyboardKeyColors(2);
    Save().SetUserSongDataNew(Song("a", "Old"));
    Settle();
    SaveUnsent([&] {
        Save().SavePlayerExp(100);
        Save().RemovePlayerHearts(4);
        Save().AddPlayerCoins(50);
        Save().SaveMyNewSongPuzzleState("song", 1, 0, LevelState::perfect);
        Save().SaveData("LevelTime.song.1", "30");
        Save().SaveData("LevelTime.song.2", "30");
        Save().SetUserSongDataNew(Join(Song("a", "Edited", 1), "..", Song("b", "Here")));
    });
    // What the other device has sent meanwhile, with the record's form of the keys: underscores
    // where the save has points.
    WriteRecord({{"LevelStars_song_1", "3"},
                 {"PlayerExp", "900"},
                 {"PlayerHearts", "3"},
                 {"PuzzleState_song_1:0", "waitingToUnlock"},
                 {"PlayerCoins", "20"},
                 {"PlayerDiamonds", "77"},
                 {"SettingsPianoKeyboardKeyColors", "?"},
                 {"LevelTime_song_1", "20"},
                 {"LevelTime_song_2", "40"},
                 {"UserSongDataNew", Join(Song("c", oddName), "..", Song("a", "Old"))}});
    RestartOnline();
    // The further progress holds: 3 stars over 1, 900 experience over 100, perfect over
    // waitingToUnlock. Of two times the shorter one holds, 20 of 30 and 20, but 30 of 30 and 40.
    // An unreadable colour doesn't replace the 2. Of the song a the edited version stays, and c,
    // known to the record alone, comes last.
    const TestBackend::Record expected{
        {"LevelStars.song.1", "3"},
        {"PlayerExp", "900"},
        {"PlayerHearts", "3"},
        {"PuzzleState.song.1:0", "perfect"},
        {"PlayerCoins", "550"},
        {"PlayerDiamonds", "77"},
        {"SettingsPianoKeyboardKeyColors", "2"},
        {"LevelTime.song.1", "20"},
        {"LevelTime.song.2", "30"},
        {"UserSongDataNew", Join(Song("a", "Edited", 1), "..", Song("b", "Here"), "..", Song("c", oddName))}};
    for (const auto& [key, value] : expected) {
        EXPECT_EQ(Save().FetchData(key), value) << key;
        // Both sides must end alike, so each value is looked up once under the save's key and once
        // under the record's.
        EXPECT_EQ(Record()[ServerManager::ValidateDatabaseKey(key)], value) << key;
    }
}

TEST_F(MirrorTest, WhatTwoDevicesEarnAndSpendApartIsCountedOnceWhateverIsLostOnTheWay) {
    const std::string phone = player.settings.dataFolder, tablet = phone + "-next";
    Save().AddPlayerCoins(500);
    Settle();
    int coins = Save().PlayerCoins();
    // Taken before the turns, so that it knows nothing of what they earn and spend.
    const TestBackend::Record backup = Record();
    for (const std::string& device : {tablet, phone, tablet, phone}) {
        player.settings.dataFolder = device;
        RestartOnline();
        // The coins may have arrived although the game hears nothing of it. Sending them once more
        // must not add them twice.
        backend.nextCalls = {ELineTrouble::LoseAnswer};
        Save().AddPlayerCoins(30), coins += 30;
        Settle();
        // Each turn makes 30 - 100 = -70, and four turns -280, half of the steps known to one
        // device alone until its next visit.
        SaveUnsent([&] { Save().RemovePlayerCoins(100), coins -= 100; });
    }
    WriteRecord({backup.begin(), backup.end()});  // the server is restored
    // The tablet comes twice, since at its first visit the restored server lacks what the phone
    // still has to tell.
    for (const std::string& device : {tablet, phone, tablet}) {
        player.settings.dataFolder = device;
        RestartOnline();
    }
    EXPECT_EQ(Save().PlayerCoins(), coins);
    EXPECT_EQ(Record()["PlayerCoins"], Join(coins));

    // Together they spend twice what there is. The purse then stops at 0, and the debt doesn't
    // swallow the next 5 coins, which both devices see.
    for (const std::string& device : {phone, tablet}) {  // both spend the same
        player.settings.dataFolder = device;
        Restart();
        SaveUnsent([&] { Save().RemovePlayerCoins(coins); });
    }
    RestartOnline();
    player.settings.dataFolder = phone;
    RestartOnline();
    EXPECT_EQ(Save().PlayerCoins(), 0);
    Save().AddPlayerCoins(5);
    Settle();
    player.settings.dataFolder = tablet;
    RestartOnline();
    EXPECT_EQ(Save().PlayerCoins(), 5);
}

TEST_F(MirrorTest, ACopiedDataFolderAndTheOneThatItCameFromLoseNoneOfEachOthersCoins) {
    const std::string old = player.settings.dataFolder, copy = old + "-copy";
    Save().AddPlayerCoins(300);
    Settle();
    // The files are copied at rest, with the 300 coins in them. Both folders then claim to be the
    // same device, and each adds 100 of its own: 300 + 100 + 100 is 500 above the starter's coins.
    player.StopEngine();
    std::filesystem::copy(old, copy, std::filesystem::copy_options::recursive);
    for (const std::string& folder : {old, copy}) {
        player.settings.dataFolder = folder;
        Restart();
        SaveUnsent([] { Save().AddPlayerCoins(100); });
    }
    for (const std::string& folder : {old, copy}) {
        player.settings.dataFolder = folder;
        RestartOnline();
    }
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() + 500);
    const std::string counts = Save().FetchData("PlayerCoinsByDevice");
    EXPECT_EQ(std::ranges::count(counts, ':'), 3) << "a restart begins no new count: " << counts;
}

TEST_F(MirrorTest, CountsThatHaveWaitedGoAlongWithTheirValue) {
    DeviceCounts counts;
    counts.Add("changes");
    {
        // While the flag is up, a value is kept but doesn't go out by itself, not even in the time
        // that Settle gives.
        const RaisedFlag unhurried(SaveStore::IsUnhurried());
        counts.KeepBeside("List");
    }
    Settle();
    EXPECT_THAT(Record(), Not(Contains(Key("ListByDevice"))));
    // The text is the same as before. It must go out nevertheless, as the value beside it is no
    // longer waiting.
    counts.KeepBeside("List");
    Settle();
    EXPECT_EQ(Record()["ListByDevice"], counts.Text());
}

TEST_F(MirrorTest, WhatHasWaitedAndIsLostOnTheWayGoesOnceTheLineIsBack) {
    {
        const RaisedFlag unhurried(SaveStore::IsUnhurried());
        Save().SaveData("SavedCollaborations", "songs");
    }
    backend.nextCalls = {ELineTrouble::Stall};
    // The flush sends what has waited, and this call gets lost. No further change follows, so the
    // game has to try again of its own accord.
    Save().FlushData();
    player.Wait(40);
    EXPECT_EQ(Record()["SavedCollaborations"], "songs");
}

TEST_F(MirrorTest, ATutorialThatIsDoneOnOneDeviceIsDone) {
    const std::tuple<std::string, std::string, std::string> steps[] = {
        // the later step first
        {"Tutorial_FTUE_State", "Finished", "FirstSong"},
        {"Tutorial_FTUE_State", "SelectFirstSong", "GoToSongs"},  // where nobody can go on
        {"TutorialFirstTime", "false", "true"},
        {"InfoBubbleTutorialSkipButton", "False", "True"},
    };
    for (const auto& [key, later, earlier] : steps) {
        // Both ways round: a merge that simply took the device's value, or simply the server's,
        // would pass one of them and fail the other.
        for (const bool isLaterHere : {true, false}) {
            SaveUnsent([&, key = key, own = isLaterHere ? later : earlier] { Save().SaveData(key, own); });
            WriteRecord({{key, isLaterHere ? earlier : later}});
            RestartOnline();
            EXPECT_EQ(Save().FetchData(key), later);
            EXPECT_EQ(Record()[key], later);
        }
    }
}

TEST_F(MirrorTest, TwoSongsOfOneNameGetNamesOfTheirOwnWhichStay) {
    // Reads the names out of the list by id. An id that isn't there is left out of the map, so a
    // lost song shows in the comparison. The 12 is the length of "songName":" with its quotes and
    // colon.
    const auto names = [](const std::string& list) {
        std::map<std::string, std::string> names;
        for (const char* id : {"a", "b", "c", "new"}) {
            const size_t song = list.find(Join(R"("uniqueId":")", id, '"'));
            if (song == list.npos) continue;
            const size_t name = list.find(R"("songName":")", song) + 12;
            names[id] = list.substr(name, list.find('"', name) - name);
        }
        return names;
    };
    const std::string first = player.settings.dataFolder, second = first + "-next";
    const std::map<std::string, std::string> expected{{"a", "Tune"}, {"b", "Tune_1"}, {"c", "Tune_2"}};
    Save().SetUserSongDataNew(Song("a", "Tune"));
    Settle();

    // A guest on a second device has two more songs called Tune. At the sign-in the account's song
    // keeps the name, and the others get _1 and _2 in their order.
    player.settings.dataFolder = second;
    SwitchTo("");
    Save().SetUserSongDataNew(Join(Song("b", "Tune"), "..", Song("c", "Tune")));
    Save().SetMySequencerSong("Tune");
    Settle();
    SwitchTo("anna");
    EXPECT_EQ(names(Save().GetUserSongDataNew()), expected);
    EXPECT_EQ(Save().MySequencerSong(), "Tune_1") << "the song on the desk stays there";

    // Both go on without a line; an edited song has a new id and keeps its name.
    SaveUnsent([&] {
        // The old id is marked as replaced before the list with the new one is stored, or c would
        // come back beside its edited version.
        Save().SetUserSongReplaced("c", true);
        Save().SetUserSongDataNew(Unicode::Replace(Save().GetUserSongDataNew(), R"("c")", R"("new")"));
    });
    player.settings.dataFolder = first;
    Restart();
    SaveUnsent([] { Save().SetUserSongDataNew(Join(Song("a", "Tune"), "..", Song("d", "Other"))); });
    // Each device comes twice, so that both have seen the other's changes and a second merge could
    // do harm if it gave names anew.
    for (const std::string& device : {first, second, first, second}) {
        player.settings.dataFolder = device;
        RestartOnline();
    }
    const std::map<std::string, std::string> afterwards{{"a", "Tune"}, {"b", "Tune_1"}, {"new", "Tune_2"}};
    EXPECT_EQ(names(Record()["UserSongDataNew"]), afterwards);
}

TEST_F(MirrorTest, AGuestsProgressAndPurseAreUnitedWithAnAccountsWhoseNameHolds) {
    Save().SavePlayerExp(40), Save().AddPlayerCoins(5), Save().SavePlayerName("Anna");
    Save().SaveMyNewSongLevelStars("song", 1, 3);
    Save().SetUserSongDataNew(Song("a", "Anna's"));
    Settle();

    // A fresh device, on which a guest plays before signing in.
    ChangeDevice();
    SwitchTo("");
    Save().SavePlayerExp(300), Save().AddPlayerCoins(400), Save().SavePlayerName("Guesty");
    Save().SavePlayerSocialName("Guesty"), Save().SetPlayerAge(46);  // as the welcome does
    Save().SaveMyNewSongLevelStars("song", 1, 1), Save().SaveMyNewSongLevelStars("song", 2, 2);
    Save().SetAccessoryHatPurchased(EPlayerAccessoryHat::Crown, true);
    Save().SetUserSongDataNew(Song("g", "Guest's"));
    Settle();
    // Record() goes by the account, so this looks at Anna's record while the guest's save is still
    // the one that is open. It must be untouched.
    account = "anna";
    EXPECT_EQ(Record()["PlayerExp"], "40");

    RestartOnline();
    // Experience is the higher of 40 and 300, and stars are compared level by level. The coins are
    // 5 + 400 on top of one starter pack, since the guest's own pack isn't added. The account's
    // name stays.
    const TestBackend::Record expected{{"PlayerExp", "300"},
                                       {"PlayerCoins", Join(StarterCoins() + 405)},
                                       {"PlayerName", "Anna"},
                                       {"LevelStars_song_1", "3"},
                                       {"LevelStars_song_2", "2"},
                                       {"IsAccessoryHatPurchased_Crown", "True"},
                                       {"UserSongDataNew", Join(Song("a", "Anna's"), "..", Song("g", "Guest's"))}};
    EXPECT_THAT(Record(), IsSupersetOf(expected));
    for (const auto& [name, value] : expected) EXPECT_EQ(Save().FetchData(Server().ValidateLocalKey(name)), value);
    EXPECT_EQ(UserSongManager::Instance()->FindPlayerArtistName(), "Anna") << "as the class knows her";
    EXPECT_EQ(Save().PlayerAge(), 0) << "or no gate would ask for a grown-up any more";

    ChangeDevice();
    SwitchTo("");
    // The guest spends its whole starter pack, which must cost the account nothing.
    Save().RemovePlayerCoins(StarterCoins());
    Settle();
    SwitchTo("anna");
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() + 405) << "a guest spends a starter pack of its own";
}

TEST_F(MirrorTest, WhatAGuestSpendsIsNotTakenFromAnAccountThatReachesTheServerLater) {
    const std::string phone = player.settings.dataFolder;
    // Anna's 200 coins exist on the phone only; the server has heard nothing of them.
    SaveUnsent([] { Save().AddPlayerCoins(200); });
    ChangeDevice();
    SwitchTo("");
    Save().RemovePlayerCoins(150);
    Settle();
    SwitchTo("anna");
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() - 150) << "as far as the server knows, the account is new";
    // Now the phone brings the account's own purse. The guest's 150 are then a matter of a guest's
    // starter pack, so the sum is 200 above the starter's coins and not 50.
    player.settings.dataFolder = phone;
    RestartOnline();
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() + 200);
}

TEST_F(MirrorTest, ASongThatWasDeletedWithoutALineLeavesTheRecordToo) {
    Save().SetUserSongDataNew(Join(Song("a", "Kept"), "..", Song("b", "Deleted")));
    Settle();
    SaveUnsent([] {
        // The merge keeps songs that either side has, so a song that is merely absent here would
        // return from the record. The mark tells that it was deleted.
        Save().SetUserSongReplaced("b", true);
        Save().SetUserSongDataNew(Song("a", "Kept"));
    });
    RestartOnline();
    EXPECT_EQ(Save().GetUserSongDataNew(), Song("a", "Kept"));
    EXPECT_EQ(Record()["UserSongDataNew"], Song("a", "Kept"));
}

TEST_F(MirrorTest, ASongThatIsSavedOnceMoreStaysWhereAnotherDeviceHasDeletedItMeanwhile) {
    const std::string phone = player.settings.dataFolder, tablet = phone + "-next";
    SongsOn(phone).UpdateMySong("Rain", {});
    Settle();
    UserSongManager& onTablet = SongsOn(tablet);
    // This deletion is of the first version. The phone saves the song once more before the server
    // hears of it, so the newer version has to survive.
    SaveUnsent([&] { onTablet.RemoveMySong("Rain"); });
    SongsOn(phone).UpdateMySong("Rain", {});
    Settle();
    ASSERT_TRUE(SongsOn(tablet).IsExistsMySong("Rain"));
    // The tablet has the newer version now, and deletes that.
    UserSongManager::Instance()->RemoveMySong("Rain");
    Settle();
    EXPECT_FALSE(SongsOn(phone).IsExistsMySong("Rain")) << "deleted for good";
}

TEST_F(MirrorTest, ASongsNewNameStaysWhereAnotherDeviceSavesAnyOtherSong) {
    const std::string phone = player.settings.dataFolder, tablet = phone + "-next";
    SongsOn(phone).UpdateMySong("Rain", {});
    Settle();
    UserSongManager& onTablet = SongsOn(tablet);
    Save().SetMySequencerSong("Rain");
    // The tablet stores its list with the old name Rain in it. Its song Snow must arrive without
    // bringing that name back.
    SaveUnsent([&] { onTablet.UpdateMySong("Snow", {}); });
    SongsOn(phone).RenameMySong("Rain", "Dew");
    Settle();
    for (const std::string& device : {tablet, phone, tablet})
        EXPECT_THAT(SongsOn(device).GetMySongNames(), testing::UnorderedElementsAre("Dew", "Snow")) << device;
    EXPECT_EQ(Save().MySequencerSong(), "Dew") << "it still lies on the desk";

    // Both give it a name before either hears of the other's.
    SaveUnsent([] { UserSongManager::Instance()->RenameMySong("Dew", "Wind"); });
    SongsOn(phone);
    SaveUnsent([] { UserSongManager::Instance()->RenameMySong("Dew", "Ice"); });
    // The tablet is the first to reach the server, so Wind is there when the phone comes with Ice.
    // The song is kept once, under the name that arrived first.
    for (const std::string& device : {tablet, phone, tablet})
        EXPECT_THAT(SongsOn(device).GetMySongNames(), testing::UnorderedElementsAre("Wind", "Snow")) << device;
}

TEST_F(MirrorTest, WhatIsComposedOnOneDeviceStaysWhereAnotherHasDeletedTheVersionThatItKnew) {
    const std::string phone = player.settings.dataFolder, tablet = phone + "-next";
    // The song goes from the desk into the list, the way of a player who composes, and not by a
    // call that updates a song by name.
    const auto compose = [&] {
        LeaveOnDesk("Rain");
        StoreSongOnDesk();
    };
    SongsOn(phone);
    compose(), Settle();
    UserSongManager& onTablet = SongsOn(tablet);
    SaveUnsent([&] { onTablet.RemoveMySong("Rain"); });
    SongsOn(phone);
    compose(), Settle();
    // Exactly one Rain is left: the tablet's deletion takes neither the new version away, nor does
    // the old one come back beside it.
    for (const std::string& device : {tablet, phone}) EXPECT_THAT(SongsOn(device).GetMySongNames(), testing::ElementsAre("Rain"));
}

TEST_F(MirrorTest, ASongThatCameBackStaysHoweverManyOthersAreDeletedLater) {
    SaveUnsent([] { Save().SetUserSongReplaced("rain", true); });
    WriteRecord({{"UserSongsReplaced", "<rain+2>"}});
    RestartOnline();
    Save().SetUserSongReplaced(std::string(7950, 'x'), true);  // the list's room is nearly used up
    // The check follows each deletion, since wherever the list runs out of room, it must not
    // forget that the song came back and still remember that it was deleted.
    for (int other = 10; other < 30; ++other) {
        Save().SetUserSongReplaced(Join(other), true);
        EXPECT_FALSE(Save().IsUserSongReplaced("rain")) << other;
    }
}

TEST_F(MirrorTest, PracticeRunsOfOneNumberAreAllKept) {
    const auto run = [](std::string_view id) { return Join(R"({"practiceRunId":")", id, "\"}"); };
    // Each letter is the id of a run, and its place is the number. The loop goes one number beyond
    // the last, where nothing may be, so a run that is doubled shows as well.
    const auto expectRuns = [&](std::string_view ids) {
        for (size_t number = 0; number <= ids.size(); ++number) {
            const std::string key = Join("PracticeRunData_", number),
                              expected = number < ids.size() ? run(ids.substr(number, 1)) : "";
            EXPECT_EQ(Record()[key], expected) << key;
            EXPECT_EQ(Preferences::GetString(key), expected) << key;
        }
    };
    WriteRecord({{"PlayerExp", "40"}, {"PracticeRunData_0", run("a")}});
    ChangeDevice();
    SwitchTo("");
    Save().SaveData("PracticeRunData_0", run("g")), Save().SaveData("PracticeRunData_1", run("h"));
    Settle();
    SwitchTo("anna");
    // The account's run stays at 0. The guest's g, which had that number too, moves to 1, and h to
    // 2.
    expectRuns("agh");

    SaveUnsent([&] { Save().SaveData("PracticeRunData_3", run("p")); });
    WriteRecord({{"PracticeRunData_3", run("b")}});
    account = "ben";
    WriteRecord({{"PlayerExp", "1"}});
    // Ben's turn puts Anna's save aside with its unsent run, and none of her runs may be seen in
    // his.
    RestartOnline();
    expectRuns("");
    SwitchTo("anna");
    // The record's b keeps the number 3 and p moves to 4. The second start must not add p again.
    RestartOnline();
    expectRuns("aghbp");
}

TEST_F(MirrorTest, AWithdrawalOnAnotherDeviceEndsTheConsentHere) {
    for (const bool hasSiblingPlayed : {false, true}) {
        // Set anew in each round, as the one before has ended with the consent withdrawn.
        Save().SetPlayerAge(40), Save().SetPrivacyConsentGiven(true), Save().SetPrivacyConsentEnabled(false);
        Settle();
        // With 35 the consent holds; with 12 it ends, also if Anna's save had been put aside for a
        // sibling in between.
        for (const int age : {35, 12}) {
            WriteRecord({{"PlayerAge", Join(age)}});
            if (hasSiblingPlayed) SwitchTo("ben");
            SwitchTo("anna");
            EXPECT_EQ(Save().IsPrivacyConsentGiven(), age == 35) << hasSiblingPlayed;
            EXPECT_FALSE(Save().IsEnablePrivacyConsent()) << "or the child would be asked at each start after a sibling's turn";
        }
    }
}

TEST_F(MirrorTest, AWithdrawalHoldsAlsoWhereAKillHasLeftTheCopyThatWaited) {
    Save().SetPlayerAge(40), Save().SetPrivacyConsentGiven(true);
    Settle();
    SwitchTo("ben");
    const std::string waiting = player.settings.dataFolder + "/waiting", copy = waiting + "-copy";
    // Ben's start has put Anna's save, with the consent in it, into this folder. The copy keeps
    // that state.
    std::filesystem::copy(waiting, copy);
    SwitchTo("anna");
    ASSERT_TRUE(Save().IsPrivacyConsentGiven());
    SaveUnsent([] { Save().SetPlayerAge(17), Save().SetPrivacyConsentGiven(false); });
    // The old copy is put back, as if it had not been removed when Anna took over. It still says
    // that she is 40 and agrees, and must not win over the newer save.
    std::filesystem::remove_all(waiting), std::filesystem::rename(copy, waiting);
    RestartOnline();
    EXPECT_EQ(Save().PlayerAge(), 17);
    EXPECT_FALSE(Save().IsPrivacyConsentGiven());
}

TEST_F(MirrorTest, NameAgeAndConsentStayWhereTheServerGoesBackToABackupWithoutThem) {
    Save().SavePlayerName("Anna"), Save().SetPlayerAge(40), Save().SetPrivacyConsentGiven(true);
    Settle();
    Save().AddPlayerStars(1);  // so the disk knows that they have arrived
    Settle();
    ASSERT_EQ(Record()["PlayerName"], "Anna");
    // Both entries vanish from the record. That they are gone is no word of the player's, so the
    // device's values stay and so does the consent that hangs on the age.
    WriteRecord({{"PlayerName", std::nullopt}, {"PlayerAge", std::nullopt}});
    RestartOnline();
    EXPECT_EQ(Save().GetPlayerName(), "Anna");
    EXPECT_EQ(Save().PlayerAge(), 40);
    EXPECT_TRUE(Save().IsPrivacyConsentGiven());
}

TEST_F(MirrorTest, ATeacherWithANewAccountGetsTheStartersBonusOnce) {
    // Worked out before the switch: the purse of a start plus what a teacher gets on top.
    const int coins = Save().PlayerCoins() + Tuner::Instance()->GetStarterPackIncreaseStudyModeCoins();
    Save().SetStudyGroupTeacher(true);
    player.Frames();
    account = "new";
    // The second start finds the account known, and must not pay the bonus again.
    for (int start = 0; start < 2; ++start) {
        RestartOnline();
        EXPECT_EQ(Save().PlayerCoins(), coins);
    }
}

TEST_F(MirrorTest, AfterAnotherAccountsANewOneStartsAnewAndOneWithARecordGetsThat) {
    Save().GenerateDeviceID();
    Save().SetStudyGroupTeacher(true);
    Save().AddPlayerStars(5);
    player.Frames();
    const std::string deviceId = Save().GetDeviceID();
    account = "ben";
    // A record without any progress counts as a new account. It still doesn't get the stars, since
    // Anna's are no guest's.
    WriteRecord({{"RegistrationToken", "t"}});
    RestartOnline();
    EXPECT_EQ(Save().PlayerStars(), 0) << "only a guest's progress goes into a new account";
    EXPECT_THAT(Record(), Not(testing::AnyOf(Contains(Key("Device_ID")), Contains(Key("PlayerStars")))));

    account = "cleo";
    // Progress comes from the record, but the device's id and its teacher mode stay. Consent,
    // sharing and student mode are not taken over from it either, nor is an entry that looks like
    // something put aside.
    WriteRecord({{"PlayerExp", "40"},
                 {"Device_ID", "other"},
                 {"PrivacyConsentGiven", "True"},
                 {"MultiAccountEnabled", "True"},
                 {"StudyGroupStudentEnabled", "True"},
                 {"Parked:x", "y"}});
    RestartOnline();
    EXPECT_EQ(Save().PlayerExp(), 40);
    EXPECT_EQ(Save().PlayerStars(), 0);
    EXPECT_EQ(Save().GetDeviceID(), deviceId);
    EXPECT_TRUE(Save().IsStudyGroupTeacherEnabled());
    EXPECT_FALSE(Save().IsPrivacyConsentGiven() || Save().IsMultiAccountEnabled() || Save().IsStudyGroupStudentEnabled());
    EXPECT_FALSE(Save().HasLocalKey("Parked:x"));
    EXPECT_THAT(Record(), Not(Contains(Key("PlayerStars"))));
}

TEST_F(MirrorTest, AtAnotherBackendTheSamePasswordOpensTheSaveAndAnotherOneDoesNot) {
    Save().AddPlayerStars(5), Save().AddPlayerCoins(5);
    Settle();
    // From here on the game's line leads to this one. The account is made there anew, and the same
    // password lets the save on the disk go with it.
    TestBackend other;  // knows nobody
    RestartOnline();
    EXPECT_EQ(Save().PlayerStars(), 5);
    Save().AddPlayerStars(1), Save().AddPlayerCoins(1);
    Settle();

    TestBackend third;  // where somebody else bears her name
    // The address is the same but the password isn't, so this is another player: she begins with 0
    // stars, and what she earns stays apart.
    third.CreateAccount(Address(), "another password");
    Restart();
    player.Frames();
    Server().SetUserEmailSignIn(Address(), "another password");
    Server().SetValidConnectionTryout(false);
    Server().Init();
    ASSERT_TRUE(player.WaitUntil([] { return Server().IsReady(); }));
    EXPECT_EQ(Save().PlayerStars(), 0);
    Save().AddPlayerStars(2);
    Settle();

    // Back at the first backend, which knows the 5 stars. The one from the second backend comes
    // along, the 2 from the third don't, which makes 6.
    BackendLine::SetOpener([this] { return backend.OpenLine(); });
    RestartOnline();
    EXPECT_EQ(Save().PlayerStars(), 6);
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() + 6);
    EXPECT_EQ(Record()["PlayerStars"], "6");
}

TEST_F(MirrorTest, AtAnotherBackendANameOpensItsSaveHoweverAKeyboardWritesIt) {
    // This name and the next differ in their vowel signs only. Dropping marks of every kind would
    // make one name of two.
    account = "मय";
    RestartOnline();
    Save().AddPlayerStars(5);
    Settle();
    account = "मिया";
    TestBackend other;
    RestartOnline();
    EXPECT_EQ(Save().PlayerStars(), 0) << "another child with the same password";

    // Here the mark only doubles a consonant, and a name with it and one without it are the same.
    account = "محمّد";
    RestartOnline();
    Save().AddPlayerStars(3);
    Settle();
    account = "محمد";
    TestBackend third;
    RestartOnline();
    EXPECT_EQ(Save().PlayerStars(), 3) << "the sign that most leave out";
}

TEST_F(MirrorTest, WhatWasUnsentWhenAnotherAccountCameWaitsForItsOwner) {
    SaveUnsent([] {
        Save().AddPlayerStars(5), Save().AddPlayerCoins(7);
        Save().SaveData("PlayerLogInDate", "100"), Save().SaveData("PlayerLogInDateCount", "3");
    });
    // Date and count belong together: day 200 is later than 100, so its count of 4 comes along,
    // whatever the unsent save says.
    WriteRecord({{"PlayerLogInDate", "200"}, {"PlayerLogInDateCount", "4"}});  // the next day's present, on another device
    account = "ben";
    WriteRecord({{"PlayerExp", "40"}});
    RestartOnline();
    EXPECT_EQ(Save().PlayerStars(), 0);
    // Neither her progress nor the entries under which it waits may be sent into Ben's record.
    EXPECT_THAT(Record(), Each(Key(Not(testing::AnyOf("PlayerStars", "PlayerCoins", testing::StartsWith("Parked"))))));

    SwitchTo("anna");
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() + 7);
    EXPECT_EQ(Save().PlayerExp(), 0);
    EXPECT_EQ(Save().FetchData("PlayerLogInDateCount"), "4") << "or that day would pay twice";
    EXPECT_THAT(Record(), IsSupersetOf(TestBackend::Record{{"PlayerStars", "5"}, {"PlayerCoins", Join(StarterCoins() + 7)}}));
    // Once the save has gone back to its owner, nothing of it may be left among the waiting
    // entries.
    EXPECT_TRUE(Preferences::WithPrefix("Parked:" + *Server().GetUserId()).empty());
}

TEST_F(MirrorTest, ASaveWaitsForYearsOnlyWhereTheRecordLacksSomeOfIt) {
    const std::filesystem::path folder = player.settings.dataFolder + "/waiting";
    for (const bool isUnsent : {false, true}) {
        SwitchTo("anna");
        Save().AddPlayerStars(1);
        // The flush puts on the disk that the star has arrived, which decides below whether the
        // save may go.
        Settle(), Preferences::Flush();  // with what is confirmed now
        if (isUnsent) SaveUnsent([] { Save().AddPlayerStars(1); });
        SwitchTo("ben");
        ASSERT_FALSE(std::filesystem::is_empty(folder));
        // Makes the waiting save two years old without waiting for it. Ben's is put aside later
        // and stays young.
        for (const auto& file : std::filesystem::directory_iterator(folder))
            std::filesystem::last_write_time(file, file.last_write_time() - std::chrono::years(2));
        // The next change of players clears out. Anna's old save goes if the record has all of it,
        // which leaves Ben's alone; with an unsent star in it, both stay.
        SwitchTo("cleo");
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), isUnsent ? 2 : 1) << "and Ben's";
        std::filesystem::remove_all(folder);
    }
}

TEST_F(MirrorTest, AfterASignOutNothingGoesOutEvenIfTheLineWasDownThen) {
    Save().AddPlayerCoins(1);
    Server().SignOut();
    Save().AddPlayerCoins(1);
    Settle();
    // The coin from before the sign-out has arrived, the one after it has not.
    EXPECT_EQ(Record()["PlayerCoins"], Join(StarterCoins() + 1));

    // This start brings up the coin that was added after the sign-out, which makes 2. The next one
    // is added without a line and after a sign-out, and stays out even when the line is back.
    RestartOnline();
    backend.isReachable = false;
    Server().SignOut();
    Save().AddPlayerCoins(1);
    backend.isReachable = true;
    Settle();
    EXPECT_EQ(Record()["PlayerCoins"], Join(StarterCoins() + 2));
}

TEST_F(MirrorTest, ASaveOfAnOldBuildIsMergedNotReplacedAndTheShippedBuildIsNotOld) {
    for (const int build : {1, Tuner::Instance()->buildVersionAndroid}) {
        SaveUnsent([&] { Save().SetBuildVersion(build), Save().AddPlayerStars(1); });
        // The steps of an online start, taken one by one, so that the flag can be read after the
        // sign-in has begun and before the merge has ended it.
        Restart();
        player.Frames();
        Server().SetUserEmailSignIn(Address(), Password);
        Server().Init();
        player.Frames();
        EXPECT_EQ(Save().IsGameUpdateNewSignInDesign(), build == 1);
        Settle(), Settle();
        EXPECT_FALSE(Save().IsGameUpdateNewSignInDesign());
    }
    EXPECT_EQ(Record()["PlayerStars"], "2");
}

TEST_F(MirrorTest, ThirtyPupilsTakeTurnsOnOneDeviceAndEachKeepsTheOwn) {
    Save().SetMultiAccountEnabled(true);
    Save().SetMultiAccountPreserveStudentMode(true);
    Save().SetDisablePublishedSongs(true);
    player.Frames();
    for (int round = 0; round < 3; ++round) {
        for (int pupil = 1; pupil <= 30; ++pupil) {
            SwitchTo(Join("pupil", pupil));
            // Pupil 7 adds 7 stars a round and so begins the third one with 14. As the amounts
            // differ, somebody else's save would be noticed.
            ASSERT_EQ(Save().PlayerStars(), round * pupil) << account;
            ASSERT_EQ(Record()["PlayerStars"], round == 0 ? "" : Join(round * pupil)) << account;
            EXPECT_EQ(Save().PlayerCoins(), 2000) << "a student's bonus, once";
            EXPECT_TRUE(Save().IsStudyGroupStudentEnabled() && Save().IsDisablePublishedSongs());

            const auto play = [pupil] { Save().AddPlayerStars(pupil); };
            // Over the three rounds each pupil leaves in all three ways: by quitting, by being cut
            // off by the next start, and without a line.
            switch ((pupil + round) % 3) {
                case 0: play(), player.Quit(); break;
                case 1: play(), player.Frames(); break;  // the next start finds it killed
                default: SaveUnsent(play);
            }
        }
    }
}

TEST_F(MirrorTest, ATabletThatHidesPublishedSongsHidesThemNowhereElse) {
    ShareDevice(true);
    SwitchTo("ben");
    Save().SetDisablePublishedSongs(true);
    player.Frames();
    // The second start is one with the same account, where the setting must hold as well as after
    // a change of players.
    for (const char* pupil : {"anna", "anna"}) SwitchTo(pupil);
    EXPECT_TRUE(Save().IsDisablePublishedSongs());
    ShareDevice(false);
    Restart();
    EXPECT_TRUE(Save().IsDisablePublishedSongs()) << "also once the sharing has ended";
    // The same account on a fresh device: the setting belonged to the tablet and must not have
    // gone into the record.
    ChangeDevice();
    RestartOnline();
    EXPECT_FALSE(Save().IsDisablePublishedSongs());
}

TEST_F(MirrorTest, AfterAClassTheDevicesOwnPlayerGoesOnWhereTheFirstPupilTookOver) {
    for (const std::string owner : {"", "anna"}) {
        ChangeDevice();
        SwitchTo(owner);
        Save().AddPlayerStars(5);
        for (int lesson = 0; lesson < 2; ++lesson) {
            ShareDevice(true);
            for (const char* pupil : {"ben", "cleo"}) {
                // The owner's name goes in front, so that the second owner's class has accounts of
                // its own and counts from 0 as well.
                SwitchTo(owner + pupil);
                ASSERT_EQ(Save().PlayerStars(), lesson) << account;
                SaveUnsent([] { Save().AddPlayerStars(1); });
                Restart();
            }
            ShareDevice(false);
            Restart();
            // A guest's save comes back by itself. That of an account stays closed and the device
            // shows 0 stars, until the sign-in below opens it.
            EXPECT_EQ(Save().PlayerStars(), owner.empty() ? 5 : 0) << "an account opens only with its password";
            EXPECT_EQ(Save().GetSignInType(), ESocialLogin::None);
            SwitchTo(owner);
            EXPECT_EQ(Save().PlayerStars(), 5);
        }
    }
}

TEST_F(MirrorTest, WhatAGuestDoesAfterAClassJoinsWhatTheAccountHasDoneOnThisDevice) {
    Save().AddPlayerCoins(100);
    Save().SaveData("PlayerLogInDate", "300"), Save().SaveData("PlayerLogInDateCount", "5");
    LeaveOnDesk("Rain");
    Settle();
    // The record is now older than the save on the device, so the sign-in at the end must go by
    // the device's day 300.
    WriteRecord({{"PlayerLogInDate", "200"}, {"PlayerLogInDateCount", "4"}});  // from a backup
    ShareDevice(true);
    SwitchTo("ben");
    ShareDevice(false);
    Restart();
    // Nobody is signed in now, so these coins and the song are a guest's. They come on top of the
    // 100 that Anna's own save has: 130.
    Save().AddPlayerCoins(30);
    LeaveOnDesk("Snow");
    SwitchTo("anna");
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() + 130);
    EXPECT_EQ(Save().FetchData("PlayerLogInDateCount"), "5") << "or that day would pay twice";
    EXPECT_THAT(Save().GetUserSongDataNew(), AllOf(HasSubstr("Rain"), HasSubstr("Snow")));
}

TEST_F(MirrorTest, AGuestsSaveComesBackAfterEachClassAlsoWhereTheDiskWasFull) {
    SwitchTo("");
    ChangeDevice();
    RestartOnline();
    for (int lesson = 0; lesson < 3; ++lesson) {
        Save().AddPlayerStars(1);
        ShareDevice(true);
        SwitchTo("ben");
        ShareDevice(false);
        {
            // The disk is full only while the game starts, just when the guest's save should be
            // put back. Afterwards there is time to make up for it.
            const FullDisk full;
            Restart();
        }
        player.Wait(6);
        account = "";
        Restart();
        EXPECT_EQ(Save().PlayerStars(), lesson + 1);
    }
    // The guest who came back is still a guest: the name gives way to that of the account.
    Save().SavePlayerName("Guesty");
    player.Frames();
    account = "anna";
    WriteRecord({{"PlayerName", "Anna"}});
    RestartOnline();
    EXPECT_EQ(Save().GetPlayerName(), "Anna") << "as after any guest";
}

TEST_F(MirrorTest, ASignInThatWasCutOffBringsNobodyAnothersSave) {
    Save().AddPlayerStars(5);
    Settle();
    Secrets::Delete("KnownPlayers");  // she had signed in by a provider, and is signed out
    Save().SaveSignInType(ESocialLogin::None);
    account = "ben";
    RecordPath();
    Restart();
    player.Frames();
    // Slows the sign-in down, so that it can be caught halfway.
    backend.delayFrames = 10;
    Server().SetUserEmailSignIn(Address(), Password);
    Server().SetValidConnectionTryout(false);
    Server().Init();
    ASSERT_TRUE(player.WaitUntil([this] { return Save().GetSignInUserEmail() == Address(); }));
    player.Frames();
    // Ben's address is already noted, but the save is still Anna's. The restart falls into this
    // gap, and must not take her 5 stars for his.
    ASSERT_EQ(Save().PlayerStars(), 5);
    backend.delayFrames = 0;
    RestartOnline();
    EXPECT_EQ(Save().PlayerStars(), 0);
}

TEST_F(MirrorTest, ASaveWithSongsOfTheOldFormOpensWholeAndSoDoesWhatWaitedInIt) {
    const std::string settings = SongJson::SettingsText({.tempo = 77}), tracks = SongJson::TracksText({});
    // The path begins with users/, six characters, and the rest is the player's id.
    const std::string older = Join("Older..", settings, "..", tracks), anna = RecordPath().substr(6);
    WriteRecord({{"PlayerCoins", "650"}});
    account = "ben";
    const std::string ben = Join("Parked:", RecordPath().substr(6), "/");
    WriteRecord({{"PlayerCoins", "900"}, {"UserSongDataNew", Song("b1", "Sent")}});
    // The save is then written by hand in the old form: Anna's is the open one, with songs as
    // plain text, and Ben's waits under his id.
    Preferences::DeleteAll();
    const TestBackend::Record entries{{"PreviousServerUserId", anna}, {"DatabaseLoadUserData", "False"},
                                      {"PlayerCoins", "700"},         {"UserSongData", older},
                                      {ben + "PlayerCoins", "1000"},  {ben + "UserSongDataNew", Song("b2", "Unsent")}};
    for (const auto& [key, value] : entries) Preferences::SetString(key, value);
    // Marks the 700 coins as not sent, so that they hold against the record's 650.
    Preferences::SetInt("Unsent:PlayerCoins", 1);
    ASSERT_TRUE(Preferences::Flush());

    // The second turn shows that the old forms are taken over once, and that nothing is doubled
    // when the players change again.
    for (int turn = 0; turn < 2; ++turn) {
        SwitchTo("anna");
        UserSongManager::Instance()->Init();
        Settle();
        EXPECT_EQ(Save().PlayerCoins(), 700);
        EXPECT_THAT(UserSongManager::Instance()->GetMySongNames(), testing::ElementsAre("Older"));
        EXPECT_EQ(UserSongManager::Instance()->UserSongs()[0].GetSongTempo(), 77);
        SwitchTo("ben");
        EXPECT_EQ(Save().PlayerCoins(), 1000);
        // What waited comes first, then the song that the record alone has.
        EXPECT_EQ(Record()["UserSongDataNew"], Join(Song("b2", "Unsent"), "..", Song("b1", "Sent")));
    }
}
