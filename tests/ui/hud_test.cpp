/*
 * Drives the hub's head-up display and a handful of widgets through a simulated player and checks
 * what would be seen. The hub tests change the save, let the display catch up or restart the game,
 * and then read the counters, the marks or a screenshot. The widget tests need no hub: they load a
 * small JSON scene, find the widget in it, set values and step frames or time. Saved data, marks
 * and game time sit behind shared accessors, so the order of saving, refreshing and reading
 * matters in each test.
 */
#include "engine/drawing/sprite_renderer.h"
#include "engine/interface/input_field.h"
#include "game/economy/currency_panel.h"
#include "game/progression/hud_player_exp_bar.h"
#include "game/ui/exclamation_manager.h"
#include "game/ui/widgets/hud_counter.h"
#include "game/ui/widgets/input_validator.h"
#include "game/ui/widgets/scaled_bars.h"
#include "tests/driver/mock_ups.h"
#include "tests/ui/pop_up_test.h"

using enum EExclamationType;

namespace {
class HudTest : public PopUpTest {
protected:
    // The order is level, hearts, diamonds, coins, and the expected lists below depend on it.
    std::vector<std::string> Numbers() const {
        return {TextOf("Hub HUD/Level/Value"), TextOf("Heart Counter/Value"), TextOf("Diamond Counter/Value"),
                TextOf("Coin Counter/Value")};
    }
    bool IsMarked(std::string_view button) const { return player.Find(Join(button, "/New Mark")).IsActive(); }

    static ExclamationManager& Marks() { return *ExclamationManager::Instance(); }
    // Adds the difference to the present balance, so the result is 24 diamonds and 1380 coins
    // whatever was there before, and a repeated call adds nothing. The two refreshes bring the
    // display in line with the new save.
    static void SaveAsInMockUp() {
        Save().SavePlayerLevel(7);
        Save().AddPlayerDiamonds(24 - Save().PlayerDiamonds());
        Save().AddPlayerCoins(1380 - Save().PlayerCoins());
        HudPlayerExpBar::Instance()->RefreshContent();
        CurrencyUIManager::Instance()->RefreshCurrency();
    }
};

using WidgetTest = CoreTest;

// Each text goes in front of the earlier ones because the counter's children run from the last
// digit to the first. A digit that is switched off adds nothing, so spare digits left from a
// longer number do not show up here.
std::string DigitsOf(const HudCounter& counter) {
    std::string shown;
    for (const Text* digit : counter.Owner().GetAllInChildren<Text>()) shown.insert(0, digit->IsOn() ? digit->GetText() : "");
    return shown;
}
}  // namespace

TEST_F(HudTest, TheCountersShowWhatIsSavedAlsoAfterARestart) {
    SaveAsInMockUp();
    Save().RemovePlayerHearts(2);
    player.Wait(0.6f);
    EXPECT_THAT(Numbers(), testing::ElementsAre("7", "3", "24", "1380"));

    // 1380 + 123,457,789 = 123,459,169, which the coin counter shows without separators. This time
    // the numbers are read after a restart, so they must come from the save.
    Save().AddPlayerCoins(123'457'789);
    Save().RemovePlayerDiamonds(24);
    player.RestartGame();
    EXPECT_THAT(Numbers(), testing::ElementsAre("7", "3", "0", "123459169"));
}

TEST_F(HudTest, OnEveryScreenItLiesAsInTheMockUpAndOpensTheSettings) {
    for (const int width : {1440, 1920, 2400}) {
        SCOPED_TRACE(width);
        player.SetScreen(width, 1080);
        player.RestartGame();
        // Set after each restart, so that the numbers on the screenshot match those on the
        // mock-up.
        SaveAsInMockUp();
        player.Wait(0.6f);
        const Picture screen = player.Picture(Join("hub_hud_", width)), mockUp = MockUp("hub", width);
        for (const char* name : {"Hub HUD/Portrait", "Heart Counter/Picture", "Diamond Counter/Picture", "Coin Counter/Picture",
                                 "Settings Button"}) {
            // Moves from the object's pixel 20 left and 20 up or down to the corner of a 40 by 40
            // patch around it. Comparing small patches leaves the rest of the picture out, and up
            // to a tenth of a patch may differ.
            const Vector2 corner = player.PixelOf(name) - Vector2{20, 20};
            EXPECT_LT(ShareThatDiffers(PartOf(screen, corner, 40, 40), PartOf(mockUp, corner, 40, 40)), 0.1f) << name;
        }
        Tap("Settings Button");
        EXPECT_TRUE(player.CanTouch("Music Volume"));
    }
}

