#pragma once

#include <optional>
#include <span>

class MelodyData;
class SequencerTrackNoteController;
struct NoteGroup;

// Puts a puzzle's notes into a track's table.
namespace TrackLaying {
int Columns(float quarterNotes);
int Columns(const MelodyData& melody);
// In the octave that the table's instrument has; what it can't play is left out.
void AddGroup(SequencerTrackNoteController& table, const NoteGroup& group, int column, int length);
// From `column` until the melody or `end` is reached; gives the column after it.
int AddMelody(SequencerTrackNoteController& table, const MelodyData& melody, int column, std::optional<int> end = {});
// Repeats the melodies until the table is full; -1 is an empty bar. One that has an ending plays that in the last bar.
void FillWithBars(SequencerTrackNoteController& table, std::span<const int> melodyIds, std::span<const float> tails = {});
}  // namespace TrackLaying
