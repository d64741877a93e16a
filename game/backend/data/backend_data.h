#pragma once

#include <string>
#include "game/core/stand_in.h"
#include "game/music/music_types.h"

struct CustomSongPackData {
    ScaleType songInfoScaleType = ScaleType::Major;
    EWorldType songGenre = EWorldType::Natural;

    ScaleType SongInfoScaleType() const { return songInfoScaleType; }
    EWorldType SongGenre() const { return songGenre; }
};

class ServerCustomSongPackManager : public ResidentStandIn<ServerCustomSongPackManager> {
public:
    virtual const CustomSongPackData* GetSongPack(int /*songPackId*/) const { return nullptr; }
};

class ServerPlayerSocialStatsManager : public ResidentStandIn<ServerPlayerSocialStatsManager> {
public:
    virtual void SavePlayerName(const std::string& /*playerName*/) {}  // in the registry of names
    virtual void StorePlayerIdentification() {}
};

class ServerPlayerStatistics : public ResidentStandIn<ServerPlayerStatistics> {
public:
    virtual void PushPlayerName() {}
};
