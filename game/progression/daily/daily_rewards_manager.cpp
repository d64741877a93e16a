/*
 * Loads the reward table, trying the backend's first and the shipped one if that is absent or
 * refused. ReadTable checks a table completely before it replaces the one in use.
 */
#include "game/progression/daily/daily_rewards_manager.h"

#include "engine/data/content.h"
#include "engine/data/numbers.h"
#include "game/backend/server_manager.h"
#include "game/core/util/json_utils.h"
#include "game/core/util/text_utils.h"
#include "game/progression/daily/log_in_date_manager.h"

RECORD(DailyRewardsData, ICON_ID, REWARD_TYPE, REWARD_AMOUNT)
COMPONENT(DailyRewardsManager, Component, streamingAssetFolder, streamingAssetData)

int DailyRewardsData::GetIconId() const { return Numbers::ParseInt(ICON_ID).value_or(1); }
// A missing number becomes -1, which makes ReadTable refuse the table; an amount of 0 passes.
int DailyRewardsData::GetRewardAmount() const { return Numbers::ParseInt(REWARD_AMOUNT).value_or(-1); }

void DailyRewardsManager::LoadData() {
    const auto& shared = ServerManager::Instance()->CombinedDataDailyRewards();
    if (shared && ReadTable(*shared)) return;
    if (const auto shipped = Content::Read(GetStreamingDataPath())) ReadTable(*shipped);
}

bool DailyRewardsManager::ReadTable(std::string_view json) {
    auto rows = JsonUtils::FromJson<DailyRewardsData>(json, "daily rewards");
    if (!rows || std::ssize(*rows) < LogInDateManager::DaysInCycle) return false;
    // Cut before the amounts are checked, so a bad row after the seventh doesn't matter.
    rows->resize(LogInDateManager::DaysInCycle);
    if (std::ranges::any_of(*rows, [](const DailyRewardsData& row) { return row.GetRewardAmount() < 0; })) return false;
    // Reached only by a good table; a refused one leaves the former data in place.
    m_DataArray = std::move(*rows);
    return true;
}

std::string DailyRewardsManager::GetStreamingDataPath() const {
    return TextUtils::TablePath(streamingAssetFolder, streamingAssetData);
}
