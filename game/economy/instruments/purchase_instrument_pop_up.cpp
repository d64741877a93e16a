/*
 * Offers one instrument through the shared purchase pop-up by handing it texts, a price and a set
 * of callbacks, and picks the way on once the player has decided. The callbacks capture the name
 * by value, since they may run long after the caller's string is gone. An open instrument shelf
 * decides the route: with it, a bought instrument is selected there; without it, control returns
 * to the song waiting in RequiredInstrumentPopUp.
 */
#include "game/economy/instruments/purchase_instrument_pop_up.h"

#include "engine/drawing/sprite.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/instruments/instrument_data_manager.h"
#include "game/economy/instruments/instrument_icons.h"
#include "game/economy/instruments/instrument_selection.h"
#include "game/economy/instruments/required_instrument_pop_up.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/economy/purchase/purchase_pop_up.h"

namespace {
void Grant(const std::string& name) {
    SaveManager::Instance()->SetInstrumentPurchased(name, true, true);
    // The ownership is saved first, so a refresh of the open shelf already finds the instrument
    // bought.
    if (IsAnyOpen<InstrumentSelection>()) InstrumentSelection::Instance()->RefreshInstrumentPrice();
}

void ReturnToSong() {
    if (IsAnyOpen<InstrumentSelection>()) return;  // a song may still wait for a purchase that was closed by force
    const auto required = RequiredInstrumentPopUp::Instance();
    // The flag is raised when the list gives way to a purchase. Without this check, an offer made
    // from elsewhere would bring back the last song the list had stored.
    if (required->IsWaitingToReturn()) required->ShowPreviousSong();
}

void GoOn(const std::string& name) {
    if (!IsAnyOpen<InstrumentSelection>()) return ReturnToSong();
    InstrumentSelection::Instance()->OnSelectInstrument(name);
}
}  // namespace

void PurchaseInstrumentPopUp::ShowPopUp(const std::string& name) {
    const InstrumentDataManager& table = *InstrumentDataManager::Instance();
    PurchasePopUp::Instance()->ShowPopUp({
        .title = ShopItemUtils::GetInstrumentShopName(name),
        .dress =
            [name](Object& stage) {
                Instantiate("shop/instrument_icon", {.parent = &stage})->Get<ItemSpriteInstrument>()->SetInstrument(name);
            },
        .backdrop = InstrumentShopIconManager::Instance()->WorldColorOf(name),
        .price = {table.GetShopPriceType(name), table.GetShopPriceValue(name)},
        .category = EPurchaseCategory::Instrument,
        .itemId = name,
        .isOwned = [name] { return SaveManager::Instance()->IsInstrumentPurchased(name); },
        .grant = [name] { Grant(name); },
        .onShown = [name] { AnalyticsManager::Instance()->SendPurchaseInstrumentOpenEvent(name); },
        .onCancel = [name] { AnalyticsManager::Instance()->SendPurchaseInstrumentCloseEvent(name); },
        .onBought = [name] { GoOn(name); },
        .onGivenUp = ReturnToSong,
    });
}
