/*
 * Shows an instrument as owned, for sale or locked, and decides where a tap on it leads. The texts
 * are set once from the instruments' table, while the state is worked out afresh from the save and
 * the player's level on each refresh. A tap goes either to the open selection, which may choose
 * the instrument or come back to BuyItem, or straight to BuyItem. Category cards only pass their
 * category on to the selection.
 */
#include "game/economy/instruments/instrument_item.h"

#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/instruments/instrument_data_manager.h"
#include "game/economy/instruments/instrument_icons.h"
#include "game/economy/instruments/instrument_selection.h"
#include "game/economy/instruments/purchase_instrument_pop_up.h"
#include "game/economy/instruments/required_instrument_pop_up.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/ui/popups/blockers.h"

COMPONENT(InstrumentItem, Component, icon, textName, textPrice, textLevel, priceContainer, iconCoin, iconDiamond, iconCheck,
          levelBadge, glitterEffect, lockedTint, OnButtonClick)
COMPONENT(InstrumentCategoryItem, Component, category, OnClick)

namespace {
const InstrumentDataManager& Table() { return *InstrumentDataManager::Instance(); }

bool IsPracticeChoosing() { return PracticeModePopUp::Instance() && PracticeModePopUp::Instance()->IsWaitingToReturn(); }
}  // namespace

InstrumentItem& InstrumentItem::Create(const Template& card, Object& parent, const AssetBundleInstrumentItem& itemData) {
    Object& copy = Instantiate(card, {.parent = &parent});
    copy.SetName(Join(copy.Name(), "_", itemData.shopItemName));
    InstrumentItem& item = *copy.Get<InstrumentItem>();
    item.InitInstrumentItem(itemData);
    return item;
}

void InstrumentItem::InitInstrumentItem(const AssetBundleInstrumentItem& itemData) {
    // Set first, since the table lookups and the tests for owned and locked below all go by this
    // name.
    instrumentName = itemData.instrumentID;
    icon->SetInstrument(instrumentName);
    textName->SetText(itemData.shopItemName);
    textLevel->SetText(Join(Table().GetRequiredPlayerLevel(instrumentName)));
    textPrice->SetText(Join(Table().GetShopPriceValue(instrumentName)));
    iconCoin->SetActive(Table().GetShopPriceType(instrumentName) == EPriceType::Coins);
    iconDiamond->SetActive(Table().GetShopPriceType(instrumentName) == EPriceType::Diamonds);
    if (IsLocked()) icon->iconItem->color = lockedTint;
    RefreshPriceIcons();
}

// Exactly one of tick, level badge and price is on: owned gives the tick, and locked implies not
// owned, so the price is left for the rest. Call it after a purchase, or the card keeps its old
// state.
void InstrumentItem::RefreshPriceIcons() {
    iconCheck->SetActive(IsPurchased());
    levelBadge->SetActive(IsLocked());
    priceContainer->SetActive(!IsPurchased() && !IsLocked());
    if (IsPurchased()) glitterEffect->Play();
    Get<Button>()->SetOn(IsButtonEnabled());
}

bool InstrumentItem::IsPurchased() const { return SaveManager::Instance()->IsInstrumentPurchased(instrumentName); }

// What a child owns is never locked.
bool InstrumentItem::IsLocked() const {
    // Reaching the level is enough: with 5 required, a player at 4 finds it locked and one at 5
    // doesn't.
    return !IsPurchased() && SaveManager::Instance()->PlayerLevel() < Table().GetRequiredPlayerLevel(instrumentName);
}

bool InstrumentItem::IsButtonEnabled() const {
    const auto selection = InstrumentSelection::Instance();
    // An owned card has nothing left to buy, so it takes taps only where it can be chosen, for
    // practice or for a track. A locked one stays on.
    return !IsPurchased() || IsPracticeChoosing() || (selection && selection->IsChoosingForTrack());
}

void InstrumentItem::OnButtonClick() {
    UiButtonBlocker::Instance()->OnBlockDoubleButtonTap();
    // The pop-up for required instruments has precedence over an open selection: while it shows, a
    // tap on a card means buying, not choosing.
    if (IsAnyOpen<InstrumentSelection>() && !IsAnyShowing<RequiredInstrumentPopUp>()) {
        InstrumentSelection::Instance()->OnSelectInstrument(*Get<Button>());
    } else {
        BuyItem();
    }
}

void InstrumentItem::BuyItem() {
    // Owned instruments drop out before the access check, so nothing is sold twice from here.
    if (IsPurchased() || !InstrumentManager::Instance()->VerifyInstrumentItemAccess(*this, Get<Button>())) return;
    // The required-instruments pop-up handles the purchase itself, so no second pop-up opens over
    // it.
    if (IsAnyShowing<RequiredInstrumentPopUp>()) return RequiredInstrumentPopUp::Instance()->PurchaseInstrument(instrumentName);
    PurchaseInstrumentPopUp::ShowPopUp(instrumentName);
}

void InstrumentCategoryItem::OnClick() {
    UiButtonBlocker::Instance()->OnBlockDoubleButtonTap();
    InstrumentSelection::Instance()->OnCategory(category);
}
