/*
 * Runs the whole game against a test backend and checks that progress, songs, sign-ins and pop-ups
 * come through cut lines, sleep and second devices. Other devices are played by backend.Write,
 * which puts a foreign "Writer" and new values into the player's record; the tests then compare
 * that record with the local Save(). The faults are fields of the shared backend (isReachable,
 * trouble, intercept, delayFrames, isSilent) and stay in force until a test sets them back. Order
 * therefore matters: a fault is set before the step it should hit, and AwaitConnection and
 * AwaitSaving come before the checks that need the result.
 */
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/slider.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/connection/lost_server_connection_pop_up.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/connection/new_version_pop_up.h"
#include "game/backend/connection/online_to_offline_prompt_pop_up.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/economy/currency_reward.h"
#include "game/economy/instruments/instrument_item.h"
#include "game/economy/purchase/purchase_pop_up.h"
#include "game/groups/entry/education_material_screen.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/ui/bubbles/common_hint_bubble.h"
#include "game/ui/bubbles/common_message_box_manager.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/ui/popups/message_pop_up.h"
#include "tests/backend/online_game_test.h"
#include "tests/driver/screen_check.h"

using testing::Contains;
using testing::ElementsAre;

namespace {
class ReconnectTest : public OnlineGameTest {
protected:
    // The short wait gives the game time to notice the change. Tests that must act or look before
    // that set isReachable themselves.
    void SetLine(bool isThere) {
        backend.isReachable = isThere;
        player.Wait(0.4f);
    }
    // The line is still cut on return, so the caller decides when it comes back. Reaching the hub
    // is part of the check: a start without a backend must not get stuck.
    void RestartOffline() {
        backend.isReachable = false;
        ASSERT_EQ(player.RestartGame(), ESceneType::Hub);
    }
    // Unlike RestartOffline, the line itself is there and only the requests fail, which the game
    // must tell apart. The failure lasts until the test empties backend.trouble.
    void RestartWithoutSignIn() {
        backend.trouble = [](const BackendRequest&) { return ELineTrouble::Fail; };
        player.RestartGame();
    }
    // Has to be written before the launch that should find it. The version list is JSON text
    // inside field "0", not a nested record.
    void AnnounceNewVersion() {
        backend.Write("combinedData/splitData/1", {{"0", R"([{"type":"build_version_android","value":"9999999"}])"}, {"1", ""}});
    }
    // Tests compare two readings of this count, so screens visited before the first reading do not
    // matter.
    int Switches() const {
        return std::ranges::count_if(analytics.events, [](const auto& line) { return line.starts_with("ScreenVisit"); });
    }
};
}  // namespace

// The session outlives a cut line: coins won meanwhile are stored once it returns, with no overlay
// and no second sign-in.
TEST_F(ReconnectTest, ALineThatComesBackNeedsNoNewSignIn) {
    SignInAs("anna");
    SetLine(false);
    OpenSettings();
    Save().AddPlayerCoins(70);
    EXPECT_EQ(SettingsPopUp::Instance()->textPlayerId->GetText(), "");
    // Drops the sign-in made at the start, so that the count at the end covers only what the
    // returning line caused.
    backend.calls.clear();
    SetLine(true);
    EXPECT_FALSE(Watchdog().IsConnecting());
    EXPECT_THAT(SettingsPopUp::Instance()->textPlayerId->GetText(), testing::HasSubstr(*Server().GetUserId()));
    AwaitSaving();
    EXPECT_EQ(backend.ReadRecord(RecordOf("anna"))["PlayerCoins"], Join(StarterCoins() + 70));
    EXPECT_EQ(std::ranges::count(backend.calls, EBackendOperation::SignIn, &BackendRequest::operation), 0);
}

