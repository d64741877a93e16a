/*
 * Picks by save key the record type whose rules join two devices' lists, and turns the result back
 * into JSON.
 */
#include "game/progression/merge_rules.h"

#include "game/core/util/json_utils.h"
#include "game/progression/missions/player_mission_scale_key_data.h"
#include "game/progression/statistics/analytics_custom_song_puzzle_data.h"
#include "game/progression/trophies/trophy_road_milestone_data.h"

namespace {
template <class Record>
std::string Unite(std::string_view key, const std::string& own, const std::string& other) {
    // An own version that can't be read gives way to the other unchanged.
    auto list = Record::ReadList(own, key);
    if (!list) return other;
    const auto others = Record::ReadList(other, key);
    // Unite changes the list in place. An unreadable other version leaves the own one as it is.
    return others && Record::Unite(*list, *others) ? JsonUtils::ToJson(*list) : own;
}
}  // namespace

std::optional<std::string> UniteProgress(std::string_view key, const std::string& own, const std::string& other) {
    if (key == TrophyRoadMilestoneData::SaveKey) return Unite<TrophyRoadMilestoneData>(key, own, other);
    if (key == PlayerMissionScaleKeyData::SaveKey) return Unite<PlayerMissionScaleKeyData>(key, own, other);
    // These results have a key of their own for each song, hence the prefix.
    if (key.starts_with(AnalyticsCustomSongPuzzleData::SaveKeyPrefix))
        return Unite<AnalyticsCustomSongPuzzleData>(key, own, other);
    return {};
}
