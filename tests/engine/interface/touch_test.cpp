/*
 * Sends taps, swipes and several fingers at once through the event system and checks which control
 * or collider answers. Tests lay out objects with Show, let hooks write words through Listen, and
 * compare the whole string from TakeHeard, so a missing, extra or misplaced call fails. TakeHeard
 * also empties the record, which lets one test compare several stretches in turn.
 */
#include "engine/input/input.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/dimmer.h"
#include "engine/interface/event_system.h"
#include "engine/interface/image.h"
#include "tests/engine/interface/interface_test.h"

namespace {
// Play is given no size or image of its own and is touched through its child Face, while Stop has
// its own rectangle. Both areas are 200 by 100.
constexpr std::string_view Buttons = R"({"name": "Panel", "CanvasGroup": {}, "children": [
    {"name": "Play", "Button": {}, "children": [{"name": "Face", "RectTransform": {"size": [200, 100]}, "Image": {}}]},
    {"name": "Stop", "position": [400, 0], "RectTransform": {"size": [200, 100]}, "Button": {}}]})";
constexpr Vector2 Middle{960, 540};

class TouchTest : public InterfaceTest {
protected:
    void ListenToButton(const std::string& name) {
        Button& button = player.Find<Button>(name);
        Listen(button.onPress, "press");
        Listen(button.onRelease, "release");
        Listen(button.onClick, name);
    }
    void ListenToHooks(std::string_view name) {
        auto& press = player.Find<PressEvents>(name);
        auto& drag = player.Find<DragEvents>(name);
        for (const auto& [event, word] : {std::pair(&press.onDown, "down"),
                                          {&press.onUp, "up"},
                                          {&press.onClick, "click"},
                                          {&drag.onBegin, "begin"},
                                          {&drag.onDrag, "drag"},
                                          {&drag.onEnd, "end"}}) {
            Listen(*event, word);
        }
    }
};

