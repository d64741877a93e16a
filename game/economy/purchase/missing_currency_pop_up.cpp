/*
 * Tells the child how much of a currency is missing and decides what follows. ShowPopUp dresses
 * the pop-up for coins or diamonds, OnShop only notes the choice and closes, and OnClosed then
 * opens the coin shop or goes back. ReturnTo is the shared way back: the coin shop gets the same
 * origin and calls it when it closes in turn.
 */
#include "game/economy/purchase/missing_currency_pop_up.h"

#include "engine/interface/text.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/economy/purchase/purchase_pop_up.h"
#include "game/economy/shop/coin_shop_pop_up.h"
#include "game/library/packs/song_selection_pop_up.h"

COMPONENT(MissingCurrencyPopUp, ShopPopUp, iconCurrencyCoins, iconCurrencyDiamonds, buttonBuy, textGameplayInfo,
          textCurrencyValue, OnShop)

void ReturnTo(EComingFrom origin) {
    switch (origin) {
        case EComingFrom::None: return PurchasePopUp::Instance()->Return();
        case EComingFrom::CoinShop: return;
        case EComingFrom::SongSelection: return SongSelectionPopUp::ComeBack();
        case EComingFrom::LostHeartsPopUp: return LostHeartsPopUp::Instance()->ShowPopUp();
    }
}

void MissingCurrencyPopUp::ShowPopUp(EPriceType missingType, int missingValue) {
    const bool isCoins = missingType == EPriceType::Coins;
    m_IsPurchaseAction = false;
    iconCurrencyCoins->SetActive(isCoins);
    iconCurrencyDiamonds->SetActive(!isCoins);
    buttonBuy->SetActive(isCoins);
    textGameplayInfo->SetActive(!isCoins);
    textCurrencyValue->SetText(Join(missingValue));
    Open();
}

void MissingCurrencyPopUp::OnShop() {
    if (!IsOpen()) return;
    // Must be set before Close, since OnClosed reads it to choose the shop.
    m_IsPurchaseAction = true;
    Close();
}

void MissingCurrencyPopUp::OnClosed() {
    ShopPopUp::OnClosed();
    if (m_IsPurchaseAction) return CoinShopPopUp::Instance()->Open(m_ComingFrom);
    ReturnTo(m_ComingFrom);
}
