// A child hammers on everything with four fingers, while the game raises pop-ups, changes screens and goes to the background.
// Whatever is open afterwards must be in sight and close with its own button, and then the world must answer again.

#include <random>

#include "engine/interface/button.h"
#include "engine/interface/event_system.h"
#include "engine/interface/image.h"
#include "game/backend/account/age_gate_pop_up.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/account/player_account_screen.h"
#include "game/backend/account/privacy_consent_pop_up.h"
#include "game/backend/account/role_choice_pop_up.h"
#include "game/backend/account/underage_sign_in_pop_up.h"
#include "game/backend/account/withdraw_consent_pop_up.h"
#include "game/core/context/game_controller.h"
#include "game/core/input/world_input.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/music_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/hats/hat_shop.h"
#include "game/economy/instruments/instrument_selection.h"
#include "game/economy/wheel/spin_wheel.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/screen/library_screen.h"
#include "game/library/screen/library_song_search.h"
#include "game/progression/trophies/trophy_road_screen.h"
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/ui/bubbles/common_hint_bubble.h"
#include "game/ui/bubbles/common_message_box_manager.h"
#include "game/ui/popups/blockers.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/ui/popups/message_pop_up.h"
#include "game/ui/popups/pop_up_faders.h"
#include "game/world/hub/hub_page.h"
#include "game/world/welcome/welcome_screen.h"
#include "tests/ui/pop_up_test.h"

namespace {
// Makes 60 x 110 = 6600 rounds of the dice for the fingers, with a tidying up after every 110.
constexpr int Rounds = 60, FramesOfARound = 110, Fingers = 4;

// One of these strikes in about one of 25 frames, so four or five times a round, whatever is open
// at that moment. Adding or removing an entry changes what the dice pick, and with it the whole
// run.
void (*const Happenings[])() = {
    [] { MessagePopUp::Instance()->ShowPopUp("Hello"); },
    [] { MessagePopUp::Instance()->ShowFaderMessage("Soon gone"), MessagePopUp::Instance()->SetAutoClose(); },
    [] { ConfirmationPopUp::Instance()->ShowPopUp("Really?"); },
    [] { ConfirmationPopUp::Instance()->ShowPopUp("A video?", true, false); },
    [] { SettingsPopUp::Instance()->ShowPopUp(); },
    [] {
        // The pause menu is asked for its settings only if it is open, since the game may be on a
        // screen that has none.
        if (IsAnyOpen<PuzzlePauseMenuController>()) PuzzlePauseMenuController::Instance()->OnSettings();
    },
    [] { ParentAgeGate::Instance()->OnButtonShow(); },
    [] { CommonHintBubble::Instance()->ShowHintBubble(CommonHintBubble::EHintType::FirstTimePracticeScreen); },
    [] { CommonMessageBoxManager::Instance()->ShowBottom("Look", true); },
    [] { UiButtonBlocker::Instance()->OnBlockDoubleButtonTap(); },
    [] { GUIController::Instance()->Hub(); },
    [] { GUIController::Instance()->FadeToNextScene(ESceneType::MapPop); },
    [] { GUIController::Instance()->FadeToNextScene(ESceneType::Puzzle); },
};

// Pairs the sign that something is open with the button a player would close it with. The same
// table serves to tidy up and then to check that nothing is left.
struct WayOut {
    bool (*isShowing)();
    std::string_view button;
};

// Has the plain signature that WayOut stores. It uses Instance() without asking whether there is
// one, so it suits pop-ups that exist on every screen the hammering can reach; the table takes
// IsAnyOpen or IsAnyShowing for others.
template <class PopUp>
bool IsShowing() {
    return PopUp::Instance()->IsShowing();
}

// Gone through from top to bottom, with questions, hints and messages before the larger screens.
// The songs page comes before the general library row because both match while it is open, and its
// own back button has to be tried first.
const WayOut WaysOut[] = {
    {IsShowing<ParentAgeGate>, "Overlay/Window/Close Button"},
    {[] { return CommonMessageBoxManager::Instance()->IsVisible(); }, "Drawer/Close Button"},
    {IsShowing<CommonHintBubble>, "Hint/Bubble/Close Button"},
    {IsShowing<MessagePopUp>, "OK Button"},
    {IsShowing<ConfirmationPopUp>, "No Button"},
    {[] { return Object::FindAll<PlayerAgeInfo>().size() == 1 && Object::FindAll<PlayerAgeInfo>()[0]->IsShowing(); },
     "Understood Button"},
    {IsShowing<PrivacyConsentPopUp>, "Refuse Button"},
    {IsShowing<AgeGatePopUp>, "Age Gate Canvas/Pop-up/Window/Close Button"},
    {IsShowing<UnderageSignInPopUp>, "Underage Sign In Canvas/Pop-up/Window/Close Button"},
    {IsShowing<WithdrawConsentPopUp>, "Keep Button"},
    {IsShowing<RoleChoicePopUp>, "No Groups Button"},
    {IsShowing<PlayerAccountScreen>, "Account Canvas/Pop-up/Window/Close Button"},
    {IsShowing<PuzzleSongInfoPopUp>, "Song Info Canvas/Pop-up/Window/Close Button"},
    {IsAnyOpen<SongSelectionPopUp>, "Song Page/Back Button"},
    {IsShowing<SettingsPopUp>, "Game Settings Canvas/Pop-up/Window/Close Button"},
    {IsAnyOpen<TrophyRoadScreen>, "Road Back Button"},
    {IsAnyOpen<SpinWheel>, "Wheel Page/Back Button"},
    {IsAnyOpen<HatShop>, "Hat Page/Back Button"},
    {IsAnyOpen<InstrumentSelection>, "Instrument Canvas/Shelf/Back Button"},
    {IsAnyShowing<SearchSongPopUp>, "Search Choice/Pop-up/Window/Close Button"},
    {[] { return IsAnyOpen<LibraryScreen>() && LibraryScreen::Instance()->CurrentScreen() == EShopScreen::SongsLibrary; },
     "Songs Page/Back Button"},
    {IsAnyOpen<LibraryScreen>, "Shop/Shelf/Back Button"},
    {IsAnyOpen<PuzzlePauseMenuController>, "Pause Button"},
};

class HammeringTest : public PopUpTest {
protected:
    // A finger that is down lifts in 8 of 32 frames, jumps elsewhere in 3 and stays put in 21, so
    // it holds for about four frames. One that is up comes down in one of eight frames, two times
    // out of three on a control. Fingers are fed before the frame is stepped, so the game sees the
    // taps together with whatever has just happened.
    void HammerForAFrame() {
        for (int finger = 0; finger < Fingers; ++finger) {
            if (const auto place = InputFeed::FingerPosition(finger)) {
                OneIn(4) ? InputFeed::FingerUp(finger) : InputFeed::FingerMove(finger, OneIn(8) ? Anywhere() : *place);
            } else if (OneIn(8)) {
                InputFeed::FingerDown(finger, OneIn(3) ? Anywhere() : OnAButton());
            }
        }
        if (OneIn(25)) Happenings[Below(std::size(Happenings))]();
        if (OneIn(90)) player.Pause(), player.Resume();
        OneIn(60) ? player.PressKey(EKey::Escape) : player.Frames();
    }