TEST_F(TouchTest, EachWayToLockAButtonLocksIt) {
    // Blocker is fully transparent and on a canvas of higher order: being invisible must not keep
    // it from taking the touch.
    Show(Buttons,
         R"({"name": "Blocker", "active": false, "first": true, "Canvas": {"order": 1}, "Image": {"color": "#00000000"}})");
    ListenToButton("Play");
    const std::vector<std::function<void(bool)>> switches{
        [&](bool on) { player.Find<Button>("Play").SetOn(on); },
        [&](bool on) { player.Find<Button>("Play").SetInteractable(on); },
        [&](bool on) { player.Find<Image>("Face").SetOn(on); },
        [&](bool on) { player.Find<Image>("Face").blocksTouches = on; },
        [&](bool on) { player.Find<CanvasGroup>("Panel").interactable = on; },
        [&](bool on) { player.Find<CanvasGroup>("Panel").blocksTouches = on; },
        [&](bool on) { player.Find<Canvas>("Canvas").takesTouches = on; },
        [&](bool on) { player.Find<EventSystem>("EventSystem").SetOn(on); },
        [&](bool on) { player.Find("EventSystem").SetActive(on); },
        [&](bool on) { player.Find("Blocker").SetActive(!on); },
        [&](bool on) {
            player.Find("Panel").SetLocalPosition({0, on ? 0.f : 20000.f});
        },
        [&](bool on) { player.Find("Panel").SetLocalScale(on ? Vector3(1, 1) : Vector3()); },
    };
    for (size_t index = 0; index < switches.size(); ++index) {
        switches[index](false);
        EXPECT_FALSE(player.Tap("Play")) << index;
        EXPECT_EQ(TakeHeard(), "") << index;
        switches[index](true);
        EXPECT_TRUE(player.Tap("Play")) << index;
        EXPECT_EQ(TakeHeard(), "press release Play") << index;
    }
}

TEST_F(TouchTest, APressAlwaysEndsButClicksOnlyWhereItBegan) {
    Show(Buttons);
    ListenToButton("Play");
    const std::vector<std::function<void()>> interruptions{
        [&] { player.Move(player.PixelOf("Stop")); },
        [&] { player.Find("EventSystem").SetActive(false); },
        [&] { player.Find("Panel").SetActive(false); },
        [&] { InputFeed::CancelAll(); },
    };
    for (const auto& interrupt : interruptions) {
        player.Press(Middle);
        interrupt();
        player.Frames();
        // Restored before the lift, so that a button still under the finger could click if its
        // press had wrongly survived the interruption.
        player.Find("EventSystem").SetActive(true);
        player.Find("Panel").SetActive(true);
        player.Lift();
        EXPECT_EQ(TakeHeard(), "press release");
    }
    // 60 to the right is still on the button, which reaches 100 from its middle.
    player.Swipe(Middle, Middle + Vector2{60, 0});  // a child's finger slips
    EXPECT_EQ(TakeHeard(), "press release Play");
}

TEST_F(TouchTest, FingersWorkButtonsSideBySideButNoButtonTwice) {
    Show(Buttons);
    ListenToButton("Play");
    ListenToButton("Stop");
    player.Press(Middle, 0);
    player.Press(Middle, 1);
    player.Press(player.PixelOf("Stop"), 2);
    player.Press({10, 10}, 3);
    EXPECT_TRUE(EventSystem::BeganOnInterface(2));
    // What counts is where a finger came down: this one began on empty screen and stays outside
    // the interface even over Play.
    player.Move(Middle, 3);
    EXPECT_FALSE(EventSystem::BeganOnInterface(3));
    for (const int finger : {1, 2, 0, 3}) player.Lift(finger);
    EXPECT_EQ(TakeHeard(), "press press release Stop release Play");
}

TEST_F(TouchTest, RectanglesAndCollidersGetTheirHooksInOrderCanvasesFirst) {
    Show(
        R"({"name": "Card", "RectTransform": {"size": [200, 200]}, "Image": {}, "PressEvents": {}, "DragEvents": {}})",
        R"({"name": "Island", "PressEvents": {}, "DragEvents": {}, "children": [{"name": "Rock", "CircleCollider": {"radius": 2}}]})");
    // Card lies in front and gets the first pass. Once it is hidden, the same swipes reach Island
    // through the collider of its child Rock.
    for (const char* name : {"Card", "Island"}) {
        ListenToHooks(name);
        player.Swipe(Middle, Middle + Vector2{8, 0}, 2);
        EXPECT_EQ(TakeHeard(), "down up click") << name;
        // Three moves of 8: at 8 no drag has begun, at 16 come begin and the first drag, at 24 the
        // second. Up comes before end, and a drag takes the click away.
        player.Swipe(Middle, Middle + Vector2{24, 0}, 3);
        EXPECT_EQ(TakeHeard(), "down begin drag drag up end") << name;
        player.Find("Card").SetActive(false);
    }
    player.Find("Card").SetActive(true);
    // On this screen the same 24 pixels are too few for a drag and make a click again.
    player.SetScreen(1920, 1080, 480);
    player.Swipe(Middle, Middle + Vector2{24, 0}, 3);
    EXPECT_EQ(TakeHeard(), "down up click");
}

TEST_F(TouchTest, AnyHandlerMayDestroyTheCanvas) {
    for (int victim = 0; victim < 6; ++victim) {
        player.StartEngine();
        Show(R"({"name": "Card", "RectTransform": {"size": [200, 200]}, "Button": {}, "PressEvents": {}, "DragEvents": {}})");
        auto& press = player.Find<PressEvents>("Card");
        auto& drag = player.Find<DragEvents>("Card");
        const std::array events{&press.onDown, &press.onUp, &press.onClick, &drag.onBegin, &drag.onDrag, &drag.onEnd};
        events[victim]->Add(this, [&] { player.Find("Camera").Destroy(), player.Find("Canvas").Destroy(); });
        // The tap reaches down, up and click, the swipe also the three drag hooks. Where the tap
        // has already destroyed the canvas, the swipe must cope with its absence.
        player.TapAt(Middle);
        player.Swipe(Middle, Middle + Vector2{50, 0});
        EXPECT_FALSE(Object::Find("Card")) << victim;
    }
}

TEST_F(TouchTest, OnlyWhatATapHasBroughtOrUncoveredWaitsForAPause) {
    Show(
        R"({"name": "Plus", "RectTransform": {"size": [60, 60]}, "Button": {}},
            {"name": "Minus", "position": [60, 0], "RectTransform": {"size": [60, 60]}, "Button": {}},
            {"name": "Question", "active": false, "RectTransform": {"size": [200, 200]}, "Button": {}})",
        R"({"name": "Island", "PressEvents": {}, "CircleCollider": {"radius": 2}})");
    for (const char* name : {"Plus", "Minus", "Question"}) Listen(player.Find<Button>(name).onClick, name);
    Listen(player.Find<PressEvents>("Island").onClick, "Island");
    // Plus spans x 930 to 990 and Minus 990 to 1050, so these points lie 10 to either side of
    // their border. Question covers both once it is shown.
    const Vector2 plus{980, 540}, minus{1000, 540};
    const auto hammer = [&] {
        for (int tap = 0; tap < 3; ++tap) player.TapAt(plus), player.Wait(0.3f);
        return TakeHeard();
    };
    for (const Vector2 place : {plus, plus, minus, plus, minus}) player.TapAt(place);
    EXPECT_EQ(TakeHeard(), "Plus Plus Minus Plus Minus");

    player.Wait(0.5f);
    player.Find<Button>("Plus").onClick.Add(this, [this] { player.Find("Question").SetActive(true); });
    // The first tap brings Question under the finger, and the next two land on it but are dropped.
    EXPECT_EQ(hammer(), "Plus");
    // Together with the 0.3 at the end of hammer this makes 0.5 seconds without a tap, after which
    // Question answers even to taps 0.3 apart.
    player.Wait(0.2f);
    EXPECT_EQ(hammer(), "Question Question Question");

    player.Wait(0.2f);
    player.Find<Button>("Question").onClick.Add(this, [this] { player.Find("Canvas").SetActive(false); });
    EXPECT_EQ(hammer(), "Question");
    player.Wait(0.2f);
    EXPECT_EQ(hammer(), "Island Island Island");
}