// Round one plays in the hub, round two in the concert. Each time another device has written
// first, so the game must unite both results before Pause returns; the record is read straight
// afterwards, with no frames in between for a late write.
TEST_F(ReconnectTest, WhatIsDoneBeforeTheGameIsPutAwayIsThereForTheNextDeviceThoughAnotherOneHasWritten) {
    SignInAs("anna");
    for (const int level : {1, 2}) {
        if (level == 2) player.GoTo(ESceneType::Concert);
        AwaitSaving();
        backend.Write(RecordOf("anna"), {{"Writer", Join("tablet", level, "/")}, {"PlayerStars", Join(level + 6)}});
        Save().SaveMyNewSongLevelStars("song", level, 3);
        player.Pause();
        TestBackend::Record record = backend.ReadRecord(RecordOf("anna"));
        // Both values are compared as one joined text. In round one the level's "3" and the other
        // device's "7" must give "37", in round two "38", so losing either side fails.
        EXPECT_EQ(record[Join("LevelStars_song_", level)] + record["PlayerStars"], Join("3", level + 6));
        player.Resume();
        player.Wait(3);
    }
}

// Pause may hold the game up only for data that is not stored yet.
TEST_F(ReconnectTest, WhereAllIsStoredTheGameIsPutAwayWithoutWaiting) {
    SignInAs("anna");
    AwaitSaving();
    backend.delayFrames = 30;
    bool isRead = false;
    // This read serves as a probe. It needs 30 frames for its answer, so if Pause waited on the
    // line, isRead would be true by the time it returns.
    Server().DatabaseDefault()->Read("songPacks", Reply([&](const Answer&) { isRead = true; }));
    player.Pause();
    EXPECT_FALSE(isRead);
}

TEST_F(ReconnectTest, ASilentServerHoldsUpAGameThatIsClosedOnlyOnceAlsoWhileItUnitesWithOthers) {
    SignInAs("anna");
    AwaitSaving();
    backend.Write(RecordOf("anna"), {{"Writer", "tablet/"}});
    Save().AddPlayerStars(1);
    // The server falls silent only once the uniting read is on its way; earlier, the quit would
    // not meet a half-finished union.
    ASSERT_TRUE(player.WaitUntil([&] { return backend.calls.back().operation == EBackendOperation::Read; }));
    backend.isSilent = true;
    const double start = Clock::SteadySeconds();
    player.Quit();
    // The limit spans the whole of Quit, so waiting for the read and then again for the write
    // would have to fit into the same 4 seconds.
    EXPECT_LT(Clock::SteadySeconds() - start, 4);
}

TEST_F(ReconnectTest, ADeviceThatHasSleptBuriesNothingThatWasWonElsewhere) {
    SignInAs("anna");
    int coins = Save().PlayerCoins();
    const TimeSpan night = TimeSpan::FromDays(1);
    // The text serves both as the stars won elsewhere and as the writer's name, so each round has
    // its own writer. The first absence goes through StayAway, while the second only moves the
    // clock, and the game has to notice the gap by itself.
    const std::pair<const char*, std::function<void()>> absences[] = {
        {"12", [&] { player.StayAway(night); }},
        {"24", [&] { player.SetClock(Clock::UtcNow() + night); }}};  // of which the system tells nothing
    for (const auto& [starsWonElsewhere, sleep] : absences) {
        AwaitSaving();
        backend.Write(RecordOf("anna"), {{"Writer", Join(starsWonElsewhere, "/")}, {"PlayerStars", starsWonElsewhere}});
        sleep();
        // The star is won on top of an outdated save. In round two the device holds 12 + 1 = 13
        // and the record 24: the union keeps 24, neither 13 nor 25.
        Save().AddPlayerStars(1), Save().AddPlayerCoins(70);
        AwaitConnection();
        AwaitSaving();
        EXPECT_EQ(Join(Save().PlayerStars()), starsWonElsewhere);
        // The other device wrote no coins, so the local 70 must survive. The sum is carried along:
        // 70 above the start in round one, 140 in round two.
        const TestBackend::Record expected{{"PlayerStars", starsWonElsewhere}, {"PlayerCoins", Join(coins += 70)}};
        EXPECT_THAT(backend.ReadRecord(RecordOf("anna")), testing::IsSupersetOf(expected));
    }
}

