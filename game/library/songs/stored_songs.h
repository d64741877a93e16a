#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/music/song/sequencer_song.h"

// The own songs as the save holds them, in one text, where two copies of a save meet.

std::vector<std::string_view> SplitSongs(std::string_view list);

// The songs of both, told apart by their ids. Of one id the version holds that was changed more often, else the first list's.
std::string UniteSongs(std::string_view first, std::string_view second);

// These two work also while the list of own songs isn't loaded.
std::string StoreSong(std::string_view songName, const SequencerSong& song, ScaleType markedScale);  // gives its id
// A version that has lost its place to another. Each device that meets it gives it the same id, so it is stored once; false where
// the child has deleted it since.
bool StoreDisplacedSong(std::string_view songName, const SequencerSong& song, ScaleType markedScale = ScaleType::Chromatic);
// As an own song with a free name of that kind, also where the child has deleted it since. Another device that does the same with
// its copy adds no second one.
void StoreBesideOthers(std::string_view songName, const SequencerSong& song, ScaleType markedScale = ScaleType::Chromatic);
// It is an own song here, or was one that the child has deleted.
bool WasSongDisplaced(std::string_view songName, const SequencerSong& song, ScaleType markedScale);

// Other devices may have the version that was sent. Once it is gone on with, it must not become a song beside the newer one,
// unless the child comes back to it.
void NoteReplaced(const SequencerSong& sent);
void NoteGoneOnWith(const SequencerSong* sent, const SequencerSong& newer);

// Without those that were deleted or edited, and each under a name of its own. Last, since it must know all that was deleted.
void TidyStoredSongs(std::string_view inRecord, std::string_view ownBefore);
