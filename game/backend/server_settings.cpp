/*
 * Turns the backend's settings, a JSON list of type and value rows, into a build number and the
 * versions of shop items. ReadCombinedData cuts a longer text into parts and hands the first to
 * ReadServerSettingsData, which also works alone.
 */
#include "game/backend/server_settings.h"

#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "game/core/util/json_utils.h"

RECORD(ServerSettingsData, type, value)

namespace {
constexpr std::string_view BuildVersionType = "build_version_android", ShopItemMark = "shop_item_";
}

int ServerSettings::NewestBuildVersion() const {
    const auto row = std::ranges::find(m_SettingsData, BuildVersionType, &ServerSettingsData::type);
    return row == m_SettingsData.end() ? 0 : Numbers::ParseInt(row->value).value_or(0);
}

bool ServerSettings::ReadCombinedData(std::string_view text, std::string_view separator) {
    if (text.empty()) return false;
    const auto parts = Unicode::Split(text, separator);
    const auto part = [&](size_t index) {
        return index < parts.size() ? std::optional<std::string>(parts[index]) : std::nullopt;
    };
    if (!ReadServerSettingsData(parts.at(0))) return false;
    m_Accessories = part(1);
    m_DailyRewards = part(2);
    m_InAppMessages = part(3);
    return true;
}

bool ServerSettings::ReadServerSettingsData(std::string_view json) {
    const auto rows = JsonUtils::FromJson<ServerSettingsData>(json, "the backend's settings");
    // Unreadable JSON empties the rows, so NewestBuildVersion then gives 0, while the item
    // versions stay as last read.
    m_SettingsData = rows.value_or(std::vector<ServerSettingsData>());
    if (!rows) return false;
    m_InstrumentItemData.clear();
    for (const auto& [type, value] : m_SettingsData) {
        const auto version = Numbers::ParseInt(value);
        // The mark may stand anywhere in the type, and the whole type is kept: shop_item_drum with
        // 3 gives {shop_item_drum, 3}.
        if (version && type.find(ShopItemMark) != type.npos) m_InstrumentItemData.push_back({type, *version});
    }
    return true;
}
