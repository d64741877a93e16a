#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

struct SongLeaderboard {
    int songId = 0;
    ESongDifficulty songDifficulty = ESongDifficulty::Easy;
    ESongMode songMode = ESongMode::Default;
    EWorldType songCategory = EWorldType::Natural;
    std::string leaderboardId_Android, leaderboardId_iOS, leaderboardName;
};

struct SongLeaderboards {
    EWorldType songCategory = EWorldType::Natural;
    std::vector<SongLeaderboard> leaderboards;
};

// Lists the scoreboards. The game signs in to no platform's game service.
class GameServicesManager : public SingletonComponent<GameServicesManager> {
public:
    int maxLeaderboardResults_Android = 25, maxLeaderboardResults_iOS = 50;
    std::vector<SongLeaderboards> leaderboards_Song_Time_Attack;
};
