#pragma once

#include <optional>

#include "game/music/song/sequencer_song.h"

// The song that lies unsaved on the composer's desk. It outlives a kill, while the stored song stays as the child last saved it.
struct DeskDraft {
    static constexpr std::string_view Key = "SequencerDraft";  // in the save

    std::string songId;      // of the own song that it was opened from; empty for none
    std::string songName;    // that one's, or a free one. The desk bears it while the draft lies there
    std::string songBefore;  // which was on the desk, and returns there when the child drops the draft
    ScaleType markedScale = ScaleType::Chromatic;
    SequencerSong song;

    static std::optional<DeskDraft> Find();
    void Keep() const;
    static void Drop();
    // Makes room for another song: it becomes an own song beside the others, unless the child has deleted the one that it was.
    static void LayAside();
};
