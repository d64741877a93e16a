/*
 * Plays the first start of the game as a new player would: through the pages of the welcome
 * screen, name and age, the sign-in and on to the hub. The helpers tap and type on the game's own
 * screens; the tests chain them and then read the page, the save, the warning or the backend.
 * Order matters, as a new player can save the profile only after telling both a name and an age.
 * The last test opens the same profile form from the hub.
 */
#include <gmock/gmock.h>

#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/backend/account/age_gate_pop_up.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/progression/profile/profile_pop_up_old.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/welcome/player_profile_screen.h"
#include "game/world/welcome/welcome_element_zoom_in.h"
#include "tests/driver/game_test.h"
#include "tests/driver/picture_strip.h"
#include "tests/driver/recording.h"
#include "tests/driver/screen_check.h"
#include "tests/driver/test_backend.h"

using testing::HasSubstr;
using EPage = WelcomeScreen::EState;
using EStep = EFirstTimeUserExperience;

namespace {
class WelcomeTest : public GameTest {
protected:
    // Belongs to the fixture and not to the running game, so its names and accounts are still
    // there after a restart, after Quit and with another data folder.
    TestBackend backend;

    static EPage Page() { return WelcomeScreen::Instance()->CurrentState(); }

    // The asserts in this helper, as in WaitForHub, end just the helper and not the test that
    // calls it. The test then goes on from the wrong page, so the first failure in the log is the
    // one to look at.
    void GoToProfilePage() {
        ASSERT_EQ(player.RestartGame(), ESceneType::WelcomeScreen);
        Tap("Next Button");
        Tap("Next Button");
        ASSERT_EQ(Page(), EPage::ShowPage3);
    }
    // Confirms the age that the pop-up offers without changing it. That is 12, the value the tests
    // expect in the save.
    void TellAge() {
        Tap("Age Button");
        Tap("Age Gate Canvas/Pop-up/Window/Done Button");
    }
    void SaveName(std::string_view name) {
        player.Type("Player Name/Field", name);
        Tap("Save Profile Button", 1);
    }
    // Uses the same address each time. The first sign-in with it therefore meets an unknown
    // account and asks for a confirmation, and a later one in the same test finds the account.
    void SignIn() {
        player.Type("Account Form/Signing In/Form/Address/Field", "robin@example.org");
        player.Type("Account Form/Signing In/Form/Password/Field", "six notes");
        Tap("Account Form/Signing In/Buttons/Sign In Button", 3);
    }
    void WaitForHub() {
        ASSERT_TRUE(player.WaitUntil(SceneLauncher::IsHub));
        player.WaitForScreen();
    }
    std::string Warning() const { return player.Find<Text>("Player Name/Info").GetText(); }
    bool CanSave() const { return player.Find<Button>("Save Profile Button").IsInteractable(); }
    bool IsInFront(std::string_view name) const { return player.Find<WelcomeElementZoomIn>(name).IsInFront(); }
};
}  // namespace

TEST_F(WelcomeTest, ANewPlayerGoesFromTheLaunchPictureToAnIslandsSongs) {
    GoToProfilePage();
    player.Type("Player Name/Field", "Robin");
    EXPECT_FALSE(CanSave()) << "without an age";
    TellAge();
    // The blank at the end is meant: the save must hold the name without it.
    SaveName("Robin ");
    EXPECT_EQ(Page(), EPage::ShowPage4);
    Tap("No Account Button");
    WaitForHub();
    EXPECT_EQ(Save().GetPlayerName(), "Robin");
    EXPECT_EQ(Save().PlayerAge(), 12);
    EXPECT_EQ(Save().TutorialState_FTUE(), EStep::SelectHubIsland);
    EXPECT_TRUE(Save().IsSongPackPurchased(1, ESongDifficulty::Tutorial, ESongMode::Default));

    Tap("Universal Island", 1);
    EXPECT_TRUE(IsAnyOpen<SongSelectionPopUp>());
    EXPECT_EQ(Save().TutorialState_FTUE(), EStep::SelectFirstSong);
}

TEST_F(WelcomeTest, EveryPageFitsEveryScreen) {
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        player.RestartGame();
        player.Wait(0.3f);
        ExpectSoundScreen(player, "welcome_1");
        Tap("Next Button");
        ExpectSoundScreen(player, "welcome_2");
        Tap("Next Button");
        ExpectSoundScreen(player, "welcome_3");
        Tap("Have Account Button");
        ExpectSoundScreen(player, "welcome_4");
        // Nobody has told a name yet, so going on without an account leads back to the profile
        // page and not to the hub.
        Tap("No Account Button");
        EXPECT_EQ(Page(), EPage::ShowPage3);
    }
}

