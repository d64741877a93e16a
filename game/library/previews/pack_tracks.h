#pragma once

#include "game/music/song/track_note_controller.h"

class PuzzleData;
class SongData;

// A pack of the catalogue has no song but the puzzles of its last level. These lay them out as tracks, in the current scale
// and octave lift.
namespace PackTracks {
// Without a width it is the tune, as long as it is. With one it accompanies: it repeats, and may close with its ending.
// None for a kind of puzzle without a melody.
std::optional<SequencerTrackNoteController> Lay(const PuzzleData& puzzle, std::optional<int> width = {});

std::vector<SequencerTrackNoteController> LayAll(const SongData& pack);  // the tune first; empty where there is none
}  // namespace PackTracks
