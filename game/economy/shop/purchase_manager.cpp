/*
 * Loads the coin packs that the coin shop offers. The loading step starts the request and reports
 * busy until the routine ends; the answer is then parsed, filtered and sorted into m_CoinItemData.
 */
#include "game/economy/shop/purchase_manager.h"

#include <algorithm>

#include "engine/data/http.h"
#include "engine/data/numbers.h"
#include "game/core/startup/loading_step.h"

struct CoinPackRow {
    std::string item_amount, price_diamonds, icon_index;
};

RECORD(CoinPackRow, item_amount, price_diamonds, icon_index)
COMPONENT(PurchaseManager, Component, streamingAssetFolder, streamingAssetShopCoins)

namespace {
const LoadingStepRow loadCoinPacks({.state = ELoadingState::PurchaseManagerLoad,
                                    .start = [] { PurchaseManager::Instance()->LoadServerData(); },
                                    .isBusy = [] { return PurchaseManager::Instance()->IsLoadingServerData(); }});
}  // namespace

Routine PurchaseManager::OnLoadServerData() {
    const HttpCall call = Http::Get(Join("content:", streamingAssetFolder, "/", streamingAssetShopCoins, ".txt"));
    co_await Finished(call);
    // A failed request leaves the list as it was, and the routine ends all the same.
    if (call.Answer().IsSuccess()) ReadCoinItemData(call.Answer().body);
}

void PurchaseManager::ReadCoinItemData(std::string_view json) {
    // Cleared first, so an unreadable table leaves no packs, not old ones.
    m_CoinItemData.clear();
    const auto rows = FromJson<std::vector<CoinPackRow>>(json, "coin packs");
    if (!rows) return;
    for (const CoinPackRow& row : *rows) {
        // Text that is no number becomes 0, which drops the row for an amount or a price, while a
        // bad icon index just falls back to 0.
        const CoinItemData pack{.itemAmount = Numbers::ParseInt(row.item_amount).value_or(0),
                                .priceDiamonds = Numbers::ParseInt(row.price_diamonds).value_or(0),
                                .iconIndex = Numbers::ParseInt(row.icon_index).value_or(0)};
        if (pack.itemAmount > 0 && pack.priceDiamonds > 0) m_CoinItemData.push_back(pack);
    }
    std::ranges::stable_sort(m_CoinItemData, {}, &CoinItemData::itemAmount);
}
