/*
 * Tests the pop-ups, bubbles, drawer, blockers and buttons that share the screen, mostly at
 * awkward moments: while something opens or closes, in a paused game, or with several windows
 * stacked. Each test starts in the hub, raises windows through their shared instances, taps as a
 * player would and then asks what is showing and whether the world listens to input. Settle lets
 * an animation finish; where a test leaves it out or counts frames instead, the unfinished
 * animation is the point.
 */
#include "tests/ui/pop_up_test.h"

#include "engine/data/content.h"
#include "engine/data/unicode.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/image.h"
#include "game/tutorials/info_bubble.h"
#include "game/ui/bubbles/common_hint_bubble.h"
#include "game/ui/bubbles/common_message_box_manager.h"
#include "game/ui/popups/blockers.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/ui/popups/message_pop_up.h"
#include "game/ui/popups/pop_up_faders.h"
#include "game/ui/styles/paper_button.h"
#include "tests/driver/screen_check.h"

namespace {
constexpr std::string_view MessageWindow = "Message Canvas/Pop-up/Window";

MessagePopUp& Message() { return *MessagePopUp::Instance(); }
ConfirmationPopUp& Question() { return *ConfirmationPopUp::Instance(); }
}  // namespace

TEST_F(PopUpTest, AMessageRaisedOverAMessageTakesItsPlaceAtAnyMoment) {
    for (const bool isAnimated : {true, false}) {
        Tuner::Instance()->isPopUpOpenAnimation = isAnimated;
        // Strikes before the first message has had a frame, early and midway in its animation, and
        // after it has come to rest.
        for (const int frames : {0, 1, 8, 40}) {
            for (const bool isFirstClosing : {false, true}) {
                SCOPED_TRACE(Join(isAnimated, " ", frames, " ", isFirstClosing));
                Message().ShowFaderMessage("First");
                // Belongs to the first message. The wait below outlasts an automatic closing, so
                // "Second" would vanish too if it inherited the timer.
                Message().SetAutoClose();
                if (isFirstClosing) Message().OnExit();
                player.Frames(frames);
                Message().ShowPopUp("Second");
                player.Wait(2.5f);

                EXPECT_EQ(TextOf(Join(MessageWindow, "/Message")), "Second");
                EXPECT_EQ(player.Find<CanvasGroup>(MessageWindow).alpha, 1);
                EXPECT_TRUE(player.CanTouch(Join(MessageWindow, "/Panel")));
                EXPECT_TRUE(DefaultPopUpFader::Instance()->IsShowing());
                EXPECT_FALSE(IsWorldListening());
                Tap("OK Button");
                EXPECT_FALSE(Message().IsShowing() || DefaultPopUpFader::Instance()->IsShowing());
                // The world may listen again only when the window and its fader are both gone; a
                // fader counted twice would show up here.
                EXPECT_TRUE(IsWorldListening());
            }
        }
    }
}

TEST_F(PopUpTest, ASharedPopUpNeedsNoTypeOfItsOwn) {
    const std::string neighbour = R"({ "template": "canvases/rate_app" },)";
    // Begins with the neighbour itself, so replacing that entry in the scene keeps it and adds two
    // canvases behind it. The text has to match the scene file exactly, or nothing is added and
    // the look-up of "Second" fails.
    std::string canvases = neighbour;
    for (const char* name : {"First", "Second"})
        canvases +=
            Join(R"({ "name": ")", name, R"(", "template": "kit/pop_up", "at": { "Pop-up": { "PopUpController": {} } } },)");
    const std::string scene = "scenes/common_assets.json";
    player.WriteContent(scene, Unicode::Replace(*Content::Read(scene), neighbour, canvases));
    // The changed scene takes effect when the game loads it anew.
    player.RestartGame();
    player.Find<PopUpController>("Second/Pop-up").Show();
    Settle();
    EXPECT_TRUE(player.CanTouch("Second/Pop-up/Window/Close Button"));
}

TEST_F(PopUpTest, ItOpensAndClosesInAPausedGameButNotByItself) {
    Time::Pause();
    Message().ShowPopUp("Paused");
    Message().SetAutoClose();
    // Longer than the automatic closing takes in a running game, which shows that its countdown
    // stands still in a pause while the opening animation does not.
    player.Wait(3);
    ASSERT_TRUE(Message().IsOpen());
    EXPECT_FLOAT_EQ(player.Find(MessageWindow).LocalScale().x, 1);
    player.PressKey(EKey::Escape);
    Settle();
    EXPECT_FALSE(Message().IsShowing());
    // Closing the pop-up must not end a pause that it did not begin.
    EXPECT_TRUE(Time::IsPaused());

    Time::Resume();
    Message().ShowPopUp("Running");
    Message().SetAutoClose();
    // The two waits pin the automatic closing between 2.2 and 2.4 seconds after the call.
    player.Wait(2.2f);
    EXPECT_TRUE(Message().IsOpen());
    player.Wait(0.2f);
    EXPECT_FALSE(Message().IsOpen());
}