TEST_F(TouchTest, AFingerBesideAControlMeansItUnlessTheWorldWantsTheTouch) {
    Show(Buttons, R"({"name": "Island", "position": [-2.05, 0], "PressEvents": {}, "BoxCollider": {"size": [2, 2]}})");
    for (const char* name : {"Play", "Stop"}) Listen(player.Find<Button>(name).onClick, name);
    Listen(player.Find<PressEvents>("Island").onClick, "Island");
    // At 96 pixels an inch this is about 3.78, so 1.5 of them are 5.7 pixels and 2.5 are 9.4.
    const float millimetre = 96 / 25.4f;
    const Rect play{{860, 490}, {1060, 590}};
    // To the right and below, 5.7 pixels away, Play is meant; above, at 9.4, it is too far. On the
    // left Island is hit directly, which beats a control that is merely near.
    for (const Vector2 beside : {Vector2{play.max.x + 1.5f * millimetre, 540},
                                 {960, play.min.y - 1.5f * millimetre},
                                 {960, play.max.y + 2.5f * millimetre},
                                 {play.min.x - 1.5f * millimetre, 540}}) {
        player.TapAt(beside);
        // Closes each tap's share of the record, so a tap that hit nothing shows as two dots in a
        // row.
        heard += '.';
    }
    EXPECT_EQ(TakeHeard(), "Play. Play.. Island.");
}

TEST_F(TouchTest, WhatATapBesideAControlHasBroughtWaitsToo) {
    Show(R"({"name": "Sheet", "active": false, "RectTransform": {"size": [1900, 1000]}, "Button": {}},)" + std::string(Buttons));
    for (const char* name : {"Sheet", "Play"}) Listen(player.Find<Button>(name).onClick, name);
    player.Find<Button>("Play").onClick.Add(this, [this] { player.Find("Sheet").SetActive(true); });
    // 1063 is 3 pixels past Play's right edge, so the first tap finds Play only by nearness. Sheet
    // then covers the spot, and the second tap, 0.25 seconds later, must not click it.
    for (int tap = 0; tap < 2; ++tap) player.TapAt({1063, 540}), player.Wait(0.25f);
    EXPECT_EQ(TakeHeard(), "Play");
}

TEST_F(TouchTest, TheDimmersHoleLetsTapsThroughOrNot) {
    // The rectangle is only the hole: the dimmer also catches touches far outside it, such as the
    // tap on Stop.
    Show(Join(Buttons, R"(, {"name": "Dimmer", "RectTransform": {"size": [160, 160]}, "Dimmer": {}, "Button": {}})"));
    for (const char* name : {"Play", "Stop", "Dimmer"}) Listen(player.Find<Button>(name).onClick, name);
    player.Tap("Play");
    player.Tap("Stop");
    // The offset is within 80 both ways, but about 87.5 from the centre, beyond the circle's
    // radius of 80.
    player.TapAt(Middle + Vector2{75, 45});  // on the button and in the hole's square, but outside the circle
    player.Find<Dimmer>("Dimmer").holeBlocksTouches = true;
    player.Wait(0.5f);
    player.Tap("Play");
    EXPECT_EQ(TakeHeard(), "Play Dimmer Dimmer Dimmer");
}
}  // namespace
