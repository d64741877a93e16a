/*
 * Plays taps, drags and typing on toggles, sliders, input fields and drop-downs, and checks
 * values, layout and the events they raise. Show builds a control from JSON, player acts on it,
 * and Listen with TakeHeard gives the words of the events in their order, so a missing or extra
 * event shows as a different string. Pixels are those of a 1920 by 1080 screen with the canvas
 * centre at 960,540. The last two tests check that a reset restores a template's look and that
 * animation keys add to the anchored position.
 */
#include "engine/data/unicode.h"
#include "engine/input/input.h"
#include "engine/interface/button.h"
#include "engine/interface/drop_down.h"
#include "engine/interface/input_field.h"
#include "engine/interface/slider.h"
#include "engine/interface/text.h"
#include "tests/engine/interface/interface_test.h"

namespace {
using ControlTest = InterfaceTest;

constexpr std::string_view Tempo = R"({"name": "Tempo", "RectTransform": {"size": [500, 60]},
    "Slider": {"min": 60, "max": 160, "value": 100, "fill": "Canvas/Tempo/Fill", "handle": "Canvas/Tempo/Knob"}, "children": [
    {"name": "Fill", "RectTransform": {"anchor": "Stretch"}}, {"name": "Knob", "RectTransform": {"size": [80, 80]}, "Image": {}}]})";

constexpr std::string_view Name = R"({"name": "Name", "RectTransform": {"size": [300, 90]},
    "InputField": {"label": "Canvas/Name/Label", "placeholder": "Canvas/Name/Hint"}, "children": [
    {"name": "Hint", "Text": {"text": "Your name"}},
    {"name": "Label", "RectTransform": {"anchor": "Stretch", "margins": 20}, "Text": {"align": "Left"}}]})";

TEST_F(ControlTest, AToggleTellsOfRealChangesInsideTheCall) {
    Show(R"({"name": "Music", "RectTransform": {"size": [100, 100]}, "Toggle": {"checkmark": "Canvas/Music/Tick",
        "onValueChanged": "Canvas/Echo:Toggle.SetValue"}, "children": [{"name": "Tick"}]}, {"name": "Echo", "Toggle": {}})");
    Toggle& music = player.Find<Toggle>("Music");
    Listen(music.onValueChanged, "changed");
    EXPECT_FALSE(player.Find("Tick").IsActive());
    player.Tap("Music");
    EXPECT_TRUE(player.Find("Tick").IsActive() && player.Find<Toggle>("Echo").Value());
    // The tap has already set true, so this raises nothing; the one word comes from the tap.
    music.SetValue(true);
    EXPECT_EQ(TakeHeard(), "changed");
    music.SetValue(false);
    music.SetValueWithoutEvent(true);
    EXPECT_EQ(TakeHeard(), "changed");
}

TEST_F(ControlTest, ASliderFollowsTheFingerWithinItsRange) {
    Show(Tempo);
    Slider& tempo = player.Find<Slider>("Tempo");
    // The slider spans pixels 710 to 1210, so 0.3 of 500 puts the knob at 860 and the value at 60
    // + 0.3 * 100 = 90.
    player.Drag("Tempo", 0.3f);
    EXPECT_NEAR(tempo.Value(), 90, 0.001f);
    EXPECT_NEAR(player.Find<RectTransform>("Fill").Width(), 150, 0.01f);
    EXPECT_THAT(player.PixelOf("Knob"), IsAt(860, 540));
    player.Drag("Tempo", 1.4f);
    EXPECT_EQ(tempo.Value(), 160);

    Listen(tempo.onValueChanged, "changed");
    // The knob is 80 wide, so this still touches it, and such a tap must not make the value jump.
    // The 999 is cut to 160, which is no change either.
    player.TapAt(player.PixelOf("Knob") - Vector2{30, 0});
    tempo.SetValue(999);
    EXPECT_EQ(TakeHeard(), "");
    // The value 160 no longer fits and falls to 120, a real change.
    tempo.SetRange(60, 120);
    EXPECT_EQ(TakeHeard(), "changed");
    tempo.SetWholeNumbers(true);
    // (963 - 710) / 500 = 0.506 of the way from 60 to 120 is 90.36, rounded to 90.
    player.TapAt({963, 540});
    EXPECT_EQ(tempo.Value(), 90);
}

