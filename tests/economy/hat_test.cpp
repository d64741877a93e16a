/*
 * Tests the hats of the shop: buying and wearing them, reading their table from the backend, and
 * winning one through a song's challenge. HatCase plugs two hats into the shared PurchaseTest,
 * while HatTest taps its way through the hub, the shop and the map. Challenge tests that need a
 * fixed date or song load a table with the Crown alone. A worn hat is checked in the save and on
 * the birds themselves, where HatOn looks for the hat object that is switched on.
 */
#include <gmock/gmock.h>

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/backend/server_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/hats/hat_pop_ups.h"
#include "game/economy/purchase/missing_currency_pop_up.h"
#include "game/economy/purchase/purchase_pop_up.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/ui/widgets/player_accessories.h"
#include "game/world/map/map_character_solo.h"
#include "tests/driver/analytics_recorder.h"
#include "tests/driver/map_test.h"
#include "tests/driver/screen_check.h"
#include "tests/economy/purchase_test.h"

namespace {
using enum EPlayerAccessoryHat;

// Tells the shared purchase tests how to reach the hat's pop-up and how to see that it is owned.
// The lambdas run after this function has returned, so they hold the card's name and the hat by
// value.
PurchaseCase HatCase(EPlayerAccessoryHat hat, Price price) {
    return {.name = std::string(Enum::Name(hat)),
            .price = price,
            .open =
                [card = Join("Hat Card_", Enum::Name(hat))](Player& player) {
                    TapThrough(player, {"Shop Button", "Hats Card", card});
                },
            .isOwned = [hat] { return SaveManager::Instance()->IsAccessoryHatPurchased(hat); }};
}

INSTANTIATE_TEST_SUITE_P(Hats, PurchaseTest,
                         testing::Values(HatCase(Reggae, {EPriceType::Coins, 400}), HatCase(Wizard, {EPriceType::Diamonds, 40})));

// The deadline is the first moment of the 24th in local time, so the 23rd is the last day on which
// the hat can be won.
constexpr std::string_view CrownUntilChristmasEve = R"([{"Name": "Crown", "ID": "Crown", "Coin_Price": "300", "Song_ID": "2",
    "Song_Challenge_Deadline_Year": "2030", "Song_Challenge_Deadline_Month": "12", "Song_Challenge_Deadline_Day": "24"}])";

class HatTest : public MapTest {
protected:
    static AccessoryManager& Hats() { return *AccessoryManager::Instance(); }
    void OpenHats() { TapThrough(player, {"Shop Button", "Hats Card"}); }
    bool Shows(std::string_view name) const { return player.Find(name).IsActiveInTree(); }

    // Reads what is seen on the bird, not what is saved. The bird must have a PlayerAccessories in
    // its tree; without a visible hat the result is Invalid.
    static EPlayerAccessoryHat HatOn(const Object& bird) {
        for (const PlayerAccessoryHat& hat : bird.GetInChildren<PlayerAccessories>()->HatAccessories()) {
            if (hat.itemObject->IsActive()) return hat.itemType;
        }
        return Invalid;
    }

    // Its challenge is the only one, and the hub's button has seen that.
    void GoToHubWithCrown() {
        player.GoToHub();
        // A failed ASSERT leaves just this helper, and the test that called it runs on.
        ASSERT_TRUE(Hats().ReadTable(CrownUntilChristmasEve));
        player.Wait(1.1f);
    }
};

