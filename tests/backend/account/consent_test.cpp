/*
 * Walks the privacy consent from the settings and from the start-up: choosing an age on a wheel,
 * passing the parental gate, agreeing, refusing and withdrawing. Each test reads the outcome from
 * the save (age and consent) and from the analytics sink, which may collect just after a
 * grown-up's yes. Restarts in between show what lasts and whether the question comes again.
 */
#include "engine/data/files.h"
#include "engine/interface/snap_scroll.h"
#include "game/analytics/analytics_sink.h"
#include "game/backend/account/age_gate_pop_up.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/account/privacy_consent_pop_up.h"
#include "game/backend/account/underage_sign_in_pop_up.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/presence.h"
#include "tests/backend/account/account_test.h"

using testing::Contains;

namespace {
class ConsentTest : public AccountScreensTest {
protected:
    // The wheel is reached as a child would reach it, so the saved age must be one for which the
    // settings show the Underage Button.
    void OpenParentsWheel() {
        OpenFromSettings("Underage Button");
        Tap("Parent Button");
        Settle();
    }
    // With a finger, a year at a time.
    void TurnWheelTo(int age) {
        // The panels run from the oldest age down: panel 0 is 90, so age 12 is panel 78, and 90
        // minus the panel gives the age.
        const SnapScroll& wheel = player.Find<SnapScroll>("Age Wheel");
        // A year is 140 units high on a screen of 1080, so the distance grows with the real
        // height: at 720 pixels it is about 93.
        const float yearInPixels = 140.f * static_cast<float>(Screen::Height()) / 1080;
        // The limit of 30 turns ends the loop if the wheel doesn't follow the finger. It also
        // means that the wanted age must lie within 30 years of the one shown.
        for (int turn = 0; turn < 30 && 90 - wheel.TargetPanel() != age; ++turn) {
            player.Scroll("Age Wheel", {0, 90 - wheel.TargetPanel() < age ? -yearInPixels : yearInPixels});
            // The wheel needs time to snap before its target is read again; otherwise the next
            // turn would be reckoned from a stale panel.
            player.Wait(0.3f);
        }
    }
    // The parental gate comes up for some ages and not for others, so it is passed if it is there.
    void Submit() {
        Tap("Done Button");
        if (IsAnyShowing<ParentAgeGate>()) PassParentGate(player);
        Settle();
    }
    void SubmitAge(int age) {
        TurnWheelTo(age);
        Submit();
    }
    static bool IsCollecting() { return AnalyticsSink::IsCollectionEnabled(); }
};
}  // namespace

TEST_F(ConsentTest, ATapOnAYearBesideTheChosenOneChoosesIt) {
    player.GoToHub();
    OpenParentsWheel();
    TurnWheelTo(12);
    // The wheel must stand still, as the taps below aim at the place where a year is drawn at that
    // moment.
    player.Wait(1);
    // 11 and 10 are taps on the younger neighbour, the second 11 is one on the older.
    for (const int age : {11, 10, 11}) {
        player.TapAt(player.PixelOf(Join("item_age_", age)));
        player.Wait(1);
        EXPECT_EQ(90 - player.Find<SnapScroll>("Age Wheel").TargetPanel(), age);
    }
}

// Three ways out are tried in turn: closing the wheel, choosing 17, and choosing 18 but refusing.
// After each the saved age must still be 16, as the chosen one is kept just with a yes.
TEST_F(ConsentTest, OnlyAGrownUpsYesChangesAnything) {
    Save().SetPlayerAge(16);
    const std::function<void()> waysOut[] = {[&] { Tap("Age Gate Canvas/Pop-up/Window/Close Button"); },
                                             [&] {
                                                 // One year below the lowest age that is asked for
                                                 // consent, so a message stands in place of the
                                                 // question.
                                                 SubmitAge(17);
                                                 EXPECT_EQ(TextOf("Message Canvas/Pop-up/Window/Message"),
                                                           "Please ask your parents");
                                                 Tap("Message Canvas/Pop-up/Window/Buttons/OK Button");
                                             },
                                             [&] { SubmitAge(18), Tap("Refuse Button"); }};
    for (const auto& leave : waysOut) {
        OpenParentsWheel();
        EXPECT_FALSE(IsWorldListening());
        leave();
        player.Wait(1);
        EXPECT_EQ(Save().PlayerAge(), 16);
        EXPECT_FALSE(Save().IsPrivacyConsentGiven() || IsCollecting());
        // The world ignores taps while the wheel is open; a way out that forgot to give them back
        // would leave the hub dead.
        EXPECT_TRUE(IsWorldListening());
    }

    // A Ref turns false once its object is gone, so this one shows below that a yes loads the hub
    // anew.
    const Ref<Object> oldHub = &player.Find("Settings Button");
    OpenParentsWheel();
    SubmitAge(19);
    Tap("Agree Button");
    player.Wait(1);
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);
    EXPECT_FALSE(oldHub);
    EXPECT_EQ(Save().PlayerAge(), 19);
    EXPECT_TRUE(IsCollecting() && IsWorldListening() && player.CanTouch("Settings Button"));
    // The yes has to come out of the save at the next start without being asked for again.
    player.RestartGame();
    EXPECT_TRUE(IsCollecting());
    Save().SetPrivacyConsentEnabled(true), Save().SetPrivacyConsentGiven(false);  // as on another device of this account
    EXPECT_EQ(player.RestartGame(), ESceneType::Hub) << "where a child with a parent's age may be alone";
}