TEST_F(WelcomeTest, WhatIsTappedComesToTheFrontPlaysTellsWhatItIsAndGoesBack) {
    player.SetScreen(720, 540);
    player.StartGame();
    // The music is silenced in the save and the game started again, so that the peak measured
    // below comes from the tapped element.
    Save().SaveMusicVolume(0);
    player.RestartGame();
    PictureStrip strip(player, "welcome_zoom", 480);
    const std::pair<std::string, std::string> elements[] = {
        {"Moose", "bass"},          {"Fox", "guitar"},        {"Frog", "marimba"},           {"Rabbit", "Boom"},
        {"Hedgehog", "paws"},       {"Islands/Rock", "lava"}, {"Islands/Universal", "grow"}, {"Islands/Pop", "Pop"},
        {"My Song Create", "Write"}};
    for (const auto& [name, words] : elements) {
        SCOPED_TRACE(name);
        // The elements are listed in the order of the pages, so Next is needed only when one of
        // them is not on the page shown.
        if (!player.Find(name).IsActiveInTree()) Tap("Next Button");
        // Taken before the tap, as the element must return to within half a pixel of this place.
        const Vector2 place = player.PixelOf(name);
        SoundRecorder recorder;
        Tap(name, 0.8f);
        strip.Add();
        EXPECT_GT(recorder.Take().Peak(), 0.05f);
        EXPECT_TRUE(IsInFront(name));
        EXPECT_THAT(player.Find<Text>("Explanation/Message").GetText(), HasSubstr(words));
        EXPECT_FALSE(player.CanTouch("Next Button"));
        // A tap beside the element sends it back, and two seconds are enough for the way.
        player.TapAt({30, 300});
        player.Wait(2);
        EXPECT_LT((player.PixelOf(name) - place).Length(), 0.5f);
    }
    EXPECT_THAT(analytics.events, testing::Contains("WelcomeScreen_Bossy_Tap"));
    Tap("Previous Button");
    EXPECT_EQ(Page(), EPage::ShowPage1);
}

TEST_F(WelcomeTest, WhatAMusicianSaysStandsWholeOnEveryDevice) {
    player.StartGame();
    Tap("Hedgehog", 1);
    ExpectSoundAtEveryShape(player, "welcome_musician");
}

TEST_F(WelcomeTest, OfTwoFingersOnlyOneGetsItsMusicianAndANewPageSendsItBack) {
    player.StartGame();
    player.Press(player.PixelOf("Next Button"), 0);
    player.Press(player.PixelOf("Fox"), 1);
    player.Press(player.PixelOf("Rabbit"), 2);
    EXPECT_TRUE(IsInFront("Fox") && !IsInFront("Rabbit"));
    // The finger on the Next Button is lifted last, so the page may or may not turn. A turned page
    // has to send the musician back by itself; if page 1 is still shown, a tap on the fader does
    // it.
    for (const int finger : {2, 1, 0}) player.Lift(finger);
    player.Wait(0.5f);
    if (Page() == EPage::ShowPage1) Tap("Zoom Fader");
    EXPECT_FALSE(IsInFront("Fox") || IsInFront("Rabbit"));
    EXPECT_TRUE(player.CanTouch("Next Button"));
}
TEST_F(WelcomeTest, ANameMustBeLongEnoughFitToShowAndFree) {
    backend.Write("playerSocial/playerNames", {{"Robin", ""}});
    GoToProfilePage();
    TellAge();
    player.Type("Player Name/Field", "Jo");
    EXPECT_FALSE(CanSave());
    // These names are long enough for the button and are refused only on saving. "J  " has three
    // characters where "Jo" has two, but its blanks do not help it, and "guest" is found in
    // capitals too.
    for (const auto& [name, warning] : {std::pair("MyGUEST", "Try another name"),
                                        {"    ", "Try another name"},
                                        {"J  ", "Try another name"},
                                        {"Robin", "Name is already taken"}}) {
        SaveName(name);
        EXPECT_EQ(Warning(), warning) << name;
        // A refused name must leave no trace: the age told before is not saved either, and 0 means
        // that none is known.
        EXPECT_FALSE(CanSave() || Save().IsPlayerArtistNameExist() || Save().PlayerAge() != 0) << name;
    }
    // Just the next call fails. The second tap on the button sends the same name again and gets
    // through.
    backend.nextCalls = {ELineTrouble::Fail};
    SaveName("Wren");
    EXPECT_THAT(Warning(), HasSubstr("No answer"));
    Tap("Save Profile Button", 1);
    EXPECT_EQ(Page(), EPage::ShowPage4);
    EXPECT_TRUE(backend.ReadRecord("playerSocial/playerNames").contains("Wren"));

    // Makes the next start count as a first one again, while Wren is already in the backend's list
    // of names.
    Save().SetUnderagePrivacyConsentFirstTime(false);
    GoToProfilePage();  // the first start was cut short: one's own name is no duplicate
    Tap("Save Profile Button", 1);
    EXPECT_EQ(Page(), EPage::ShowPage4);
}

