/*
 * Signs players in by address, by pupil's name, through a provider and on a shared classroom
 * device, and checks who is connected, whose save is open and what the screens say. Account, save
 * and game run side by side: a sign-in opens the account's save, a sign-out goes back to an
 * anonymous connection or, on a shared device, to the classroom's entry. TestBackend holds the
 * accounts and can fail, garble or refuse requests, and LocalProvider plays Google, Facebook and
 * Apple. Restarts show what the device remembers, and changes of password on the server show how
 * it finds out.
 */
#include "backend/core/backend_core.h"
#include "engine/device/screen.h"
#include "engine/interface/input_field.h"
#include "game/backend/account/apple_sign_in_manager.h"
#include "game/backend/account/facebook_manager.h"
#include "game/backend/account/game_service_pop_ups.h"
#include "game/backend/account/player_account_screen.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/account/player_sign_in_module.h"
#include "game/backend/account/sign_in_pop_up.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/ui/popups/message_pop_up.h"
#include "tests/backend/account/account_test.h"
#include "tests/backend/account/local_provider.h"
#include "tests/driver/classroom.h"
#include "tests/driver/test_backend.h"

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {
using EOutcome = LocalProvider::EOutcome;

class SignInTest : public AccountScreensTest {
protected:
    TestBackend backend;

    static PlayerSignInManager& SignIn() { return *PlayerSignInManager::Instance(); }
    static PlayerSignInModule& Panel() { return *PlayerAccountScreen::Instance()->playerSignInModule; }
    static bool IsVerified() { return ServerManager::Instance()->IsVerifiedUserConnection(); }

    // The age matters beyond the screens: an adult's address is recorded on the backend, a child's
    // is not.
    static void BeAdult() {
        Save().SetPlayerAge(40);
        Save().SetPrivacyConsentEnabled(false);
    }
    // The member hides the free function of the same name, hence the leading colons in its body;
    // without them it would call itself.
    void SignInPupil(std::string_view name, std::string_view password, std::string_view button = "Enter Button") {
        ::SignInPupil(player, name, password, button);
    }
    // The roles lie behind the parental gate, which this passes, so it can be used from any hub
    // with settings.
    void OpenRoles() {
        OpenSettings();
        Tap("Groups Button");
        PassParentGate(player);
    }
    void ChooseRole(std::string_view button) {
        Tap(button);
        // The choice loads the hub anew. The pause lets that begin, so that the wait below isn't
        // satisfied by the hub being left.
        player.Wait(0.5f);
        EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);
        Settle();
    }
};

// The buttons of the providers stay hidden without these ids. They are kept in the running game,
// so a restart loses them; tests that restart also put this function into the start-up as a
// loading step.
void GiveClientIds() {
    PlayerSignInManager::Instance()->googleWebClientId = FacebookManager::Instance()->clientId = "game";
    AppleSignInManager::Instance()->clientId = "game";
    Tuner::Instance()->enableFacebook = true;
}
}  // namespace

TEST_F(SignInTest, AnAddressMakesAnAccountThatIsRememberedUntilTheSignOut) {
    BeAdult();
    OpenFromSettings("Account Button");
    // No client ids and no legal addresses were given, so neither the providers' buttons nor the
    // links may show.
    EXPECT_FALSE(Panel().buttonGoogle->IsActive() || Panel().buttonFacebook->IsActive() || Panel().parentLegalLinks->IsActive());
    Save().SavePlayerName("Anna");
    // About the shortest text that still counts as an address.
    FillInNew("a@b", "secret");
    const std::string userId = backend.UserIdOf("a@b");
    EXPECT_EQ(ServerManager::Instance()->GetMyValidUserId(), userId);
    EXPECT_EQ(backend.ReadRecord("signIn/UserEmail/" + userId)["email"], "a@b");
    EXPECT_TRUE(Save().IsCollectedEmailUser("a@b"));
    EXPECT_TRUE(!PlayerAccountScreen::Instance()->IsShowing() && IsWorldListening());

    // The device signs in by itself with what it remembers, and must land in the same account.
    player.RestartGame();
    EXPECT_EQ(ServerManager::Instance()->GetMyValidUserId(), userId);
    OpenFromSettings("Account Button");
    EXPECT_EQ(Panel().textSignOutEmail->GetText(), "a@b");
    player.Tap("Sign Out Button");
    AwaitConnection();
    EXPECT_TRUE(ServerManager::Instance()->IsAnonymousConnection() && IsWorldListening());
    // The sign-out has to forget the password as well, or the next start would sign in again.
    EXPECT_EQ(Save().GetSignInUserPassword(), "");
    player.RestartGame();
    EXPECT_FALSE(IsVerified());

    // Name and age differ from the account's, so the checks below tell which of the two saves won:
    // the account's, with Anna and 40, and not Ben and 46.
    Save().SavePlayerSocialName("Ben"), Save().SavePlayerName("Ben"), Save().SetPlayerAge(46);  // a parent plays on
    OpenFromSettings("Account Button");
    FillIn("a@b", "secret");
    EXPECT_EQ(UserSongManager::Instance()->FindPlayerArtistName(), "Anna");
    EXPECT_EQ(Save().PlayerAge(), 40);
    // Changed on the server alone, so the device starts with a password that no longer fits and
    // has to ask for the new one.
    backend.Core().SetPassword("a@b", "newer secret");
    player.RestartGame();
    OpenFromSettings("Account Button");
    EXPECT_THAT(Panel().textDescription->GetText(), HasSubstr("new password"));
}

