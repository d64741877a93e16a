#pragma once

#include <functional>

#include "game/economy/purchase/purchase_pop_up.h"
#include "tests/driver/game_test.h"

inline void TapThrough(Player& player, const std::vector<std::string>& buttons) {
    for (const std::string& button : buttons) {
        EXPECT_TRUE(player.Tap(button)) << button;
        player.Wait(0.6f);
    }
}

// One row of the table of purchases:  INSTANTIATE_TEST_SUITE_P(Hats, PurchaseTest, testing::Values(PurchaseCase{…}));
struct PurchaseCase {
    std::string name;
    Price price;
    std::function<void(Player&)> open;  // from the hub to the purchase pop-up, while the thing isn't owned; may be called again
    std::function<bool()> isOwned;
};

inline void PrintTo(const PurchaseCase& row, std::ostream* out) { *out << row.name; }

class ShopTest : public GameTest {
protected:
    static void Own(Price money);  // and nothing of the other currency
    Object& BuyButton() { return player.Find("Buy Button"); }
};

class PurchaseTest : public ShopTest, public testing::WithParamInterface<PurchaseCase> {
protected:
    void OpenWith(int money);
    void Open();
    int Balance() const { return Wallet::Balance(GetParam().price.type); }
};

inline void ShopTest::Own(Price money) {
    Save().RemovePlayerCoins(Save().PlayerCoins());
    Save().RemovePlayerDiamonds(Save().PlayerDiamonds());
    if (money.type == EPriceType::Coins) Save().AddPlayerCoins(money.value);
    if (money.type == EPriceType::Diamonds) Save().AddPlayerDiamonds(money.value);
    Wallet::RefreshCounters();
}

inline void PurchaseTest::OpenWith(int money) {
    player.GoToHub();
    Own({GetParam().price.type, money});
    Open();
}

inline void PurchaseTest::Open() {
    GetParam().open(player);
    player.Wait(0.6f);
    EXPECT_FALSE(GetParam().isOwned());
}
