#pragma once

#include "game/puzzle/engine/generator/puzzle_song_analyze_manager.h"

// The generator for the player's songs, published ones and the packs of the backend.
class MySongAnalyzeManager : public SingletonComponent<MySongAnalyzeManager, PuzzleSongAnalyzeManager> {
public:
    void Analyze(std::string_view mySongId);  // an own song, else a published one
    void AnalyzeCustomSongPack(int songPackId);
    using PuzzleSongAnalyzeManager::AnalyzeSong;
};
