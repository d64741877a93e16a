/*
 * Drives the settings pop-up with simulated fingers, mouse and keys, and checks that it changes
 * the sound at once, keeps its values in the save and guards the links that lead out of the game.
 * The tests share one fixture, whose player can drag, pause, quit and start the game again, so a
 * value can be read back through a fresh start. A legal link takes one of two paths: with a saved
 * age of 8 the parental gate comes first, with 40 the link opens at once unless the game is
 * offline.
 */
#include "engine/input/input.h"
#include "engine/interface/slider.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/account/player_account_screen.h"
#include "game/backend/account/withdraw_consent_pop_up.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/music_manager.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/ui/styles/paper_button.h"
#include "tests/driver/mock_ups.h"
#include "tests/driver/parent_gate.h"
#include "tests/driver/pupil.h"
#include "tests/ui/pop_up_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
class SettingsTest : public PopUpTest {
protected:
    // On the parental question.
    void SwipeWith(int fingers, Vector2 inches) {
        // The targets are gathered while the fingers go down, because MoveTogether needs them in
        // one map. Moving and lifting one finger after the other would be a row of one-finger
        // swipes.
        std::map<int, Vector2> ends;
        for (int finger = 0; finger < fingers; ++finger) {
            const Vector2 start = player.PixelOf("Second Arrow") + Vector2{0, 60 * static_cast<float>(finger)};
            player.Press(start, finger);
            // Inches times dots per inch give pixels, so a swipe has the same length on any
            // screen: at 160 dots, {0.6, 1} becomes 96 by 160 pixels.
            ends[finger] = start + inches * Screen::Dpi();
        }
        player.MoveTogether(ends, 10);
        for (int finger = 0; finger < fingers; ++finger) player.Lift(finger);
        Settle();
    }
};

// Without what lies behind it, and without the small print.
Picture PaperOf(const Picture& screen) { return PartOf(screen, {410, 180}, 1100, 660); }
}  // namespace

TEST_F(SettingsTest, ChangesActAtOnceAndAreKeptAfterARestart) {
    player.Wait(3);  // the music has faded in
    const float full = MusicManager::Instance()->CurrentVolume();
    // With a full volume of 0 the comparison below would be 0 against 0 and prove nothing. With
    // 0.5, the slider at 0.3 has to bring 0.15.
    ASSERT_GT(full, 0);
    OpenSettings();
    player.Drag("Music Volume", 0.3f);
    EXPECT_NEAR(MusicManager::Instance()->CurrentVolume(), 0.3f * full, 0.01f);
    player.Tap("Numbers");
    EXPECT_EQ(SaveManager::Instance()->NoteFaceType(), ENoteFaceType::NoteNumber);
    Tap("Game Settings Canvas/Pop-up/Window/Close Button");
    EXPECT_TRUE(IsWorldListening());

    player.RestartGame();
    OpenSettings();
    EXPECT_NEAR(player.Find<Slider>("Music Volume").Value(), 0.3f, 0.01f);
    EXPECT_TRUE(player.Find<PaperChoice>("Numbers").IsChosen());
    EXPECT_FALSE(player.Find<PaperChoice>("Faces").IsChosen());
}

TEST_F(SettingsTest, AButtonInItsRowShowsInAPuzzleToo) {
    Pupil(player).StartLevel({});
    auto& settings = *SettingsPopUp::Instance();
    // The row gets its button before the pop-up is shown, so that showing it finds the row filled.
    Instantiate("kit/captioned_button", {.parent = settings.parentButtons});
    settings.ShowPopUp();
    Settle();
    EXPECT_TRUE(settings.parentButtons->IsActive());
}

TEST_F(SettingsTest, TheVolumeSurvivesEveryOtherWayOut) {
    // None of these ways uses the close button. The engine is stopped 1.1 seconds after the drag,
    // so that case asks for a change of this age to be kept, not for one made just before.
    const std::function<void()> waysOut[] = {[&] { player.Pause(); }, [&] { player.Quit(); },
                                             [&] { player.Wait(1.1f), player.StopEngine(); },
                                             [&] { SettingsPopUp::Instance()->ForceClose(), player.Frames(); }};
    float volume = 0;
    for (const auto& leave : waysOut) {
        OpenSettings();
        // The rounds use 0.2, 0.4, 0.6 and 0.8. A value left over from the round before is 0.2 off
        // and cannot pass for the new one.
        player.Drag("Music Volume", volume += 0.2f);
        leave();
        player.RestartGame();
        player.Quit();  // settings that were never opened save nothing
        player.RestartGame();
        EXPECT_NEAR(SaveManager::Instance()->SettingsMusicVolume(), volume, 0.01f);
    }
}

