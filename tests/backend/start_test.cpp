#include "game/core/context/tuner.h"
#include "tests/core/save/save_fixture.h"
#include "tests/driver/game_test.h"

using testing::IsSupersetOf;
using testing::Pair;

namespace {
using EOperation = BackendCall::EOperation;

class BackendStartTest : public GameTest {
protected:
    void PlayOffline() {
        backend.isReachable = false;
        player.GoToHub();
        Save().AddPlayerCoins(70);
        Save().SetPuzzleState(2, 1, 0, LevelState::perfect);
        player.Quit();
        backend.isReachable = true;
    }
    void ExpectProgressInRecord() {
        player.Wait(2);
        EXPECT_THAT(backend.records["users/anna"],
                    IsSupersetOf({Pair("PlayerCoins", "570"), Pair("PuzzleState_2_1:0", "perfect")}));
    }

    MemoryBackend backend;
};

struct Trouble {
    std::string name;
    std::function<void(MemoryBackend&)> cause;
    bool connects;
};
void PrintTo(const Trouble& trouble, std::ostream* out) { *out << trouble.name; }

// Calls of that kind get this text for an answer.
auto Answering(EOperation operation, std::string text, Outcome outcome = Outcome::Done) {
    return [=](MemoryBackend& backend) {
        backend.intercept = [=](const BackendCall& call) {
            return call.operation == operation ? std::optional(Answer{outcome, JsonDocument(text)}) : std::nullopt;
        };
    };
}

class TroubledStartTest : public BackendStartTest, public testing::WithParamInterface<Trouble> {};
}  // namespace

TEST_P(TroubledStartTest, ReachesTheHubWithTheSaveUnharmedAndCatchesUpAtTheNextStart) {
    PlayOffline();
    GetParam().cause(backend);
    EXPECT_EQ(player.StartGame(), ESceneType::Hub);
    EXPECT_LT(Time::RealUnits(), Time::ToUnits(30));
    player.Wait(10);  // what comes too late changes nothing
    EXPECT_EQ(Server().IsDatabaseConnection(), GetParam().connects);
    EXPECT_EQ(backend.records.empty(), !GetParam().connects);
    EXPECT_EQ(Save().PlayerCoins(), 570);

    backend.isSilent = false, backend.delaySeconds = 0, backend.intercept = {};
    EXPECT_EQ(player.RestartGame(), ESceneType::Hub);
    ExpectProgressInRecord();
}

INSTANTIATE_TEST_SUITE_P(
    Backends, TroubledStartTest,
    testing::Values(Trouble{"NeverAnswers", [](MemoryBackend& backend) { backend.isSilent = true; }, false},
                    Trouble{"AnswersLate", [](MemoryBackend& backend) { backend.delaySeconds = 8; }, true},
                    Trouble{"AnswersTooLate", [](MemoryBackend& backend) { backend.delaySeconds = 22; }, false},
                    Trouble{"SignsInAPath", Answering(EOperation::SignIn, R"({"userId":"../ben","isAnonymous":false})"), false},
                    Trouble{"RefusesTheRecord", Answering(EOperation::Read, "{}", Outcome::Denied), false},
                    Trouble{"RecordIsAWebPage", Answering(EOperation::Read, "<html>Log in to the school's network"), false},
                    Trouble{"RecordIsAList", Answering(EOperation::Read, "[1,2]"), false},
                    Trouble{"RecordHoldsRubbish",
                            Answering(EOperation::Read, R"({"PlayerCoins":"lots","PlayerExp":{"a":1},"x":7})"), true}),
    testing::PrintToStringParamName());

TEST_F(BackendStartTest, ChangesOfAnOfflineStartGoUpAtTheNextOnlineOneAndReachANewDevice) {
    player.GoToHub();
    EXPECT_EQ(Tuner::Instance()->userCountryCode, "US");
    player.Quit();
    PlayOffline();
    EXPECT_THAT(analytics.events, IsSupersetOf({"InternetConnection_Enabled", "InternetConnection_Disabled"}));
    EXPECT_FALSE(backend.records["users/anna"].contains("PlayerCoins"));

    player.StartGame();
    EXPECT_TRUE(Save().IsServerDataBehind());
    ExpectProgressInRecord();
    player.RestartGame();
    EXPECT_FALSE(Save().IsServerDataBehind());

    player.settings.dataFolder += "-new";
    EXPECT_EQ(player.RestartGame(), ESceneType::Hub);
    EXPECT_EQ(Save().PlayerCoins(), 570);
}

TEST_F(GameTest, WithoutABackendAKilledGameComesBackAsItWas) {
    player.GoToHub();
    Save().RemovePlayerCoins(120);
    Save().SetAccessoryHatPurchased(EPlayerAccessoryHat::Crown, true);
    Save().RemovePlayerHearts(2);
    Save().ActivateHeartTimer();
    Save().SetPuzzleState(2, 3, 1, LevelState::completed);
    Save().SaveNoteFaceType(ENoteFaceType::NoteNumber);
    const DateTime heartDue = Clock::UtcNow() + TimeSpan::FromMinutes(10);
    player.Frames();
    player.StopEngine();

    player.StayAway(TimeSpan::FromMinutes(3));
    EXPECT_EQ(player.StartGame(), ESceneType::Hub);
    EXPECT_EQ(Save().PlayerCoins(), 380);
    EXPECT_TRUE(Save().IsAccessoryHatPurchased(EPlayerAccessoryHat::Crown));
    EXPECT_EQ(Save().PlayerHearts(), 3);
    EXPECT_NEAR(Save().GetHeartTimerTotalSeconds(), (heartDue - Clock::UtcNow()).TotalSeconds(), 1);
    EXPECT_EQ(Save().GetPuzzleState(2, 3, 1), LevelState::completed);
    EXPECT_EQ(Save().NoteFaceType(), ENoteFaceType::NoteNumber);
}
