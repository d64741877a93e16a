#include <thread>

#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/account/player_sign_in_module.h"
#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/backend/account/sign_in_pop_up.h"
#include "game/core/save/save_store.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/progression/statistics/user_analytics_custom_songs_manager.h"
#include "tests/backend/online_game_test.h"
#include "tests/driver/child_process.h"

using testing::IsSupersetOf;
using testing::Pair;

namespace {
// What happens to one call of a start, and to the line from then on.
struct Trouble {
    std::string name;
    ELineTrouble line = ELineTrouble::None;
    std::optional<BackendResponse> lie;
    enum { Once, Stays, LineGoes, LineSlows } then = Once;
};
void PrintTo(const Trouble& trouble, std::ostream* out) { *out << trouble.name; }

const Trouble Troubles[] = {
    {"Fails", ELineTrouble::Fail},
    {"FallsSilent", ELineTrouble::Stall, {}, Trouble::Stays},
    {"LosesTheAnswer", ELineTrouble::LoseAnswer},
    {"Garbles", ELineTrouble::Garble},
    {"Goes", ELineTrouble::Fail, {}, Trouble::LineGoes},
    {"Slows", ELineTrouble::None, {}, Trouble::LineSlows},
    {"SaysThereIsNothing", ELineTrouble::None, BackendResponse{Outcome::Done}},
    {"AnswersAList", ELineTrouble::None, BackendResponse{Outcome::Done, "[1,2]"}},
    {"AnswersRubbish", ELineTrouble::None,
     BackendResponse{Outcome::Done, R"({"userId":"../ben","PlayerCoins":"lots","PlayerStars":{"a":1},"0":"x"})"}},
};

class TroubledStartTest : public OnlineGameTest, public testing::WithParamInterface<Trouble> {
protected:
    void TroubleCall(size_t number) {
        backend.calls.clear();
        backend.intercept = [=, this](const BackendRequest&) { return IsHit(number) ? GetParam().lie : std::nullopt; };
        backend.trouble = [=, this](const BackendRequest&) {
            if (!IsHit(number)) return ELineTrouble::None;
            backend.isReachable = GetParam().then != Trouble::LineGoes;
            backend.delayFrames = GetParam().then == Trouble::LineSlows ? 60 : 0;
            return GetParam().line;
        };
    }
    bool IsHit(size_t number) const {
        return backend.calls.size() == number || (GetParam().then == Trouble::Stays && backend.calls.size() > number);
    }
    static bool IsPupilAsked() { return SignInPopUp::Instance() && SignInPopUp::Instance()->IsOpen(); }
    void ConfirmPupil(const std::string& name) {
        SignInPopUp& popUp = *SignInPopUp::Instance();
        Settle();
        popUp.inputUsername->field->SetText(name);
        popUp.inputPassword->field->SetText(Password);
        popUp.OnInputChange();
        ASSERT_TRUE(player.Tap(popUp.buttonSignIn->Owner()));
    }
    void StartAsPupil(const std::string& name, size_t troubledCall) {
        player.StopEngine();
        player.LaunchGame();
        ASSERT_TRUE(player.WaitUntil(IsPupilAsked));
        TroubleCall(troubledCall);
        ConfirmPupil(name);
        ASSERT_TRUE(player.WaitUntil([] { return IsPupilAsked() || !SceneLauncher::IsSplash(); }, 40));
        MendLine();
        if (IsPupilAsked()) ConfirmPupil(name);
        player.WaitForScreen();
    }
    void MendLine() { backend.trouble = {}, backend.intercept = {}, backend.isReachable = true, backend.delayFrames = 0; }
};
}  // namespace

