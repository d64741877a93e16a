#pragma once

#include <span>

#include "game/backend/data/server_database_action_manager.h"
#include "game/library/custom_song_pack_data.h"

// Another difficulty than its record names, for one pack.
struct DifficultyOverride {
    std::string songName = {}, serverPath = {};
    int songId = 0;
    ESongDifficulty difficulty = ESongDifficulty::Tutorial;
};

// The song packs of the backend, or their copy that ships with the game. A pointer to one is good until they change.
class ServerCustomSongPackManager : public SingletonComponent<ServerCustomSongPackManager, ServerDatabaseActionManager> {
public:
    std::string offlineCustomSongs;  // a file of the content
    int firstSongId = 14;            // the ids below are the catalogue's
    std::vector<DifficultyOverride> difficultyOverrides;
    bool isPushCustomSongDifficulty = false;  // the start writes those, instead of reading the backend's

    void ReadOfflineData();
    Routine LoadCustomSongDifficulty();
    void AddCustomSongPackItem(CustomSongPackData pack);  // loads it; it takes the place of one with its id

    std::span<const CustomSongPackData> CustomSongPacks() const { return m_Packs; }
    const CustomSongPackData* GetSongPack(int songId) const;
    std::vector<const CustomSongPackData*> GetSongPacksByGenre(EWorldType world) const;  // by name, then by difficulty
    std::vector<std::string> GetSongInstruments(int songId) const;                       // each once
    ESongDifficulty GetCustomSongDifficulty(int songId) const;                           // Max for an unknown id
    static std::string GetServerPath(std::string_view songName, EWorldType genre, ESongDifficulty difficulty);

    // ---- For administrators. Wait with WhileOccupiedOrBusy, then read ReturnBoolean; only what has worked changes the list.
    void CheckServerDataExist(std::string_view songName, EWorldType genre, ESongDifficulty difficulty);
    Routine PushSongData(CustomSongPackData pack);  // it gets its id here
    Routine RemoveSongData(CustomSongPackData pack);

protected:
    void OnReadDatabaseSuccess() override;
    void OnReadDatabaseFailure() override { ReadOfflineData(); }

private:
    Routine TakeSongId(std::string key, std::optional<int>* songId);

    std::vector<CustomSongPackData> m_Packs;
};
