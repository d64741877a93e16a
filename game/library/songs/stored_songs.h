#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/music/song/sequencer_song.h"

// The own songs as the save holds them, in one text, where two copies of a save meet.

std::vector<std::string_view> SplitSongs(std::string_view list);

// The songs of both, told apart by their ids. Of one id the version holds that was changed more often, else the first list's.
std::string UniteSongs(std::string_view first, std::string_view second);

// A version that has lost its place to another. Each device that meets it gives it the same id, so it is stored once; false where
// the child has deleted it since. This works also while the list of own songs isn't loaded.
bool StoreDisplacedSong(std::string_view songName, const SequencerSong& song);
// As an own song with a free name of that kind, also where the child has deleted it since. Another device that does the same with
// its copy adds no second one.
void StoreBesideOthers(std::string_view songName, const SequencerSong& song);
// Other devices may have the version that was sent. Once it is gone on with, it must not become a song beside the newer one,
// unless the child comes back to it.
void NoteGoneOnWith(const SequencerSong* sent, const SequencerSong& newer);

// What the composer has left on its desk takes the place of its earlier version among the own songs, also while they aren't
// loaded.
void StoreSongOnDesk();

// Without those that were deleted or edited, and each under a name of its own. Last, since it must know all that was deleted.
void TidyStoredSongs(std::string_view inRecord, std::string_view ownBefore);