TEST_F(SettingsTest, AChildsLinkOpensOnlyAfterTwoFingersToTheRight) {
    GiveLegalAddresses();
    SaveManager::Instance()->SetPlayerAge(8);
    OpenSettings();
    Tap("Terms Button");
    // Each case misses in one way: one finger, two to the left, two that go further along y than
    // to the right, and two that go right by too little, 0.3 inches.
    for (const auto& [fingers, inches] : {std::pair(1, Vector2{1, 0}), {2, {-1, 0}}, {2, {0.6f, 1}}, {2, {0.3f, 0}}}) {
        SwipeWith(fingers, inches);
        EXPECT_TRUE(ParentAgeGate::Instance()->IsShowing()) << fingers << " " << inches.x;
    }
    // The close button belongs to the gate's window, so the gate has to outlast the tap beside it
    // for the next tap to find its target.
    TapBeside();
    Tap("Overlay/Window/Close Button");
    EXPECT_THAT(player.Opened(), IsEmpty());

    Tap("Privacy Button");
    PassParentGate(player);
    EXPECT_THAT(player.Opened(), ElementsAre("https://example.org/privacy"));
    EXPECT_FALSE(IsWorldListening());

    TapBeside();
    OpenSettings();
    Tap("Terms Button");  // it asks each time
    // The one address is still that of the privacy page. Had the gate remembered that it was
    // passed, there would be two.
    EXPECT_EQ(player.Opened().size(), 1u);
}

TEST_F(SettingsTest, WithoutATouchScreenTheParentalGateTellsHowTheMousePassesIt) {
    GiveLegalAddresses();
    SaveManager::Instance()->SetPlayerAge(8);
    OpenSettings();
    Tap("Terms Button");
    EXPECT_THAT(TextOf("Parent Age Gate Canvas/Overlay/Window/Message"), testing::HasSubstr("Shift"));
    const Vector2 start = player.PixelOf("First Arrow"), inch{Screen::Dpi(), 0};
    // Shift goes down a frame before the mouse button and up after it, so it is held for the whole
    // drag.
    InputFeed::Key(EKey::Shift, true);
    player.Frames();
    InputFeed::MouseButton(true, start);
    // Ten steps of a tenth of an inch, with a frame before each, so the press is seen before the
    // first move. The last step ends exactly where the button is let go.
    for (int step = 1; step <= 10; ++step) {
        player.Frames();
        InputFeed::MouseMove(start + inch * (static_cast<float>(step) / 10));
    }
    InputFeed::MouseButton(false, start + inch);
    InputFeed::Key(EKey::Shift, false);
    player.Wait(1);
    EXPECT_THAT(player.Opened(), ElementsAre("https://example.org/terms"));
}

TEST_F(SettingsTest, AGrownUpsLinkOpensAtOnceUnlessOffline) {
    OpenSettings();
    EXPECT_FALSE(player.Find("Terms Button").IsActive());  // no addresses, no buttons
    TapBeside();
    GiveLegalAddresses();
    SaveManager::Instance()->SetPlayerAge(40);
    OpenSettings();
    Tuner::Instance()->isForceOfflineMode = true;
    Tap("Terms Button");
    EXPECT_TRUE(LostWifiPopUp::Instance()->IsOpen());
    TapBeside();
    EXPECT_THAT(player.Opened(), IsEmpty());
    Tuner::Instance()->isForceOfflineMode = false;
    // Settings was not opened again: it has stayed open beneath the pop-up about the connection.
    player.Tap("Terms Button");
    EXPECT_THAT(player.Opened(), ElementsAre("https://example.org/terms"));
}

TEST_F(SettingsTest, WithAllItsButtonsItLooksLikeItsMockUp) {
    player.SetScreen(1920, 1080);
    player.RestartGame();
    GiveLegalAddresses();
    SaveManager::Instance()->SetPrivacyConsentGiven(true);
    SaveManager::Instance()->SaveMusicVolume(0.7f);
    OpenSettings();

    // The cut is 1100 by 660, or 726000 pixels. A share below 0.02 leaves room for about 14500
    // that differ.
    EXPECT_LT(ShareThatDiffers(PaperOf(player.Picture("settings")), PaperOf(MockUp("popup_settings"))), 0.02f);

    Tap("Consent Button");
    EXPECT_TRUE(WithdrawConsentPopUp::Instance()->IsOpen());
    EXPECT_FALSE(IsWorldListening());
}
