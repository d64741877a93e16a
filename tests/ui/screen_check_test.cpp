/*
 * Tests the screen check itself on tiny scenes with known faults and then applies it to real
 * screens. The first test builds one scene per fault and expects just that fault; the others open
 * the hub, the settings and the shared pop-ups and look at them in the various screen shapes. The
 * real screens need a second to come to rest before they are judged.
 */
#include "tests/driver/screen_check.h"

#include "game/backend/account/parent_age_gate.h"
#include "game/ui/bubbles/common_hint_bubble.h"
#include "game/ui/bubbles/common_message_box_manager.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/ui/popups/loading_faders.h"
#include "game/ui/popups/message_pop_up.h"
#include "tests/driver/game_test.h"

using namespace testing;

TEST_F(EngineTest, TheScreenCheckFindsWhatAPlayerWouldTripOver) {
    // Binds the button to its own Click, just so that the check does not report it as bound to
    // nothing.
    const std::string button = R"("Image": {}, "Button": { "onClick": "Screen/Thing:Button.Click" })";
    const std::string sound = Join(R"({ "name": "Thing", "RectTransform": { "size": [100, 100] }, )", button, "}");
    // Each case pairs the children of a canvas with part of the expected fault; an empty string
    // means that none may be found. Later children lie on top, so "Lid" covers "Thing", and
    // "Thing" covers "Words". The last two cases guard against false alarms: a fader stretched
    // over the whole screen is no fault, nor is a plain button of 100 by 100, whereas 100 by 80 is
    // too small.
    const std::pair<std::string, std::string> cases[] = {
        {R"({ "name": "Thing", "Text": { "text": "Level %U" } })", "unfilled"},
        {R"({ "name": "Thing", "Text": {} })", "empty"},
        {R"({ "name": "Thing", "RectTransform": { "size": [90, 50] }, "Text": { "text": "A long word" } })",
         "wider than its box"},
        {R"({ "name": "Thing", "RectTransform": { "size": [99, 50] }, "Text": { "text": "a b c d e f g", "wrap": true } })",
         "higher"},
        {R"({ "name": "Thing", "position": [0, 535], "Text": { "text": "Up" } })", "cut off"},
        {R"({ "name": "Thing", "RectTransform": { "size": [100, 100] }, "Image": {}, "Button": {} })", "bound to nothing"},
        {Join(R"({ "name": "Thing", "RectTransform": { "size": [100, 80] }, )", button, "}"), "too small"},
        {Join(R"({ "name": "Thing", "position": [940, 0], "RectTransform": { "size": [100, 100] }, )", button, "}"),
         "off the screen"},
        {sound + R"(, { "name": "Lid", "RectTransform": { "size": [200, 200] }, "Image": {} })", "under something"},
        {R"({ "name": "Words", "Text": { "text": "Level 5" } }, )" + sound, "under Screen/Thing"},
        {R"({ "name": "Words", "Text": { "text": "Level 5" } }, { "name": "More", "position": [30, 0], "Text": { "text": "[Easy]" } })",
         "under Screen/More"},
        {sound + R"(, { "name": "Fader", "RectTransform": { "anchor": "Stretch" }, "Image": {} })", ""},
        {sound, ""},
    };
    for (const auto& [children, fault] : cases) {
        player.SetScreen(960, 540);
        // A new start for each case keeps the objects of the last one out of the result.
        player.StartEngine();
        player.LoadObjects(Join(R"([{ "name": "Screen", "Canvas": {}, "children": [)", children, "] }]"));
        player.Frames();
        if (fault.empty()) {
            EXPECT_THAT(ScreenFaults(), IsEmpty()) << children;
        } else {
            // ElementsAre with one matcher demands exactly one fault, so a case that also trips a
            // second rule fails.
            EXPECT_THAT(ScreenFaults(), ElementsAre(HasSubstr(fault)));
        }
    }
}

TEST_F(GameTest, TheFirstScreensAreSoundInEveryShape) {
    for (const auto& [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        // The game starts anew in each shape, so its screens are laid out for that shape from the
        // beginning.
        player.RestartGame();
        player.GoToHub();
        player.Wait(1);
        ExpectSoundScreen(player, "hub");
        // Stops the test if the tap fails, because the check below would otherwise judge the hub
        // under the name of the settings.
        ASSERT_TRUE(player.Tap("Settings Button"));
        player.Wait(1);
        ExpectSoundScreen(player, "settings");
    }
}

TEST_F(GameTest, WhatAnyScreenMayOpenIsSoundInEveryShape) {
    // Static, because the lambdas below become plain function pointers and so cannot capture
    // anything. The length is on purpose: a long text is what overflows a window.
    static const std::string words = "This song is no longer there. Would you like to choose another one from the library?";
    // Each window is looked up when its function is called, after the game has reached the hub,
    // and not while this table is being built.
    const std::pair<std::string_view, void (*)()> cases[] = {
        {"message", [] { MessagePopUp::Instance()->ShowPopUp(words); }},
        {"message_titled", [] { MessagePopUp::Instance()->ShowPopUp("Library", words, false); }},
        {"message_on_fader", [] { MessagePopUp::Instance()->ShowFaderMessage(words); }},
        {"question", [] { ConfirmationPopUp::Instance()->ShowPopUp(words); }},
        {"question_to_remove", [] { ConfirmationPopUp::Instance()->ShowRemoval(words); }},
        {"question_with_video", [] { ConfirmationPopUp::Instance()->ShowPopUp(words, true); }},
        {"parent_gate", [] { ParentAgeGate::Instance()->OnButtonShow(); }},
        {"hint_pages",
         [] { CommonHintBubble::Instance()->ShowHintBubble(CommonHintBubble::EHintType::FirstTimePracticeScreen); }},
        {"drawer", [] { CommonMessageBoxManager::Instance()->ShowBottom(words, true); }},
        {"waiting", [] { FrontLoadingFader::Instance()->Show("One moment"); }},
    };
    for (const auto& [name, open] : cases) {
        // Ends the game of the case before, so that its window does not lie over or under the next
        // one.
        player.StopEngine();
        player.GoToHub();
        open();
        player.Wait(1);
        ExpectSoundAtEveryShape(player, Join("shared_", name));
    }
}
