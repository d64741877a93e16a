// The second half of a double tap must not act on what the first has brought to its place.
#include "game/backend/account/age_gate_pop_up.h"
#include "game/core/util/presence.h"
#include "game/economy/wheel/spin_wheel.h"
#include "tests/driver/composer_hands.h"
#include "tests/driver/double_tap_walk.h"
#include "tests/driver/library_test.h"
#include "tests/driver/test_backend.h"

namespace {
class DoubleTapTest : public LibraryWays {
protected:
    // The pause gives the first tap time to bring something new under the finger. The two seconds
    // at the end let whatever the second tap has set off come to light before the caller checks.
    void TapTwiceSlowly(Vector2 pixel) {
        player.TapAt(pixel);
        player.Wait(0.35f);
        player.TapAt(pixel);
        player.Wait(2);
    }
    // Where a question will have that button.
    Vector2 PlaceInQuestion(const std::string& window, std::string_view answer, std::string_view refusal) {
        // The question must be open when this is called. Its place is measured before the refusal
        // closes it, and stays useful as long as the screen keeps its size and the question opens
        // in the same spot again.
        const Vector2 place = player.PixelOf(Join(window, answer));
        Tap(Join(window, refusal), 1);
        return place;
    }
};

constexpr auto InHub = [] { return SceneLauncher::IsHub(); };

// The last name in a row is tapped twice on the same pixel, and the function then tells whether
// the game stands where one tap would have left it. After Spin Wheel, for example, the wheel must
// still be Ready: the second tap has not spun it.
const struct {
    int width;                      // of a screen that is 540 high
    std::vector<std::string> taps;  // from the hub; the last one is the double tap
    bool (*hasOnlyFirstActed)();
} DoubleTaps[] = {
    {720, {"Settings Button", "Game Settings Canvas/Pop-up/Window/Close Button"}, InHub},
    {720, {"Daily Sign", "Daily Challenge Canvas/Pop-up/Window/Close Button"}, InHub},
    {960, {"Settings Button", "Underage Button"}, [] { return !IsAnyShowing<AgeGatePopUp>(); }},
    {960, {"Spin Wheel"}, [] { return SpinWheel::Instance()->State() == SpinWheel::EState::Ready; }},
    {960, {"Composer Building", "Add Track", "Instrument Canvas/Shelf/Back Button"}, [] { return SceneLauncher::IsSequencer(); }},
};
}  // namespace

TEST_F(DoubleTapTest, OpensAndLeavesOnlyOneThing) {
    for (const auto& [width, taps, hasOnlyFirstActed] : DoubleTaps) {
        player.SetScreen(width, 540);
        player.GoToHub();
        // Walks through all taps but the last. With a single entry, as for Spin Wheel, 1 < 1 is
        // false at once and the double tap happens in the hub itself.
        for (size_t step = 0; step + 1 < taps.size(); ++step) Tap(taps[step], 2);
        // The pixel is worked out once, before the first tap, since the control may be gone by the
        // second.
        TapTwiceSlowly(player.PixelOf(taps.back()));
        EXPECT_TRUE(hasOnlyFirstActed()) << taps.back();
        player.Quit();
    }
}

// ./tapper twice does this to every control of the game.
TEST_F(DoubleTapTest, OnAnyControlNearTheHubActsOnce) {
    const TestBackend backend(EBackendKind::InMemory);
    player.SetScreen(960, 540);
    player.GoToHub();
    DoubleTapWalk walk(player, 8);
    EXPECT_THAT(walk.Explore(), testing::IsEmpty());
    // An empty list of findings would also come from a walk that tried nothing, so the number of
    // tries is checked as well.
    EXPECT_EQ(walk.Tries(), 8);
}