// Values taken over from the record must reach what is already on the screen, not only the save.
TEST_F(ReconnectTest, AHubThatHasSleptShowsWhatWasWonElsewhereAndOpensTheWorldsOfThatLevel) {
    SignInAs("anna");
    AwaitSaving();
    backend.Write(RecordOf("anna"),
                  {{"Writer", "tablet/"}, {"PlayerCoins", "7000"}, {"PlayerLevel", "2"}, {"SettingsMusicVolume", "0.25"}});
    player.StayAway(TimeSpan::FromDays(1));
    player.Wait(2);
    // The two labels are read as one text: "7000" coins followed by level "2".
    EXPECT_EQ(TextOf("Coin Counter/Value") + TextOf("Level/Value"), "70002");
    OpenSettings();
    // 0.25 has an exact binary form, so comparing the floats for equality holds even after the
    // trip through text.
    EXPECT_EQ(player.Find<Slider>("Music Volume").Value(), 0.25f);
    Tap("Game Settings Canvas/Pop-up/Window/Close Button");
    EXPECT_EQ(Save().SettingsMusicVolume(), 0.25f) << "a look at the settings changes nothing";
    // Goes on to a world further along. Its song selection opens only if the level from the record
    // has reached the banner too.
    player.Tap("World Banner/Right Arrow");
    player.Wait(1);
    player.Tap("Pop Island");
    player.Wait(1);
    EXPECT_TRUE(SongSelectionPopUp::Instance()->IsOpen());
}

TEST_F(ReconnectTest, OfTwoDevicesThatPlayAtOnceNeitherBuriesWhatTheOtherHasWonOrInterruptsIt) {
    SignInAs("anna");
    backend.MakeAdministrator("anna@example.org");  // from the second round on
    Save().AddPlayerStars(1);
    AwaitSaving();
    OpenSettings();
    const int switches = Switches();
    // Answers the first read of a user record with Busy, so the union must also survive a failed
    // read. The test for isRecord comes first, so other calls do not use up the flag; an empty
    // optional lets a call through to the backend.
    backend.intercept = [isBusy = true](const BackendRequest& call) mutable {  // just then
        const bool isRecord = call.operation == EBackendOperation::Read && call.path.starts_with("users/");
        if (!isRecord || !std::exchange(isBusy, false)) return std::optional<BackendResponse>();
        return std::optional(BackendResponse{.error = std::string(BackendError::Busy)});
    };
    for (const char* device : {"phone/", "tablet/"}) {
        const int stars = Save().PlayerStars(), coins = Save().PlayerCoins();
        backend.Write(RecordOf("anna"), {{"Writer", device}, {"PlayerStars", Join(stars + 5)}});
        // The other device is 5 stars ahead and this one wins 1, so the record's higher value
        // stays, while the 70 coins, won only here, are added.
        Save().AddPlayerStars(1), Save().AddPlayerCoins(70);
        AwaitSaving();
        const TestBackend::Record expected{{"PlayerStars", Join(stars + 5)}, {"PlayerCoins", Join(coins + 70)}};
        EXPECT_THAT(backend.ReadRecord(RecordOf("anna")), testing::IsSupersetOf(expected));
        EXPECT_EQ(Save().PlayerStars(), stars + 5);
        // The union has to happen unseen: the settings stay open, no screen is loaded and no
        // overlay appears.
        EXPECT_TRUE(SettingsPopUp::Instance()->IsShowing() && Switches() == switches && !Watchdog().IsConnecting());
    }
}

// Three flushed updates all run into the same foreign write, and one read must serve them all. The
// second half covers a wake-up at which the line is not back yet.
TEST_F(ReconnectTest, UpdatesThatOthersHaveOvertakenUniteOnceAndADeviceThatWakesBeforeItsLineAsksLater) {
    SignInAs("anna");
    AwaitSaving();
    backend.delayFrames = 90;
    // Removes the reads of the sign-in from the count.
    backend.calls.clear();
    backend.Write(RecordOf("anna"), {{"Writer", "tablet/"}, {"PlayerStars", "5"}});
    for (int update = 0; update < 3; ++update) Save().AddPlayerCoins(1), Save().FlushData();
    AwaitSaving();
    // Leaves time for a surplus read to show up before the reads are counted.
    player.Wait(5);
    EXPECT_EQ(std::ranges::count(backend.calls, EBackendOperation::Read, &BackendRequest::operation), 1);

    backend.delayFrames = 0;
    player.Pause();
    backend.Write(RecordOf("anna"), {{"Writer", "phone/"}, {"PlayerStars", "12"}});
    // The line is cut before Resume, so a check made on waking finds nothing. The 12 stars can
    // arrive only if the game asks again after the line returns.
    backend.isReachable = false;
    player.Resume();
    player.Wait(3);
    backend.isReachable = true;
    EXPECT_TRUE(player.WaitUntil([] { return Save().PlayerStars() == 12; }));
}

