/*
 * Parses the stored JSON texts when a getter first needs them and keeps the results. The getters
 * are const but fill mutable members.
 */
#include "game/progression/statistics/player_stats_data.h"

#include <utility>

const std::vector<PlayerPracticeRunData>& PlayerStatsData::GetPracticeRunData() const {
    // The exchange empties the waiting list, so a text is parsed once; one added later is appended
    // at the next call.
    for (const std::string& json : std::exchange(m_RunTexts, {})) {
        if (auto run = PlayerPracticeRunData::Parse(json)) m_PracticeRuns.push_back(std::move(*run));
    }
    return m_PracticeRuns;
}

const std::vector<AnalyticsCustomSongPuzzleData::List>& PlayerStatsData::CustomSongPuzzleAnalyticsData() const {
    for (const std::string& json : std::exchange(m_PuzzleTexts, {})) {
        auto puzzles = AnalyticsCustomSongPuzzleData::ReadList(json, "a player's puzzle results");
        // An unreadable text still gets an empty list.
        m_Puzzles.push_back(std::move(puzzles).value_or(AnalyticsCustomSongPuzzleData::List()));
    }
    return m_Puzzles;
}