TEST_F(SignInTest, AfterAWithdrawnAndARenewedConsentTheAddressIsRecordedAnew) {
    // Reads the record anew at each call, so the checks see what the backend holds at that moment.
    const auto address = [&] { return backend.ReadRecord("signIn/UserEmail/" + backend.UserIdOf("zoe@example.org"))["email"]; };
    BeAdult();
    SignInAs("zoe");
    EXPECT_EQ(address(), "zoe@example.org");
    Save().SetPlayerAge(17);  // as a withdrawal does
    // The record is emptied in the background after the age has changed, so it needs a moment.
    player.Wait(2);
    EXPECT_EQ(address(), "");
    BeAdult();
    SignInAs("zoe");
    EXPECT_EQ(address(), "zoe@example.org");
    // This time the withdrawal falls into a time when nobody is signed in. The record can't be
    // emptied then, so the next sign-in must do it.
    SignIn().OnLogout();
    Save().SetPlayerAge(17);
    SignInAs("zoe");
    player.Wait(2);
    EXPECT_EQ(address(), "") << "withdrawn between two sign-ins";
}

// The fresh save has no adult's age, which makes this player a child. The account is made all the
// same.
TEST_F(SignInTest, AChildsAddressIsNotRecorded) {
    OpenFromSettings("Account Button");
    FillInNew("child@example.org", "secret");
    ASSERT_TRUE(IsVerified());
    // Every request is looked through, as a record that was written and then deleted would leave
    // no trace on the backend.
    for (const BackendRequest& call : backend.calls) EXPECT_FALSE(call.path.starts_with("signIn"));
}

TEST_F(SignInTest, EachFailureIsToldInItsOwnWordsAndThePanelStaysUsable) {
    backend.CreateAccount("anna@example.org", "secret");
    OpenFromSettings("Account Button");
    // The start has signed in already, so its requests would spoil the search for a sign-in below.
    backend.calls.clear();
    // Both fields fail on the device, so nothing is sent to the backend.
    FillIn("ann", "short");
    EXPECT_TRUE(Panel().inputUserEmail->IsError() && Panel().inputUserPassword->IsError());
    EXPECT_EQ(Panel().textDescription->GetText(), Panel().templateDescriptionSignInDefault) << "a longer name makes no account";
    for (const BackendRequest& call : backend.calls) EXPECT_NE(call.operation, EBackendOperation::SignIn);

    FillIn("anna@example.org", "guessed");
    EXPECT_EQ(Panel().inputUserPassword->textInfo->GetText(), "Enter a valid password");
    // Just the password is marked: the address was right, and marking it too would send the player
    // looking in the wrong place.
    EXPECT_FALSE(Panel().inputUserEmail->IsError() || IsVerified());

    for (const auto& [error, words] :
         {std::pair(BackendError::TooManyTries, "too many tries"), {BackendError::Busy, "doesn't answer"}}) {
        // The error is copied into the function, which is still in use after the loop's own
        // variable has gone.
        backend.intercept = [error = error](const BackendRequest& call) -> std::optional<BackendResponse> {
            // Just the sign-in by password is answered here, so the rest of the game's traffic
            // goes on undisturbed.
            if (call.path != SignInWay::Password) return std::nullopt;
            return BackendResponse{.error = std::string(error)};
        };
        FillIn("anna@example.org", "secret");
        EXPECT_THAT(Panel().textDescription->GetText(), HasSubstr(words));
    }
    // The intercept would otherwise also refuse the sign-in at the end, which has to succeed.
    backend.intercept = nullptr;

    backend.isReachable = false;
    Tap("Sign In Button");
    EXPECT_TRUE(LostWifiPopUp::Instance()->IsOpen());
    TapBeside();
    backend.isReachable = true;
    AwaitConnection();
    // Getting the connection back may or may not have closed the screen, so it is opened again if
    // need be.
    if (!PlayerAccountScreen::Instance()->IsOpen()) OpenFromSettings("Account Button");
    FillIn("anna@example.org", "secret");
    EXPECT_TRUE(IsVerified());
}

