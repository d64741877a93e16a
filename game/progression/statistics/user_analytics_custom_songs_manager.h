#pragma once

#include "engine/objects/component.h"
#include "game/progression/statistics/analytics_custom_song_puzzle_data.h"

// Keeps the best result of every puzzle of the song packs in the save, and sends each improvement to the statistics.
class UserAnalyticsCustomSongsManager : public SingletonComponent<UserAnalyticsCustomSongsManager> {
public:
    void UpdateCurrentPuzzleData(EPuzzleResult result);  // not in practice and the players' own songs
    void SetCustomSongPuzzleData(const AnalyticsCustomSongPuzzleData& puzzle);
    void PushPlayerCustomSongsPuzzleData();  // all of them, if any was reached without a connection
    bool IsBusy() const { return m_Pushing.IsRunning(); }

private:
    Routine PushCustomSongPuzzleData(int mapSongId, std::string json);

    RoutineHandle m_Pushing;
};
