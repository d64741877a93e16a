/*
 * Builds buttons from JSON layouts inside a running game, works them with simulated fingers or
 * direct calls, and then checks the components and the game's shared instances. What is placed is
 * looked up by name or by a path such as Page/Loop. Locks, fades and movements take time, so the
 * tests step frames or seconds between an action and its check, and those numbers belong to what
 * is expected. Tuner, SaveManager and the pop-ups are shared by the whole game, so the phases
 * within a test build on one another and cannot be reordered.
 */
#include "engine/data/content.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/sound/sound_log.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/account/underage_sign_in_pop_up.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/core/context/game_controller.h"
#include "game/core/input/world_input.h"
#include "game/core/save/save_manager.h"
#include "game/flow/screen_buttons.h"
#include "game/outreach/button_deep_link.h"
#include "game/progression/profile/profile_pop_up_old.h"
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"
#include "game/ui/behaviours/linear_transform.h"
#include "game/ui/buttons/disabled_sprite.h"
#include "game/ui/buttons/locked_button.h"
#include "game/ui/buttons/toggle_button.h"
#include "game/ui/styles/gui_button_type.h"
#include "tests/driver/parent_gate.h"
#include "tests/ui/pop_up_test.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
class ButtonsTest : public PopUpTest {
protected:
    // A button named as the component that handles its tap.
    void PlaceButtonOf(std::string_view component, std::string_view fields = "") {
        // For ButtonInfo without fields this places {"template": "kit/button", "name":
        // "ButtonInfo", "ButtonInfo": {}, "Button": {"onClick": ".:ButtonInfo.OnClick"}}. The
        // fields are pasted between the inner braces as they are, so they must be JSON members
        // separated by commas, without braces of their own.
        Place(Join(R"({"template": "kit/button", "name": ")", component, R"(", ")", component, R"(": {)", fields,
                   R"(}, "Button": {"onClick": ".:)", component, R"(.OnClick"}})"));
    }
};
}  // namespace

TEST_F(ButtonsTest, AToggleButtonSwapsItsPicturesForAFingerAndForCode) {
    Place(R"({"name": "Loop", "template": "kit/paper", "Toggle": {}, "children": [{"name": "Is Off"}, {"name": "Is On"}],
              "ToggleButton": {"toggleOff": "/Page/Loop/Is Off", "toggleOn": "/Page/Loop/Is On"}})");
    ToggleButton& loop = player.Find<ToggleButton>("Page/Loop");
    // The layout does not say which picture shows, so this pins the starting state: switched off.
    EXPECT_FALSE(loop.toggleOn->IsActive());
    player.Tap("Page/Loop");
    EXPECT_TRUE(loop.IsSelected() && loop.toggleOn->IsActive() && !loop.toggleOff->IsActive());
    // The argument is not the wanted state: the tap has selected the button, and CallToggle(true)
    // leaves it unselected. The flag isDiscardAnalytics must be down once the call has returned.
    loop.CallToggle(true);
    EXPECT_FALSE(loop.IsSelected() || loop.toggleOn->IsActive() || loop.isDiscardAnalytics);
}

TEST_F(ButtonsTest, ALockedButtonHoldsAllFingersUntilItHasThrownItsPadlockOff) {
    player.GoTo(ESceneType::MapPop);
    Place(R"({"template": "kit/locked_button"})");
    LockedButton& button = player.Find<LockedButton>("Locked Button");
    int worldTouches = 0, clicks = 0;
    Object::FindFirst<WorldInput>()->onTouchDown.Add(&button, [&] { ++worldTouches; });
    button.buttonLogic->onClick.Add(&button, [&] { ++clicks; });
    // Two frames in, the padlock must still hold. The swipe and the tap on another button below
    // both have to come to nothing: no touch reaches the world and the camera stays where it was.
    player.Frames(2);
    const Vector3 view = Camera::Main()->Owner().Position();
    player.Swipe({700, 200}, {200, 200});
    EXPECT_FALSE(player.Tap("Home Button"));
    EXPECT_TRUE(button.IsLocked() && worldTouches == 0 && Camera::Main()->Owner().Position() == view);

    // An assertion that ends the test, because the taps below mean nothing while the button is
    // locked.
    ASSERT_TRUE(player.WaitUntil([&] { return !button.IsLocked(); }, 0.5f));
    EXPECT_TRUE(button.effectLockThrow->IsPlaying() && button.effectUnlockGlitter->IsPlaying() && !button.imageLock->IsOn());
    EXPECT_THAT(SoundLog::All(), Contains(testing::Field(&HandOver::sample, "sounds/soundUnlock")));
    player.Tap("Locked Button");
    player.TapAt({700, 200});
    // One of each: the tap on the button must not go through to the world as well, and the tap
    // beside it must reach the world again.
    EXPECT_TRUE(clicks == 1 && worldTouches == 1);
}

