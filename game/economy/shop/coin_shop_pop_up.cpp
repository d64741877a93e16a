/*
 * Shows the coin packs, sells them for diamonds and finds the way back to whatever sent the child
 * here. Open works out how many coins are needed and hands the way back to OpenAndThen, which
 * fills the shop. A card's tap leads through OnSelectToPurchase to a purchase frame above the
 * shop, then to the reward. Once the reward is counted, OnFinalizePanelValues closes the shop if
 * the coins are enough, and OnClosed runs the way back.
 */
#include "game/economy/shop/coin_shop_pop_up.h"

#include "engine/data/content.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "engine/objects/template.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/core/util/presence.h"
#include "game/economy/currency_panel.h"
#include "game/economy/currency_reward.h"
#include "game/economy/instruments/instrument_selection.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/economy/purchase/purchase_pop_up.h"
#include "game/library/screen/library_screen.h"
#include "game/world/map/map_return_manager.h"

// A frame of its own, over the coin shop: the other one may be keeping the offer that sent the child here.
class PurchaseCoinsPopUp : public SingletonComponent<PurchaseCoinsPopUp, PurchaseFrame> {};

// It keeps the plain frame's OnMissingCurrency, whose origin CoinShop makes ReturnTo do nothing:
// the shop below is still open.
COMPONENT(PurchaseCoinsPopUp, PurchaseFrame)
COMPONENT(CoinShopPopUp, ShopPopUp, scrollRectHorizontal, parentContentHorizontal, cardTemplate, coinsPanel)
COMPONENT(CurrencyCoinsItem, Component, itemIcons, textAmountCoins, textPrice, OnBuy)
COMPONENT(ButtonCoinShop, Component, OnClick)

namespace {
void ShowHeap(Object& heaps, int iconIndex) {
    // An index without a child hides every heap.
    for (int index = 0; index < std::ssize(heaps.Children()); ++index) heaps.Children()[index]->SetActive(index == iconIndex);
}

void DressWithHeap(Object& stage, const CoinItemData& pack) {
    Object& picture = *Instantiate("shop/coin_offer", {.parent = &stage});
    ShowHeap(*picture.Child("Heaps"), pack.iconIndex);
    picture.Child("Amount")->Get<Text>()->SetText(Join("+", pack.itemAmount));
}

std::optional<int> RequiredCoins(EComingFrom comingFrom) {
    if (comingFrom == EComingFrom::LostHeartsPopUp) {
        // The total is fixed at the opening: with 40 coins and 60 missing it is 100, whatever is
        // bought meanwhile.
        return Wallet::Balance(EPriceType::Coins) + LostHeartsPopUp::Instance()->MissingCurrencyValue();
    }
    const PurchasePopUp& purchase = *PurchasePopUp::Instance();
    if (comingFrom == EComingFrom::None && purchase.IsWaitingToReturn()) return purchase.CurrentOffer().price.value;
    // No target, so the shop stays open until the child closes it.
    return {};
}

std::optional<EPopUpType> PageBeneath() {
    if (IsAnyOpen<LibraryScreen>()) return LibraryScreen::Instance()->CurrentEventScreen();
    if (IsAnyOpen<InstrumentSelection>()) return InstrumentSelection::Instance()->CurrentEventScreen();
    return {};
}

void ReportOpening() {
    AnalyticsManager& analytics = *AnalyticsManager::Instance();
    const std::optional<EPopUpType> page = PageBeneath();
    if (!page) return analytics.SendButtonEvent(EButtonType::OpenCoinShop);
    analytics.SendButtonEvent(*page, EButtonType::OpenCoinShop);
}
}  // namespace

void CoinShopPopUp::Open(EComingFrom comingFrom) {
    if (IsShowing()) return;
    OpenAndThen([comingFrom] { ReturnTo(comingFrom); });
    // Must follow OpenAndThen, which clears the total.
    m_RequiredCurrencyTotal = RequiredCoins(comingFrom);
}