TEST_F(SignInTest, AtHomeAPupilsNameOpensItsAccountButMakesNone) {
    // A pupil has no address of its own: the account is kept as the name followed by
    // @pupils.invalid.
    const std::string noah = backend.CreateAccount("Noah@pupils.invalid", "secret");
    OpenFromSettings("Account Button");
    FillIn("anna.example.org", "secret");
    // Taking this for a pupil's name would offer to make an account for a mistyped address.
    EXPECT_TRUE(Panel().inputUserEmail->IsError() && !ConfirmationPopUp::Instance()->IsShowing()) << "an address without its @";
    FillIn("noah", "guessed");
    EXPECT_THAT(Panel().textDescription->GetText(), Not(HasSubstr("add a letter"))) << "a longer name would open nothing";
    // The small letter and the blank at the end don't matter, as the account is "Noah".
    FillIn("noah ", "secret");
    EXPECT_EQ(ServerManager::Instance()->GetMyValidUserId(), noah);

    OpenFromSettings("Account Button");
    Tap("Sign Out Button");
    AwaitConnection();
    // From here on a second, empty backend answers, which has never heard of this pupil. The save
    // on the device is what lets the account come into being again.
    const TestBackend newServer;
    player.RestartGame();
    OpenFromSettings("Account Button");
    FillIn("noah", "secret");
    EXPECT_TRUE(IsVerified()) << "his password has opened his save here";
}

TEST_F(SignInTest, AProviderSignsInBehindTheGateAndAgainAtTheNextStart) {
    // Runs at each start, since the restarts in the loop lose the ids; the call below serves the
    // game that is running already.
    const LoadingStepRow clientIds({.state = ELoadingState::Invalid, .start = GiveClientIds});
    GiveClientIds();
    for (const ESocialLogin provider : {ESocialLogin::Google, ESocialLogin::Facebook}) {
        LocalProvider kit(provider);
        const std::string button = Join(Enum::Name(provider), " Button");
        OpenFromSettings("Account Button");
        Tap(button);
        Tap("Parent Age Gate Canvas/Overlay/Window/Close Button");
        // Closing the parental gate must stop the sign-in before the provider is asked at all.
        EXPECT_THAT(kit.requests, IsEmpty());

        // Success comes last, so the check at the top of each round also covers the two attempts
        // that failed: the panel must be free for the next tap.
        for (const EOutcome outcome : {EOutcome::Cancel, EOutcome::Fail, EOutcome::Success}) {
            EXPECT_FALSE(IsVerified() || ServerConnectorPopUp::Instance()->IsOpen());
            kit.outcome = outcome;
            Tap(button);
            PassParentGate(player);
            AwaitConnection();
        }
        EXPECT_THAT(analytics.events, Contains(Join("SocialSignIn_", Enum::Name(provider), "_Cancel")));
        const std::optional<std::string> userId = ServerManager::Instance()->GetMyValidUserId();
        ASSERT_TRUE(userId);
        // The kit still has its account, so the start can sign in through it without a tap.
        player.RestartGame();
        player.GoToHub();  // the second account is new, and starts anew
        EXPECT_EQ(ServerManager::Instance()->GetMyValidUserId(), userId);
        // Plays a backend that has lost its sessions: every request, the renewal included, is
        // denied until a real sign-in comes. The flag lives inside the function, hence the
        // mutable.
        backend.intercept = [isLost = true](const BackendRequest& call) mutable {
            if (call.operation == EBackendOperation::SignIn && call.path != SignInWay::Renew) isLost = false;
            const BackendResponse noSession{.outcome = Outcome::Denied, .error = std::string(BackendError::NoSession)};
            return isLost ? std::optional(noSession) : std::nullopt;
        };
        // Coins change the save, and sending it makes the game run into the lost session.
        Save().AddPlayerCoins(1);
        player.Wait(2);
        AwaitConnection();
        EXPECT_FALSE(IsVerified());
        // The backend answers again, and the start has to find its way back to the same account
        // through the provider.
        backend.intercept = nullptr;
        player.RestartGame();
        EXPECT_EQ(ServerManager::Instance()->GetMyValidUserId(), userId) << "though the backend has lost the session";
        // Twice as long as the token of the local kit lasts, so the connection must be renewed
        // without it.
        player.StayAway(TimeSpan::FromHours(2));
        AwaitConnection();
        EXPECT_TRUE(ServerManager::Instance()->IsDatabaseConnection()) << "though the provider's token is over";
        OpenFromSettings("Account Button");
        EXPECT_EQ(Panel().textSignOutEmail->GetText(), kit.email);
        player.Tap("Sign Out Button");
        AwaitConnection();
        // The sign-out has to reach the provider too, or the next start would bring the account
        // back.
        EXPECT_FALSE(kit.CurrentAccount());
    }
}

