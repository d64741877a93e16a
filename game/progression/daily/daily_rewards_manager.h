#pragma once

#include "engine/objects/component.h"

enum class EDailyRewardType { Coins, Gems };

// What one day of the calendar pays, as the table spells it.
struct DailyRewardsData {
    std::string ICON_ID, REWARD_TYPE, REWARD_AMOUNT;

    int GetIconId() const;  // from 1
    EDailyRewardType GetRewardType() const { return REWARD_TYPE == "Gems" ? EDailyRewardType::Gems : EDailyRewardType::Coins; }
    int GetRewardAmount() const;  // below 0 where it is no number
};

// The table of the seven presents: the backend's, and where that is missing or broken the shipped one.
class DailyRewardsManager : public SingletonComponent<DailyRewardsManager> {
public:
    std::string streamingAssetFolder, streamingAssetData;  // where the table lies in the content

    void LoadData();
    bool ReadTable(std::string_view json);  // takes it only whole: seven days, each with an amount
    std::string GetStreamingDataPath() const;
    const std::vector<DailyRewardsData>& DataArray() const { return m_DataArray; }  // by day; empty without a table

private:
    std::vector<DailyRewardsData> m_DataArray;
};
