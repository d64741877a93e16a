#pragma once

#include <optional>

#include "game/music/song/sequencer_song.h"

class DeviceCounts;

// The song that lies unsaved on the composer's desk. It outlives a kill, while the stored song stays as the child last saved it.
// One that the child has never saved lies there only while it is being composed: put away, it is an own song.
struct DeskDraft {
    static constexpr std::string_view Key = "SequencerDraft";  // in the save

    std::string songId;      // of the own song that it was opened from; empty for none
    std::string songName;    // that one's, or a free one. The desk bears it while the draft lies there
    std::string songBefore;  // which was on the desk, and returns there when the child drops the draft
    ScaleType markedScale = ScaleType::Chromatic;
    SequencerSong song;  // with its notes beyond a shortened end, and room for them
    int shownBars = 0;   // where it is read: the length that the child has chosen

    static std::optional<DeskDraft> Find();
    void Keep() const;
    static void Drop();
    static void NoteStored(std::string_view songId);  // before the child's draft of this song becomes an own song
    static void LayAside();                           // makes room for another song: it becomes an own song beside the others

    static bool IsUnnamed(std::string_view songId);  // the child has never saved it
    static void StoreUnnamed();                      // after a kill, where a pause would have stored it

    // Another copy of the save has a draft, too. Where the two devices have gone on apart, both stay: one as an own song.
    static void UniteWith(const std::string& other, const DeviceCounts& counts, bool isOwnNewer);
};