TEST_F(SignInTest, ASilentKitOrAForgedTokenLeavesTheStartAnonymous) {
    const LoadingStepRow clientIds({.state = ELoadingState::Invalid, .start = GiveClientIds});
    LocalProvider kit(ESocialLogin::Google);
    // With the provider remembered, the start asks the kit by itself; no button is tapped in this
    // test.
    Save().SaveSignInType(ESocialLogin::Google);
    // A kit that doesn't answer may do so next time, so the provider stays remembered. A token
    // that the backend refuses makes the device forget it.
    for (const auto& [outcome, remembered] :
         {std::pair(EOutcome::Silence, ESocialLogin::Google), {EOutcome::ForgedToken, ESocialLogin::None}}) {
        kit.outcome = outcome;
        // Reaching the hub at all is part of the check: a start that waited for the silent kit
        // would hang.
        EXPECT_EQ(player.RestartGame(), ESceneType::Hub);
        EXPECT_TRUE(ServerManager::Instance()->IsAnonymousConnection());
        EXPECT_EQ(SignIn().GetAutoLoginType(), remembered);
    }
}

TEST_F(SignInTest, EachAppleSignInHasANonceOfItsOwn) {
    LocalProvider kit(ESocialLogin::Apple);
    GiveClientIds();
    for (int time = 0; time < 2; ++time) {
        OpenFromSettings("Account Button");
        // Called on the panel directly instead of by a tap, so it doesn't depend on the button
        // being shown.
        Panel().OnApple();
        AwaitConnection();
        EXPECT_TRUE(SignIn().IsAppleLoggedIn() && IsVerified());
        // The second answer brings another address, but the one saved at the first sign-in must
        // stay.
        kit.email = "another@example.org";
    }
    ASSERT_EQ(kit.requests.size(), 2u);
    // A nonce ties a token to one request; with the same nonce twice, an old token would fit the
    // new request.
    EXPECT_NE(kit.requests[0].nonce, kit.requests[1].nonce);
    // The first sign-in has to show the provider's window, the second can do without it.
    EXPECT_TRUE(!kit.requests[0].isSilent && kit.requests[1].isSilent);
    EXPECT_EQ(Save().GetSignInAppleEmail(), "parent@example.org");
}

TEST_F(SignInTest, TheAccountScreenBringsBackWhatItPushedAside) {
    PracticeModePopUp& practice = *PracticeModePopUp::Instance();
    // The hint for newcomers would otherwise get between the test and the pop-up.
    Save().DisableFirstTimeHintPracticeScreen();
    practice.ShowPopUp();
    PlayerAccountScreen::Instance()->Show();
    Settle();
    // The account screen has pushed the pop-up aside; closing it must open it again without a tap.
    EXPECT_FALSE(practice.IsOpen());
    Tap("Account Canvas/Pop-up/Window/Close Button");
    EXPECT_TRUE(practice.IsOpen());
}

TEST_F(SignInTest, ARoleAsksForAStudyAccountAndNoGroupsLeadsOut) {
    OpenRoles();
    ChooseRole("Student Button");
    EXPECT_EQ(Panel().textTitle->GetText(), "Student Account");
    // Whoever has taken a role must sign in or change the role, so there is no plain way out.
    EXPECT_FALSE(Panel().buttonExit->IsActive());
    Tap("Role Button");
    PassParentGate(player);
    ChooseRole("No Groups Button");
    // Giving up the groups must also take away the account screen, which would otherwise lock the
    // hub.
    EXPECT_TRUE(!Save().IsStudyModeEnabled() && !PlayerAccountScreen::Instance()->IsShowing() && IsWorldListening());

    OpenRoles();
    ChooseRole("Teacher Button");
    // "Kim" isn't taken as a name for a new account, while "Mr Kim" below is.
    FillIn("Kim", "secret");
    EXPECT_TRUE(Panel().inputUserEmail->IsError());
    FillInNew("Mr Kim", "secret");
    // A teacher may go by a name as well, which becomes an address in the same way as a pupil's.
    EXPECT_EQ(ServerManager::Instance()->GetMyValidUserId(), backend.UserIdOf("Mr Kim@pupils.invalid"));
    EXPECT_TRUE(Save().IsStudyGroupTeacherEnabled() && player.CanTouch("Settings Button"));
    EXPECT_EQ(TextOf("Coin Counter/Value"), Join(Save().PlayerCoins())) << "with the role's starter pack";
}

TEST_F(SignInTest, WhoTakesARoleWithAnAccountSeesItsCoinsAtOnce) {
    SignInAs("kim");
    // Reckoned once, before the loop: both roles must show the same sum, so changing from student
    // to teacher doesn't give the starter pack a second time.
    const int coins = Save().PlayerCoins() + Tuner::Instance()->GetStarterPackIncreaseStudyModeCoins();
    for (const char* role : {"Student Button", "Teacher Button"}) {
        OpenRoles();
        ChooseRole(role);
        EXPECT_EQ(TextOf("Coin Counter/Value"), Join(coins));
    }
}

