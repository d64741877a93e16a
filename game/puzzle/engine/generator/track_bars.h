#pragma once

#include <array>
#include <span>

#include "game/music/theory/note.h"

class SequencerTrackData;

// The steps of a song; bars count from 0.
struct BarGrid {
    static constexpr int Beat = 4;

    int bars = 0, beats = 4;

    int Steps() const { return beats * Beat; }
    int FirstStep(int bar) const { return bar * Steps(); }
};

// The notes that start at one step, or a rest.
struct MySongColumnNotes {
    std::vector<Note> notes;
    int gridX = 0;   // counted from the start of its bar
    int length = 0;  // 1, 2 or 4 steps: there are no other blocks

    bool IsRest() const { return notes.front() == Note::Z; }
    bool operator==(const MySongColumnNotes&) const = default;
};

using BarMelody = std::vector<MySongColumnNotes>;  // empty for a silent bar, which gets no rests
using BarMelodies = std::vector<BarMelody>;

// A track, bar by bar.
struct MySongTrackAnalyze {
    static constexpr int BeatRowCount = 3;

    std::string instrumentName;
    bool isDrums = false;
    BarMelodies melodies;
    int duplicateBars = 0;  // that repeat an earlier one note for note
    // Of a melodic track: each in the first bar that has it.
    std::vector<std::vector<NoteGroup>> intervals, chords;
    // Of drums: their rows joined into lines of one hit at a time, with rests.
    std::array<BarMelodies, BeatRowCount> beatRows;
};

namespace TrackBars {
// Its melodies have no rests yet. Notes on rows that the instrument lacks in that scale are passed over.
MySongTrackAnalyze Analyze(const SequencerTrackData& track, std::span<const Note> scaleNotes, const BarGrid& grid);
void AddEmptyNotes(BarMelodies& melodies, const BarGrid& grid);
}  // namespace TrackBars