    // Closes what is open the way a player would, by touch. A window whose button cannot be
    // touched is left standing on purpose, so that the checks after it report it; closing by code
    // here would hide exactly what the test looks for.
    void TidyUp() {
        for (int finger = 0; finger < Fingers; ++finger) InputFeed::FingerUp(finger);
        player.Frames(2);
        // No wheel counts as at rest too. While it turns, its page is not yet ready to be left.
        const auto isWheelAtRest = [] {
            return !SpinWheel::Instance() || SpinWheel::Instance()->State() == SpinWheel::EState::Ready;
        };
        EXPECT_TRUE(player.WaitUntil(isWheelAtRest));
        player.WaitForScreen();
        // Closing one thing can uncover or open another, so the walk is repeated as often as there
        // are ways out. Even if a pass closes just one window, a stack with one of each kind is
        // cleared.
        for (size_t pass = 0; pass < std::size(WaysOut); ++pass) {
            Settle();
            for (const WayOut& way : WaysOut) {
                if (way.isShowing() && player.CanTouch(way.button)) Tap(way.button);
            }
            for (PopUpController* popUp : Object::FindAll<PopUpController>()) {  // whatever else a finger has opened
                // Some windows have a back button instead, and some neither; those are skipped, as
                // close is tested before it is used.
                Object* close = popUp->Owner().DeepChild("Close Button");
                if (!close) close = popUp->Owner().DeepChild("Back Button");
                if (popUp->IsOpen() && close && close->IsActiveInTree() && player.CanTouch(*close)) player.Tap(*close);
            }
            if (IsIslandNear()) TapBeside();
            for (HubPage* page : Object::FindAll<HubPage>()) {
                if (page->IsOpen()) LeavePage(*page);
            }
        }
    }