TEST_F(ControlTest, AFieldIsEditedAtItsCaret) {
    Show(Name);
    InputField& field = player.Find<InputField>("Name");
    Listen(field.onSubmit, "submit");
    Listen(field.onEnd, "end");
    player.Type("Name", "Zoë");
    EXPECT_FALSE(player.Find<Text>("Hint").IsOn());
    // The caret goes before "ë", Backspace removes the "o" and "é" takes its place, which leaves
    // "Zéë" for the tap and the Delete below.
    player.PressKey(EKey::Left);
    player.PressKey(EKey::Backspace);
    player.TypeText("é");
    // Taps in quick succession count as a double tap, which marks the text instead of setting the
    // caret.
    player.Wait(0.5f);
    player.TapAt({835, 540});  // before the first letter
    player.PressKey(EKey::Delete);
    EXPECT_EQ(field.GetText(), "éë");
    player.PressKey(EKey::Return);
    EXPECT_EQ(TakeHeard(), "submit end");

    player.Tap("Name");
    // The tap has marked the whole line, so one Backspace empties it.
    player.PressKey(EKey::Backspace);
    EXPECT_TRUE(player.Find<Text>("Hint").IsOn());
    // Three ways of losing the focus follow: a tap elsewhere, the device ending the typing, and
    // switching the object off. Each raises one "end" and no "submit".
    player.TapAt({10, 10});
    field.Focus();
    Input::SetTyping(false);  // by the device
    player.Frames();
    field.Focus();
    player.Find("Name").SetActive(false);
    EXPECT_EQ(TakeHeard(), "end end end");
    EXPECT_FALSE(Input::IsTyping());
}

TEST_F(ControlTest, ATapMarksALineOrGoesOnWithALongerTextAndTheNextSetsTheCaret) {
    Show(Join(Name, R"(, {"name": "Story", "position": [0, -200], "RectTransform": {"size": [300, 200]},
        "InputField": {"label": "Canvas/Story/Words"}, "children": [
        {"name": "Words", "RectTransform": {"anchor": "Stretch"}, "Text": {"align": "Left", "wrap": true}}]})"));
    // Starts from an unfocused "Ada", taps near the left edge and types. The result tells what the
    // taps did: " Bo" means that the text was marked and replaced, "Ada Bo" that the caret stood
    // at the end, " BoAda" that it stood at the start.
    const auto typed = [&](std::string_view name, int taps, float pause) {
        InputField& field = player.Find<InputField>(name);
        field.Unfocus();
        field.SetText("Ada");
        for (int tap = 0; tap < taps; ++tap) player.TapAt(player.PixelOf(name) - Vector2{145, 0}), player.Wait(pause);
        player.TypeText(" Bo");
        return field.GetText();
    };
    EXPECT_EQ(typed("Name", 1, 1), " Bo");
    EXPECT_EQ(typed("Name", 2, 0.1f), " Bo") << "a double tap";
    EXPECT_EQ(typed("Name", 2, 1), " BoAda");
    EXPECT_EQ(typed("Story", 1, 1), "Ada Bo");
    EXPECT_EQ(typed("Story", 2, 1), " BoAda");
}

TEST_F(ControlTest, AFieldFiltersLimitsAndHidesWhatIsTyped) {
    Show(Name);
    InputField& field = player.Find<InputField>("Name");
    field.limit = 4;
    field.validator = [](std::string_view, int index, char32_t typed) { return typed == ' ' && index == 0 ? 0 : typed; };
    field.SetPassword(true);
    // The validator refuses the first space by returning 0, and the emoji is dropped; "a bc" then
    // fills the limit of 4, so "d" finds no room.
    player.Type("Name", " a b🎵cd");
    EXPECT_EQ(field.GetText(), "a bc");
    EXPECT_EQ(player.Find<Text>("Label").GetText(), "••••");
}

TEST_F(ControlTest, AHandlerMayRewriteTheTextAndALongOneShowsAroundTheCaret) {
    Show(Name);
    InputField& field = player.Find<InputField>("Name");
    const Text& label = player.Find<Text>("Label");
    field.onEdit.Add(this, [&](const std::string& text) { field.SetText(Unicode::Upper(text)); });
    player.Type("Name", "twinkle twinkle little star");
    EXPECT_EQ(field.GetText(), "TWINKLE TWINKLE LITTLE STAR");
    EXPECT_THAT(label.GetText(), testing::EndsWith(" STAR"));
    // The field is 300 wide and the label has margins of 20, which leaves 260.
    EXPECT_LE(label.RenderedWidth(), 260);
    player.PressKey(EKey::Escape);
    EXPECT_THAT(label.GetText(), testing::StartsWith("TWINKLE "));

    field.onEdit.Clear();
    field.onEdit.Add(this, [&](const std::string& text) { field.SetText(text + "!"); });
    // SetText raises onEdit, and so does the SetText inside the handler, but the chain stops after
    // the second mark instead of running on for ever.
    field.SetText("a");
    EXPECT_EQ(field.GetText(), "a!!");
}

