/*
 * Drives the instrument shelf and its pop-ups through taps on named buttons, then compares the
 * cards on screen, the shelf's selection and the save with what is expected. A typical test first
 * brings the game to a screen, then sets level, coins and ownership in the save, and only then
 * opens the shelf, whose cards answer to that state. Where several screen shapes are tried, the
 * game is restarted for each and the state is set anew. At the end the acoustic guitar is handed
 * as one row to the shared PurchaseTest, which runs its own tests on it.
 */
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/economy/instruments/download_instrument_pop_up.h"
#include "game/economy/instruments/gift_instrument_pop_up.h"
#include "game/economy/instruments/instrument_data_manager.h"
#include "game/economy/instruments/instrument_icons.h"
#include "game/economy/instruments/instrument_item.h"
#include "game/economy/instruments/instrument_selection.h"
#include "game/economy/instruments/required_instrument_pop_up.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/economy/purchase/purchase_pop_up.h"
#include "game/library/screen/library_screen.h"
#include "game/library/song_template_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "tests/driver/map_test.h"
#include "tests/driver/screen_check.h"
#include "tests/economy/purchase_test.h"

namespace {
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// The path is long because other shelves have a Back Button too, such as that of the coin shop.
constexpr std::string_view Back = "Instrument Canvas/Shelf/Back Button";
constexpr std::string_view Buy = "Purchase Canvas/Pop-up/Window/Buy Button";

class InstrumentsTest : public MapTest {
protected:
    // The instance is looked up at each call, so no reference from before a restart is kept.
    static InstrumentSelection& Shelf() { return *InstrumentSelection::Instance(); }
    static InstrumentDataManager& Table() { return *InstrumentDataManager::Instance(); }

    // Instruments are owned from the start-up on, so a test that needs a missing one has to take
    // it away after the game has started, not before.
    static void TakeAway(const std::vector<std::string>& names) {
        for (const std::string& name : names) Save().SetInstrumentPurchased(name, false);
    }

    // Lists the names in the order in which FindAll yields the cards, which lets a test check
    // sorting. Inactive cards aren't asked for.
    static std::vector<std::string> Cards() {
        std::vector<std::string> names;
        for (const InstrumentItem* card : Object::FindAll<InstrumentItem>()) names.push_back(card->InstrumentName());
        return names;
    }

    // Needs the hub on screen. It ends on the shelf's first level, where the kinds of instrument
    // are chosen.
    void OpenFromHub() {
        Tap("Shop Button");
        Tap("Instruments Card");
    }
};

TEST_F(InstrumentsTest, TheTableKeepsItsSoundRowsAndTheShelfIsSortedByThem) {
    // Each row tries one rule. An empty coin price leaves the 5 diamonds to count, and with both
    // prices given the coins win. The second Drum_Timpani must not replace the first, so its price
    // stays 150 and doesn't become 1. A gift condition without a song is dropped together with its
    // description. A negative price, one too large for a 32-bit int, and a row with neither
    // category nor price make no valid shop item, and the bare 7 must not spoil the rows before
    // it.
    player.WriteContent("tables/shop_instruments.txt", R"([
        {"name": "Drum_Djembe", "price_coin": "", "price_diamond": "5", "category": "rare", "player_level": "1"},
        {"name": "Drum_Timpani", "price_coin": "150", "price_diamond": "5", "category": "Epic", "player_level": "2",
         "free_gift_song_completed": "true", "free_gift_description": "dropped"},
        {"name": "Drum_Timpani", "price_coin": "1", "category": "Epic", "player_level": "2"},
        {"name": "Drum_Pop", "category": "Common", "player_level": "1"},
        {"name": "Bass_Pop", "price_coin": "-5", "category": "Common", "player_level": "1"},
        {"name": "Guitar_Rock", "price_coin": "99999999999", "category": "Common", "player_level": "1"},
        {"name": "Keytar_Pad", "player_level": "1"}, 7 ])");
    player.GoToHub();
    EXPECT_EQ(Table().GetShopPriceType("Drum_Djembe"), EPriceType::Diamonds);
    EXPECT_EQ(Table().GetShopPriceType("Drum_Timpani"), EPriceType::Coins);
    EXPECT_EQ(Table().GetShopPriceValue("Drum_Timpani"), 150);
    EXPECT_FALSE(Table().GetInstrumentData("Drum_Timpani")->isFreeGiftSongCompleted);
    EXPECT_EQ(Table().GetFreeGiftDescription("Drum_Timpani"), "");
    for (const char* name : {"Bass_Pop", "Guitar_Rock", "Keytar_Pad"}) EXPECT_FALSE(ShopItemUtils::IsValidShopItem(name)) << name;

