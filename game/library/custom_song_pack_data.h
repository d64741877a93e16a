#pragma once

#include "game/music/song/sequencer_song.h"
#include "game/types/economy_types.h"

// A song pack that comes from the backend: what its row shows, and its song as the composer stores it.
struct CustomSongPackData : SequencerSong {
    bool isReleased = false;  // else only developers see it
    int songId = 0;
    std::string songName = {}, songArtist = {};
    EWorldType songGenre = EWorldType::Natural;
    ESongDifficulty difficulty = ESongDifficulty::Easy;
    int mapLevelCount = 0;
    EPriceType priceType = EPriceType::Diamonds;
    int priceValue = 0;
    ScaleType songInfoScaleType = ScaleType::MaxCount;  // the one that is shown; Load makes MaxCount the song's own
    std::string jsonMainData = {}, jsonTracksData = {};

    void Load();  // reads the two texts, and makes the pack free

    ScaleType SongInfoScaleType() const { return songInfoScaleType; }
    EWorldType SongGenre() const { return songGenre; }
    int GetSongTempo() const { return static_cast<int>(songMainData.tempo); }
    void ActivateSongPackScale() const;
};