TEST_F(ControlTest, ADropDownOpensInFrontAndClosesOnAnyTap) {
    Show(R"({"name": "Key", "RectTransform": {"size": [300, 90]}, "Text": {}, "Image": {}, "DropDown": {"label": "Canvas/Key",
        "entries": ["C", "D", "E"], "list": "Canvas/Key/List", "item": "Canvas/Key/List/Item"}, "children": [
        {"name": "List", "active": false, "RectTransform": {"anchor": "StretchBottom", "pivot": [0.5, 1]},
         "LayoutGroup": {"stretch": true}, "SizeFitter": {"height": true}, "children": [
            {"name": "Item", "RectTransform": {"size": [0, 80]}, "Button": {}, "children": [{"name": "Word", "Text": {}}]}]}]},
        {"name": "Below", "position": [0, -170], "RectTransform": {"size": [900, 200]}, "Button": {}})");
    DropDown& key = player.Find<DropDown>("Key");
    Listen(key.onValueChanged, "changed");
    Listen(player.Find<Button>("Below").onClick, "below");
    player.Tap("Key");
    // The list hangs from the lower edge of the button at 540 - 45 = 495; with items 80 high, the
    // second has its centre at 495 - 120 = 375. "Below" covers the same spot, so the tap on "D"
    // shows that the list is in front.
    EXPECT_THAT(player.PixelOf("D"), IsAt(960, 375));
    player.Tap("D");
    EXPECT_EQ(player.Find<Text>("Key").GetText(), "D");
    player.Tap("Key");
    // On "Below" but beside the list, which spans 810 to 1110: the tap closes the list and must
    // not click the button.
    player.TapAt({600, 375});
    EXPECT_FALSE(key.IsOpen());
    EXPECT_EQ(TakeHeard(), "changed");
}
}  // namespace

using ResetTest = InterfaceTest;

TEST_F(ResetTest, APooledRowLooksLikeANewOne) {
    player.WriteContent("templates/row.json", R"({"name": "Row", "children": [
        {"name": "Tempo", "RectTransform": {"size": [500, 60]}, "Slider": {"fill": "Tempo/Fill"},
         "children": [{"name": "Fill", "RectTransform": {"anchor": "Stretch", "margins": -10}}]},
        {"name": "Name", "InputField": {"text": "Ada", "label": "Label", "placeholder": "Hint"}},
        {"name": "Label", "Text": {}}, {"name": "Hint", "Text": {}},
        {"name": "Music", "Toggle": {"checkmark": "Tick"}}, {"name": "Tick"},
        {"name": "Choice", "DropDown": {"label": "Choice", "entries": ["Do", "Re"]}, "Text": {}},
        {"name": "Area", "TouchArea": {}}, {"name": "Caption", "Text": {"text": "Hi"}, "SizeFitter": {"width": true}},
        {"name": "Strip", "LayoutGroup": {"direction": "Row", "spacing": 10}, "children": [{"name": "One"}, {"name": "Two"}]}]})");
    Show(R"({"template": "row"})");
    // Runs a frame first so that the layout is up to date, then gathers the visible results in one
    // tuple that can be compared as a whole.
    const auto look = [&] {
        player.Frames();
        return std::tuple(player.Find<RectTransform>("Fill").Width(), player.Find<Text>("Label").GetText(),
                          player.Find<Text>("Hint").IsOn(), player.Find("Tick").IsActive(), player.Find<Text>("Choice").GetText(),
                          player.Find("Area").PhysicsLayer().Name(), player.Find<RectTransform>("Caption").Width(),
                          player.Find("Two").LocalPosition().x);
    };
    const auto asNew = look();
    player.Find<Slider>("Tempo").SetValue(1);
    player.Find<InputField>("Name").SetText("");
    player.Find<Toggle>("Music").SetValue(true);
    player.Find<DropDown>("Choice").SetValue(1);
    player.Find<Text>("Caption").SetText("Good morning");
    player.Frames();
    ResetFromTemplate(player.Find("Row"), *Asset<Template>::Load("row"));
    EXPECT_EQ(look(), asNew);
}

using AnimatedImageTest = InterfaceTest;

TEST_F(AnimatedImageTest, KeysCountFromWhereItsAnchorPutsIt) {
    player.WriteContent("animations/nudge.json", R"({"clips": {"nudge": {"parts": {"Card/Star": {"x": 7, "alpha": 0.5}}}}})");
    player.WriteContent("templates/prize.json", R"({"name": "Prize", "Animator": {"animation": "nudge"}, "children": [
        {"name": "Card", "RectTransform": {"size": [200, 100]}, "children": [
            {"name": "Star", "RectTransform": {"anchor": "Right"}, "Image": {}}]}]})");
    Show("");
    Instantiate("prize", {&player.Find("Canvas")});
    player.Frames();
    // The right edge of the 200 wide card is at 100, and the key adds 7.
    EXPECT_THAT(player.Find("Star").LocalPosition(), IsAt(107, 0));
    EXPECT_EQ(player.Find<Graphic>("Star").color.a, 0.5f);
}
