#pragma once

#include "game/music/song/sequencer_song.h"

// A tune of the family's is told by its notes: a number in four of them, one in each bar.
namespace FamilyTunes {
constexpr int Bars = 4;
std::vector<GridNote> NotesOf(const std::string& tune);
std::string NameOf(const SequencerSong& song);  // empty for any other song
bool IsIn(const std::string& tune, std::string_view storedTrack);
}  // namespace FamilyTunes
