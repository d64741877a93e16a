#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/progression/missions/player_mission_scale_key_data.h"

enum class ETrophyRoadMilestone {
    Invalid,
    PlayerLevelUp,           // value_1: the level
    AcquireInstrument,       // description: its id; value_1: its number
    AcquireGems,             // value_1: how many
    OpenCustomSongPack,      // description: the mode; value_1: the pack
    CompleteCustomSongPack,  // the same; value_2: the medal
    PublishedSong,           // description: its name
    SongLikes,               // the same; value_1: the likes
    PlayerMissionScaleKey,   // value_1: the mission as JSON
    MaxCount
};

// One milestone of the trophy road, as it is stored.
struct TrophyRoadMilestoneData {
    using List = std::vector<TrophyRoadMilestoneData>;
    static constexpr std::string_view SaveKey = "TrophyRoadMilestones";
    static constexpr std::string_view SONG_MODE_DESCRIPTION_DEFAULT = "default", SONG_MODE_DESCRIPTION_EXTREME = "extreme";

    std::string time;  // UTC ticks; in a history that was made up afterwards, its place
    std::string type, description, value_1, value_2;

    static std::optional<List> ReadList(std::string_view json, std::string_view source);  // oldest first
    static bool Unite(List& list, const List& others);                                    // true where it has changed

    int64_t Timestamp() const;
    bool IsDated() const;  // not in a history that was made up
    ETrophyRoadMilestone Type() const;
    int Value_1() const;
    int Value_2() const;
    ESongMode SongMode() const { return description == SONG_MODE_DESCRIPTION_EXTREME ? ESongMode::Extreme : ESongMode::Default; }
    PlayerMissionScaleKeyData Mission() const;
    std::string Identity() const;  // equal for two that tell of the same event
};