TEST_F(PopUpTest, ATapBesideClosesOnlyTheTopmost) {
    // Stacks three windows: the settings below, the question on them and the message on top.
    OpenSettings();
    Question().ShowPopUp("Really?");
    Message().ShowPopUp("Hello");
    Settle();

    TapBeside();
    EXPECT_FALSE(Message().IsShowing());
    TapBeside();  // a question wants an answer, and shields what lies below it
    EXPECT_TRUE(Question().IsOpen());
    Tap("No Button");
    EXPECT_TRUE(SettingsPopUp::Instance()->IsOpen());
    // One window is still open, so the world stays deaf although two others have closed.
    EXPECT_FALSE(IsWorldListening());

    player.TapAt(player.PixelOf("Small Print"));  // on its paper
    EXPECT_TRUE(SettingsPopUp::Instance()->IsOpen());
    TapBeside();
    EXPECT_FALSE(SettingsPopUp::Instance()->IsShowing());
    EXPECT_TRUE(IsWorldListening());
}

TEST_F(PopUpTest, TheFirstAnswerStandsAndTheNextQuestionStartsAnew) {
    Question().ShowPopUp("Remove this song?");
    Question().SetButtonText("Remove");
    Settle();
    player.Tap("No Button");
    // Comes without a Settle after the first tap, while the question is already closing. It must
    // not turn the No into a Yes.
    player.Tap("Yes Button");
    EXPECT_TRUE(Question().IsShowing() && !Question().IsOpen());
    Settle();
    EXPECT_FALSE(Question().IsAnswerYes());

    Question().ShowPopUp("Again?");
    Settle();
    // "Remove" was set for the last question alone; a new one starts with the usual label.
    EXPECT_EQ(TextOf("Yes Button/Top/Label"), "Yes");
    Tap("Yes Button");
    EXPECT_TRUE(Question().IsAnswerYes());

    Question().ShowPopUp("A video?", true);
    player.Frames(2);
    Question().ForceClose();  // in the middle of its opening: whoever waits for it must not wait for ever
    // The question before this one was answered with Yes, so a forced closing has to leave a No
    // and not that old answer.
    EXPECT_FALSE(Question().IsAnswerYes() || Question().IsFading() || Question().IsShowing());
}

TEST_F(PopUpTest, AHintKeepsOneSizeThroughItsPages) {
    CommonHintBubble& hint = *CommonHintBubble::Instance();
    hint.ShowHintBubble(CommonHintBubble::EHintType::FirstTimePracticeScreen);
    player.Tap("Next Button");  // too early
    Settle();
    // Measured on the first page and then compared on each one, so the bubble may not grow or
    // shrink with its text.
    const Vector2 size = hint.speechBubble->Size();
    // Relies on the practice hint being the last entry of gameHints. As the loop starts at its
    // first message, the early tap above must not have turned the page.
    for (const std::string& page : hint.gameHints.back().messages) {
        EXPECT_EQ(hint.textMessage->GetText(), page);
        EXPECT_EQ(hint.speechBubble->Size(), size);
        EXPECT_LE(hint.textMessage->RenderedWidth(), size.x - hint.bubbleSizeWidthMargin);
        Tap("Next Button");
    }
    EXPECT_FALSE(hint.IsShowing());

    hint.ShowHintBubble(CommonHintBubble::EHintType::SongsLibraryNewSongs);
    Settle();
    EXPECT_FALSE(player.Find("Next Button").IsActive());
    Tap("Hint/Bubble/Close Button");
    EXPECT_FALSE(hint.IsShowing());
}

TEST_F(PopUpTest, TheMessageBoxComesBackWhileItLeaves) {
    CommonMessageBoxManager& box = *CommonMessageBoxManager::Instance();
    box.ShowBottom("One", true);
    Settle();
    box.Hide(false);
    // Five frames leave the box still on its way out when it is called back.
    player.Frames(5);
    box.ShowBottom("Two", false);
    Settle();
    EXPECT_GT(player.PixelOf("Drawer/Message").y, 0);
    // The first call passed true and this one false; the fader has to follow the latest call.
    EXPECT_FALSE(box.backgroundFader->IsShowing());
    Tap("Drawer/Close Button");
    EXPECT_FALSE(box.Owner().IsActive());
}

