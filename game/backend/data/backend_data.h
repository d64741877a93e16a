#pragma once

#include <span>
#include <string>
#include "game/core/stand_in.h"
#include "game/music/song/sequencer_song.h"
#include "game/types/library_types.h"

struct UserSongData;

struct CustomSongPackData : SequencerSong {
    int songId = 0, mapLevelCount = 0;
    std::string songName, songArtist;
    ESongDifficulty difficulty = ESongDifficulty::Easy;
    ScaleType songInfoScaleType = ScaleType::Major;
    EWorldType songGenre = EWorldType::Natural;

    ScaleType SongInfoScaleType() const { return songInfoScaleType; }
    EWorldType SongGenre() const { return songGenre; }
};

class ServerCustomSongPackManager : public ResidentStandIn<ServerCustomSongPackManager> {
public:
    virtual const CustomSongPackData* GetSongPack(int /*songPackId*/) const { return nullptr; }
    virtual std::span<const CustomSongPackData> CustomSongPacks() const { return {}; }
    virtual ESongDifficulty GetCustomSongDifficulty(int /*songId*/) const { return ESongDifficulty::Easy; }
    virtual std::vector<std::string> GetSongInstruments(int /*songId*/) const { return {}; }
};

class ServerPublishedSongsManager : public ResidentStandIn<ServerPublishedSongsManager> {
public:
    virtual const UserSongData* GetPublishedSongData(std::string_view /*uniqueId*/) const { return nullptr; }
};

class ServerSongTemplateManager : public ResidentStandIn<ServerSongTemplateManager> {
public:
    virtual const SequencerSong* GetTemplateData(std::string_view /*name*/, ESongTemplateCategory) const { return nullptr; }
};

class ServerPlayerSocialStatsManager : public ResidentStandIn<ServerPlayerSocialStatsManager> {
public:
    virtual void SavePlayerName(const std::string& /*playerName*/) {}  // in the registry of names
    virtual void StorePlayerIdentification() {}
};

class ServerPlayerStatistics : public ResidentStandIn<ServerPlayerStatistics> {
public:
    virtual void PushPlayerName() {}
    virtual void PushMyCustomSongProgressData(int /*mapSongId*/) {}
};
