#pragma once

#include "game/progression/trophies/trophy_road_milestone_data.h"

// Makes milestones that are dated now.
namespace Milestones {
using List = TrophyRoadMilestoneData::List;

TrophyRoadMilestoneData LevelUp(int playerLevel);
TrophyRoadMilestoneData Instrument(std::string_view instrument);
TrophyRoadMilestoneData Gems(int gems);
TrophyRoadMilestoneData SongOpened(int songId, ESongMode songMode);
TrophyRoadMilestoneData SongCompleted(int songId, ESongMode songMode, int medal);
TrophyRoadMilestoneData SongPublished(std::string_view songName);
TrophyRoadMilestoneData MissionMastered(const PlayerMissionScaleKeyData& mission);

// For each published song of the player's: that, and its likes in whole steps. None while the songs aren't loaded.
std::vector<List> OfPublishedSongs(int likesInAStep);

// A likely road to what the save shows, with about so many level-ups, for a player whose own is missing.
List PastEvents(int levelUps, int likesInAStep);
}  // namespace Milestones