TEST_F(DoubleTapTest, OnACardPaysNothing) {
    player.SetScreen(960, 540);
    for (const auto& [shelf, card, window] : {std::tuple("Coins Card", "Coin Card_1", "Purchase Coins Canvas/Pop-up/Window/"),
                                              {"Hats Card", "Hat Card_Christmas", "Purchase Canvas/Pop-up/Window/"}}) {
        player.GoToHub();
        // Enough diamonds to buy with, or an empty purse could hide a purchase that went through.
        Save().AddPlayerDiamonds(2000);
        for (const char* name : {"Shop Button", shelf, card}) Tap(name, 1.5f);
        const int diamonds = Save().PlayerDiamonds();
        // The question is closed again by now. The first tap falls on what lies where its Buy
        // Button was; if that is a card that raises the question anew, the second tap meets the
        // button.
        TapTwiceSlowly(PlaceInQuestion(window, "Buy Button", "Close Button"));
        EXPECT_EQ(Save().PlayerDiamonds(), diamonds) << card;
        player.Quit();
    }
}

TEST_F(DoubleTapTest, OnASongsBinDeletesNothing) {
    player.SetScreen(1440, 1080);
    player.GoToHub();
    std::string lastId;
    for (int song = 0; song < 8; ++song) lastId = AddOwnSong(Join("Song ", song));
    OpenLibrary();
    TapOn(lastId, "Delete");
    const Vector2 yes = PlaceInQuestion("Confirmation Canvas/Pop-up/Window/Buttons/", "Yes Button", "No Button");
    for (MySongItem* row : Object::FindAll<MySongItem>()) {
        const Vector2 bin = player.PixelOf(*row->Owner().Child("Buttons/Delete Button"));
        // A second tap can hit Yes only from a bin at about the same height. With Yes at y 540,
        // for example, a bin at 500 is tried and one at 620 is left out.
        if (std::abs(bin.y - yes.y) < 65) TapTwice(bin);
    }
    player.Wait(2);
    EXPECT_EQ(Own().GetMySongNames().size(), 8u);
}

TEST_F(DoubleTapTest, OnATracksBinDeletesNothing) {
    player.SetScreen(960, 540);
    player.GoToHub();
    ComposerHands hands{player};
    hands.Enter();
    // Three more tracks make the five that are expected at the end, so the composer has to open
    // with two.
    for (int track = 3; track <= 5; ++track) {
        for (const char* name : {"Add Track", "Keys Card", "Instrument Card_Piano"}) hands.Tap(name, 1.2f);
    }
    hands.TapInRow(3, "Mixer Button", 1);
    TapTwice(player.PixelOf(*ComposerHands::List().ActiveTracks().at(3)->Owner().DeepChild("Remove Button")));
    player.Wait(2);
    EXPECT_EQ(ComposerHands::List().ActiveTracks().size(), 5u);
}

TEST_F(DoubleTapTest, OnASearchLikesNoSong) {
    TestBackend backend;
    player.SetScreen(720, 540);
    player.GoToHub();
    OpenLibrary("Published");
    Tap("Search Button", 2);
    TapTwiceSlowly(player.PixelOf("By Player Button"));
    // The backend keeps the calls it has received, so a like given by the second tap would show in
    // a path, even if the screen did not change.
    for (const BackendRequest& call : backend.calls) EXPECT_EQ(call.path.find("/likes"), call.path.npos) << call.path;
}

TEST_F(DoubleTapTest, OnADrumBuysNoHearts) {
    OpenMap(2, {3, 3, 3, 3, 3, 3});
    for (int swipe = 0; swipe < 5; ++swipe) player.Swipe({500, 900}, {1500, 900}), player.Wait(1);  // to the map's beginning
    // With no hearts left, the tap on the drum can lead to an offer of new ones, and a purchase by
    // the second tap would show in the coins.
    Save().RemovePlayerHearts(Save().PlayerHearts());
    const int coins = Save().PlayerCoins();
    TapTwice(player.PixelOf(Drum(3)));
    EXPECT_EQ(Save().PlayerCoins(), coins);
}
