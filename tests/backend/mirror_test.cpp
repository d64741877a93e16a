#include "tests/core/save/save_fixture.h"

using testing::Contains;
using testing::IsSupersetOf;
using testing::Key;
using testing::Not;
using testing::Pair;

namespace {
class MirrorTest : public SaveTest {
protected:
    void SetUp() override {
        RestartOnline();
        backend.calls.clear();
    }
};
}  // namespace

TEST_F(MirrorTest, WritesOfASecondGoAsOneUpdateAlsoWhileTheGamesTimeStandsStill) {
    Time::Pause();
    for (int coin = 0; coin < 30; ++coin) {
        Save().AddPlayerCoins(1);
        player.Frames();
    }
    Save().SaveData("Own.Key", "up");
    Save().SaveData("Kept", "here", true);
    Settle();
    ASSERT_EQ(backend.calls.size(), 1u);
    EXPECT_THAT(backend.calls[0].changes, testing::ElementsAre(Pair("Own_Key", "up"), Pair("PlayerCoins", "530")));
    EXPECT_FALSE(Server().IsSavingToDatabase());
}

TEST_F(MirrorTest, EachCallGetsOneReplyInALaterFrameAndSeesEarlierWrites) {
    BackendClient client;
    client.SetAccount("anna");
    std::vector<Answer> answers;
    const auto read = [&](Component& owner) {
        client.Call({BackendCall::EOperation::Read, "users/anna"}, owner,
                    [&](const Answer& answer) { answers.push_back(answer); });
    };
    const auto outcomesAfter = [&](int frames) {
        EXPECT_TRUE(answers.empty());
        while (frames-- > 0) player.Frames(), client.BeginFrame();
        std::vector<Outcome> outcomes;
        for (const Answer& answer : std::exchange(answers, {})) outcomes.push_back(answer.outcome);
        return outcomes;
    };
    client.MergeWrite("users/anna", "Song", "la");
    read(Save());
    client.BeginFrame();
    EXPECT_EQ(std::exchange(answers, {}).at(0).value.Root()["Song"].Text(), "la");

    backend.delaySeconds = 17;
    read(Save());
    EXPECT_EQ(outcomesAfter(20 * 60), std::vector{Outcome::TimedOut});
    read(Save());
    client.SignOut();
    EXPECT_EQ(outcomesAfter(20 * 60), std::vector{Outcome::Cancelled});

    backend.isReachable = false;
    read(Save());
    read(Server());
    Server().Owner().Destroy();
    EXPECT_EQ(outcomesAfter(1), std::vector{Outcome::Offline});
}

TEST_F(MirrorTest, ABadValueCostsOnlyItselfAndNoOlderValueOvertakesANewer) {
    backend.delaySeconds = 0.5f;
    Save().SaveData("Bad#Key", "1");
    Save().AddPlayerStars(3);
    Save().AddPlayerCoins(1);
    Save().FlushData();
    Save().AddPlayerCoins(1);
    Save().FlushData();
    player.Wait(3);
    EXPECT_THAT(Record(), IsSupersetOf({Pair("PlayerStars", "3"), Pair("PlayerCoins", "502")}));
    EXPECT_TRUE(player.HasLogged("refused the value of Bad#Key"));
}

