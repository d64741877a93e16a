#pragma once

#include "engine/objects/component.h"

// One pack of the coin shop.
struct CoinItemData {
    int itemAmount = 0, priceDiamonds = 0, iconIndex = 0;
};

// Reads the table of coin packs at the start.
class PurchaseManager : public SingletonComponent<PurchaseManager> {
public:
    std::string streamingAssetFolder, streamingAssetShopCoins;

    void LoadServerData() { m_Loading = OnLoadServerData(); }
    bool IsLoadingServerData() const { return m_Loading.IsRunning(); }
    void ReadCoinItemData(std::string_view json);  // leaves out rows without a positive amount and price
    const std::vector<CoinItemData>& CoinItems() const { return m_CoinItemData; }  // the smallest first

private:
    Routine OnLoadServerData();

    std::vector<CoinItemData> m_CoinItemData;
    RoutineHandle m_Loading;
};