TEST_F(ReconnectTest, ADeviceThatFellAsleepOverTheRecordLearnsWhatOthersHaveWrittenSince) {
    SignInAs("anna");
    AwaitSaving();
    // Long enough for the read begun by the first waking to be still on its way when the device is
    // put away again.
    backend.delayFrames = 200;
    // The write falls between Pause and Resume, so the game can learn of it only after waking.
    const auto putAway = [&](const char* device, int stars) {
        player.Pause();
        backend.Write(RecordOf("anna"), {{"Writer", device}, {"PlayerStars", Join(stars)}});
        player.Resume();
    };
    putAway("tablet/", 7);
    ASSERT_TRUE(player.WaitUntil([&] { return backend.calls.back().operation == EBackendOperation::Read; }));
    // The open read was sent before the 12 was written, so the game may not rely on its answer and
    // has to end up with the newer value.
    putAway("phone/", 12);
    EXPECT_TRUE(player.WaitUntil([] { return Save().PlayerStars() == 12; }, 60));
}

TEST_F(ReconnectTest, AnUpdateThatWaitedForANewTokenWhileTheDeviceSleptBuriesNothingEither) {
    SignInAs("anna");
    AwaitSaving();
    bool isTokenOld = true;
    // Refuses only the first write, as if the token had run out. IsWrite is tested first, so a
    // read in between leaves the flag for the write it is meant for.
    backend.intercept = [&](const BackendRequest& call) {
        const bool isRefused = call.IsWrite() && std::exchange(isTokenOld, false);
        return isRefused ? std::optional(BackendResponse{.error = std::string(BackendError::TokenExpired)}) : std::nullopt;
    };
    Save().AddPlayerStars(1);
    // From here the refused update waits for the new sign-in. The other device writes in this gap,
    // so repeating the update unchecked would replace its 12 stars.
    ASSERT_TRUE(player.WaitUntil([&] { return backend.calls.back().operation == EBackendOperation::SignIn; }));
    player.Pause();
    backend.Write(RecordOf("anna"), {{"Writer", "tablet/"}, {"PlayerStars", "12"}});
    player.StayAway(TimeSpan::FromDays(1));
    AwaitSaving();
    EXPECT_EQ(Save().PlayerStars(), 12);
}

TEST_F(ReconnectTest, WhatAnotherDeviceWritesWhileTheRecordIsOnItsWayIsNotBuried) {
    SignInAs("anna");
    // Two values the game itself has stored in turn, so they look like real ones. The first marks
    // the record before the restart, the second the write that overtakes the read.
    std::string writers[2];  // as another device's
    for (std::string& writer : writers) {
        Save().AddPlayerStars(1);
        AwaitSaving();
        writer = backend.ReadRecord(RecordOf("anna"))["Writer"];
    }
    backend.Write(RecordOf("anna"), {{"Writer", writers[0]}});
    RestartOffline();
    Save().AddPlayerStars(1);
    backend.delayFrames = 20;
    backend.isReachable = true;
    // The path is checked as well, since other reads may come first at a start. With 20 frames of
    // delay the answer is still out when the next write lands.
    ASSERT_TRUE(player.WaitUntil([&] {
        return backend.calls.back().operation == EBackendOperation::Read && backend.calls.back().path == RecordOf("anna");
    }));
    backend.Write(RecordOf("anna"), {{"Writer", writers[1]}, {"PlayerStars", "12"}});
    EXPECT_TRUE(player.WaitUntil([] { return Save().PlayerStars() == 12; }));
    // The save alone would not prove it: the star won offline must not have been stored over the
    // 12 either.
    EXPECT_EQ(backend.ReadRecord(RecordOf("anna"))["PlayerStars"], "12");
}

