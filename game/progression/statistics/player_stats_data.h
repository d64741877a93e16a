#pragma once

#include "game/practice/player_practice_run_data.h"
#include "game/progression/statistics/analytics_custom_song_puzzle_data.h"

// One player's statistics, as they were read from the backend.
class PlayerStatsData {
public:
    std::string playerId, playerName;

    // The texts are read when they are first asked for: a class has thousands, and its tasks need none of them.
    void AddPracticeRunData(std::string_view json) { m_RunTexts.emplace_back(json); }  // nothing comes of one that is no run
    void AddCustomSongPuzzleData(std::string_view json) { m_PuzzleTexts.emplace_back(json); }  // empty where it is no list

    const std::vector<PlayerPracticeRunData>& GetPracticeRunData() const;                           // oldest first
    const std::vector<AnalyticsCustomSongPuzzleData::List>& CustomSongPuzzleAnalyticsData() const;  // by song

private:
    mutable std::vector<std::string> m_RunTexts, m_PuzzleTexts;  // not yet read
    mutable std::vector<PlayerPracticeRunData> m_PracticeRuns;
    mutable std::vector<AnalyticsCustomSongPuzzleData::List> m_Puzzles;
};
