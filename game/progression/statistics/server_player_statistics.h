#pragma once

#include "game/backend/data/server_database_action_manager.h"
#include "game/progression/statistics/player_stats_data.h"

// Each player's statistics on the backend: it writes the own ones, and reads a group's for its teacher.
// Without a connection a push does nothing; the full ones at the next start or reconnection catch up.
class ServerPlayerStatistics : public SingletonComponent<ServerPlayerStatistics, ServerDatabaseActionManager> {
public:
    static constexpr int MapSongIdCount = 100'000;
    using SongNumbers = std::map<int, int>;          // by map song id
    using PuzzleTexts = std::map<int, std::string>;  // the same

    // ---- The player's own. All but the first two are jobs, which run one after the other while IsOccupied.
    void PushPlayerName();
    void PushCustomSongPuzzlesData(const PuzzleTexts& songs, Reply reply);
    void PushPracticeData();  // the runs that the backend lacks
    void PushPracticeData(const PlayerPracticeRunData& run, int index);
    void PushMyCustomSongProgressData();  // levels and medals of all packs
    void PushMyCustomSongProgressData(int mapSongId);

    // ---- Any player's: load, wait while IsOccupied, ask. Until its answer is there, what was known holds.
    void LoadPlayerData(std::vector<std::string> playerIds);
    bool IsLastLoadWhole() const { return m_IsLastLoadWhole; }              // every read of it was answered
    const PlayerStatsData* GetPlayerData(std::string_view playerId) const;  // none without a record; good for the whole run
    int GetPlayerCustomSongCompletedMapLevelTotal(std::string_view playerId, int mapSongId) const;
    int GetPlayerCustomSongStars(std::string_view playerId, int mapSongId) const;  // the medal
    const SongNumbers& GetPlayerCustomSongCompletedMapLevels(std::string_view playerId) const;
    const SongNumbers& GetPlayerCustomSongStars(std::string_view playerId) const;

private:
    using NumbersByPlayer = std::map<std::string, SongNumbers, std::less<>>;

    Routine PushMissingRuns();
    Routine SendMissingRuns(DatabaseReference runs);
    Routine PushRun(std::string json, int index);
    Routine PushProgress(std::optional<int> mapSongId);
    Routine LoadPlayers(std::vector<std::string> playerIds);
    Routine LoadPlayer(std::string playerId);
    void ReadPlayer(const std::string& playerId, Json node);
    DatabaseReference OwnNode() const;

    std::map<std::string, PlayerStatsData, std::less<>> m_PlayerStatsData;
    NumbersByPlayer m_Levels, m_Medals;
    bool m_IsLastLoadWhole = true;
    bool m_HasAllRuns = false;  // the backend has every run up to the newest
};