TEST_F(ReconnectTest, WhatWasComposedBeforeTheGameIsPutAwayIsThereForTheNextDevice) {
    SignInAs("anna");
    player.GoTo(ESceneType::Sequencer);
    SequencerScreenMain::Instance()->SetSongChanged();
    // There is no Resume before the engine stops, so the song has to reach the record although the
    // game never comes back to the front.
    player.Pause();
    player.StopEngine();
    EXPECT_THAT(backend.ReadRecord(RecordOf("anna"))["UserSongDataNew"], testing::HasSubstr("My Song 01"));
}

// The phone stores an unsaved change to "Rain", which a second device sees as "Rain 01". Offline,
// the phone then saves it as "Snow". Back online, "Rain 01" must go, though the other device has
// written the record since.
TEST_F(ReconnectTest, AnUnsavedVersionThatAnotherDeviceHasSeenGoesWhenTheSongIsSaved) {
    const std::string phone = player.settings.dataFolder;
    SignInAs("anna");
    UserSongManager::Instance()->UpdateMySong("Rain", {{.tempo = 60}, {}});
    Save().SetMySequencerSong("Rain");
    player.GoTo(ESceneType::Sequencer);
    SequencerManager::Instance()->SetTempo(66);
    SequencerScreenMain::Instance()->SetSongChanged();
    player.Pause();
    player.Resume();
    AwaitSaving();
    // Cut before saving, so that "Snow" is known only to the phone when it quits and the record
    // still holds "Rain 01".
    SetLine(false);
    SequencerScreenMain::Instance()->SaveToLibrary("Snow");
    player.Quit();

    backend.isReachable = true;
    // Another data folder makes this a device with no local files; all it knows of Anna comes from
    // her record.
    player.settings.dataFolder = phone + "-next";
    player.StartGame();
    SignInAs("anna");
    EXPECT_THAT(UserSongManager::Instance()->GetMySongNames(), ElementsAre("Rain", "Rain 01"));
    // Makes the second device store the record, so the phone later meets a foreign writer and not
    // its own last state.
    Save().AddPlayerStars(1);
    AwaitSaving();
    player.Quit();

    player.settings.dataFolder = phone;
    player.StartGame();
    EXPECT_THAT(UserSongManager::Instance()->GetMySongNames(), testing::UnorderedElementsAre("Rain", "Snow"));
}

TEST_F(ReconnectTest, ASignInIsKeptThroughAStrangersGuessesButNotWithoutItsRecord) {
    SignInAs("anna");
    // Refuses just the calls that check a password. The restart then cannot sign in, but must not
    // forget Anna, as the next restart shows.
    backend.intercept = [](const BackendRequest& call) {
        return call.HashesPassword() ? std::optional(BackendResponse{.error = std::string(BackendError::TooManyTries)})
                                     : std::nullopt;
    };
    player.RestartGame();
    backend.intercept = {};
    player.RestartGame();
    EXPECT_EQ(Server().GetMyValidUserId(), backend.UserIdOf("anna@example.org"));

    // Fails only paths beginning with "users": Ben's record cannot be fetched. Without it the
    // sign-in has to be undone.
    backend.trouble = [](const BackendRequest& call) {
        return call.path.starts_with("users") ? ELineTrouble::Fail : ELineTrouble::None;
    };
    SignInAs("ben");
    EXPECT_TRUE(Server().isUserEmailError && !Server().IsVerifiedUserConnection());
    EXPECT_EQ(Save().GetSignInType(), ESocialLogin::None) << "or Ben would play into Anna's save";
}