    OpenFromHub();
    Tap("Drums Card");
    // This is the reverse of the order in the file, so a shelf that merely kept the rows as they
    // came would fail. Level alone doesn't decide either: the timpani of level 2 stand before the
    // djembe of level 1.
    EXPECT_THAT(Cards(), ElementsAre("Drum_Pop", "Drum_Timpani", "Drum_Djembe"));
}

TEST_F(InstrumentsTest, EachHasItsPicture) {
    player.GoToHub();
    const InstrumentShopIconManager& icons = *InstrumentShopIconManager::Instance();
    // Goes through the manager's own list, so a new entry is covered without a change here. The ID
    // is printed because the loop runs on after a failure.
    for (const InstrumentShopIcon& icon : icons.shopIcons) EXPECT_TRUE(icons.GetShopIcon(icon.instrumentID)) << icon.instrumentID;
}

TEST_F(InstrumentsTest, TheShopLeadsToTheCardsInAllTheirStatesAndBack) {
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        player.RestartGame();
        player.GoToHub();
        // Level 2 is enough for the acoustic guitar but not for the rock guitar. Ownership is
        // taken away as well, since an owned card would be chosen and not offered for sale.
        Save().SavePlayerLevel(2);
        TakeAway({"Guitar_Acoustic", "Guitar_Rock", "Drum_Djembe"});
        OpenFromHub();
        ExpectSoundScreen(player, "instruments");

        Tap("Guitars Card");
        ExpectSoundScreen(player, "instruments_guitars");
        Tap("Instrument Card_Rock guitar");
        EXPECT_FALSE(PurchasePopUp::Instance()->IsShowing()) << "it needs level 4";
        Tap(Back);

        player.ScrollTo("Misc Card");
        // The scrolling has to come to rest before its position is noted, or the later comparison
        // would be with a place that was only passed through.
        player.Wait(1);
        const float place = Shelf().scrollView->HorizontalPosition();
        Tap("Misc Card");
        Tap(Back);
        // Going into a category and back must not throw the shelf to its beginning. The small
        // tolerance allows for rounding in the layout.
        EXPECT_NEAR(Shelf().scrollView->HorizontalPosition(), place, 0.01f);

        Tap("Drums Card");
        EXPECT_THAT(Cards(), ElementsAre("Drum_Pop", "Drum_Timpani", "Drum_Machine_1"))
            << "a gift has no card before it is given";
        if (width == 960) ExpectSoundScreen(player, "instruments_drums");
        // The first tap leaves the drums for the categories, the second closes the shelf and
        // uncovers the shop.
        Tap(Back);
        Tap(Back);
        EXPECT_FALSE(Shelf().IsOpen());
        EXPECT_TRUE(player.CanTouch("Instruments Card"));
    }
}

TEST_F(InstrumentsTest, ATrackTakesTheInstrumentThatIsTappedOrBought) {
    player.GoTo(ESceneType::Concert);
    // The shelf is opened by a call, as a track would do it, and not by way of the shop. An owned
    // instrument is then taken with one tap, which also closes the shelf.
    Shelf().Open();
    Tap("Drums Card");
    Tap("Instrument Card_Timpani");
    EXPECT_EQ(Shelf().SelectedInstrument(), "Drum_Timpani");
    EXPECT_FALSE(Shelf().IsOpen() || Game().isSequencerLibraryOpen);

    player.GoTo(ESceneType::Sequencer);
    TakeAway({"Guitar_Acoustic"});
    Save().SavePlayerLevel(2);
    // The acoustic guitar costs 200, so this is enough even if the player had nothing before.
    Save().AddPlayerCoins(200);
    Shelf().Open();
    Tap("Guitars Card");
    Tap("Instrument Card_Acoustic guitar");
    ExpectSoundAtEveryShape(player, "instruments_purchase");
    // While the offer is open nothing is selected yet. This also shows that the timpani chosen in
    // the concert haven't stayed behind as the selection.
    EXPECT_EQ(Shelf().SelectedInstrument(), "");
    Tap(Buy, 2);
    // Buying counts as choosing: the guitar is selected without a second tap on its card.
    EXPECT_EQ(Shelf().SelectedInstrument(), "Guitar_Acoustic");
    EXPECT_THAT(analytics.events, Contains(HasSubstr("SequencerAddInstrument")));
    Shelf().Close();  // as the composer does
    EXPECT_TRUE(player.CanTouch("Exit Button"));
}

