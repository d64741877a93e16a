#include "tests/driver/screen_check.h"

#include "tests/driver/game_test.h"

using namespace testing;

TEST_F(EngineTest, TheScreenCheckFindsWhatAPlayerWouldTripOver) {
    const std::string button = R"("Image": {}, "Button": { "onClick": "Screen/Thing:Button.Click" })";
    const std::string sound = Join(R"({ "name": "Thing", "RectTransform": { "size": [100, 100] }, )", button, "}");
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
        {sound + R"(, { "name": "Fader", "RectTransform": { "anchor": "Stretch" }, "Image": {} })", ""},
        {sound, ""},
    };
    for (const auto& [children, fault] : cases) {
        player.SetScreen(960, 540);
        player.StartEngine();
        player.LoadObjects(Join(R"([{ "name": "Screen", "Canvas": {}, "children": [)", children, "] }]"));
        player.Frames();
        if (fault.empty()) {
            EXPECT_THAT(ScreenFaults(), IsEmpty()) << children;
        } else {
            EXPECT_THAT(ScreenFaults(), ElementsAre(HasSubstr(fault)));
        }
    }
}

TEST_F(GameTest, TheFirstScreensAreSoundInEveryShape) {
    for (const auto& [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        player.RestartGame();
        player.GoToHub();
        player.Wait(1);
        ExpectSoundScreen(player, "hub");
        ASSERT_TRUE(player.Tap("Settings Button"));
        player.Wait(1);
        ExpectSoundScreen(player, "settings", {"Player"});  // the id in the small print is empty offline
    }
}