TEST_F(SignInTest, AMistypedNameMakesNoAccountUnasked) {
    const std::string kim = backend.CreateAccount("J Kim@pupils.invalid", "secret");
    OpenRoles();
    ChooseRole("Teacher Button");
    // One slip in a name and one in an address. Both are unknown to the backend and would become
    // new accounts if nobody asked.
    for (const char* typed : {"J Kin", "kim@shool.example"}) {
        FillIn(typed, "secret");
        EXPECT_THAT(ConfirmationPopUp::Instance()->textMessage->GetText(), HasSubstr(typed));
        Tap("Confirmation Canvas/Pop-up/Window/Buttons/No Button");
        EXPECT_TRUE(Panel().inputUserEmail->IsError() && !IsVerified());
    }
    // Both ids must be empty for the joined text to be empty.
    EXPECT_EQ(backend.UserIdOf("J Kin@pupils.invalid") + backend.UserIdOf("kim@shool.example"), "");
    // The dot, the capitals and the blank at the end are evened out, so this finds "J Kim".
    FillIn("j. KIM ", "secret");
    EXPECT_EQ(ServerManager::Instance()->GetMyValidUserId(), kim);
}

TEST_F(SignInTest, APasswordThatIsSetAnewIsAskedForInTheMiddleOfALesson) {
    const std::string kim = backend.CreateAccount("kim@school.example", "secret");
    // The class gives the teacher a row to open, so that the change of password falls in the
    // middle of the work.
    Classroom(backend, kim, "Class 3b", "K7M2QX");
    OpenRoles();
    ChooseRole("Teacher Button");
    FillIn("kim@school.example", "secret");
    GroupFingers fingers{player};
    // Done twice, since the sign-in after the first change has to leave everything fit for the
    // second.
    for (const char* password : {"new secret", "newer secret"}) {
        fingers.Enter();
        EXPECT_EQ(fingers.Rows().size(), 1u);
        fingers.Tap("Class 3b", EGroupAction::Open);
        // The running session ends on the server while the device still shows the group.
        backend.Core().SetPassword("kim@school.example", password);
        // The next page needs the backend, and this is where the device learns of the change. The
        // sign-in has to come up in place of a message about an error.
        player.Tap("Song Tasks");
        ASSERT_TRUE(player.WaitUntil([&] { return player.CanTouch("Sign In Button"); }));
        EXPECT_FALSE(MessagePopUp::Instance()->IsShowing()) << MessagePopUp::Instance()->textMessage->GetText();
        Settle();
        FillIn("kim@school.example", password);
        EXPECT_EQ(ServerManager::Instance()->GetMyValidUserId(), kim);
    }
}

TEST_F(SignInTest, ASilentLineLetsNobodyGuessAPupilsPassword) {
    backend.CreateAccount("Anna@pupils.invalid", "secret");
    Save().SetMultiAccountEnabled(true);
    RestartUntil("New Pupil Button");
    // Signing in once leaves Anna's save on the device, which is what a guess could open.
    SignInPupil("Anna", "secret");
    player.WaitForScreen();
    player.GoToHub();
    OpenFromSettings("Account Button");
    player.Tap("Sign Out Button");
    ASSERT_TRUE(player.WaitUntil([&] { return player.CanTouch("New Pupil Button"); }));
    Settle();
    // No request gets an answer, so the password can't be checked. The device must then stay at
    // the entry instead of opening the save it has.
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Fail; };
    SignInPupil("Anna", "guessed");
    player.Wait(1);
    EXPECT_TRUE(SignInPopUp::Instance()->IsOpen());
    EXPECT_THAT(SignInPopUp::Instance()->textMessage->GetText(), HasSubstr("No answer"));
}

