#pragma once

#include <string>

#include "game/core/util/table_row.h"
#include "game/music/theory/note.h"
#include "game/types/music_types.h"

// What can be told of any song pack, be it of the catalogue or of the backend.
struct SongPackFacts {
    int songId = -1;
    std::string name = {}, artist = {};
    EWorldType genre = EWorldType::MaxCount;
    int tempo = 120;
    ESongDifficulty difficulty = ESongDifficulty::Max;
    ScaleType scaleType = ScaleType::MaxCount;
    ScaleType songInfoScaleType = ScaleType::MaxCount;  // the one that is shown for it
    Note scaleKey = Note::Z;
    int levelCount = 0;
    bool isFromBackend = false;
};

// What the catalogue asks of the features above it. The one row stands in game/flow/catalogue_sources.cpp.
struct CatalogueSources {
    using Instruments = std::vector<std::string>;

    std::vector<SongPackFacts> (*backendPacks)();
    ESongDifficulty (*backendPackDifficulty)(int songId);
    Instruments (*backendPackInstruments)(int songId);
    Instruments (*sharedSongInstruments)(std::string_view songId);
    Instruments (*mySongLevelInstruments)(int level);  // one for each puzzle that is played
    int (*mySongLevelCount)();
    bool (*isMySongId)(std::string_view songId);
    bool (*isGiftInstrument)(std::string_view instrumentName);
    ESongDifficulty (*practiceDifficulty)();

    static const CatalogueSources& Get() { return *TableRow<CatalogueSources>::All().back(); }
};