// ---- Marks

TEST_F(HudTest, EachLoadOfTheSaveMarksWhatWasNeverVisitedAndANewcomerSeesTheWayBack) {
    // A new player's way home carries no mark; it gets one further down, once the tutorial stands
    // at BackToHub.
    player.GoTo(ESceneType::MapPop);
    EXPECT_FALSE(IsMarked("Home Button"));
    Save().SetScreenVisitedLibrary(true);
    // Loading the save is what makes the marks. The library was set as visited just before and
    // gets none, while the unvisited sequencer does.
    Save().Initialize();  // as after a sign-in
    EXPECT_TRUE(!Marks().IsClickRequired(Hub_Button_Library) && Marks().IsClickRequired(Hub_Button_Sequencer));

    Save().SaveTutorial_FTUE(EFirstTimeUserExperience::BackToHub);
    player.RestartGame();
    EXPECT_TRUE(Marks().IsClickRequired(Hub_Button_Sequencer));
    player.GoTo(ESceneType::MapPop);
    EXPECT_TRUE(IsMarked("Home Button"));
    // Going back by the button uses up its mark, so it is no longer active in the hub.
    player.Tap("Home Button");
    player.WaitForScreen();
    EXPECT_FALSE(Marks().IsExclamationTypeActive(Map_Button_Hub));
}

TEST_F(HudTest, AMarkWaitsForOneTapOrShowsOnceAndOnlyForItsItem) {
    Marks().AddExclamation(Library_Instruments_Misc, "Hats", true);
    Marks().AddExclamation(Library_Instruments_Misc, "Drums", true);
    // The spawner is bound to "Hats" and starts inactive, so the test calls Refresh itself to make
    // it look for a mark.
    Place(R"({"name": "Hats", "template": "kit/button", "children": [
        {"template": "kit/new_mark", "active": false, "ExclamationSpawner": {"type": "Library_Instruments_Misc", "identifier": "Hats"}}]})");
    ExclamationSpawner& mark = player.Find<ExclamationSpawner>("Hats/New Mark");
    EXPECT_FALSE(Marks().IsExclamationTypeActive(Library_Instruments_Misc) ||
                 Marks().IsExclamationTypeActive(Library_Instruments_Misc, "Drums"));
    mark.Refresh();
    // The second Refresh proves that a mark added with true stays through repeated looks until its
    // item is tapped.
    mark.Refresh();
    EXPECT_TRUE(mark.IsShowing());
    player.Tap("Hats");
    EXPECT_FALSE(mark.IsShowing());

    // Without an identifier and without true the mark needs no tap: the next Refresh shows it and
    // the one after that hides it. The tap on "Hats" before the first Refresh must not use it up.
    Marks().AddExclamation(Library_Instruments_Misc);
    player.Tap("Hats");
    mark.Refresh();
    EXPECT_TRUE(mark.IsShowing());
    mark.Refresh();
    EXPECT_FALSE(mark.IsShowing());
}

// ---- Counters, bars and fields

