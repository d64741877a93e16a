/*
 * Runs a sale from showing an offer to what follows it. ShowPopUp stores the offer; OnPurchase and
 * OnExit move m_State on from Offering and lead to the closing, and OnClosed reads that state to
 * choose the next step. When the price can't be met, the missing-currency pop-up takes over.
 * PurchasePopUp then keeps its offer and waits for Return, while the plain frame lets the matter
 * end there.
 */
#include "game/economy/purchase/purchase_pop_up.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/sound/sound_manager.h"
#include "game/economy/purchase/missing_currency_pop_up.h"

COMPONENT(PurchaseFrame, ShopPopUp, purchaseActionDuration, textTitle, textCaption, textPrice, picture, stage, backdrop,
          backdropColor, backdropLight, buttonExit, buttonPurchase, iconPriceCoins, iconPriceDiamonds, iconCheckmark,
          clickCatcher, OnPurchase, OnClick)
COMPONENT(PurchasePopUp, PurchaseFrame)

namespace {
constexpr float BackdropLightShare = 0.6f;  // at its upper edge

// By value: it may show the next offer, which replaces the one that it belongs to.
void Call(std::function<void()> action) {
    if (action) action();
}
}  // namespace

void PurchaseFrame::ShowPopUp(Offer offer) {
    if (IsShowing()) return;
    // ShowPrevious passes m_Offer itself; the parameter is a copy, so it can be moved back in
    // here.
    m_Offer = std::move(offer);
    m_State = EState::Offering;
    Open();
    ShowOffer();
    ShowBought(false);
    Call(m_Offer.onShown);
}

void PurchaseFrame::ShowOffer() {
    textTitle->SetText(m_Offer.title);
    textCaption->SetText(m_Offer.caption);
    textCaption->Owner().Parent()->SetActive(!m_Offer.caption.empty());
    textPrice->SetText(Join(m_Offer.price.value));
    iconPriceCoins->SetActive(m_Offer.price.type == EPriceType::Coins);
    iconPriceDiamonds->SetActive(m_Offer.price.type == EPriceType::Diamonds);
    backdrop->bottom = m_Offer.backdrop.value_or(backdropColor);
    // The top edge lies 60% of the way to the light colour: a channel of 0.5 under a light of 1
    // gives 0.8.
    backdrop->top = Lerp(backdrop->bottom, backdropLight, BackdropLightShare);
    picture->SetSprite(m_Offer.picture);
    picture->Owner().SetActive(static_cast<bool>(m_Offer.picture));
    stage->DestroyChildren();
    if (m_Offer.dress) m_Offer.dress(*stage);
}

void PurchaseFrame::ShowBought(bool isBought) {
    buttonExit->SetActive(!isBought);
    buttonPurchase->SetActive(!isBought);
    iconCheckmark->SetActive(isBought);
    clickCatcher->SetActive(isBought);
}

void PurchaseFrame::OnPurchase() {
    // Only the first tap counts: m_State has left Offering by the second, so nothing is paid
    // twice.
    if (!IsOpen() || m_State != EState::Offering) return;
    // An owned thing skips both the price check and the payment, but still celebrates and runs
    // onBought.
    const bool isOwned = m_Offer.isOwned && m_Offer.isOwned();
    if (!isOwned && !CanAfford()) {
        m_State = EState::Missing;
        return Close();
    }
    m_State = EState::Bought;
    if (!isOwned) PayAndGrant();
    Celebrate();
}

void PurchaseFrame::PayAndGrant() {
    const Price price = m_Offer.price;
    Wallet::CountDown(price, purchaseActionDuration);
    Wallet::Pay(price);
    Call(m_Offer.grant);
    if (!m_Offer.category) return;
    AnalyticsManager::Instance()->SendResourceEventSink(price.type, price.value, *m_Offer.category, m_Offer.itemId);
}

Routine PurchaseFrame::Celebrate() {
    SoundManager::Instance()->PlaySoundPurchase();
    ShowBought(true);
    co_await RealSeconds(purchaseActionDuration);
    Close();
}

void PurchaseFrame::OnClick() {
    if (m_State == EState::Bought) Close();
}

void PurchaseFrame::OnExit() {
    if (!IsOpen() || m_State != EState::Offering) return;
    m_State = EState::Cancelled;
    Call(m_Offer.onCancel);
    Close();
}

void PurchaseFrame::OnClosed() {
    // The base class comes first: it sets the counters to the wallet's balance before a follow-up
    // can change them.
    ShopPopUp::OnClosed();
    if (m_State == EState::Missing) return OnMissingCurrency();
    Call(m_State == EState::Bought ? m_Offer.onBought : m_Offer.onGivenUp);
}

void PurchaseFrame::OnMissingCurrency() {
    MissingCurrencyPopUp::Instance()->SetComingFrom(EComingFrom::CoinShop);
    MissingCurrencyPopUp::Instance()->ShowPopUp(m_Offer.price.type, MissingCurrencyValue());
}

// ---- PurchasePopUp

void PurchasePopUp::OnMissingCurrency() {
    m_IsWaitingToReturn = true;
    MissingCurrencyPopUp::Instance()->SetComingFrom(EComingFrom::None);
    MissingCurrencyPopUp::Instance()->ShowPopUp(CurrentOffer().price.type, MissingCurrencyValue());
}

void PurchasePopUp::Return() {
    // The coin shop also ends here when opened without a purchase in wait; the flag is then false
    // and nothing happens. Clearing it makes one detour return once.
    if (!std::exchange(m_IsWaitingToReturn, false)) return;
    if (CanAfford()) return ShowPrevious();
    Call(CurrentOffer().onGivenUp);
}
