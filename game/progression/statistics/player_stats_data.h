#pragma once

#include "game/practice/player_practice_run_data.h"
#include "game/progression/statistics/analytics_custom_song_puzzle_data.h"

// One player's statistics, as they were read from the backend.
class PlayerStatsData {
public:
    std::string playerId, playerName;

    void AddPracticeRunData(std::string_view json);       // nothing for a text that is no run
    void AddCustomSongPuzzleData(std::string_view json);  // an empty entry for one that is no list

    bool IsValidPracticeRunData() const { return !m_PracticeRuns.empty(); }
    const std::vector<PlayerPracticeRunData>& GetPracticeRunData() const { return m_PracticeRuns; }  // oldest first
    const std::vector<AnalyticsCustomSongPuzzleData::List>& CustomSongPuzzleAnalyticsData() const { return m_Puzzles; }  // by song

private:
    std::vector<PlayerPracticeRunData> m_PracticeRuns;
    std::vector<AnalyticsCustomSongPuzzleData::List> m_Puzzles;
};