// The player stays the same, so the offline coins and the stars from the record unite in place.
// The Switches count must not move, in contrast to a sign-in as somebody else.
TEST_F(ReconnectTest, AfterAnOfflineStartItSignsInBehindTheOverlayAndStaysOnTheScreen) {
    SignInAs("anna");
    RestartOffline();
    EXPECT_THAT(analytics.events, testing::IsSupersetOf({"InternetConnection_Disabled", "userId=NoInternetConnection"}));
    Save().AddPlayerCoins(70);
    backend.Write(RecordOf("anna"), {{"PlayerStars", "12"}});
    LostWifiPopUp::Instance()->Show(nullptr, true);
    const int switches = Switches();

    // The line returns while time stands still. The sign-in may start only after Time::Resume, and
    // the delay set then keeps the overlay up long enough to be seen.
    Time::Pause();
    SetLine(true);
    EXPECT_FALSE(Watchdog().IsConnecting()) << "not in a paused game";
    Time::Resume();
    backend.delayFrames = 20;
    player.Wait(0.5f);
    EXPECT_TRUE(ServerConnectorPopUp::Instance()->IsOpen() && !LostWifiPopUp::Instance()->IsShowing());
    EXPECT_FALSE(player.CanTouch("Settings Button"));
    AwaitConnection();
    AwaitSaving();
    EXPECT_EQ(backend.ReadRecord(RecordOf("anna"))["PlayerCoins"], Join(StarterCoins() + 70));
    EXPECT_EQ(Save().PlayerStars(), 12);
    EXPECT_EQ(Switches(), switches);
    EXPECT_TRUE(player.CanTouch("Settings Button") && IsWorldListening());
}

// A save of another player cannot be united with what is on the screen, so everything open has to
// close and the hub is loaded again.
TEST_F(ReconnectTest, AnotherPlayersSaveClosesEveryPopUpAndLoadsTheHubAnew) {
    SignInAs("anna");
    RestartOffline();
    // The 12 stars are what later tells Ben's save from Anna's.
    backend.Write("users/" + backend.CreateAccount("ben@example.org", Password), {{"PlayerStars", "12"},
                                                                                  {"TutorialFirstTime", "false"},
                                                                                  {"Tutorial_FTUE_State", "Finished"},
                                                                                  {"ScreenVisitedNewWelcomeScreen", "true"}});
    OpenSettings();
    ConfirmationPopUp::Instance()->ShowPopUp("Really?");
    MessagePopUp::Instance()->ShowPopUp("Hello");
    EducationMaterialScreen::Instance()->Show();
    CommonHintBubble::Instance()->ShowHintBubble(CommonHintBubble::EHintType::SongsLibraryMySongs);
    CommonMessageBoxManager::Instance()->ShowBottom("Tap here", true);
    ParentAgeGate::Instance()->Show(true);
    CurrencyReward::Instance()->ShowRewardCoins(5, "", CurrencyReward::EVisualStyle::YouWonBig);
    const int switches = Switches();
    // Swaps the sign-in while offline; nothing happens until the line is back and the game signs
    // in as Ben.
    Server().SetUserEmailSignIn("ben@example.org", Password);
    SetLine(true);
    AwaitConnection();
    EXPECT_EQ(Save().PlayerStars(), 12);
    // The reload shows as two more ScreenVisit lines, where a reconnect of the same player adds
    // none.
    EXPECT_EQ(Switches(), switches + 2);
    EXPECT_TRUE(SceneLauncher::IsHub() && ParentAgeGate::Instance()->IsClosed());
    for (PopUpController* popUp : Object::FindAll<PopUpController>(EFind::AlsoInactive)) EXPECT_FALSE(popUp->IsShowing());
    // Inactive canvases are searched too, so a hidden one that still counts as enabled is found.
    // Those marked isAlwaysActive are exempt, as they never close.
    for (const CommonAsset* canvas : Object::FindAll<CommonAsset>(EFind::AlsoInactive)) {
        if (canvas->isAlwaysActive) continue;
        EXPECT_FALSE(CommonAssetsManager::Instance()->IsCanvasEnabled(canvas->type)) << canvas->Owner().Name();
    }
    EXPECT_TRUE(player.CanTouch("Settings Button") && IsWorldListening());
}

TEST_F(ReconnectTest, AServerThatWasBusyAtTheStartIsAskedAgainOnceTheChildComesBackToTheGame) {
    RestartWithoutSignIn();
    // The backend answers again from here, yet a minute of play brings no connection: only coming
    // back to the game makes it ask anew.
    backend.trouble = {};
    player.Wait(60);
    EXPECT_FALSE(Server().IsValidConnection());
    player.Pause();
    player.Resume();
    AwaitConnection();
    EXPECT_TRUE(Server().IsValidConnection());
}