TEST_F(InstrumentsTest, ASongWaitsUntilItsInstrumentsAreBought) {
    constexpr int Pack = 3;
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        player.RestartGame();
        player.GoToHub();
        // Level and coins are set high enough that only the missing instruments can hold the song
        // back.
        Save().SavePlayerLevel(10);
        Save().AddPlayerCoins(1000);
        // Takes away just what this song plays, so the pop-up's list follows from the catalogue
        // and not from names written here.
        TakeAway(SongDataManager::Instance()->GetSongInstruments(Pack));
        OpenIsland();
        Select(Pack);
        Tap("Puzzles Button", 1);
        ASSERT_TRUE(RequiredInstrumentPopUp::Instance()->IsOpen());
        ExpectSoundScreen(player, "instruments_required");
    }
    // Goes on from the last pass of the loop, whose pop-up is still open. Closing it must lead
    // back to the list of songs, from where the same way is taken again.
    Tap("Required Instrument Canvas/Pop-up/Window/Close Button", 1);
    ASSERT_TRUE(List().IsOpen());
    Select(Pack);
    Tap("Puzzles Button", 1);
    // A detour to the coin shop and back must leave the pop-up usable, because the cards below are
    // tapped right after it.
    Tap("Required Instrument Canvas/Pop-up/Window/Coin Counter", 1);
    Tap("Coin Shop Canvas/Coin Shop/Shelf/Back Button", 1);

    // The call is made once, before the first purchase, so buying inside the loop doesn't change
    // which instruments are visited. Each offer is first closed and then opened again, to show
    // that a refusal doesn't use up the card.
    for (const std::string& name : SongDataManager::Instance()->GetNotPurchasedInstruments(Pack)) {
        const std::string card = "Instrument Card_" + ShopItemUtils::GetInstrumentShopName(name);
        Tap(card, 1);
        Tap("Purchase Canvas/Pop-up/Window/Close Button", 1);
        Tap(card, 1);
        Tap(Buy, 2);
        EXPECT_TRUE(Save().IsInstrumentPurchased(name));
    }
    // No further tap is made: the last purchase itself lets the song begin.
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Concert);
}

TEST_F(InstrumentsTest, ManyMissingInstrumentsScrollAndAnOwnedPackBringsItsOwnButNoGift) {
    SongTemplateData song;
    std::vector<std::string> instruments{"Bass_Pop",     "Bass_Upright", "Guitar_Rock",
                                         "Misc_Marimba", "Drum_Djembe",  "Piano_Upright"};
    // The song is made by hand, as it needs more missing instruments than fit without scrolling on
    // one of the two shapes.
    for (const std::string& name : instruments) song.songTracksData.emplace_back(name, 1, 1);
    for (const auto [width, height] : {ScreenShapes[1], ScreenShapes[2]}) {
        player.SetScreen(width, height);
        player.RestartGame();
        player.GoToHub();
        TakeAway(instruments);
        RequiredInstrumentPopUp& required = *RequiredInstrumentPopUp::Instance();
        ASSERT_TRUE(required.ShowNewSong(song));
        player.Wait(0.6f);
        EXPECT_EQ(Cards().size(), 4u);
        // Only the shape that is 960 wide needs the scroll view. On the other the same cards have
        // to do without it.
        EXPECT_EQ(required.scrollView->Owner().IsActive(), width == 960);
        ExpectSoundAtEveryShape(player, "instruments_many");
    }
    // The pack is bought in each difficulty and mode that has an item. Items of closed lists are
    // inactive, hence the wider search.
    for (SongItem* song : Object::FindAll<SongItem>(EFind::AlsoInactive)) {
        if (song->SongId() == 3) Save().PurchaseSongPack(3, song->SongDifficulty(), song->SongMode());
    }
    // All three instruments checked below were taken away in the loop. The marimba belongs to the
    // bought pack and has to come back, while the other two must stay missing.
    Table().VerifyPurchasedInstruments();
    EXPECT_TRUE(Save().IsInstrumentPurchased("Misc_Marimba"));
    EXPECT_FALSE(Save().IsInstrumentPurchased("Drum_Djembe") || Save().IsInstrumentPurchased("Guitar_Rock"));
}

