#pragma once

#include <functional>

#include "game/economy/purchase/coming_from.h"
#include "game/economy/purchase/shop_pop_up.h"
#include "game/economy/shop/purchase_manager.h"

class CurrencyPanel;
class ScrollView;

// Swaps diamonds for coins. Opened for a purchase that was too dear, it leads back there as soon as the coins are enough.
class CoinShopPopUp : public SingletonComponent<CoinShopPopUp, ShopPopUp> {
public:
    Ref<ScrollView> scrollRectHorizontal;
    Ref<Object> parentContentHorizontal;
    Asset<Template> cardTemplate;
    Ref<CurrencyPanel> coinsPanel;

    void Open(EComingFrom comingFrom = EComingFrom::None);
    void OpenAndThen(std::function<void()> wayBack);  // for a caller that has made room for it
    void OnSelectToPurchase(const CoinItemData& pack);
    void OnFinalizePanelValues();  // a reward has been counted
    bool IsRequiredCurrency() const;

protected:
    void OnClosed() override;

private:
    void CreateItems();
    void ShowReward(int amountCoins);

    std::function<void()> m_WayBack;
    std::optional<int> m_RequiredCurrencyTotal;  // the coins at which the waiting purchase becomes possible
};

// The card of one pack.
class CurrencyCoinsItem : public Component {
public:
    Ref<Object> itemIcons;  // one child for each icon index
    Ref<Text> textAmountCoins, textPrice;

    void Init(const CoinItemData& pack);
    void OnBuy();

private:
    CoinItemData m_Pack;
};

// The plus of a coin counter, and whatever else opens the coin shop.
class ButtonCoinShop : public Component {
public:
    void OnClick();
};