TEST_F(HatTest, BadRowsOfTheBackendLeaveTheSoundOnesAndNeverAWrongPrice) {
    player.GoToHub();
    const auto load = [&](std::string_view hats) {
        // The combined text is cut at each "|": an empty list comes first, the hats second.
        ASSERT_TRUE(ServerManager::Instance()->ReadCombinedData(Join(R"([]|)", hats), "|"));
        Hats().LoadData();
        ASSERT_TRUE(player.WaitUntil([] { return !Hats().IsLoading(); }));
    };
    // Crown's diamond price of 0 counts as none, so it costs 300 coins, and the second Crown row
    // can't lower that to 1. Pirate has both prices, and the diamonds win. Viking's blank price
    // gives no currency at all, so its card must not open a purchase. Neither Pirate, with song
    // 999, nor Viking, whose deadline has only a year, yields a challenge.
    load(R"([{"ID": "Crown", "Coin_Price": "300", "Diamond_Price": "0"}, {"ID": "Crown", "Coin_Price": "1"},
             {"ID": "Pirate", "Coin_Price": "300", "Diamond_Price": "5", "Song_ID": "999", "Song_Challenge_Deadline_Year": "2999",
              "Song_Challenge_Deadline_Month": "1", "Song_Challenge_Deadline_Day": "1"},
             {"ID": "Viking", "Coin_Price": " ", "Song_ID": "2", "Song_Challenge_Deadline_Year": "2999"},
             {"ID": "Wizard", "Coin_Price": "-5"}, {"ID": "Reggae", "Diamond_Price": "99999999999"},
             {"ID": "Pharaoh", "Coin_Price": "cheap"}, {"ID": "Bowler", "Coin_Price": "5"}, {"ID": "Invalid"}, {}])");
    const auto price = [](EPlayerAccessoryHat hat) {
        return std::pair(Hats().GetHatData(hat)->priceType, Hats().GetHatData(hat)->priceValue);
    };
    ASSERT_EQ(Hats().DataArray_Hats().size(), 4);
    EXPECT_EQ(price(Crown), std::pair(EPriceType::Coins, 300));
    EXPECT_EQ(price(Pirate), std::pair(EPriceType::Diamonds, 5));
    EXPECT_EQ(price(Viking), std::pair(EPriceType::MaxCount, 0));
    EXPECT_EQ(Hats().GetNextValidHatSongChallenge(), Invalid);
    OpenHats();
    Tap("Hat Card_Viking");
    EXPECT_FALSE(IsAnyShowing<PurchasePopUp>());

    load("[{ no table");
    // Text that can't be parsed neither keeps the four rows from before nor empties the shop.
    // MaxCount is the hats' value here, through the using enum above; the one for prices needs its
    // EPriceType.
    EXPECT_EQ(Hats().DataArray_Hats().size(), static_cast<size_t>(MaxCount) - 1);
}

TEST_F(HatTest, ABoughtHatIsWornAndCanBeTakenOffAndPutOn) {
    for (const auto [width, height] : ScreenShapes) {
        player.StopEngine();
        player.SetScreen(width, height);
        player.GoToHub();
        // Each screen shape buys the hat anew, so a purchase from an earlier round has to be
        // undone first.
        Save().SetAccessoryHatPurchased(Christmas, false);
        Save().AddPlayerCoins(700);
        AnalyticsRecorder analytics;
        OpenHats();
        Tap("Hat Card_Christmas");
        ExpectSoundScreen(player, "hat_purchase");
        Tap("Buy Button");
        player.Wait(1.2f);
        EXPECT_EQ(Save().PlayerHatType(), Christmas);
        EXPECT_TRUE(Shows("Hat Card_Christmas/Top/Foot/Tick"));
        ExpectSoundScreen(player, "hat_shop");

        // The same card now leads to the selection instead of the purchase, as the hat is owned.
        Tap("Hat Card_Christmas");
        ExpectSoundScreen(player, "hat_selection");
        Tap("Take Off Button");
        EXPECT_EQ(Save().PlayerHatType(), Invalid);
        Tap("Hat Card_Christmas");
        Tap("Put On Button");
        EXPECT_EQ(Save().PlayerHatType(), Christmas);
        EXPECT_THAT(analytics.events,
                    testing::IsSupersetOf({"PurchaseHat_Open Christmas", "UnequipHat Christmas", "EquipHat Christmas"}));
        // Leaving the pop-up by buying must not be reported as closing it.
        EXPECT_THAT(analytics.events, testing::Not(testing::Contains("PurchaseHat_Close Christmas")));
        Tap("Hat Page/Back Button");
        EXPECT_TRUE(player.CanTouch("Hats Card"));
    }
}

TEST_F(HatTest, EveryBirdWearsTheBoughtHat) {
    player.SetScreen(960, 540);
    player.GoToHub();
    PictureStrip strip(player, "hat_everywhere");
    Save().AddPlayerCoins(700);
    OpenHats();
    Tap("Hat Card_Christmas");
    Tap("Buy Button");
    player.Wait(1.2f);
    Tap("Hat Page/Back Button");
    Tap("Back Button");
    // The hat was bought once, in the shop; from here on each scene has to put it on its own bird.
    EXPECT_EQ(HatOn(player.Find("Corner Bird")), Christmas);
    strip.Add();
    OpenMap(2);
    EXPECT_EQ(HatOn(Object::FindAll<MapCharacterSolo>().at(0)->Owner()), Christmas);
    strip.Add();
    EnterFromMap(1);
    player.Wait(2);
    EXPECT_EQ(HatOn(BirdieController::Instance()->Owner()), Christmas);
    strip.Add();
    player.GoTo(ESceneType::Concert);
    EXPECT_EQ(HatOn(player.Find("Bird")), Christmas);
    strip.Add();
}

