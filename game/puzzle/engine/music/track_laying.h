#pragma once

#include <span>

class SequencerTrackNoteController;
struct NoteGroup;

// Puts a puzzle's notes into a track's table.
namespace TrackLaying {
int Columns(float quarterNotes);
// In the octave that the table's instrument has; what it can't play is left out.
void AddGroup(SequencerTrackNoteController& table, const NoteGroup& group, int column, int length);
// Repeats the melodies until the table is full; -1 is an empty bar. One that has an ending plays that in the last bar.
void FillWithBars(SequencerTrackNoteController& table, std::span<const int> melodyIds);
}  // namespace TrackLaying
