/*
 * Tests buying coins, song packs and composer tracks, with the ways between the hub, the map, the
 * coin shop and the purchase pop-up. Three rows go to the shared PurchaseTest; the other tests set
 * the wallet with Own or through the save, tap along a path and check which window is open and
 * what was paid. The thread through them is the purchase that waits while coins are fetched: it
 * returns once they are enough, and is dropped if the player leaves without them or the shop is
 * closed by force.
 */
#include "engine/interface/text.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/economy/instruments/gift_instrument_pop_up.h"
#include "game/economy/purchase/missing_currency_pop_up.h"
#include "game/economy/purchase/offers.h"
#include "game/economy/shop/coin_shop_pop_up.h"
#include "game/library/packs/song_item.h"
#include "game/library/packs/song_pack_mode_pop_up.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/screen/library_screen.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/world/map/map_return_manager.h"
#include "tests/driver/map_test.h"
#include "tests/driver/screen_check.h"
#include "tests/economy/purchase_test.h"

namespace {
// OfferSongPack writes this price into the catalogue, so the tests don't depend on what the pack
// costs there.
constexpr int SoldPack = 2;
constexpr Price SoldPackPrice{EPriceType::Coins, 400};
constexpr const char* LeaveCoinShop = "Coin Shop/Shelf/Back Button";

// No screen sells packs: a call opens the offer.
void OfferSongPack(Player&) {
    std::vector<SongData>& packs = SongDataManager::Instance()->GetSongPacks();
    // Changes the catalogue's own entry through the reference, and has to come before the item is
    // made from the pack's facts. The pack must exist, as the result of the search isn't checked.
    std::ranges::find(packs, SoldPack, &SongData::songId)->priceValue = SoldPackPrice.value;
    SongItem& item = Object::Create("Sold Pack").AddComponent<SongItem>();
    item.Create(SongDataManager::Instance()->GetSongPackFacts(SoldPack), ESongDifficulty::Medium, ESongMode::Extreme);
    PurchasePopUp::Instance()->ShowPopUp(SongPackOffer(item));
}

bool IsSongPackOwned() {
    // Difficulty and mode have to match those in OfferSongPack, because ownership is asked for
    // each combination.
    return SaveManager::Instance()->IsSongPackPurchased(SoldPack, ESongDifficulty::Medium, ESongMode::Extreme);
}

// Tells whether the scene behind the windows takes input. It should be false as long as a shop
// lies over it.
bool IsWorldListening() { return GUIController::Instance()->IsEnabledInputController(); }
}  // namespace

// The rows run the tests written for PurchaseTest in the other file. The prefix sets them apart
// from the rows for instruments.
INSTANTIATE_TEST_SUITE_P(
    Coins, PurchaseTest,
    testing::Values(PurchaseCase{.name = "CoinPack",
                                 .price = {EPriceType::Diamonds, 10},
                                 .open =
                                     [](Player& player) {
                                         // This pack brings 500 coins. Own empties the coins
                                         // before the offer is opened, so a balance of exactly 500
                                         // means bought once; twice would give 1000.
                                         TapThrough(player, {"Hub HUD/Coin Counter", "Coin Card_2"});
                                     },
                                 .isOwned = [] { return Wallet::Balance(EPriceType::Coins) == 500; }},
                    PurchaseCase{.name = "SongPack", .price = SoldPackPrice, .open = OfferSongPack, .isOwned = IsSongPackOwned},
                    PurchaseCase{.name = "ComposerTracks",
                                 .price = {EPriceType::Diamonds, 60},
                                 .open = [](Player&) { ShowSequencerTracksOffer(); },
                                 .isOwned = [] { return SaveManager::Instance()->IsSequencerTracksUnlocked(); }}));