TEST_F(SignInTest, OnASharedDeviceEveryStartAsksWhoIsPlaying) {
    // The stars mark the tablet's own save, which must come back unharmed at the end.
    Save().AddPlayerStars(7);
    OpenRoles();
    Tap("Shared Device/Switch");
    Tap("Hide Songs/Switch");
    EXPECT_TRUE(Save().IsDisablePublishedSongs());
    // Once the device is shared, the start stops at the classroom's entry and no longer leads into
    // the hub.
    RestartUntil("New Pupil Button");
    // Holds for this run of the game alone; after the restart below the pop-up is fetched anew.
    const SignInPopUp& popUp = *SignInPopUp::Instance();
    // A warning takes the place of the hint inside the emptied field, so it is read from there.
    const auto warningOf = [](const Ref<SignInInput>& input) { return input->field->placeholder->GetText(); };
    EXPECT_FALSE(popUp.buttonSignIn->IsInteractable());
    SignInPupil("Anna", "secret");
    EXPECT_EQ(warningOf(popUp.inputUsername), "Username doesn't exist");
    // Both taps land on the same spot, and the second must not lead straight back from the page
    // for new pupils.
    TapTwice(player.PixelOf("New Pupil Button"));  // where the way back is on the next page
    // On the page for new pupils the name goes through the word filter before the backend is
    // asked.
    SignInPupil("sexy Anna", "secret", "Create Button");
    EXPECT_EQ(warningOf(popUp.inputUsername), "Try another name");
    backend.CreateAccount("Benno@pupils.invalid", "secret");
    SignInPupil("Benno", "secret", "Create Button");
    EXPECT_EQ(warningOf(popUp.inputUsername), "Username is taken");
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Garble; };  // the account is made, but nobody hears of it
    SignInPupil("Anna", "secret", "Create Button");
    ASSERT_TRUE(player.WaitUntil([&] { return player.CanTouch("Create Button"); }));
    backend.trouble = nullptr;
    Settle();
    // The same name and password again: the account is there by now, but it is the pupil's own, so
    // this must let her in and not say that the name is taken.
    player.Tap("Create Button");
    player.WaitForScreen();
    EXPECT_TRUE(Save().IsStudyGroupStudentEnabled());
    // The pupil's name is entered in the classroom's record as well as among the accounts.
    EXPECT_TRUE(backend.ReadRecord("classroom").contains("Anna"));

    RestartUntil("New Pupil Button");
    SignInPupil("Anna", "guessed");
    // The entry for pupils tells an unknown name from a wrong password, so each field has a
    // warning of its own.
    EXPECT_EQ(warningOf(SignInPopUp::Instance()->inputPassword), "Wrong password");
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Fail; };
    SignInPupil("Anna", "secret");
    // The button has to come back after the failure, with name and password still in place for
    // another try.
    ASSERT_TRUE(player.WaitUntil([&] { return player.CanTouch("Enter Button"); }));
    EXPECT_THAT(SignInPopUp::Instance()->textMessage->GetText(), HasSubstr("No answer"));
    backend.trouble = nullptr;
    Settle();
    player.Tap("Enter Button");
    player.WaitForScreen();
    EXPECT_EQ(ServerManager::Instance()->GetMyValidUserId(), backend.UserIdOf("Anna@pupils.invalid"));

    player.GoToHub();
    OpenRoles();
    // Ends the sharing, so the next start must go past the entry and back to the save from before.
    Tap("Shared Device/Switch");
    EXPECT_EQ(player.RestartGame(), ESceneType::Hub);
    EXPECT_EQ(Save().PlayerStars(), 7) << "the tablet's own player is back";
    EXPECT_TRUE(ServerManager::Instance()->IsAnonymousConnection());
}

