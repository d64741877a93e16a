/*
 * Declares the reading and writing of profile statistics, each kept under its own key in the save.
 * The class has no data members, so its methods share nothing but the save itself. The caller adds
 * up plays, notes and time and hands in the totals, but solved puzzles are counted up by the
 * class.
 */
#pragma once

#include <string>
#include <string_view>

#include "game/types/core_types.h"
#include "game/types/level_type.h"
#include "game/types/music_types.h"

// The part of the SaveManager that keeps the statistics of the player's profile.
class ProfileSave {
public:
    float GetProfileDataPlaytime(ESceneType sceneType) const;                                 // seconds
    // The value is the whole time so far, not the time since the last call; an equal value is
    // written and gives true.
    bool SetProfileDataPlaytime(bool isOnlyLocalSave, ESceneType sceneType, float playTime);  // false for less than before
    bool IsFixedProfileDataSongsPlaytime() const;
    void SetFixedProfileDataSongsPlaytime();

    int GetProfileDataFavoriteSongPack(int songPackId) const;  // how often it was played
    // currentValue replaces the stored count, even by a lower one.
    void SetProfileDataFavoriteSongPack(bool isOnlyLocalSave, int songPackId, int currentValue);
    std::string GetFavoriteInstrument() const;
    void SetFavoriteInstrument(std::string_view instrumentName);
    std::string GetFavoriteGenre() const;
    void SetFavoriteGenre(std::string_view genreName);

    // ---- Solved puzzles
    int GetProfileDataSongPackPuzzle(ELevelType puzzleType) const;
    // Adds one to what the getter above gives, so the caller must call it once for each solved
    // puzzle.
    void IncrementProfileDataSongPackPuzzle(ELevelType puzzleType);
    int GetProfileDataUserSongPuzzle(ELevelType puzzleType) const;
    void IncrementProfileDataUserSongPuzzle(ELevelType puzzleType);

    // ---- Notes played, by the song's world and by instrument
    int GetProfileDataSongCategoryNotePlayPuzzles(EWorldType worldType) const;
    // For each mode and world one total is kept; currentValue takes its place and is not added to
    // it.
    void SetProfileDataSongCategoryNotePlayPuzzles(bool isOnlyLocalSave, EWorldType worldType, int currentValue);
    int GetProfileDataSongCategoryNotePlayPerformance(EWorldType worldType) const;
    void SetProfileDataSongCategoryNotePlayPerformance(bool isOnlyLocalSave, EWorldType worldType, int currentValue);
    int GetProfileDataSongCategoryNotePlayComposer(EWorldType worldType) const;
    void SetProfileDataSongCategoryNotePlayComposer(bool isOnlyLocalSave, EWorldType worldType, int currentValue);
    int GetProfileDataInstrumentNotePlayPuzzles(std::string_view instrumentName) const;
    // The name is part of the key, so reading needs the very name that was used for writing.
    void SetProfileDataInstrumentNotePlayPuzzles(bool isOnlyLocalSave, std::string_view instrumentName, int currentValue);
    int GetProfileDataInstrumentNotePlayPerformance(std::string_view instrumentName) const;
    void SetProfileDataInstrumentNotePlayPerformance(bool isOnlyLocalSave, std::string_view instrumentName, int currentValue);
    int GetProfileDataInstrumentNotePlayComposer(std::string_view instrumentName) const;
    void SetProfileDataInstrumentNotePlayComposer(bool isOnlyLocalSave, std::string_view instrumentName, int currentValue);
};