TEST_F(ShopTest, MissingCoinsLeadToTheCoinShopAndBackOnceTheyAreEnough) {
    player.GoToHub();
    // The 12 diamonds are just enough for both packs: 2 for 100 coins, then 10 for 500. Of the 600
    // coins 400 go for the song pack, which leaves the 200 checked at the end.
    Own({EPriceType::Diamonds, 12});
    OfferSongPack(player);
    player.Wait(0.6f);
    TapThrough(player, {"Buy Button", "Coin Shop Button", "Coin Card_0", "Buy Button"});
    // Stops in the middle of the celebration, when the counter must be on its way from 0 to 100
    // and show neither.
    player.Wait(1);
    const std::string counted = player.Find<Text>("Coin Shop/Shelf/Shop Counters/Shop Coins/Value").GetText();
    EXPECT_TRUE(counted != "0" && counted != "100") << counted;
    player.Picture("coin_shop_reward");
    player.Wait(3.5f);
    ASSERT_TRUE(CoinShopPopUp::Instance()->IsOpen());  // 100 are too few
    EXPECT_FALSE(IsWorldListening());

    TapThrough(player, {"Coin Card_2", "Buy Button"});
    // Now the coins are enough, and the waiting purchase comes back without a tap on Back. The
    // time limit leaves room for the celebration before it.
    ASSERT_TRUE(player.WaitUntil([] { return PurchasePopUp::Instance()->IsOpen(); }, 6));
    player.Wait(0.6f);
    Tap("Buy Button");
    player.Picture("purchase_bought");
    player.Wait(1);
    EXPECT_TRUE(IsSongPackOwned() && SongPackModePopUp::Instance()->IsOpen());
    EXPECT_EQ(player.Find<Text>("Hub HUD/Coin Counter/Value").GetText(), "200");
    EXPECT_EQ(Wallet::Balance(EPriceType::Diamonds), 0);
    EXPECT_THAT(analytics.events,
                testing::IsSupersetOf({"Button Hub OpenCoinShop", "CurrencyEarned CoinShop_CoinPack_500 Coins 500",
                                       "CurrencySpent CoinShop_CoinPack_500 Diamonds 10", "SongFirstTime 30002",
                                       "CurrencySpent Song_Twinkle, Twinkle, Little Star Coins 400"}));
}

// Adds nothing to MapTest and only gives the map's shop tests a suite name of their own.
class MapShopTest : public MapTest {};

TEST_F(MapShopTest, TheTablesGiftComesWithTheSongsLastLevel) {
    // Here the row names a song, so its condition counts, and the capital T in True must be
    // understood as well. The table is written before the game is started.
    player.WriteContent("tables/shop_instruments.txt", R"([{"name": "Keytar_Pad", "category": "Rare", "player_level": "1",
        "free_gift_song_id": "2", "free_gift_song_completed": "True"}])");
    StartEndOf(2, 6);
    // Taken away only after the start, which would otherwise hand the instrument out again.
    Save().SetInstrumentPurchased("Keytar_Pad", false);
    pupil.PlayLevel();
    EXPECT_TRUE(Save().IsInstrumentPurchased("Keytar_Pad")) << "before its card, so that a kill can't lose it";
    EXPECT_TRUE(GiftInstrumentPopUp::Instance()->IsWaitingToShow());
}

TEST_F(MapShopTest, ThePlusWaitsForTheResultsAndThenSellsCoins) {
    player.SetScreen(ScreenShapes[0].first, ScreenShapes[0].second);
    StartEndOf(2, 1);
    pupil.PlayLevel();
    ASSERT_TRUE(MapReturnManager::IsAtWork());
    // The handler is called directly, since a tap might not reach the button while the results are
    // being shown. It must do nothing as long as the return to the map is at work.
    player.Find<ButtonCoinShop>("Map HUD/Coin Counter").OnClick();  // as between two cards
    EXPECT_FALSE(CoinShopPopUp::Instance()->IsShowing());
    SeeResults();
    player.Picture("map_plus");

    Save().AddPlayerDiamonds(10);
    // Noted after the results, so the level's own reward is already included and the pack's 500 is
    // the only difference expected later.
    const int coins = Save().PlayerCoins();
    TapThrough(player, {"Map HUD/Coin Counter", "Coin Card_2", "Buy Button"});
    player.Wait(4.5f);
    // No purchase is waiting for these coins, so the shop stays open after the celebration and has
    // to be left by hand.
    EXPECT_FALSE(IsWorldListening());
    Tap(LeaveCoinShop);
    EXPECT_EQ(player.Find<Text>("Map HUD/Coin Counter/Value").GetText(), Join(coins + 500));
    EXPECT_EQ(player.Find<Text>("Map HUD/Diamond Counter/Value").GetText(), Join(Save().PlayerDiamonds()));
    EXPECT_TRUE(IsMapFree());
    // Entering a level proves that the map takes input again, beyond what its counters show.
    EnterFromMap(1);
}

TEST_F(ShopTest, LeavingTheCoinShopWithoutTheCoinsGivesThePurchaseUp) {
    player.GoToHub();
    Own({});
    OfferSongPack(player);
    player.Wait(0.6f);
    // Without diamonds even the smallest pack can't be bought, so the second Buy Button leads to a
    // second missing-currency window. Closing that and leaving the shop ends the whole chain.
    for (const char* button : {"Buy Button", "Coin Shop Button", "Coin Card_0", "Buy Button",
                               "Missing Currency Canvas/Pop-up/Window/Close Button", LeaveCoinShop}) {
        Tap(button);
    }
    // Hidden isn't enough: a purchase still waiting to return would come up again on a later visit
    // to the coin shop.
    EXPECT_FALSE(PurchasePopUp::Instance()->IsShowing() || PurchasePopUp::Instance()->IsWaitingToReturn());
    EXPECT_TRUE(SongSelectionPopUp::Instance()->IsOpen());

    TapThrough(player, {"Song Coins", LeaveCoinShop});  // the list's own way there and back
    EXPECT_TRUE(SongSelectionPopUp::Instance()->IsOpen());
}