// Before each start this device has a star that was never sent, and another device has got further in a level.
TEST_P(TroubledStartTest, AtEachCallInTurnPlayGoesOnAndNothingIsLost) {
    SignInAs("anna");
    backend.calls.clear();
    player.RestartGame();
    const float usualSeconds = Time::Real();
    const int calls = std::ssize(backend.calls);
    for (int number = 1; number <= calls; ++number) {
        SCOPED_TRACE(Join("call ", number));
        Save().AddPlayerStars(1), Save().AddPlayerCoins(1);
        player.Frames();
        player.StopEngine();
        backend.Write(RecordOf("anna"), {{Join("LevelStars_song_", number), "3"}});
        TroubleCall(number);
        ASSERT_EQ(player.StartGame(), ESceneType::Hub);
        EXPECT_LT(Time::Real(), usualSeconds + 17);
        EXPECT_EQ(Save().PlayerStars(), number);
        EXPECT_EQ(Save().PlayerCoins(), StarterCoins() + number);
        EXPECT_EQ(Save().GetSignInType(), ESocialLogin::UserEmail) << "a bad line signs nobody out";
        MendLine();
    }
    player.RestartGame();
    AwaitSaving();
    const TestBackend::Record record = backend.ReadRecord(RecordOf("anna"));
    EXPECT_THAT(record,
                IsSupersetOf(TestBackend::Record{{"PlayerStars", Join(calls)}, {"PlayerCoins", Join(StarterCoins() + calls)}}));
    for (int number = 1; number <= calls; ++number) EXPECT_EQ(Save().FetchData(Join("LevelStars.song.", number)), "3");
    EXPECT_EQ(backend.Read("users").Root().Size(), 1u);
    EXPECT_FALSE(backend.Read("users", EDatabase::Europe).Root());
}

TEST_P(TroubledStartTest, APupilNeverPlaysOnTheSaveOfTheOneBefore) {
    std::map<std::string, int> stars{{"anna", 100}, {"benni", 200}};
    const auto recordOf = [&](const std::string& name) { return "users/" + backend.UserIdOf(Server().ClassroomEmail(name)); };
    for (const auto& [name, count] : stars) {
        backend.CreateAccount(Server().ClassroomEmail(name), Password);
        backend.Write(recordOf(name), {{"PlayerStars", Join(count)}, {"PlayerName", name}});
    }
    Save().SetMultiAccountEnabled(true);
    player.Frames();
    for (const size_t call : {1, 2, 3, 4, 5, 99, 99}) {  // sign-in, search, record, its update, settings; then none
        const std::string name = Save().GetPlayerName() == "anna" ? "benni" : "anna";
        StartAsPupil(name, call);
        ASSERT_EQ(Save().GetPlayerName(), name) << call;
        EXPECT_EQ(Save().PlayerStars(), stars[name]) << call;
        if (call == 99) {
            AwaitSaving();
            EXPECT_EQ(backend.ReadRecord(recordOf(name))["PlayerStars"], Join(stars[name]));
        }
        Save().AddPlayerStars(1), ++stars[name];
        player.Frames();
    }
}

INSTANTIATE_TEST_SUITE_P(Lines, TroubledStartTest, testing::ValuesIn(Troubles), testing::PrintToStringParamName());

// A start in which something has failed is watched for steps that never end; this one is only slow, with two calls to find her.
TEST_F(OnlineGameTest, AFaultAndASlowLineLeaveNoTryThatWouldChangeTheSaveBelowARunningGame) {
    backend.CreateAccount("anna@example.org", Password);
    backend.Write(RecordOf("anna"), {{"PlayerStars", "7"}}, EDatabase::Europe);
    SignInAs("anna");
    player.StopEngine();
    backend.trouble = [this](const BackendRequest& request) {
        backend.delayFrames = request.path.starts_with("users/") ? 15 * 60 : 0;
        return ELineTrouble::None;
    };
    const LoadingStepRow failing({.state = ELoadingState::PlayerData, .start = [] { throw std::runtime_error("a step"); }});
    ASSERT_EQ(player.StartGame(), ESceneType::Hub);
    EXPECT_FALSE(Server().IsConnecting());
    EXPECT_THAT(player.TakeFaults(), testing::SizeIs(1));
}

