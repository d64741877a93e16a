#pragma once

#include "game/puzzle/engine/generator/puzzle_song_analyze_manager.h"

// The generator for the player's songs, published ones and the packs of the backend.
class MySongAnalyzeManager : public SingletonComponent<MySongAnalyzeManager, PuzzleSongAnalyzeManager> {
public:
    static const SequencerSong* FindSong(std::string_view mySongId);  // an own one, else a published one
    void Analyze(std::string_view mySongId);
    void AnalyzeCustomSongPack(int songPackId);
    using PuzzleSongAnalyzeManager::AnalyzeSong;
};
