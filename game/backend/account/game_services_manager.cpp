/*
 * Registers the scoreboard list and its record's fields by name.
 */
#include "game/backend/account/game_services_manager.h"

RECORD(SongLeaderboard, songId, songDifficulty, songMode)
COMPONENT(GameServicesManager, Component, leaderboards_Song_Time_Attack)