TEST_F(OnlineGameTest, AGuestsProgressFollowsTheNewAccountToASecondDeviceAndBack) {
    ASSERT_TRUE(Server().IsAnonymousConnection());
    Save().SavePlayerName("Anna");
    ServerPlayerSocialStatsManager::Instance()->SavePlayerName("Anna");
    Save().AddPlayerCoins(70);
    Save().SaveData("PracticeRunData_0", R"({"practiceRunNumber":"0"})");
    UserAnalyticsCustomSongsManager::Instance()->SetCustomSongPuzzleData({.mapSongId = "2", .result = "Completed"});
    SignInAs("anna");
    AwaitSaving();
    TestBackend::Record statistics = backend.ReadRecord("playerStats/" + *Server().GetUserId());
    EXPECT_EQ(statistics["playerName"], "Anna") << "her teacher would not know who it is";
    EXPECT_THAT(statistics["customSongPuzzles_2"], testing::HasSubstr("Completed"));

    PlayerSignInManager::Instance()->OnLogout();
    Watchdog().ForceConnect();
    AwaitConnection();
    UserAnalyticsCustomSongsManager::Instance()->SetCustomSongPuzzleData({.mapSongId = "3", .result = "Completed"});
    SignInAs("anna");
    EXPECT_TRUE(backend.ReadRecord("playerStats/" + *Server().GetUserId()).contains("customSongPuzzles_3"));
    player.Quit();

    const std::string firstDevice = std::exchange(player.settings.dataFolder, player.settings.dataFolder + "-second");
    ASSERT_EQ(player.StartGame(), ESceneType::WelcomeScreen);
    SignInAs("anna");
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() + 70);
    ServerPlayerSocialStatsManager::Instance()->SavePlayerName("Anna");
    player.Frames(2);
    EXPECT_EQ(ServerPlayerSocialStatsManager::Instance()->LastOutcome(), Outcome::Done) << "her songs would be by \"Anna 2\"";
    Save().SetPuzzleState(2, 1, 0, LevelState::perfect);
    player.Quit();

    player.settings.dataFolder = firstDevice;
    EXPECT_EQ(player.StartGame(), ESceneType::Hub);
    EXPECT_EQ(Save().GetPuzzleState(2, 1, 0), LevelState::perfect);
}

// The server's process keeps the machine's time, so the frames here don't hurry.
TEST_F(GameTest, WithARealServerThatIsKilledAndStartedAgainNothingIsLost) {
    const auto await = [&](const std::function<bool()>& holds) {
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(90);
        while (!holds() && std::chrono::steady_clock::now() < deadline) {
            player.Frames();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return holds();
    };
    const auto startAsAnna = [&] {
        player.StartEngine();
        player.LaunchGame();
        ASSERT_TRUE(await([] { return ServerManager::Instance(); }));
        Server().SetUserEmailSignIn("anna@example.org", Password);
        ASSERT_TRUE(await([] { return SceneLauncher::IsWelcome() && !SceneLauncher::IsSceneLoading(); }));
        ASSERT_TRUE(Server().IsDatabaseConnection());
    };
    const TemporaryFolder folder;
    std::optional<ServerProcess> server(std::in_place, folder.Path(), std::vector<std::string>());
    const std::string address = server->Address();
    BackendLine::SetAddressOption(address);
    const ScopeGuard embeddedAgain([] { BackendLine::SetAddressOption(""); });
    ASSERT_NO_FATAL_FAILURE(startAsAnna());

    server->End(SIGKILL);
    Save().AddPlayerCoins(70);
    ASSERT_TRUE(await([] { return !Server().IsOnlineConnection(); }));
    Save().AddPlayerStars(3);
    server.emplace(folder.Path(), std::vector<std::string>{"--port", address.substr(address.rfind(':') + 1)});
    ASSERT_TRUE(await([] { return !SaveStore::IsUnsent("PlayerCoins") && !SaveStore::IsUnsent("PlayerStars"); }));

    player.settings.dataFolder += "-second";
    ASSERT_NO_FATAL_FAILURE(startAsAnna());
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() + 70);
    EXPECT_EQ(Save().PlayerStars(), 3);
}

TEST_F(GameTest, TheShippedGameIsOnlineWithItsOwnBackend) {
    player.GoToHub();
    const auto guest = Server().GetUserId();
    ASSERT_TRUE(guest && Server().CombinedDataInAppMessages());
    EXPECT_THAT(analytics.events,
                IsSupersetOf({"InternetConnection_Enabled", "Server_SignInAnonymous_Success", "Server_Region_USA"}));
    player.RestartGame();
    EXPECT_EQ(Server().GetUserId(), guest);
}

TEST_F(GameTest, AKilledGameComesBackAsItWas) {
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
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() - 120);
    EXPECT_TRUE(Save().IsAccessoryHatPurchased(EPlayerAccessoryHat::Crown));
    EXPECT_EQ(Save().PlayerHearts(), 3);
    EXPECT_NEAR(Save().GetHeartTimerTotalSeconds(), (heartDue - Clock::UtcNow()).TotalSeconds(), 1);
    EXPECT_EQ(Save().GetPuzzleState(2, 3, 1), LevelState::completed);
    EXPECT_EQ(Save().NoteFaceType(), ENoteFaceType::NoteNumber);
}