TEST_F(WidgetTest, ACounterShowsItsDigitsAroundItsMiddleOrRefusesThem) {
    player.LoadObjects(R"([{"name": "Score", "position": [500, 0], "HudCounter": {"slot": "kit/digit", "separateNumbers": true,
                            "alignment": "Center", "marginNumber": 40, "marginSeparator": 30}}])");
    HudCounter& counter = player.Find<HudCounter>("Score");
    // Nine digits is the most that is shown: 1,234,567,890 loses its leading 1 and reads
    // 234.567.890. Zeros inside a number are kept, and a negative value counts as 0.
    const std::pair<int, const char*> cases[] = {
        {1'234'567'890, "234.567.890"}, {1'000'067, "1.000.067"}, {-3, "0"}, {999, "999"}};
    for (const auto& [value, shown] : cases) {
        EXPECT_TRUE(counter.SetValue(value));
        EXPECT_EQ(DigitsOf(counter), shown);
    }
    // 999 is on show here, and its middle digit lies exactly on the counter's own x of 500.
    EXPECT_FLOAT_EQ(player.Find("CounterDigit_2").Position().x, 500);
    // A false result means that nothing was taken over, here because 999 is already shown and next
    // because the number is too large.
    EXPECT_FALSE(counter.SetValue(999));
    EXPECT_FALSE(counter.SetValue(uint64_t{100'000'000'000}));
    counter.minDigits = 2;
    counter.SetValue(7);
    EXPECT_EQ(DigitsOf(counter), "07");
    counter.showAllDigits = true;
    // The value is still 7, so true is needed to have it drawn again; otherwise the new
    // showAllDigits would have no effect. The number is then padded to nine digits.
    counter.SetValue(7, true);
    EXPECT_EQ(DigitsOf(counter), "000.000.007");
}

TEST_F(WidgetTest, ABarInTheWorldFillsInGameTimeIsSeenFullAndHides) {
    player.LoadObjects(R"([{"name": "Bar", "SpriteRenderer": {}, "SpriteMask": {},
                            "ProgressBarSprite": {"spriteMask": ".", "sprites": ["."], "maskScaleX": 4}}])");
    ProgressBarSprite& bar = player.Find<ProgressBarSprite>("Bar");
    player.Frames();
    EXPECT_FALSE(bar.sprites[0]->IsOn());
    bar.ShowFillUp(1);
    // 30 frames are half of the one-second fill, so the mask reaches 4 * 0.5 = 2. The pause that
    // follows must leave it there, since this bar runs on game time.
    player.Frames(30);
    Time::Pause();
    player.Wait(1);
    EXPECT_FLOAT_EQ(bar.Owner().LocalScale().x, 2);
    Time::Resume();
    player.Frames(30);
    EXPECT_TRUE(bar.sprites[0]->IsOn() && bar.Owner().LocalScale().x == 4);
    // The full bar stays for the frame in which it gets there and is hidden one frame later, so a
    // player does see it full.
    player.Frames();
    EXPECT_FALSE(bar.IsActive() || bar.sprites[0]->IsOn());
}

TEST_F(WidgetTest, AMeterEndsOnItsLatestValue) {
    player.LoadObjects(R"([{"name": "Meter", "ProgressMeterController": {"progressBar": "."}}])");
    auto& meter = player.Find<ProgressMeterController>("Meter");
    meter.SetProgress(15, 10, 20);
    // The meter moves in steps: right after the call its height is 0.125, and 24 steps later it is
    // exactly 1.
    EXPECT_FLOAT_EQ(meter.Owner().LocalScale().y, 0.125f);
    player.Steps(24);
    EXPECT_EQ(meter.Owner().LocalScale().y, 1);
    meter.SetProgress(5);
    // Follows the call before it with no step between them; the meter must end on 0 and not on the
    // target it was just given.
    meter.SetProgress(0, 0, 0, false);
    player.Wait(1);
    EXPECT_EQ(meter.Owner().LocalScale().y, 0);
}

TEST_F(WidgetTest, TopBarsFitAWideScreen) {
    player.SetScreen(2340, 1080);
    player.LoadObjects(R"([{"name": "Top", "RectTransform": {"size": [1000, 100]}, "children": [
        {"name": "Left", "position": [20, 0], "RectTransform": {"anchor": "Left", "size": [300, 100], "pivot": [0, 0.5]},
         "HudScreenTopCenter": {}},
        {"name": "Right", "RectTransform": {"anchor": "Stretch"}, "HudScreenTopRight": {"leftSideObject": "/Top/Left", "scale": 0.5}}]}])");
    player.Frames(3);
    EXPECT_FLOAT_EQ(player.Find<RectTransform>("Left").Height(), 90);
    // The right bar begins where the left one ends: -500 + 20 + 300 = -180. Its height is 100 *
    // 0.5 = 50, from -25 to 25.
    EXPECT_EQ(player.Find<RectTransform>("Right").WorldRect(), (Rect{{-180, -25}, {465, 25}}));
}

TEST_F(HudTest, AFieldKeepsOnlyTheCharactersThatItsValidatorAllows) {
    Place(R"({"template": "kit/input_field", "InputValidator": {}})");
    InputValidator& filter = player.Find<InputValidator>("Input Field");
    const auto typed = [&] {
        player.Type("Input Field", "Aé Ж3_ßकि!");
        player.PressKey(EKey::Return);
        return filter.Get<InputField>()->GetText();
    };
    // Letters of several scripts and digits stay, as does the vowel sign that belongs to the last
    // letter. The space, the underscore and the exclamation mark go.
    EXPECT_EQ(typed(), "AéЖ3ßकि");
    filter.SetEnabled(false);
    EXPECT_EQ(typed(), "Aé Ж3_ßकि!");
    filter.SetEnabled(true);
    filter.enableLetters = false;
    // With letters off, included characters still pass, and exclusion beats inclusion: ß is on
    // both lists and is dropped. The digit needs no entry.
    filter.includedCharacters = "_Жß", filter.excludedCharacters = "ß";
    EXPECT_EQ(typed(), "Ж3_");
}
