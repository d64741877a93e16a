/*
 * Reads and changes the player's coins and diamonds in the save, and drives the counters that show
 * them. The two are separate: Pay and Add touch only the balance, CountUp and CountDown only the
 * panels, and RefreshCounters brings the panels back to the balance. A caller must check CanAfford
 * before Pay, which does no check of its own.
 */
#include "game/economy/purchase/wallet.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/util/presence.h"
#include "game/economy/currency_panel.h"
#include "game/economy/currency_reward.h"
#include "game/world/map/map_return_manager.h"

namespace {
// A reward that is being shown counts them up itself.
void ShowBalance() {
    if (!MapReturnManager::IsAtWork() && !IsAnyActive<CurrencyReward>()) Wallet::RefreshCounters();
}

const ReconnectionRow reconnection({.turn = EReconnection::CurrencyReward, .load = ShowBalance, .show = ShowBalance});
}  // namespace

int Wallet::Balance(EPriceType type) {
    if (type == EPriceType::Coins) return SaveManager::Instance()->PlayerCoins();
    return type == EPriceType::Diamonds ? SaveManager::Instance()->PlayerDiamonds() : 0;
}

bool Wallet::IsValid(Price price) { return price.type != EPriceType::MaxCount && price.value >= 0; }

// The validity check matters: a default Price costs 0 and its balance is 0, so the comparison
// alone would let it pass.
bool Wallet::CanAfford(Price price) { return IsValid(price) && Balance(price.type) >= price.value; }

// With a price of 100, a balance of 30 gives 70, 250 gives 0, and a negative balance counts as 0
// and gives 100.
int Wallet::Missing(Price price) { return price.value - std::min(price.value, std::max(Balance(price.type), 0)); }

void Wallet::Pay(Price price) {
    if (price.type == EPriceType::Coins) SaveManager::Instance()->RemovePlayerCoins(price.value);
    if (price.type == EPriceType::Diamonds) SaveManager::Instance()->RemovePlayerDiamonds(price.value);
}

void Wallet::Add(Price reward) {
    if (reward.type == EPriceType::Coins) SaveManager::Instance()->AddPlayerCoins(reward.value);
    if (reward.type == EPriceType::Diamonds) SaveManager::Instance()->AddPlayerDiamonds(reward.value);
}

void Wallet::Earn(Price reward, EPurchaseCategory source, std::string_view itemId) {
    using enum EAnalyticsItemName;
    Add(reward);
    if (itemId.empty()) itemId = Enum::Name(reward.type == EPriceType::Coins ? CoinReward : GemReward);
    AnalyticsManager::Instance()->SendResourceEventSource(reward.type, reward.value, source, itemId);
}

void Wallet::CountUp(Price reward, float duration) {
    for (CurrencyPanel* panel : Object::FindAll<CurrencyPanel>()) {
        const bool isCoins = dynamic_cast<CurrencyPanelCoins*>(panel) != nullptr;
        // A panel that isn't for coins is taken as one for diamonds.
        if (isCoins == (reward.type == EPriceType::Coins)) panel->SetIncrementalChange(reward.value, duration);
    }
}

void Wallet::CountDown(Price price, float duration) { CountUp({price.type, -price.value}, duration); }

void Wallet::RefreshCounters() {
    for (CurrencyPanel* panel : Object::FindAll<CurrencyPanel>()) panel->RefreshCurrency();
}
