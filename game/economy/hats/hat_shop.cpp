/*
 * Shows the hats as cards and sends a tap to the pop-up that fits the hat's state. Open builds the
 * cards from the table and Close destroys them, so they exist only while the page is open.
 * RefreshPriceIcons sets what a card shows; it runs when the card is filled, after a purchase and
 * every second, since a challenge can end while the shop is open.
 */
#include "game/economy/hats/hat_shop.h"

#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "game/core/save/save_manager.h"
#include "game/economy/hats/hat_pop_ups.h"
#include "game/library/screen/library_screen.h"
#include "game/ui/popups/blockers.h"
#include "game/ui/widgets/portrait_hat.h"

COMPONENT(HatItem, Component, bird, textName, textPrice, priceContainer, iconPriceCoins, iconPriceDiamonds, iconPriceCheck,
          parentHatChallenge, effectCardGlitter, OnClick)
COMPONENT(HatShop, Component, page, parentCards, scrollView, templateCard, OnButtonExit)

void HatItem::Init(const PlayerAccessoryHatData& hat) {
    m_Hat = hat;
    bird->TryOn(hat.hatType);
    textName->SetText(hat.name);
    textPrice->SetText(Join(hat.priceValue));
    iconPriceCoins->SetActive(hat.priceType == EPriceType::Coins);
    iconPriceDiamonds->SetActive(hat.priceType == EPriceType::Diamonds);
    RefreshPriceIcons();
}

bool HatItem::IsPurchased() const { return SaveManager::Instance()->IsAccessoryHatPurchased(HatType()); }

void HatItem::RefreshPriceIcons() {
    const bool isChallenge = AccessoryManager::Instance()->IsValidHatSongChallenge(HatType());
    parentHatChallenge->SetActive(isChallenge);
    iconPriceCheck->SetActive(IsPurchased());
    effectCardGlitter->SetActive(IsPurchased());
    // An open challenge hides the price: a hat for 100 coins shows it only after the deadline, and
    // no longer once it is owned.
    priceContainer->SetActive(!isChallenge && !IsPurchased() && m_Hat.priceType != EPriceType::MaxCount);
}

void HatItem::OnClick() {
    UiButtonBlocker::Instance()->OnBlockDoubleButtonTap();
    // The order matters: an owned hat goes to wearing, and an open challenge comes before the
    // sale. A hat with neither challenge nor price ignores the tap.
    if (IsPurchased()) {
        SelectAccessoryHatPopUp::Instance()->ShowPopUp(m_Hat);
    } else if (AccessoryManager::Instance()->IsValidHatSongChallenge(HatType())) {
        SongChallengeAccessoryHatPopUp::Instance()->ShowPopUp(m_Hat);
    } else if (m_Hat.priceType != EPriceType::MaxCount) {
        PurchaseAccessoryHatPopUp::ShowPopUp(m_Hat);
    }
}

void HatShop::Show(bool isShown) {
    // Opening twice would add a second set of cards.
    if (isShown == IsOpen()) return;
    if (isShown) return Open();
    Close();
}

void HatShop::OnButtonExit() { LibraryScreen::Instance()->OnButtonExit(); }

void HatShop::Open() {
    page->SetActive(true);
    // Cards follow the order of the enum, and a hat with several rows gets one card, from its
    // first row.
    for (const EPlayerAccessoryHat type : AccessoryManager::AllHats()) {
        const PlayerAccessoryHatData* hat = AccessoryManager::Instance()->GetHatData(type);
        if (!hat) continue;
        Object& card = Instantiate(*templateCard, {.parent = parentCards.Get()});
        card.SetName(Join(card.Name(), "_", Enum::Name(type)));
        m_HatItems.push_back(card.Get<HatItem>());
        m_HatItems.back()->Init(*hat);
    }
    scrollView->SetHorizontalPosition(0);
    FollowDeadlines();
}

void HatShop::Close() {
    // Ends FollowDeadlines before the cards it refreshes are destroyed.
    StopRoutines();
    // The list is emptied first, so it holds no card that is being destroyed.
    for (const Ref<HatItem>& card : std::exchange(m_HatItems, {})) card->Owner().Destroy();
    page->SetActive(false);
}

void HatShop::RefreshPrices() {
    for (const Ref<HatItem>& card : m_HatItems) card->RefreshPriceIcons();
}

Routine HatShop::FollowDeadlines() {
    // Has no end of its own; Close stops it. A card changes from challenge to price about a second
    // after the deadline at the latest.
    while (true) {
        co_await RealSeconds(1);
        RefreshPrices();
    }
}