TEST_F(ReconnectTest, ABackendThatIsThereButSilentCoversTheScreenOnlyOnce) {
    RestartOffline();
    // Stalled requests get no answer, unlike failed ones, so only the game's own time limit can
    // end the overlay.
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Stall; };
    SetLine(true);
    // The overlay has to give up within this wait. Each later return of the line must then leave
    // the screen free to touch.
    player.Wait(17);
    for (int flicker = 0; flicker < 5; ++flicker) {
        SetLine(false), SetLine(true);
        ASSERT_TRUE(player.CanTouch("Settings Button"));
    }
}

TEST_F(ReconnectTest, TheNoInternetPopUpHidesItsCallerUntilItIsClosed) {
    LostWifiPopUp& popUp = *LostWifiPopUp::Instance();
    Object& caller = player.Find("Settings Button");
    // With the line there, Show refuses and returns false, so a caller can go on with what it was
    // about to do.
    EXPECT_FALSE(popUp.Show(&caller, true));
    SetLine(false);
    // Closes the pop-up by its button first and by a tap beside it second; both ways must bring
    // the caller back.
    for (const bool isBeside : {false, true}) {
        EXPECT_TRUE(popUp.Show(&caller, true));
        Settle();
        EXPECT_FALSE(caller.IsActive());
        isBeside ? TapBeside() : Tap("Lost Wifi Canvas/Pop-up/Window/Button");
        EXPECT_TRUE(caller.IsActive() && !popUp.IsShowing() && IsWorldListening());
    }
}

// With the backend failing, the piano is still granted and the kazoo is not. The refused button is
// handed over so that a retry can repeat its tap.
TEST_F(ReconnectTest, AnInstrumentThatIsNotLoadedNeedsTheBackendAndARetryRepeatsTheTap) {
    RestartWithoutSignIn();
    InstrumentItem& piano = Object::Create("Piano").AddComponent<InstrumentItem>();
    InstrumentItem& kazoo = Object::Create("Kazoo").AddComponent<InstrumentItem>();
    piano.instrumentName = "Piano_Upright", kazoo.instrumentName = "Kazoo";
    Button* button = &kazoo.Owner().AddComponent<Button>();
    EXPECT_TRUE(InstrumentManager::Instance()->VerifyInstrumentItemAccess(piano, button));
    EXPECT_FALSE(InstrumentManager::Instance()->VerifyInstrumentItemAccess(kazoo, button));
    GameController::Instance()->isHubLibraryOpen = true;
    // In round one the backend still fails, so the retry ends at the same pop-up. In round two it
    // answers, and the repeated tap leads on to the purchase.
    for (const bool isMended : {false, true}) {
        if (isMended) backend.trouble = {};
        Settle();
        EXPECT_TRUE(player.Tap("Lost Server Connection Canvas/Pop-up/Window/Button"));
        AwaitConnection();
        Settle();
        EXPECT_NE(LostServerConnectionPopUp::Instance()->IsShowing(), isMended);
        EXPECT_EQ(PurchasePopUp::Instance()->IsOpen(), isMended);
    }
    // The same refusal without any line must name the other cause: the wifi pop-up instead of the
    // server one.
    SetLine(false);
    EXPECT_FALSE(InstrumentManager::Instance()->VerifyInstrumentItemAccess(kazoo, button));
    EXPECT_TRUE(LostWifiPopUp::Instance()->IsOpen());
}

TEST_F(ReconnectTest, TheGroupsPromptGoesWithTheConnectionOrLeavesTheGroups) {
    UserGroupsScreen& groups = *UserGroupsScreen::Instance();
    groups.Open(true);
    // Leaving comes second because it closes the groups, which are not opened again; the first
    // round needs them to stay open.
    for (const bool isLeft : {false, true}) {
        SetLine(false);
        OnlineToOfflinePromptPopUp::Instance()->ShowPopUp(true);
        Settle();
        isLeft ? Tap("Online To Offline Prompt Canvas/Pop-up/Window/Button") : SetLine(true);
        Settle();
        EXPECT_FALSE(OnlineToOfflinePromptPopUp::Instance()->IsShowing());
        EXPECT_NE(groups.IsOpen(), isLeft);
    }
}