TEST_F(MirrorTest, AChangeThatDidNotArriveGoesUpLater) {
    const std::pair<const char*, std::function<void()>> mishaps[] = {
        {"killed before it was sent",
         [&] {
             Save().AddPlayerCoins(1), player.Frames();
             RestartOnline();
         }},
        {"lost on the way",
         [&] {
             backend.isSilent = true;
             Save().AddPlayerCoins(1), player.Wait(20);
             backend.isSilent = false;
             RestartOnline();
         }},
        {"line down for a while",
         [&] {
             backend.isReachable = false;
             Save().AddPlayerCoins(1), Settle();
             backend.isReachable = true;
         }},
        {"saved in the background",
         [&] {
             player.Pause();
             Save().AddPlayerCoins(1), Save().FlushData();
             EXPECT_NE(Record()["PlayerCoins"], Join(Save().PlayerCoins()));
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
    backend.delaySeconds = 1.5f;
    player.Quit();
    EXPECT_EQ(Record()["PlayerCoins"], "501");
    Record()["PlayerCoins"] = "900";  // earned on another device
    RestartOnline();
    EXPECT_EQ(Record()["PlayerCoins"], "900");
}

TEST_F(MirrorTest, CatchingUpSetsNothingBackThatAnotherDeviceHasSaved) {
    Save().SaveMyNewSongLevelStars("song", 1, 1);
    Settle();
    backend.isReachable = false;
    RestartOnline();
    Save().SavePlayerExp(100);
    Save().SaveMyNewSongLevelStars("song", 2, 2);
    player.Frames();

    const MemoryBackend::Record elsewhere{{"LevelStars_song_1", "3"}, {"PlayerExp", "900"}, {"SongPackPurchased_song", "true"}};
    for (const auto& [name, value] : elsewhere) Record()[name] = value;
    backend.isReachable = true;
    RestartOnline();
    EXPECT_TRUE(Save().IsServerDataBehind());
    EXPECT_FALSE(Save().IsMyNewSongPurchased("song"));
    Settle();
    EXPECT_THAT(Record(), IsSupersetOf(elsewhere));
    EXPECT_EQ(Record()["LevelStars_song_2"], "2");
}

TEST_F(MirrorTest, ARecordThatIsAheadInOneThingAndStaleInAnotherIsMerged) {
    Save().SavePlayerExp(900);
    Save().SaveMyNewSongPuzzleState("song", 1, 0, LevelState::perfect);
    Save().SavePianoKeyboardKeyColors(2);
    Settle();
    Save().AddPlayerCoins(50);  // never sent
    Save().SetLoadUserDatabase(true);
    Record() = {{"PlayerExp", "100"},  {"PuzzleState_song_1:0", "waitingToUnlock"}, {"IsAccessoryHatPurchased_Crown", "True"},
                {"PlayerCoins", "20"}, {"SettingsPianoKeyboardKeyColors", "?"},     {"PlayerName", "Anna"}};
    RestartOnline();
    EXPECT_TRUE(Save().IsAccessoryHatPurchased(EPlayerAccessoryHat::Crown));
    EXPECT_EQ(Save().GetPlayerName(), "Anna");
    for (const auto& [key, value] : {std::pair{"PlayerExp", "900"},
                                     {"PuzzleState.song.1:0", "perfect"},
                                     {"PlayerCoins", "550"},
                                     {"SettingsPianoKeyboardKeyColors", "2"}}) {
        EXPECT_EQ(Save().FetchData(key), value);
        EXPECT_EQ(Record()[ServerManager::ValidateDatabaseKey(key)], value);
    }
}

TEST_F(MirrorTest, AnAccountWithoutARecordReceivesTheSaveAndOneWithARecordReplacesIt) {
    Save().GenerateDeviceID();
    Save().AddPlayerStars(5);
    player.Frames();
    const std::string deviceId = Save().GetDeviceID();
    backend.userId = "ben";
    Record() = {{"RegistrationToken", "t"}};
    RestartOnline();
    EXPECT_EQ(Record()["PlayerStars"], "5");
    EXPECT_THAT(Record(), Not(Contains(Key("Device_ID"))));

    backend.userId = "cleo";
    Record() = {{"PlayerExp", "40"}, {"Device_ID", "other"}, {"PrivacyConsentGiven", "True"}, {"MultiAccountEnabled", "True"}};
    RestartOnline();
    EXPECT_EQ(Save().PlayerExp(), 40);
    EXPECT_EQ(Save().PlayerStars(), 0);
    EXPECT_EQ(Save().GetDeviceID(), deviceId);
    EXPECT_FALSE(Save().IsPrivacyConsentGiven() || Save().IsMultiAccountEnabled());
    EXPECT_THAT(Record(), Not(Contains(Key("PlayerStars"))));
}

TEST_F(MirrorTest, NothingGoesOutUnderAnotherAccountOrAnAnonymousOne) {
    Save().AddPlayerCoins(1);
    backend.userId = "ben";
    backend.isAnonymous = true;
    Server().Init();
    Save().AddPlayerCoins(1);
    Settle();
    Save().AddPlayerCoins(1);
    Settle();
    EXPECT_TRUE(Server().IsValidConnection() && !Server().IsDatabaseConnection());
    EXPECT_THAT(backend.calls, Not(Contains(testing::Field(&BackendCall::path, "users/ben"))));
    EXPECT_EQ(Save().GetPreviousAnonymousUserId(), "ben");
}

TEST_F(MirrorTest, PupilsWhoShareADeviceEachKeepTheirOwn) {
    Save().SetMultiAccountEnabled(true);
    Save().SetMultiAccountPreserveStudentMode(true);
    Save().AddPlayerStars(5);
    player.Frames();
    RestartOnline();  // the stars had not been sent
    EXPECT_EQ(Save().PlayerStars(), 5);

    backend.userId = "ben";
    RestartOnline();
    EXPECT_EQ(Save().PlayerStars(), 0);
    EXPECT_EQ(Record()["StudyGroupStudentEnabled"], "True");
    RestartOnline();
    EXPECT_EQ(Save().PlayerCoins(), 2000);  // the bonus, once

    backend.userId = "anna";
    RestartOnline();
    EXPECT_EQ(Save().PlayerStars(), 5);
    EXPECT_TRUE(Save().IsMultiAccountEnabled());
}
