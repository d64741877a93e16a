#include "game/backend/account/game_services_manager.h"

RECORD(SongLeaderboard, songId, songDifficulty, songMode, songCategory, leaderboardId_Android, leaderboardId_iOS, leaderboardName)
RECORD(SongLeaderboards, songCategory, leaderboards)
COMPONENT(GameServicesManager, Component, maxLeaderboardResults_Android, maxLeaderboardResults_iOS, leaderboards_Song_Time_Attack)