// The button goes while its wait is still running, so its destruction has to release the fingers;
// nobody else would finish the wait. The Settings Button stands for the rest of the interface.
TEST_F(ButtonsTest, ALockedButtonThatGoesDuringItsWaitGivesTheFingersBack) {
    Place(R"({"template": "kit/locked_button"})");
    player.Frames(2);
    player.Find("Locked Button").Destroy();
    EXPECT_TRUE(player.Tap("Settings Button"));
}

TEST_F(ButtonsTest, ALockedButtonUnlocksAlsoInAPausedGame) {
    Place(R"({"name": "Locked", "template": "kit/locked_button"})");
    player.Frames(3);
    // Paused after three frames, when the wait has begun. If the wait ran on the paused game time,
    // the lock would hold both buttons for as long as the pause lasts.
    Time::Pause();
    player.Wait(1);
    EXPECT_FALSE(player.Find<LockedButton>("Locked").IsLocked());
    EXPECT_TRUE(player.Tap("Settings Button"));
}

TEST_F(ButtonsTest, DisabledThingsFadeAllTheWayAndADisabledButtonTakesNoTap) {
    Place(R"({"name": "Hand", "Image": {}, "DisabledSprite": {"duration": 0.2}, "children": [{"name": "Word", "Text": {}}]},
             {"name": "Go", "template": "kit/button", "children": [{"name": "Veil", "Image": {}}],
              "DisabledButton": {"duration": 0.2, "imageDisabled": "/Page/Go/Veil", "colorDisabled": "#ffffff00"}})");
    player.Find<DisabledSprite>("Page/Hand").SetFadeOut();
    DisabledButton& button = player.Find<DisabledButton>("Go");
    button.ShowEnabled(false);
    EXPECT_FALSE(player.Tap("Go"));
    button.SetFadeIn();
    // Six frames at 60 a second are 0.1 s, half of the duration of 0.2, so the veil's alpha has
    // come half way, to 0.5. The tap that follows is accepted although the veil is still half
    // visible: the button does not wait for the end of its fade.
    player.Frames(6);
    EXPECT_NEAR(button.imageDisabled->color.a, 0.5f, 0.01f);
    EXPECT_TRUE(player.Tap("Go"));
    Settle();
    EXPECT_EQ(button.imageDisabled->color.a, 0);
    // DisabledSprite sits on Hand while the text is its child, so the fade has to reach the
    // children too.
    EXPECT_FLOAT_EQ(player.Find<Text>("Hand/Word").color.a, 0.59f);
}

// The pointer starts at y 300 and ends at 300 - 600 = -300, so it passes A at 200, B at 0 and C at
// -200, and the same three in reverse on its way up.
TEST_F(ButtonsTest, AHandLightsEachButtonThatItPassesDownAndUp) {
    Place(R"({"name": "A", "position": [0, 200], "Image": {"on": false}}, {"name": "B", "Image": {"on": false}},
             {"name": "C", "position": [0, -200], "Image": {"on": false}},
             {"name": "Pointer", "position": [0, 300], "LinearTransformCanvas": {"duration": 1, "endPointOffset": [0, -600]},
              "LinearButtonImageChanger": {"linearTransformCanvas": ".", "coordinate": "Y_Axel", "isStartFromFirst": true,
                  "buttons": ["/Page/A", "/Page/B", "/Page/C"], "buttonImage": ["/Page/A", "/Page/B", "/Page/C"]}})");
    auto& hand = player.Find<LinearTransformCanvas>("Page/Pointer");
    // One entry for each change, made of the letters that are lit: two at once would read "AB" and
    // a gap "". The expected list therefore also says that the light is handed over without
    // either, that C stays lit at the turning point, and that A goes out when the pointer has
    // passed it upwards.
    std::vector<std::string> lit{""};
    const auto watch = [&] {
        std::string now;
        for (const char* name : {"A", "B", "C"}) now += player.Find<Image>(Join("Page/", name)).IsOn() ? name : "";
        if (now != lit.back()) lit.push_back(now);
        return !hand.IsActive();
    };
    hand.MoveToEndPoint();
    // The hand hides at the end of its run, which ends the wait. Both runs write to the same list.
    ASSERT_TRUE(player.WaitUntil(watch));
    hand.MoveToStartPoint();
    ASSERT_TRUE(player.WaitUntil(watch));
    EXPECT_THAT(lit, ElementsAre("", "A", "B", "C", "B", "A", ""));
}