// Each round passes one tablet from teacher to pupil, back to the teacher, again to the pupil and
// at last out of sharing. At every change the stars, the role and the fields tell whose save is
// open: 7 stars mean the teacher's, 0 the pupil's or a fresh one.
TEST_F(SignInTest, ASharedDeviceIsHandedOverWithoutARestartAndOpensNobodysAccountAfterwards) {
    // Signing out on a shared device leads to the entry within the same run, so nothing of the
    // last player is cleared by a restart.
    const auto handOver = [&] {
        OpenFromSettings("Account Button");
        player.Tap("Sign Out Button");
        ASSERT_TRUE(player.WaitUntil([&] { return player.CanTouch("New Pupil Button"); }));
        Settle();
    };
    // What is typed and what the account is called are kept apart: a name gets its ending, and an
    // address loses its blanks and capitals.
    const struct {
        const char *teacher, *address, *code;
    } teachers[] = {{"Mr Kim", "Mr Kim@pupils.invalid", "K7M2QX"},
                    {" Kim.Lee@School.example ", "kim.lee@school.example", "K7M2QY"}};
    for (const auto& [teacher, address, code] : teachers) {
        backend.CreateAccount(address, "secret");
        Classroom(backend, backend.UserIdOf(address), Join("Class ", code), code);
        // The code makes the name new in each round, and the foreign script shows that names
        // aren't bound to Latin letters.
        const std::string pupilName = Join("मिया ", code);
        OpenRoles();
        ChooseRole("Teacher Button");
        FillIn(teacher, "secret");
        ASSERT_EQ(ServerManager::Instance()->GetMyValidUserId(), backend.UserIdOf(address));
        if (!SceneLauncher::IsHub()) player.GoToHub();
        Save().AddPlayerStars(7);
        // Gives the teacher marks for new songs, so that the pupil's hub can be searched for marks
        // that leaked over.
        SongDataManager::Instance()->ShowExclamationsOnPlayerLevelUp();
        OpenRoles();
        Tap("Shared Device/Switch");
        Tap("Role Choice Canvas/Pop-up/Window/Close Button");

        handOver();
        player.Type("Pupil/Field", "Mia");
        player.Type("Classroom Canvas/Pop-up/Window/Password/Field", "secret");
        // A name that is likely to be shared by several pupils gets the advice to add a letter.
        EXPECT_THAT(SignInPopUp::Instance()->textMessage->GetText(), HasSubstr("Mia B"));
        Tap("New Pupil Button");
        // What was typed on the first page is carried over to the page for new pupils.
        EXPECT_EQ(SignInPopUp::Instance()->inputUsername->GetText(), "Mia");
        SignInPupil(pupilName, "secret", "Create Button");
        // A new pupil starts from the very beginning, as a new save does, and not in the hub that
        // the teacher left.
        EXPECT_EQ(player.WaitForScreen(), ESceneType::WelcomeScreen);
        EXPECT_EQ(Save().PlayerStars(), 0);
        for (int page = 0; page < 2; ++page) Tap("Next Button");
        player.Wait(1);
        // The name is known from the sign-in, so the page that asks for it must have it filled in.
        EXPECT_EQ(player.Find<InputField>("Player Name/Field").GetText(), pupilName);
        player.GoToHub();
        EXPECT_FALSE(player.Find("Universal Island/New Mark").IsActive()) << "those songs are new to the teacher";

        RestartUntil("New Pupil Button");
        SignInPupil(teacher, "secret");
        AwaitConnection();
        player.WaitForScreen();
        // The teacher's stars are back, so the pupil's play has not been written over them.
        EXPECT_EQ(Save().PlayerStars(), 7);
        EXPECT_TRUE(player.CanTouch("School") && Save().IsStudyGroupTeacherEnabled());
        GroupFingers fingers{player};
        fingers.Enter();
        // One row in the second round too, when there are two classes: each teacher sees her own.
        EXPECT_EQ(fingers.Rows().size(), 1u);
        fingers.Tap("Leave Button");

        handOver();
        // The next player mustn't find the name of the last one in the field.
        EXPECT_EQ(SignInPopUp::Instance()->inputUsername->GetText(), "");
        SignInPupil(pupilName, "secret");
        AwaitConnection();
        player.WaitForScreen();
        // The role goes with the account, so it must not stay behind on the device when a pupil
        // takes over.
        EXPECT_FALSE(Save().IsStudyGroupTeacherEnabled());
        OpenRoles();
        Tap("Shared Device/Switch");
        EXPECT_EQ(player.RestartGame(), ESceneType::Hub);
        Settle();
        // With the sharing over, neither the pupil's nor the teacher's account may open by itself.
        // The role remains, so the panel asks for the teacher's account, and her 7 stars return
        // just with her password.
        EXPECT_FALSE(IsVerified());
        EXPECT_EQ(Save().PlayerStars(), 0);
        EXPECT_EQ(Panel().textTitle->GetText(), "Teacher Account");
        FillIn(teacher, "secret");
        player.WaitForScreen();
        EXPECT_EQ(Save().PlayerStars(), 7);
        // Leaves the role and then the account, so that the next round begins on a device without
        // either.
        Save().SetStudyGroupTeacher(false);
        OpenFromSettings("Account Button");
        player.Tap("Sign Out Button");
        AwaitConnection();
    }
    // Her address is nobody else's business.
    for (const auto& [name, unused] : backend.ReadRecord("classroom")) EXPECT_THAT(name, testing::Not(HasSubstr("Lee"))) << name;
    // The address was typed in capitals, so this finds it if the text from the field ever gets
    // into an event.
    for (const std::string& event : analytics.events) EXPECT_THAT(event, testing::Not(HasSubstr("Kim.Lee"))) << event;
}

// The password runs out while a pupil has an unsaved song open. Asking at once would put another
// child in front of that song, so the question has to wait until the song is left, and the song
// must not pass into the next pupil's save.
TEST_F(SignInTest, NobodyIsAskedOverAPupilsSongSoThatNobodyElseFindsIt) {
    backend.CreateAccount("Anna@pupils.invalid", "secret");
    Save().SetMultiAccountEnabled(true);
    RestartUntil("New Pupil Button");
    SignInPupil("Anna", "secret");
    if (player.WaitForScreen() != ESceneType::Hub) player.GoToHub();
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Fail; };
    ServerConnectorManager::Instance()->ForceConnect();
    AwaitConnection();  // in vain
    backend.trouble = nullptr;
    player.GoTo(ESceneType::Sequencer);
    // Marks the song as changed, which gives the pupil something to lose.
    SequencerScreenMain::Instance()->SetSongChanged();
    // Changed while the device has no working connection, so it finds out when it next gets
    // through.
    backend.Core().SetPassword("Anna@pupils.invalid", "new secret");
    // First no connection, then a good one: coming back is what makes the device try the old
    // password, and the two seconds give it time to.
    for (const bool isThere : {false, true}) {
        backend.isReachable = isThere;
        player.Wait(2);
    }
    EXPECT_FALSE(SignInPopUp::Instance()->IsShowing());
    // Leaving the song is the moment when the question may come.
    GUIController::Instance()->Hub();
    ASSERT_TRUE(player.WaitUntil([&] { return player.CanTouch("New Pupil Button"); }));
    Settle();
    Tap("New Pupil Button");
    SignInPupil("Ben B", "secret", "Create Button");
    AwaitConnection();
    player.GoToHub();
    // Both places where a song in the making is kept must be empty in the new pupil's save;
    // joined, they are checked at once.
    EXPECT_EQ(Save().NewSequencerSong() + Save().GetUserSongDataNew(), "");
}