TEST_F(ShopTest, AShopThatIsClosedByForceGivesTheHubBackAndForgetsItsPurchase) {
    player.GoToHub();
    Own({});
    Tap("Shop Button");
    OfferSongPack(player);
    player.Wait(0.6f);
    TapThrough(player, {"Buy Button", "Coin Shop Button"});
    // Closed from above while a purchase waits for coins, as it would be by a change of screen and
    // not by the player.
    CoinShopPopUp::Instance()->ForceClose();
    LibraryScreen::Instance()->ForceClose();
    player.Wait(0.3f);
    // Visits the coin shop once more from the hub. Had the old purchase been kept, leaving here
    // would bring the song list back, as it does in the test before.
    TapThrough(player, {"Hub HUD/Coin Counter", LeaveCoinShop});
    EXPECT_FALSE(SongSelectionPopUp::Instance()->IsShowing());
}

TEST_F(ShopTest, NoBadPriceIsCharged) {
    player.GoToHub();
    Own({EPriceType::Coins, 50});
    int grants = 0;
    // A plain comparison of balance and price would let -5 pass and turn 50 coins into 55. The
    // second price has no real currency, and its value of 0 must not make the thing free.
    for (const Price price : {Price{EPriceType::Coins, -5}, Price{EPriceType::MaxCount, 0}}) {
        PurchasePopUp::Instance()->ShowPopUp({.price = price, .grant = [&] { ++grants; }});
        player.Wait(0.6f);
        player.TapAt(player.PixelOf(BuyButton()));
        player.Wait(0.9f);
        // Both prices end in the missing-currency window, which has to be closed before the next
        // offer can be shown.
        Tap("Missing Currency Canvas/Pop-up/Window/Close Button");
    }
    EXPECT_EQ(grants, 0);
    EXPECT_EQ(Wallet::Balance(EPriceType::Coins), 50);
    EXPECT_TRUE(IsWorldListening());
}

TEST_F(ShopTest, ThePacksAreSortedAndBadRowsLeftOut) {
    // Only two rows are good. The icon index 77 doesn't cost the first its place, while a negative
    // price, an amount that isn't a number, a missing price and one beyond a 32-bit int each cost
    // the row its card. The good ones stand in falling order, so the expected result also proves
    // the sorting.
    player.WriteContent("tables/shop_coins.txt", R"([
        {"item_amount": "1000", "price_diamonds": "9", "icon_index": "77"}, {"item_amount": "100", "price_diamonds": "2"},
        {"item_amount": "500", "price_diamonds": "-5"}, {"item_amount": "many", "price_diamonds": "5"}, {"item_amount": "7"},
        {"item_amount": "8", "price_diamonds": "99999999999"}])");
    player.GoToHub();
    Tap("Hub HUD/Coin Counter");
    std::vector<std::string> amounts;
    for (CurrencyCoinsItem* card : Object::FindAll<CurrencyCoinsItem>()) amounts.push_back(card->textAmountCoins->GetText());
    EXPECT_THAT(amounts, testing::ElementsAre("100", "1000"));
}

TEST_F(ShopTest, EveryScreenIsSoundAndLeadsBackToTheHub) {
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        player.GoToHub();
        Own({});
        // The save outlives Quit at the end of each pass, so the mark shows only for the first
        // shape, before the shop has been visited.
        EXPECT_EQ(player.Find("Shop Button/New Mark").IsActive(), width == ScreenShapes[0].first);
        Tap("Shop Button");
        ExpectSoundScreen(player, "shop_main");
        Tap("Coins Card");
        ExpectSoundScreen(player, "coin_shop");
        Tap("Coin Card_4");
        ExpectSoundScreen(player, "purchase_coins");
        Tap("Buy Button");
        ExpectSoundScreen(player, "missing_diamonds");
        TapThrough(player, {"Missing Currency Canvas/Pop-up/Window/Close Button", LeaveCoinShop});
        // Leaving the coin shop uncovers the main shop and not the hub, so the world must still be
        // deaf. Only the next Back gives it its input again.
        EXPECT_FALSE(IsWorldListening());
        Tap("Shop/Shelf/Back Button");
        EXPECT_TRUE(IsWorldListening() && player.CanTouch("Shop Button"));

        ShowSequencerTracksOffer();
        player.Wait(0.6f);
        ExpectSoundScreen(player, "purchase_tracks");
        Tap("Purchase Canvas/Pop-up/Window/Close Button");
        OfferSongPack(player);
        player.Wait(0.6f);
        ExpectSoundScreen(player, "purchase_song");
        Tap("Buy Button");
        ExpectSoundScreen(player, "missing_coins");
        // Ends the pass with the missing-coins window still open. The next one starts the game
        // again and must find the hub free.
        player.Quit();
    }
}
