#pragma once

#include <array>
#include <map>

#include "engine/objects/component.h"
#include "game/types/core_types.h"
#include "game/types/music_types.h"

struct InstrumentNotePlays {
    std::string instrumentName;
    int counter = 0;
};

// What the profile's screens show.
struct ProfileScreenData {
    std::string playtimeSongs, playtimePractice, playtimeConcert, playtimeComposer, playtimeTotal;
    int completedSongsTotalGold = 0, completedSongsTotalSilver = 0, completedSongsTotalBronze = 0, completedSongsTotalMax = 0;
    EWorldType favoriteSongCategoryId = EWorldType::MaxCount;  // MaxCount: none yet
    std::string favoriteInstrumentId;                          // empty: none yet
    std::string favoriteSongCategoryName, favoriteInstrumentName;
    int64_t favoriteSongCategoryNotes = 0, favoriteInstrumentNotes = 0;  // in puzzles, concerts and the composer together
};

// Counts play time, notes and the use of song packs. It holds only what has been added since the last scene switch or pause,
// so a save that a sign-in has changed is never written over with older numbers.
class ProfileManager : public SingletonComponent<ProfileManager> {
public:
    void Init();

    void IncrementSongPack(int songPackId);
    void IncrementSongCategoryNotePlayPuzzles(EWorldType world, int count) { AddNotes(Puzzles, world, count); }
    void IncrementSongCategoryNotePlayPerformance(EWorldType world, int count) { AddNotes(Performance, world, count); }
    void IncrementSongCategoryNotePlayComposer(EWorldType world, int count) { AddNotes(Composer, world, count); }
    void IncrementInstrumentNotePlayComposer(std::string_view instrumentName, int count);
    std::vector<InstrumentNotePlays> GetInstrumentNotePlaysComposer() const;  // of every instrument

    void UpdateSaveData(bool isOnlyLocalSave);
    void OnPausedAction() { UpdateSaveData(true); }

    void UpdatePlayerProfileScreenData();  // also saves the favourites
    const ProfileScreenData& ScreenData() const { return m_ScreenData; }
    static double TotalTimePractice();                          // seconds
    static std::string GetPlayTimeResult(int playTimeSeconds);  // "01h 02m 05s"
    static std::string GetWorldTypeName(EWorldType world);      // empty for what is none

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    enum EActivity { Puzzles, Performance, Composer };

    void AddNotes(EActivity activity, EWorldType world, int count);
    void SetBuildVersionFixes();
    void UpdatePlaytimes();
    void UpdateFavoriteGenre();
    void UpdateFavoriteInstrument();
    void UpdateCompletedSongs();

    std::map<int, int> m_PackUses;
    std::map<std::pair<EActivity, EWorldType>, int> m_WorldNotes;
    std::map<std::string, int, std::less<>> m_ComposerNotes;
    std::map<ESceneType, double> m_Playtimes;
    std::optional<ESceneType> m_TimedScene;
    std::vector<EWorldType> m_GenreRanking;  // of two equals the earlier favourite stays
    ProfileScreenData m_ScreenData;
};