TEST_F(ButtonsTest, TheHubsButtonsOpenTheirScreensButNotBehindTheParentalQuestion) {
    const ProfilePopUpOld& profile = *ProfilePopUpOld::Instance();
    const UnderageSignInPopUp& parents = *UnderageSignInPopUp::Instance();
    Place(R"({"name": "All", "ButtonInfo": {}, "ButtonHubParents": {}, "ButtonGameSettings": {}})");
    ParentAgeGate::Instance()->Show(true);
    // OnClick is sent, not tapped, so that it reaches the components although the question lies
    // over the screen; they have to hold back by themselves. All carries three components, so one
    // message asks for several screens at once.
    for (const char* button : {"Page/All", "Hub HUD/Portrait"}) player.Find(button).Send("OnClick");
    EXPECT_FALSE(profile.IsOpen() || parents.IsOpen() || SettingsPopUp::Instance()->IsOpen());
    EXPECT_FALSE(GUIController::Instance()->IsSwitchRequested());

    ParentAgeGate::Instance()->ForceClose();
    for (const char* button : {"Page/All", "Hub HUD/Portrait"}) player.Find(button).Send("OnClick");
    EXPECT_TRUE(parents.IsOpen());
    EXPECT_FALSE(profile.IsOpen() || SettingsPopUp::Instance()->IsOpen()) << "the info button has begun to leave";
    EXPECT_EQ(player.WaitForScreen(), ESceneType::WelcomeScreen);
}

// The same component leaves for the welcome screen when it is clicked in the hub; on a map it must
// open the pop-up and request no change of screen.
TEST_F(ButtonsTest, OnAMapTheInfoButtonTellsOfTheSong) {
    player.GoTo(ESceneType::MapPop);
    const PuzzleSongInfoPopUp& info = *PuzzleSongInfoPopUp::Instance();
    PlaceButtonOf("ButtonInfo");
    player.Tap("ButtonInfo");
    EXPECT_TRUE(info.IsOpen());
    EXPECT_FALSE(GUIController::Instance()->IsSwitchRequested());
}

TEST_F(ButtonsTest, AnInvitationNeedsTheNetworkAndAGrownUpAndHidesAtSchool) {
    constexpr std::string_view Invite = "ButtonHubInviteFriends";
    constexpr std::string_view Fields = R"("shareLink": "https://example.org/install", "@": "messages/ButtonDeepLink")";
    // The network is asked for first: without it the parental question must not even appear.
    Tuner::Instance()->isForceOfflineMode = true;
    PlaceButtonOf(Invite, Fields);
    Tap(Invite);
    EXPECT_TRUE(LostWifiPopUp::Instance()->IsOpen() && ParentAgeGate::Instance()->IsClosed());

    // The forced offline mode is not taken back by hand; the steps below rely on the restart for a
    // game that is online. The button has to be placed again too.
    player.RestartGame();
    PlaceButtonOf(Invite, Fields);
    Tap(Invite);
    Tap("Overlay/Window/Close Button");
    Tap(Invite);
    // The second refusal comes from code, the first from the close button. Neither may share
    // anything, and the single entry expected after the third attempt shows that the two abandoned
    // ones are not made up for later.
    ButtonHubInviteFriends::Instance()->ForceClose();
    Settle();
    EXPECT_THAT(player.Shared(), IsEmpty());
    Tap(Invite);
    PassParentGate(player);
    EXPECT_THAT(player.Shared(), ElementsAre(Sharing{.text = "https://example.org/install",
                                                     .title = Content::Text("messages/ButtonDeepLink/shareDialogMessage")}));

    // An age of exactly the limit already counts as grown up: this tap shares without a question,
    // which makes two.
    SaveManager::Instance()->SetPlayerAge(Tuner::Instance()->ParentAgeLimit());
    Tap(Invite);
    EXPECT_EQ(player.Shared().size(), 2u);
    SaveManager::Instance()->SetStudyGroupStudent(true);
    // The button looks at the student flag by itself, so a frame has to pass before it is hidden.
    player.Frames();
    EXPECT_FALSE(player.Find(Invite).IsActive());
}
