#pragma once

#include <optional>
#include <string_view>

#include "game/music/song/sequencer_song.h"

struct ReadTracks {
    std::optional<std::vector<SequencerTrackData>> tracks;  // none where the text has no list of them
    bool isWhole = false;                                   // else they are what stood before the damage
};

// Reads a song's tracks text straight into the records, without a document in between: a library has hundreds, and of one
// that is cut off all that came before is kept. Nothing is checked; an entry that is no number reads as -1.
ReadTracks ReadTracksText(std::string_view text);
