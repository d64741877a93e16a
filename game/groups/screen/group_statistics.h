#pragma once

#include "engine/objects/component.h"
#include "game/groups/screen/group_page.h"
#include "game/groups/screen/open_group.h"
#include "game/music/theory/note.h"
#include "game/types/level_type.h"

// What the pages make of the players' loaded statistics. A player without any has played nothing.
namespace GroupStatistics {
inline constexpr ESongDifficulty Difficulties[] = {ESongDifficulty::Easy, ESongDifficulty::Medium, ESongDifficulty::Hard};

struct SongProgress {
    int songId = 0, levels = 0, levelCount = 0, stars = 0;
};

struct Run {
    ELevelType theme{};
    ESongDifficulty difficulty{};
    ScaleType scaleType{};
    Note key{};
    int mistakes = 0;
    float playTime = 0;  // seconds
};
using Runs = std::vector<Run>;

std::vector<GroupStudent> StudentsOf(const std::vector<std::string>& memberIds);  // those with statistics, by name
GroupTopLists TopListsOf(const std::vector<GroupStudent>& students);              // five of each at most
int StudentsWhoCompleted(const std::vector<GroupStudent>& students, int songId);  // those who have every level

ESongDifficulty ListedUnder(ESongDifficulty difficulty);  // Easy for what has no list of its own
ESongDifficulty ShownDifficulty(int songId);              // always one of the three
SongProgress ProgressOf(const std::string& playerId, int songId);
std::vector<SongProgress> PlayedSongsOf(const std::string& playerId, ESongDifficulty difficulty);  // the best first
std::vector<GroupMedal> MedalsOf(const std::string& playerId);
Runs CompletedRunsOf(const std::string& playerId);  // in the order in which they were played
}  // namespace GroupStatistics
