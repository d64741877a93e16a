#pragma once

#include "game/economy/purchase/coming_from.h"
#include "game/economy/purchase/shop_pop_up.h"
#include "game/types/economy_types.h"

// Says how much is missing for a purchase. For coins it offers the coin shop, for diamonds it tells how they are earned.
class MissingCurrencyPopUp : public SingletonComponent<MissingCurrencyPopUp, ShopPopUp> {
public:
    Ref<Object> iconCurrencyCoins, iconCurrencyDiamonds, buttonBuy, textGameplayInfo;
    Ref<Text> textCurrencyValue;

    void SetComingFrom(EComingFrom from) { m_ComingFrom = from; }  // before each showing
    void ShowPopUp(EPriceType missingType, int missingValue);
    void OnShop();

protected:
    void OnClosed() override;

private:
    EComingFrom m_ComingFrom = EComingFrom::None;
    bool m_IsPurchaseAction = false;
};
