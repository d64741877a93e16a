#include "game/progression/statistics/player_stats_data.h"

void PlayerStatsData::AddPracticeRunData(std::string_view json) {
    if (auto run = PlayerPracticeRunData::Parse(json)) m_PracticeRuns.push_back(std::move(*run));
}

void PlayerStatsData::AddCustomSongPuzzleData(std::string_view json) {
    auto puzzles = AnalyticsCustomSongPuzzleData::ReadList(json, "a player's puzzle results");
    m_Puzzles.push_back(std::move(puzzles).value_or(AnalyticsCustomSongPuzzleData::List()));
}