TEST_F(InstrumentsTest, TheTutorialEndsWithTheDrumKit) {
    player.SetScreen(960, 540);
    pupil.StartLevel({.pack = 1});
    bool isSeen = false;
    // Runs after each frame while the level is played. The exchange is reached only once the gift
    // is open and no longer fading, and it returns false just the first time, so one picture is
    // taken and isSeen stays true.
    pupil.afterFrame = [&] {
        const auto gift = GiftInstrumentPopUp::Instance();
        if (gift->IsOpen() && !gift->IsFading() && !std::exchange(isSeen, true)) player.Picture("instruments_tutorial_gift");
    };
    pupil.PlayLevel();
    EXPECT_TRUE(isSeen && SceneLauncher::IsHub());
    EXPECT_THAT(analytics.events, Contains("GiftInstrument 1 Drum_Pop"));
}

TEST_F(InstrumentsTest, AGiftIsShownAndKeptAndTheDownloadEndsByItself) {
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        player.RestartGame();
        player.GoToHub();
        GiftInstrumentPopUp& gift = *GiftInstrumentPopUp::Instance();
        Game().currentPuzzleInstrument = "Keytar_Pad";
        // The instrument is still owned here, so there is nothing to give and the call has to
        // refuse.
        EXPECT_FALSE(gift.GiveFreeInstrument("Keytar_Pad", false));
        TakeAway({"Keytar_Pad"});
        // Puzzle 1 comes first because it must leave nothing waiting. After puzzle 0 the gift
        // waits, and the check for 1 would no longer tell anything.
        for (const int puzzle : {1, 0}) {
            Game().currentPuzzleNumber = puzzle;
            gift.CheckPuzzleInstrument();
            EXPECT_EQ(gift.IsWaitingToShow(), puzzle == 0);
        }
        gift.ShowPopUp();
        // Ownership is checked before the Take Button is tapped: showing the gift is what gives
        // it.
        EXPECT_TRUE(Save().IsInstrumentPurchased("Keytar_Pad"));
        player.Wait(0.8f);
        ExpectSoundScreen(player, "instruments_gift");
        Tap("Take Button");
        EXPECT_FALSE(gift.IsShowing());

        DownloadInstrumentPopUp& download = *DownloadInstrumentPopUp::Instance();
        // An instrument that is there needs no download, so the pop-up refuses. The unknown name
        // makes it open, and it then has to close without a tap within the given time.
        EXPECT_FALSE(download.ShowPopUp({"Drum_Pop"}));
        ASSERT_TRUE(download.ShowPopUp({"Kazoo"}));
        player.Wait(0.45f);
        ExpectSoundScreen(player, "instruments_download");
        EXPECT_TRUE(player.WaitUntil([&] { return !download.IsShowing(); }, 3));
    }
}

// Sets level and ownership at each call, so it can be called again after a purchase. The coins are
// left alone, as OpenWith has set them before.
void OfferGuitar(Player& player) {
    SaveManager::Instance()->SavePlayerLevel(2);
    SaveManager::Instance()->SetInstrumentPurchased("Guitar_Acoustic", false);
    TapThrough(player, {"Shop Button", "Instruments Card", "Guitars Card", "Instrument Card_Acoustic guitar"});
}

// The price has to be the one the shop asks, since the tests reckon from it. With 200 they give
// 600 coins and expect 400 after one purchase.
INSTANTIATE_TEST_SUITE_P(Instruments, PurchaseTest,
                         testing::Values(PurchaseCase{
                             .name = "Guitar", .price = {EPriceType::Coins, 200}, .open = OfferGuitar, .isOwned = [] {
                                 return SaveManager::Instance()->IsInstrumentPurchased("Guitar_Acoustic");
                             }}));
}  // namespace