TEST_F(HatTest, OnASadBirdTheHatDroops) {
    player.GoToHub();
    // The hat is put on directly in the save, as only the picture matters here: the sad bird has a
    // sprite of its own for it.
    Save().SavePlayerAccessoryHat(Christmas);
    MissingCurrencyPopUp::Instance()->ShowPopUp(EPriceType::Coins, 5);
    player.Wait(1);
    const auto& hat = player.Find<Image>("Missing Currency Canvas/Pop-up/Window/Sad Bird/Pose/Hat");
    EXPECT_EQ(hat.GetSprite()->name, "bird/hat_christmas_sad");
}

TEST_F(HatTest, TheLastDayOfAChallengeEndsAtLocalMidnight) {
    player.SetZone("Europe/Helsinki");
    GoToHubWithCrown();
    // Helsinki is two hours ahead of UTC in winter, so this is 22:58:10 on the 22nd. About a
    // second later, 1 day, 1 hour and 1 minute remain until the 24th begins, with the seconds left
    // out.
    player.SetClock(*DateTime::From(2030, 12, 22, 20, 58, 10));
    player.Wait(1.1f);
    EXPECT_EQ(player.Find<Text>("Time Left/Value").GetText(), "1d\n1h : 1m");

    // 23:59:55 in Helsinki, five seconds before the end. The card still shows the challenge, and
    // the wait of 5 seconds below carries the open pop-up over midnight.
    player.SetClock(*DateTime::From(2030, 12, 23, 21, 59, 55));
    OpenHats();
    EXPECT_TRUE(Shows("Hat Card_Crown/Top/Foot/Challenge"));
    EXPECT_FALSE(Shows("Hat Card_Crown/Top/Foot/Price"));
    Tap("Hat Card_Crown");
    player.Wait(5);
    Tap("To Song Button");  // which wins no hat any more
    player.Wait(1);
    EXPECT_TRUE(Shows("Hat Card_Crown/Top/Foot/Price"));
    EXPECT_FALSE(player.Find("Hat Challenge").IsActive());
    EXPECT_EQ(Hats().GetValidHatSongChallenge(2), Invalid);
}

TEST_F(HatTest, AChallengeLeadsToItsSongFromTheHubAndFromTheShop) {
    for (const auto [width, height] : ScreenShapes) {
        player.StopEngine();
        player.SetScreen(width, height);
        player.GoToHub();
        player.Wait(0.5f);
        // Takes whichever challenge the game offers next, so there must be one. It is a copy,
        // since its song is compared only after the screen has changed.
        const PlayerAccessoryHatData hat = *Hats().GetHatData(Hats().GetNextValidHatSongChallenge());
        if (width == 960) {
            player.Picture("hat_hub");
            OpenHats();
            Tap(Join("Hat Card_", Enum::Name(hat.hatType)));
        } else {
            Tap("Hat Challenge Button");
        }
        ExpectSoundScreen(player, "hat_challenge");
        player.Tap("To Song Button");
        EXPECT_TRUE(IsMapScene(WaitForNextScreen()));
        EXPECT_EQ(Game().currentSongPackID, hat.songId);
    }
}

TEST_F(HatTest, TheSongsLastLevelWinsItsHat) {
    player.SetScreen(960, 540);
    GoToHubWithCrown();
    const int levels = SongDataManager::Instance()->GetSongPackLevelCount(2);
    // Round brackets matter: they make levels - 1 entries of 3, so just the last level is open.
    // The check that follows must therefore give no hat yet.
    OpenMap(2, std::vector<int>(levels - 1, 3));
    GiftHatPopUp::Instance()->CheckSongCompleteHat();
    EXPECT_FALSE(Save().IsAccessoryHatPurchased(Crown));
    const int puzzles = std::ssize(SongDataManager::Instance()->GetSongLevelPuzzles(2, levels));
    // Puzzles count from 0, so puzzles - 1 is the last one: of 5 puzzles, the pupil plays only the
    // one at index 4.
    pupil.EnterLevel({.pack = 2, .level = levels, .firstPuzzle = puzzles - 1});
    pupil.PlayLevel();
    TapOnward();
    TapOnward();
    ASSERT_TRUE(pupil.WaitUntil(IsAnyOpen<GiftHatPopUp>, 10));
    player.Wait(0.7f);
    EXPECT_TRUE(Save().IsAccessoryHatPurchased(Crown));
    EXPECT_EQ(Save().PlayerHatType(), Crown);
    ExpectSoundAtEveryShape(player, "hat_gift", {"Coin Counter"});  // it covers half of that
    Tap("Thanks Button");
    SeeResults();
    EXPECT_EQ(HatOn(Object::FindAll<MapCharacterSolo>().at(0)->Owner()), Crown);
}
}  // namespace
