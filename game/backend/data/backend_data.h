#pragma once

#include <span>
#include <string>
#include "game/core/stand_in.h"
#include "game/library/custom_song_pack_data.h"
#include "game/library/library.h"
#include "game/types/library_types.h"

// A ServerDatabaseActionManager whose every read works at once, and finds nothing.
template <class T>
class DataManagerStandIn : public ResidentStandIn<T> {
public:
    virtual void Init() {}
    virtual void ReadDatabase() {}
    void RestartDatabaseRead() {}
    void CreateDatabaseResults() {}
    virtual bool IsDataSnapshot() const { return true; }
    bool IsDatabaseResultsDone() const { return true; }
    bool IsBusy() const { return false; }
    bool IsOccupied() const { return false; }
};

class ServerCustomSongPackManager : public ResidentStandIn<ServerCustomSongPackManager> {
public:
    virtual const CustomSongPackData* GetSongPack(int /*songPackId*/) const { return nullptr; }
    virtual std::span<const CustomSongPackData> CustomSongPacks() const { return {}; }
    virtual ESongDifficulty GetCustomSongDifficulty(int /*songId*/) const { return ESongDifficulty::Max; }
    virtual std::vector<std::string> GetSongInstruments(int /*songId*/) const { return {}; }
};

class ServerPublishedSongsManager : public DataManagerStandIn<ServerPublishedSongsManager> {
public:
    virtual const UserSongData* GetPublishedSongData(std::string_view /*uniqueId*/) const { return nullptr; }
    virtual std::span<const UserSongData> PublishedSongs() const { return {}; }
    virtual void PushOldPublishedSongLikes() {}
    virtual void UpdateNewSongs() {}
    virtual std::vector<std::string> GetPublishedSongUserNames() const { return {}; }

    // Never part of a key that is made from a name.
    std::u32string invalidCharacters = U"!\"#¤%&/=?`@£$€{[]}()\\,.'*¨^~+:|";
    bool IsInvalidCharacter(char32_t letter) const { return invalidCharacters.find(letter) != invalidCharacters.npos; }
};

class ServerSongTemplateManager : public DataManagerStandIn<ServerSongTemplateManager> {
public:
    virtual std::span<const SongTemplateData> Templates() const { return {}; }
    virtual const SequencerSong* GetTemplateData(std::string_view /*name*/, ESongTemplateCategory) const { return nullptr; }
};

class ScoreboardScreen : public PopUpStandIn<ScoreboardScreen> {};

class ServerPlayerStatistics : public DataManagerStandIn<ServerPlayerStatistics> {
public:
    std::string databasePath = "playerStats";

    virtual void PushPlayerName() {}
    virtual void PushPracticeData() {}
    virtual void PushMyCustomSongProgressData() {}
    virtual void PushMyCustomSongProgressData(int /*mapSongId*/) {}
    virtual bool IsBusy() const { return false; }
};
