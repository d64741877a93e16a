#pragma once

#include "game/music/song/sequencer_song.h"
#include "game/types/library_types.h"

// A short song from which a new one can be begun.
struct SongTemplateData : SequencerSong {
    std::string name = {};
    ESongTemplateCategory category = ESongTemplateCategory::MaxCount;
    std::string jsonMainData = {}, jsonTracksData = {};
    std::string serverPath = {};  // its key on the backend, and that of its preview

    bool Load();  // reads the two texts; false where they hold no song
    int GetSongTempo() const { return static_cast<int>(songMainData.tempo); }
};