TEST_F(ConsentTest, TheStartAsksAnAdultOnceAndAgeAloneCollectsNothing) {
    // Exactly the limit, the youngest age that the start treats as a parent's.
    Save().SetPlayerAge(Tuner::Instance()->ParentAgeLimit());
    RestartUntil("Refuse Button");
    // The question comes while the splash is still up, before any screen of the game.
    EXPECT_TRUE(SceneLauncher::IsSplash());
    EXPECT_FALSE(IsCollecting());
    player.Tap("Refuse Button");
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);
    player.RestartGame();
    // Refreshing the age must not turn the collecting on by itself: the age fits, but the answer
    // was no.
    ServerManager::Instance()->RefreshUserAge();
    EXPECT_FALSE(IsCollecting());
    Save().SetPrivacyConsentEnabled(true);  // as on another device of this account
    EXPECT_EQ(player.RestartGame(), ESceneType::Hub) << "where a child with a parent's age may be alone";

    Save().SetPrivacyConsentGiven(true);
    Save().SetStudyGroupTeacher(true);
    // Consent and full age are both there now, so the study group alone holds the collecting back.
    PrivacyConsentPopUp::SetPlayerFullAge(true);
    EXPECT_FALSE(IsCollecting()) << "in study mode";
}

TEST_F(ConsentTest, AWithdrawalMakesAChildDeletesTheNotesAndAsksNobodyAtTheNextStart) {
    Save().SetPlayerAge(40);
    RestartUntil("Agree Button");
    player.Tap("Agree Button");
    player.WaitForScreen();
    OpenFromSettings("Consent Button");
    // Keeping the consent must change nothing, which is checked before the real withdrawal.
    Tap("Keep Button");
    EXPECT_TRUE(IsCollecting() && IsWorldListening());

    OpenFromSettings("Consent Button");
    // Both files are written by hand, so that there is surely something to delete.
    Files::Write(AnalyticsSink::File, "{}");
    Files::Write(AnalyticsSink::OlderFile, "{}");
    player.Tap("Withdraw Button");
    // Looked at before the connection is awaited: the withdrawal has to work on the device without
    // waiting for the backend.
    EXPECT_FALSE(IsCollecting() || Save().IsPrivacyConsentGiven());
    EXPECT_FALSE(Files::Exists(AnalyticsSink::File) || Files::Exists(AnalyticsSink::OlderFile));
    // 17 makes the player a child again, and for a child the next start doesn't put the question.
    EXPECT_EQ(Save().PlayerAge(), 17);
    AwaitConnection();
    EXPECT_TRUE(IsWorldListening() && player.CanTouch("Settings Button"));

    EXPECT_EQ(player.RestartGame(), ESceneType::Hub) << "the child may be alone with it";
    EXPECT_FALSE(IsCollecting());
    OpenSettings();
    EXPECT_TRUE(player.CanTouch("Underage Button"));
}

// 18 brings up the parental gate and 17 doesn't. Closing the gate leads back to the wheel and not
// out of it, so a child can still give its true age.
TEST_F(ConsentTest, AnAgeThatOpensTheParentalGatePassesItFirst) {
    Save().SetPlayerAge(7);
    OpenParentsWheel();
    TurnWheelTo(18);
    Tap("Done Button");
    EXPECT_TRUE(IsAnyShowing<ParentAgeGate>());
    Tap("Parent Age Gate Canvas/Overlay/Window/Close Button");
    Settle();
    EXPECT_TRUE(AgeGatePopUp::Instance()->IsOpen()) << "the child may choose another";
    SubmitAge(17);
    EXPECT_FALSE(IsAnyShowing<ParentAgeGate>());
    EXPECT_EQ(AgeGatePopUp::Instance()->UserAge(), 17);
}