TEST_F(WelcomeTest, OfflineTheNameStaysOnTheDeviceAndNoAccountIsOffered) {
    backend.isReachable = false;
    GoToProfilePage();
    TellAge();
    SaveName("Robin");
    // There is no page about accounts in between: without a connection, saving the name leads
    // straight to the hub.
    WaitForHub();
    EXPECT_EQ(Save().GetPlayerName(), "Robin");

    const int coins = Save().PlayerCoins();
    Tap("Info Button");
    ASSERT_EQ(player.WaitForScreen(), ESceneType::WelcomeScreen);
    Tap("Next Button");
    Tap("Next Button");
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub) << "who comes back isn't asked again";
    // Going through the welcome pages again must not pay out anything a second time.
    EXPECT_EQ(Save().PlayerCoins(), coins);
}

TEST_F(WelcomeTest, AMemberOnASecondDeviceKeepsNameAndAge) {
    GoToProfilePage();
    Tap("Have Account Button");
    SignIn();
    Tap("Confirmation Canvas/Pop-up/Window/Buttons/Yes Button", 3);
    // The confirmed sign-in has created an account without a name or an age, so the player is sent
    // back to tell them. The button for those who have an account is gone, as the player is signed
    // in by now.
    ASSERT_EQ(Page(), EPage::ShowPage3) << "a new account has neither";
    EXPECT_FALSE(player.Find("Have Account Button").IsActive());
    TellAge();
    SaveName("Robin");
    WaitForHub();
    // Gives the name and the age time to reach the backend before the game ends. The second device
    // has no other place to get them from.
    player.Wait(5);
    player.Quit();

    // An empty data folder under the same backend acts as a second device: nothing is saved
    // locally, but the account exists.
    player.settings.dataFolder += "/second";
    GoToProfilePage();
    Tap("Skip Profile Button");
    SignIn();
    WaitForHub();
    EXPECT_EQ(Save().GetPlayerName(), "Robin");
    EXPECT_EQ(Save().PlayerAge(), 12);
    EXPECT_EQ(Save().TutorialState_FTUE(), EStep::SelectHubIsland);
    Tap("Universal Island", 1);
    EXPECT_TRUE(IsAnyOpen<SongSelectionPopUp>());
}

TEST_F(WelcomeTest, AnAccountWithoutANameTakesTheOneThatIsToldBeforeTheSignIn) {
    GoToProfilePage();
    Tap("Skip Profile Button");
    SignIn();
    Tap("Confirmation Canvas/Pop-up/Window/Buttons/Yes Button", 3);
    WaitForHub();
    player.Quit();

    player.settings.dataFolder += "/second";
    GoToProfilePage();
    // The name and the age are told before the sign-in here, while the account has neither.
    // Signing in must keep them and not replace them with the account's empty values.
    TellAge();
    SaveName("Robin");
    SignIn();
    WaitForHub();
    EXPECT_EQ(std::pair(Save().GetPlayerName(), Save().PlayerAge()), std::pair(std::string("Robin"), 12));
}

// A new student account that was made after another player has signed out begins here.
TEST_F(WelcomeTest, AStudentWithAnAccountIsAskedForNoneAfterTheName) {
    player.StartGame();
    Save().SetStudyGroupStudent(true);
    SignInAs("robin");
    GoToProfilePage();
    // No age is told and no sign-in follows: the student is already signed in, and the name alone
    // leads to the hub.
    SaveName("Robin");
    WaitForHub();
}

TEST_F(WelcomeTest, TheEditScreenTakesTheProfilesPlaceUntilTheNameIsSaved) {
    player.SetScreen(720, 540);
    player.GoToHub();
    ProfilePopUpOld& profile = *ProfilePopUpOld::Instance();
    profile.ShowPopUp();
    PlayerProfileScreen::Instance()->Show();
    player.Wait(0.6f);
    EXPECT_FALSE(profile.IsOpen() || CanvasHubManager::Instance()->IsHubMainCanvasEnabled());
    ExpectSoundAtEveryShape(player, "profile_edit");
    TellAge();
    SaveName("Guest");
    // "Guest" is refused, so the edit screen must stay open. Only the accepted name closes it and
    // brings the profile back.
    EXPECT_TRUE(PlayerProfileScreen::Instance()->IsOpen());
    SaveName("Robin");
    EXPECT_EQ(Save().GetPlayerName(), "Robin");
    EXPECT_TRUE(profile.IsOpen() && !PlayerProfileScreen::Instance()->IsShowing());

    // The age is put into the save directly. Since a teacher is not asked for it, saving a new
    // name must leave the 35 as it is.
    Save().SetPlayerAge(35);
    Save().SetStudyGroupTeacher(true);  // then it doesn't ask for the age
    PlayerProfileScreen::Instance()->Show();
    player.Wait(0.6f);
    SaveName("Ms Berg");
    EXPECT_EQ(std::pair(Save().GetPlayerName(), Save().PlayerAge()), std::pair(std::string("Ms Berg"), 35));
}
