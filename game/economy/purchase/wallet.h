#pragma once

#include <string_view>

#include "game/types/economy_types.h"

struct Price {
    EPriceType type = EPriceType::MaxCount;
    int value = 0;
};

// The player's coins and diamonds, by the type of a price.
namespace Wallet {
int Balance(EPriceType type);
bool IsValid(Price price);    // it names a currency, and isn't negative
bool CanAfford(Price price);  // never an invalid one
int Missing(Price price);     // 0 or more
void Pay(Price price);
void Add(Price reward);
// Adds it, and tells the analytics where it came from. Without an item it is the currency's own, like "CoinReward".
void Earn(Price reward, EPurchaseCategory source, std::string_view itemId = {});

// All counters that are in view.
void CountUp(Price reward, float duration);
void CountDown(Price price, float duration);
void RefreshCounters();
}  // namespace Wallet