TEST_F(PopUpTest, WhileTheDeviceIsFullEachScreenSaysSo) {
    const auto isTold = [] { return Object::Find("Full Disk Canvas/Card") != nullptr; };
    {
        // The disk counts as full until the end of this block.
        const FullDisk full;
        Save().AddPlayerCoins(1);
        player.Wait(28);
        EXPECT_FALSE(isTold());
        // Together with the wait before it, this puts the notice between 28 and 38 seconds after
        // the coins were added.
        player.Wait(10);
        EXPECT_TRUE(isTold());
        Tap("Full Disk Canvas/Card/Close Button");
        EXPECT_FALSE(isTold());
        player.GoTo(ESceneType::MapPop);
        // Closing the card silences it just for a time: five minutes later, and on another screen,
        // it is back.
        player.Wait(301);
        EXPECT_TRUE(isTold()) << "again";
    }
    ExpectSoundAtEveryShape(player, "full_disk");
    // Nobody taps the card here; with room on the disk again it goes by itself.
    player.Wait(6);
    EXPECT_FALSE(isTold());
}

TEST_F(PopUpTest, BlockersSwallowTapsForAsLongAsTheyAreUp) {
    OpenSettings();
    UiButtonBlocker::Instance()->OnBlockDoubleButtonTap();
    // The block lasts through this frame and is gone after the next, long enough to swallow the
    // second half of a double tap.
    player.Frames();
    EXPECT_FALSE(player.CanTouch("Letters"));
    player.Frames();
    EXPECT_TRUE(player.CanTouch("Letters"));

    BlockerMaskFront::Instance()->Show();
    // The mask takes this tap, so the settings stay open; the same tap closes them once the mask
    // is hidden.
    TapBeside();
    BlockerMaskFront::Instance()->Hide();
    EXPECT_TRUE(player.CanTouch("Letters"));
    TapBeside();

    BlockerMaskFront::Instance()->Show();
    // A mask that was left up must not follow the player into the next scene and lock it.
    player.GoTo(ESceneType::Concert);
    EXPECT_TRUE(player.CanTouch("Exit Button"));
}

TEST_F(PopUpTest, BubblesFitTheirLatestTextAndTheComposersLeadsThere) {
    player.LoadObjects(R"([{"name": "Bubbles", "Canvas": {"order": 50}, "children": [
        {"template": "kit/speech_bubble", "position": [0, 200]}, {"template": "composer_info_bubble"}]}])");
    auto& speech = player.Find<CanvasSpeechBubble>("Bubbles/Speech Bubble");
    speech.Show("Hi");
    // Replaces "Hi" while the bubble is still opening. The width must fit the new text plus 80 for
    // its margins, and the restarted animation must end at the original place and at full size.
    speech.Show("Listen to the whole song!");
    Settle();
    EXPECT_NEAR(speech.speechBubble->Width(), speech.textMessage->RenderedWidth() + 80, 1);
    EXPECT_EQ(speech.Owner().LocalPosition().y, 200);
    EXPECT_EQ(speech.Owner().LocalScale().x, 1);

    player.Find<InfoBubble>("Composer Info Bubble").Show();
    EXPECT_TRUE(player.Tap("Composer Info Bubble"));
    EXPECT_TRUE(GUIController::Instance()->IsSwitchRequested());
}

TEST_F(PopUpTest, AButtonSinksUnderTheFingerAndLiesFlatWhenDisabled) {
    player.LoadObjects(R"([{"name": "Kit", "Canvas": {"order": 50}, "children": [
        {"name": "Go", "template": "kit/button", "PaperButton": {"type": "Yes"}},
        {"name": "Lamp", "template": "kit/switch", "position": [0, 200]}]}])");
    const Object& top = player.Find("Go/Top");
    player.Press(player.PixelOf("Go"));
    Settle();
    // The button's face moves 5 right and 5 down while it is held, and back to zero after the
    // finger lifts.
    EXPECT_EQ(top.LocalPosition().XY(), Vector2(5, -5));
    player.Lift();
    Settle();
    EXPECT_EQ(top.LocalPosition().XY(), Vector2());

    const PaperButton& look = player.Find<PaperButton>("Go");
    // Disabled comes first, so the second round also proves that outline and shadow return.
    for (const bool isInteractable : {false, true}) {
        player.Find<Button>("Go").SetInteractable(isInteractable);
        EXPECT_EQ(look.imageOutline->IsOn(), isInteractable);
        EXPECT_EQ(look.imageShadow->IsOn(), isInteractable);
    }

    Tap("Lamp");
    EXPECT_EQ(player.Find("Lamp/Knob").LocalPosition().x, 42);
}
