#include "tests/economy/purchase_test.h"

#include "engine/interface/text.h"
#include "game/economy/purchase/missing_currency_pop_up.h"

TEST_P(PurchaseTest, WithPlentyTwoQuickTapsPayOnce) {
    const int price = GetParam().price.value;
    OpenWith(3 * price);
    const Vector2 pixel = player.PixelOf(BuyButton());
    player.TapAt(pixel);
    player.TapAt(pixel);
    for (int frame = 0; frame < 120; ++frame) {
        ASSERT_TRUE(GetParam().isOwned() && Balance() == 2 * price) << "frame " << frame << ", balance " << Balance();
        player.Frames();
    }
    EXPECT_FALSE(BuyButton().IsActiveInTree());
}

TEST_P(PurchaseTest, WithOneTooFewNothingIsTakenAndTheOneIsNamed) {
    OpenWith(GetParam().price.value - 1);
    Tap("Buy Button");
    ASSERT_TRUE(MissingCurrencyPopUp::Instance()->IsOpen());
    EXPECT_EQ(player.Find<Text>("Missing Value").GetText(), "1");
    EXPECT_EQ(player.Find("Coin Shop Button").IsActiveInTree(), GetParam().price.type == EPriceType::Coins);
    Tap("Missing Currency Canvas/Pop-up/Window/Close Button");
    EXPECT_FALSE(GetParam().isOwned());
    EXPECT_EQ(Balance(), GetParam().price.value - 1);
}

// The two frames that could part thing and money: the last before the tap ends, and that of the tap.
TEST_P(PurchaseTest, WithExactlyEnoughAKillLeavesTheThingOrTheMoney) {
    OpenWith(GetParam().price.value);
    player.Press(player.PixelOf(BuyButton()));
    player.StopEngine();
    player.GoToHub();
    EXPECT_EQ(Balance(), GetParam().price.value);

    Open();
    player.Press(player.PixelOf(BuyButton()));
    player.Lift();
    player.StopEngine();
    player.GoToHub();
    EXPECT_TRUE(GetParam().isOwned());
    EXPECT_EQ(Balance(), 0);
}