    static bool IsIslandNear() {  // of the welcome screen
        // Outside the welcome screen there is no instance, which means no island. On it, the fader
        // that takes the touches is the sign that one is near.
        return WelcomeScreen::Instance() && WelcomeScreen::Instance()->backgroundFaderImage->blocksTouches;
    }

private:
    // Taps the first back button within reach and returns at once, because leaving the page may
    // take the remaining buttons in the list with it. Without such a button the page stays open.
    void LeavePage(const HubPage& page) {
        for (const Button* button : page.Owner().GetAllInChildren<Button>()) {
            if (button->Owner().Name() == "Back Button" && player.CanTouch(button->Owner())) {
                player.Tap(button->Owner());
                return Settle();
            }
        }
    }
    // The sequence of mt19937 is laid down by the standard, and a plain remainder keeps it the
    // same with every library, which the standard distributions do not promise. The count must not
    // be 0.
    size_t Below(size_t count) { return m_Dice() % count; }
    // Every call uses up one throw, so an extra call anywhere shifts all that follows.
    bool OneIn(size_t count) { return Below(count) == 0; }
    // Braces evaluate from left to right, so the first throw is x and the second y. In the
    // arguments of a function call that order would be open.
    Vector2 Anywhere() { return {static_cast<float>(Below(Screen::Width())), static_cast<float>(Below(Screen::Height()))}; }
    // Falls back to a random place when there are no controls, since Below(0) would divide by
    // zero.
    Vector2 OnAButton() {
        const auto controls = Object::FindAll<Control>();
        return controls.empty() ? Anywhere() : player.PixelOf(controls[Below(controls.size())]->Owner());
    }

    std::mt19937 m_Dice{4};  // the same child in every run
};
}  // namespace

TEST_F(HammeringTest, NothingGetsLostAndNothingStaysLocked) {
    GiveLegalAddresses();
    GameController::Instance()->currentSongPackID = 4;  // no player reaches a map without a song
    // The game is not restarted between rounds: each goes on from the screen the last one ended
    // on, and the dice run on too. A late round therefore cannot be replayed without those before
    // it.
    for (int round = 0; round < Rounds; ++round) {
        SCOPED_TRACE(Join("round ", round));
        for (int frame = 0; frame < FramesOfARound; ++frame) HammerForAFrame();
        TidyUp();

        SCOPED_TRACE(Enum::Name(SceneLauncher::CurrentSceneType()));
        // These assertions stop at the first failure, since a window left open would spoil the
        // rounds after it. The traces name the round and the screen.
        for (const WayOut& way : WaysOut) ASSERT_FALSE(way.isShowing()) << way.button;
        ASSERT_FALSE(IsIslandNear() || DefaultPopUpFader::Instance()->IsShowing());
        ASSERT_FALSE(Time::IsPaused());
        ASSERT_FALSE(EventSystem::IsLocked());
        ASSERT_EQ(MusicManager::Instance()->IsMusicPlaying(),
                  !(SceneLauncher::IsPuzzle() || SceneLauncher::IsSequencer() || SceneLauncher::IsConcert()));
        // Find is reached only in a concert, where the intro is looked for.
        const bool isIntro = SceneLauncher::IsConcert() && player.Find("Intro Tap").IsActive();
        if (SceneLauncher::IsSequencer() || isIntro) continue;  // interface lies over all of it
        const WorldInput& world = *GUIController::Instance()->FindInputController();
        // The proof that nothing holds the fingers back: one press must arrive in the world as one
        // touch. It is lifted again so that the next round starts with free hands.
        player.Press({960, 900});
        ASSERT_EQ(world.ActiveTouchCount(), 1);
        player.Lift();
    }
}

TEST_F(PopUpTest, AParentalQuestionAskedTwiceOverAClosingPopUpGivesTheWorldBack) {
    OpenSettings();
    ParentAgeGate::Instance()->OnButtonShow();
    // The settings close underneath the question, which is then asked for again without having
    // been answered. One tap on its close button has to undo both requests, or the world would
    // stay deaf.
    SettingsPopUp::Instance()->OnExit();
    Settle();
    ParentAgeGate::Instance()->OnButtonShow();
    Settle();
    Tap("Overlay/Window/Close Button");
    EXPECT_TRUE(IsWorldListening());
}

TEST_F(PopUpTest, TheMusicOfAScreenThatIsLeftAtOnceDoesNotFollowIntoAPuzzle) {
    // Leaves the map 0, 2, 4 and so on up to 18 frames after it has appeared, since music that
    // starts late would slip into the puzzle only from certain moments. The number of frames is
    // printed on failure.
    for (int frames = 0; frames < 20; frames += 2) {
        player.GoToHub();
        GUIController::Instance()->FadeToNextScene(ESceneType::MapPop);
        ASSERT_TRUE(player.WaitUntil([] { return SceneLauncher::IsMap(); }));
        player.Frames(frames);
        player.GoTo(ESceneType::Puzzle);
        EXPECT_FALSE(MusicManager::Instance()->IsMusicPlaying()) << frames;
    }
}