TEST_F(ReconnectTest, ANewVersionHoldsTheStartUntilItIsClosed) {
    AnnounceNewVersion();
    player.Quit();
    // Launches without waiting for the hub, which the pop-up holds back. The Tuner values have to
    // be set in the gap between its creation and the tap.
    player.LaunchGame();
    ASSERT_TRUE(player.WaitUntil([] { return Tuner::Instance(); }));
    Tuner::Instance()->androidAppId = "tavelo";
    Tuner::Instance()->templateAndroidUrl = "https://store.example/%U";
    ASSERT_TRUE(player.WaitUntil([] { return NewVersionPopUp::Instance() && NewVersionPopUp::Instance()->IsShowing(); }));
    player.Wait(3);
    EXPECT_TRUE(Time::IsPaused() && SceneLauncher::IsSplash());
    EXPECT_TRUE(player.Tap("New Version Pop Up Canvas/Pop-up/Window/Button"));
    // The %U in the template gives way to the app id, here "tavelo". Opening the store does not
    // close the pop-up, which still has its close button tapped next.
    EXPECT_THAT(player.Opened(), ElementsAre("https://store.example/tavelo"));
    EXPECT_TRUE(player.Tap("New Version Pop Up Canvas/Pop-up/Window/Close Button"));
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);

    // A forced update leaves no way past the pop-up, so its close button must be hidden.
    Tuner::Instance()->isForcedUpdate = true;
    NewVersionPopUp::Instance()->Show();
    EXPECT_FALSE(NewVersionPopUp::Instance()->parentButtonClose->IsActive());
}

TEST_F(ReconnectTest, IndicatorsFollowTheLineOrTheSignIn) {
    RestartWithoutSignIn();
    Place(R"({"name": "Line Button", "template": "kit/button", "OnlineButton": {}},
             {"name": "No Server", "Image": {"sprite": "ui/icon_offline"}, "OfflineIcon": {"isServerRequired": true}},
             {"name": "Extra", "OnlineElement": {}})");
    // First whether the online button can be used, then whether the offline icon shows. The button
    // follows the line, the icon with isServerRequired the sign-in: failing requests give (true,
    // true), a cut line (false, true), a full connection (true, false).
    const auto state = [&] {
        return std::pair(player.Find<Button>("Line Button").IsInteractable(), player.Find<Image>("No Server").IsOn());
    };
    EXPECT_EQ(state(), std::pair(true, true));
    SetLine(false);
    EXPECT_EQ(state(), std::pair(false, true));
    backend.trouble = {};
    SetLine(true);
    AwaitConnection();
    Settle();
    EXPECT_EQ(state(), std::pair(true, false));
    EXPECT_FALSE(player.Find("Extra").IsActive());
}

TEST_F(ReconnectTest, ThePopUpsFitEveryScreen) {
    for (const auto& [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        RestartOffline();
        Tuner::Instance()->androidAppId = "tavelo";
        // Each pop-up is closed after its look, so that it does not cover the next one.
        const auto look = [&](std::string_view name, auto& popUp) {
            Settle();
            ExpectSoundScreen(player, name);
            popUp.ForceClose();
        };
        LostWifiPopUp::Instance()->Show(nullptr, true), look("lost_wifi", *LostWifiPopUp::Instance());
        LostServerConnectionPopUp::Instance()->ShowPopUp(), look("lost_server", *LostServerConnectionPopUp::Instance());
        OnlineToOfflinePromptPopUp::Instance()->ShowPopUp(true), look("groups_offline", *OnlineToOfflinePromptPopUp::Instance());
        // Both are shown before the first look, so the new-version pop-up is checked while the
        // connecting one is open as well; closing it leaves the other for its own turn.
        NewVersionPopUp::Instance()->Show();
        ServerConnectorPopUp::Instance()->Show();
        look("new_version", *NewVersionPopUp::Instance());
        look("connecting", *ServerConnectorPopUp::Instance());
    }
}
