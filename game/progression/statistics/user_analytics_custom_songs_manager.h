#pragma once

#include "engine/objects/component.h"
#include "game/progression/statistics/analytics_custom_song_puzzle_data.h"

// Keeps the best result of every puzzle of the song packs in the save, and sends each improvement to the statistics.
class UserAnalyticsCustomSongsManager : public SingletonComponent<UserAnalyticsCustomSongsManager> {
public:
    void UpdateCurrentPuzzleData(EPuzzleResult result);  // not in practice and the players' own songs
    void SetCustomSongPuzzleData(const AnalyticsCustomSongPuzzleData& puzzle);
    static void NoteMissing();               // the statistics lack a result, such as a guest's, or another device's
    void PushPlayerCustomSongsPuzzleData();  // all of them, if the statistics may lack one
    Routine WhilePushing();                  // to be awaited; a slow line keeps a child waiting for a moment only

private:
    int m_Unanswered = 0;
};
