// Where the InstrumentManager meets the shop.

#include "game/backend/connection/lost_server_connection_pop_up.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/economy/instruments/instrument_item.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/progression/trophies/trophy_road_manager.h"

namespace {
// True where the player didn't own it yet.
bool Receive(const std::string& instrumentName) {
    SaveManager& save = *SaveManager::Instance();
    // Read before the save is written, because afterwards the instrument counts as purchased and
    // the answer would be false.
    const bool isNew = !save.IsInstrumentPurchased(instrumentName);
    if (isNew) save.SetInstrumentPurchased(instrumentName, true);
    // Told also of an instrument that was owned before, while the save is written just for a new
    // one.
    TrophyRoadManager::Instance()->SetInstrumentAcquired(instrumentName);
    return isNew;
}
}  // namespace

bool InstrumentManager::ReceiveAllInstruments() {
    bool isAnyNew = false;
    for (const EInstrumentCategory category : Enum::Values<EInstrumentCategory>()) {
        if (category == EInstrumentCategory::Special) continue;
        // The |= runs Receive even when the flag is already true. A short-circuiting || would stop
        // granting after the first new instrument.
        for (const auto& item : ShopItemUtils::GetShopItems(category)) isAnyNew |= Receive(item.instrumentID);
    }
    return isAnyNew;
}

// An available instrument or a valid connection gives access without a pop-up. Otherwise the
// answer is false and the pop-up depends on the cause: not online at all, or online without a
// valid connection. If that pop-up has no instance, access is still refused.
bool InstrumentManager::VerifyInstrumentItemAccess(InstrumentItem& instrumentItem, Button* itemButton) {
    const ServerManager& server = *ServerManager::Instance();
    if (IsAvailable(instrumentItem.InstrumentName()) || server.IsValidConnection()) return true;
    if (!server.IsOnlineConnection()) {
        if (const auto popUp = LostWifiPopUp::Instance()) popUp->Show(nullptr, false);
    } else if (const auto popUp = LostServerConnectionPopUp::Instance()) {
        popUp->ShowPopUp();
        popUp->SetInstrumentItem(&instrumentItem);
        popUp->SetItemButton(itemButton);
    }
    return false;
}
