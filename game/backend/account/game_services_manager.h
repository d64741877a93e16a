#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

// A song pack whose best times are ranked.
struct SongLeaderboard {
    int songId = 0;
    ESongDifficulty songDifficulty = ESongDifficulty::Easy;
    ESongMode songMode = ESongMode::Default;
};

// Lists the scoreboards. The game signs in to no platform's game service.
class GameServicesManager : public SingletonComponent<GameServicesManager> {
public:
    std::vector<SongLeaderboard> leaderboards_Song_Time_Attack;
};