TEST_F(ConsentTest, AForcedQuestionHasNoWayRound) {
    // The switch is set by a step within the start, because RestartUntil quits the game and the
    // Tuner is set up afresh.
    const LoadingStepRow forced(
        {.state = ELoadingState::Invalid, .start = [] { Tuner::Instance()->isForcedConsentUnderage = true; }});
    Save().SetPlayerAge(17);
    RestartUntil("Parent Button");
    // Neither this pop-up nor the consent one may show its button for leaving while the question
    // is forced.
    EXPECT_FALSE(UnderageSignInPopUp::Instance()->buttonClose->IsActive());
    Tap("Parent Button");
    Settle();
    SubmitAge(18);
    EXPECT_FALSE(PrivacyConsentPopUp::Instance()->buttonCancel->IsActive());
    player.Tap("Agree Button");
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);
    EXPECT_EQ(Save().PlayerAge(), 18);
}

// A given age goes before the saved one if it is a number: 7 and "90" begin at 90, but 7 and "x"
// at 7. A missing age, 0, begins at 12, and 95, which lies beyond the wheel, at 1.
TEST_F(ConsentTest, TheWheelBeginsAtTheGivenOrTheSavedAge) {
    AgeGatePopUp& gate = *AgeGatePopUp::Instance();
    for (const auto& [saved, given, expected] : {std::tuple(0, "", 12), {95, "", 1}, {7, "x", 7}, {7, "90", 90}}) {
        Save().SetPlayerAge(saved);
        gate.ResetItems(given);
        gate.ShowPopUp(true);
        Settle();
        // The year must stand in the middle of the wheel, to the pixel, and not merely be the one
        // remembered.
        EXPECT_NEAR(player.PixelOf(Join("item_age_", expected)).y, player.PixelOf("Age Wheel").y, 1);
        Submit();
        EXPECT_TRUE(gate.IsAgeSubmitted());
        EXPECT_EQ(gate.UserAge(), expected);
    }
    EXPECT_EQ(TextOf("item_age_9"), "09");

    // The second age picker is driven sideways, in steps of its own width.
    Instantiate("account/age_picker_slider");
    player.Frames(2);
    PlayerAgePickerSlider::Instance()->ShowPicker();
    Settle();
    player.Scroll("Age Slider/Pop-up/Window/Well/Age Wheel", {220.f * static_cast<float>(Screen::Height()) / 1080, 0});
    Settle();
    ExpectSoundAtEveryShape(player, "account_age_slider");
    Tap("Age Slider/Pop-up/Window/Done Button");
    EXPECT_EQ(PlayerAgePickerSlider::Instance()->UserAge(), 8);
}

// The screens are visited in the order a parent meets them, so each look also depends on the
// buttons before it.
TEST_F(ConsentTest, ItsScreensAreSound) {
    OnEveryShape([&] {
        // Every shape begins with a restart, so the addresses have to be given again before the
        // links are shown.
        GiveLegalAddresses();
        OpenFromSettings("Underage Button");
        ExpectSoundScreen(player, "account_underage");
        Tap("Parent Button");
        Settle();
        ExpectSoundScreen(player, "account_age");
        Tap("Why Button");
        Settle();
        ExpectSoundScreen(player, "account_age_info");
        Tap("Understood Button");
        Settle();
        SubmitAge(18);
        ExpectSoundScreen(player, "account_consent");
        Tap("Privacy Consent Canvas/Pop-up/Window/Buttons/Privacy Link");
        EXPECT_THAT(player.Opened(), Contains("https://example.org/privacy"));
        Tap("Refuse Button");
        Settle();
        // The withdrawal screen needs a consent, and the refusal just above gave none.
        Save().SetPrivacyConsentGiven(true);
        OpenSettings();
        ExpectSoundScreen(player, "account_settings");
        Tap("Consent Button");
        Settle();
        ExpectSoundScreen(player, "account_withdrawal");
        // A consent outlives the restart, so it would otherwise change the screens of the next
        // shape.
        Save().SetPrivacyConsentGiven(false);
    });
}