void CoinShopPopUp::OpenAndThen(std::function<void()> wayBack) {
    if (IsShowing()) return;
    ReportOpening();
    m_WayBack = std::move(wayBack);
    m_RequiredCurrencyTotal.reset();
    ShopPopUp::Open();
    CreateItems();
    scrollRectHorizontal->SetHorizontalPosition(0);
}

void CoinShopPopUp::CreateItems() {
    parentContentHorizontal->DestroyChildren();
    int position = 0;
    for (const CoinItemData& pack : PurchaseManager::Instance()->CoinItems()) {
        Object& card = Instantiate(*cardTemplate, {.parent = parentContentHorizontal});
        card.SetName(Join(card.Name(), "_", position++));
        card.Get<CurrencyCoinsItem>()->Init(pack);
    }
}

void CoinShopPopUp::OnSelectToPurchase(const CoinItemData& pack) {
    if (!IsOpen() || IsFading()) return;
    // A pack of 500 is reported as CoinPack_500, both for the diamonds spent and for the coins
    // earned.
    const std::string itemId = Join("CoinPack_", pack.itemAmount);
    const auto grant = [amount = pack.itemAmount, itemId] {
        Wallet::Earn({EPriceType::Coins, amount}, EPurchaseCategory::CoinShop, itemId);
    };
    PurchaseCoinsPopUp::Instance()->ShowPopUp({.title = Content::Text("economy/PurchaseCoinsPopUp/Title"),
                                               .dress = [pack](Object& stage) { DressWithHeap(stage, pack); },
                                               .price = {EPriceType::Diamonds, pack.priceDiamonds},
                                               .category = EPurchaseCategory::CoinShop,
                                               .itemId = itemId,
                                               .grant = grant,
                                               .onBought = [this, pack] { ShowReward(pack.itemAmount); }});
}

void CoinShopPopUp::ShowReward(int amountCoins) {
    CurrencyReward& reward = *CurrencyReward::Instance();
    // The grant has already paid in the coins, and the closing frame has refreshed the counters.
    // With 40 coins and a pack of 100 the panel reads 140, so it is taken back to 40 for the
    // reward to count up.
    coinsPanel->Decrease(amountCoins);
    reward.SetCurrencyPanels({coinsPanel}, {});
    reward.ShowRewardCoins(amountCoins);
}

void CoinShopPopUp::OnFinalizePanelValues() {
    Wallet::RefreshCounters();
    // Closing here is what leads back to the waiting purchase; without a target the shop stays
    // open for more.
    if (IsRequiredCurrency()) Close();
}

bool CoinShopPopUp::IsRequiredCurrency() const {
    return m_RequiredCurrencyTotal && Wallet::Balance(EPriceType::Coins) >= *m_RequiredCurrencyTotal;
}

void CoinShopPopUp::OnClosed() {
    ShopPopUp::OnClosed();
    // Emptied before the call, so that a way back that opens the shop again can store a new one
    // without losing it.
    if (const auto wayBack = std::exchange(m_WayBack, {})) wayBack();
    if (const auto queue = MapReturnManager::Instance()) queue->OnClosePopUp();
}

// ---- Cards and buttons

void CurrencyCoinsItem::Init(const CoinItemData& pack) {
    // Kept as a value, so the card doesn't depend on the manager's list.
    m_Pack = pack;
    ShowHeap(*itemIcons, pack.iconIndex);
    textAmountCoins->SetText(Join(pack.itemAmount));
    textPrice->SetText(Join(pack.priceDiamonds));
}

void CurrencyCoinsItem::OnBuy() { CoinShopPopUp::Instance()->OnSelectToPurchase(m_Pack); }

void ButtonCoinShop::OnClick() {
    // A map's counter stays above its results, which the shop must not interrupt.
    if (IsAnyShowing<ParentAgeGate>() || MapReturnManager::IsAtWork()) return;
    CoinShopPopUp::Instance()->Open();
}
