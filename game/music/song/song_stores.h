#pragma once

#include <optional>

#include "game/core/util/table_row.h"
#include "game/music/song/sequencer_song.h"
#include "game/types/library_types.h"

// The songs that the features above keep, for whoever loads one. The one row stands in game/flow/song_stores.cpp.
// Where there is no such song, the pointer is none; else it is good until that store changes.
struct SongStores {
    struct Found {
        const SequencerSong* song = nullptr;
        ScaleType shownScale = ScaleType::Chromatic;  // a chromatic song may be shown in major or minor
    };

    std::vector<std::string> (*mySongNames)();
    Found (*mySong)(std::string_view id);
    Found (*mySongNamed)(std::string_view name);
    SequencerSong (*wholeSongNamed)(std::string_view name);  // with what this build can't play; only where there is one
    Found (*sharedSong)(std::string_view id);
    Found (*backendPack)(int songId);
    const SequencerSong* (*songTemplate)(std::string_view name, ESongTemplateCategory category);
    std::optional<SequencerSong> (*collaboration)();  // of the compose task that is open, or the result that a teacher looks at
    void (*keepCollaboration)();                      // what the composer holds of an open compose task, on the device
    const SequencerSong* (*practiceRun)();

    static const SongStores& Get() { return *TableRow<SongStores>::All().back(); }
};
