#pragma once

#include <optional>
#include <string>
#include <vector>

struct ServerSettingsData {
    std::string type, value;
};

// The part of the ServerManager that holds what the backend tells all players. Each text is none until a try has read it.
class ServerSettings {
public:
    struct ItemVersion {
        std::string assetName;
        int version = 0;
    };

    const std::optional<std::string>& CombinedDataAccessories() const { return m_Accessories; }
    const std::optional<std::string>& CombinedDataDailyRewards() const { return m_DailyRewards; }
    const std::optional<std::string>& CombinedDataInAppMessages() const { return m_InAppMessages; }
    const std::vector<ItemVersion>& InstrumentItemData() const { return m_InstrumentItemData; }
    int NewestBuildVersion() const;  // 0 where the backend names none

    bool ReadCombinedData(std::string_view text, std::string_view separator);  // false without readable settings
    bool ReadServerSettingsData(std::string_view json);

private:
    std::optional<std::string> m_Accessories, m_DailyRewards, m_InAppMessages;
    std::vector<ServerSettingsData> m_SettingsData;
    std::vector<ItemVersion> m_InstrumentItemData;
};
