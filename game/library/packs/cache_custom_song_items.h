#pragma once

#include <span>

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class SongItem;
struct SongPackFacts;

// A song whose name holds `name` stands at that place of its world's list, from 1.
struct PinnedSong {
    EWorldType worldType = EWorldType::Natural;
    std::string name;
    int place = 1;
};

// The entries of the five worlds' lists, made once at the start: the packs by name, each difficulty plain and extreme.
class CacheCustomSongItems : public SingletonComponent<CacheCustomSongItems> {
public:
    std::vector<PinnedSong> pinnedSongs;

    void CreateSongObjects();  // in place of those that there are
    std::span<const Ref<SongItem>> SongItems(EWorldType worldType) const;
    SongItem* GetSongItem(EWorldType worldType, int songId, ESongMode songMode) const;  // the easiest; or none
    void UpdateCurrentItems(EWorldType worldType);

private:
    std::vector<SongPackFacts> PacksInOrder(EWorldType worldType) const;
    void AddSongPack(const SongPackFacts& pack);

    std::map<EWorldType, std::vector<Ref<SongItem>>> m_SongItems;
};