TEST_F(SignInTest, WhoMakesAFirstGroupElsewhereTeachesOnSharedDevicesFromThenOn) {
    const std::string kim = backend.CreateAccount("kim@school.example", "secret");
    Save().SetMultiAccountEnabled(true);
    Save().SetMultiAccountPreserveStudentMode(true);
    // Gives whether the save opened by the sign-in is a teacher's, so the same steps serve before
    // and after the group is made.
    const auto signIn = [&] {
        RestartUntil("New Pupil Button");
        SignInPupil("kim@school.example", "secret");
        if (player.WaitForScreen() != ESceneType::Hub) player.GoToHub();
        return Save().IsStudyGroupTeacherEnabled();
    };
    EXPECT_FALSE(signIn());
    // Written straight to the backend, as if from another device: this one can learn of it just at
    // the next sign-in.
    Classroom(backend, kim, "Class 3b", "K7M2QX");
    EXPECT_TRUE(signIn());
    OpenRoles();
    // A role that was found out from the groups must not bar the teacher from choosing the other
    // one.
    ChooseRole("Student Button");
    EXPECT_TRUE(Save().IsStudyGroupStudentEnabled()) << "to see what the class sees";
}

TEST_F(SignInTest, ItsScreensAreSound) {
    // Both kits live through all the shapes, as the panel is looked at with the buttons of both
    // providers.
    LocalProvider google(ESocialLogin::Google), facebook(ESocialLogin::Facebook);
    OnEveryShape([&] {
        GiveClientIds();
        GiveLegalAddresses();
        OpenFromSettings("Account Button");
        ExpectSoundScreen(player, "account_sign_in");
        // The width makes the address differ from shape to shape, so each one meets the question
        // for a new account. The long name also tries the room that the texts have.
        FillIn(Join("anna.andersson", Screen::Width(), "@example.org"), "secret");
        ExpectSoundScreen(player, "account_new");
        Tap(ConfirmButton);
        AwaitConnection();
        player.GoToHub();
        OpenFromSettings("Account Button");
        ExpectSoundScreen(player, "account_signed_in");
        player.Tap("Sign Out Button");
        AwaitConnection();
        OpenRoles();
        ExpectSoundScreen(player, "account_role");
        ChooseRole("Teacher Button");
        // Name and password are both refused, so the look covers the two warnings together.
        FillIn("Kim", "short");
        ExpectSoundScreen(player, "account_study");
        Save().SetStudyGroupTeacher(false);
        // The entry for the classroom comes up just on a shared device, and just at a start, hence
        // the restart.
        Save().SetMultiAccountEnabled(true);
        RestartUntil("New Pupil Button");
        SignInPupil("Nobody", "secret");
        ExpectSoundScreen(player, "account_classroom");
        // Otherwise the next shape would start at the classroom's entry, where there are no
        // settings to open.
        Save().SetMultiAccountEnabled(false);
    });
}

TEST_F(SignInTest, TheGameServicesMessagesOpenAndClose) {
    for (const char* name : {"game_center_disabled", "play_games_disabled", "game_service_sign_out"}) {
        const Ref<Object> canvas = &Instantiate(*Asset<Template>::Load(Join("account/", name)));
        // Gives the new objects time to come to life before the pop-up is shown.
        player.Frames(2);
        PopUpController& popUp = *canvas->Child("Pop-up")->Get<PopUpController>();
        popUp.Show();
        Settle();
        ExpectSoundAtEveryShape(player, Join("account_", name));
        // Clears what came before the tap, so that the count below is the button's own doing.
        analytics.events.clear();
        Tap("Service Button");
        AwaitConnection();
        EXPECT_FALSE(popUp.IsShowing());
        // Just the template that has the Play Games pop-up signs in anonymously, and exactly once;
        // the others merely close.
        EXPECT_EQ(std::ranges::count(analytics.events, "Server_SignInAnonymous_Start"),
                  SignInGooglePlayGamesDisabledPopUp::Instance() ? 1 : 0);
        // The check above asks whether that pop-up exists, so it must be gone before the next
        // template has its turn.
        canvas->Destroy();
    }
}
