#pragma once

#include <span>
#include <vector>

#include "engine/data/math.h"
#include "game/music/theory/note.h"

struct InstrumentData;

// An instrument's notes in the current scale, as the rows of a grid: row 0 is the lowest. And how other notes fit its range.
class InstrumentRows {
public:
    explicit InstrumentRows(const InstrumentData& data) : m_Data(&data) {}

    void OnScaleChange();
    void OnScaleChange(std::span<const Note> scaleNotes);  // drums keep their rows

    int GetNoteCount() const { return static_cast<int>(m_ScaleNotes.size()); }
    Note GetNote(int gridY) const;                // Z outside the rows
    int GetNoteGridY(Note note) const;            // -1 where it has no row
    int GetTransposedNoteGridY(Note note) const;  // counts on above the highest row; -1 below row 0 and outside the scale
    Color GetNoteColor(int gridY) const;
    Note FindDefaultOctaveNote(bool isScaleSpecific) const;  // at which the composer and the concert's piano open

    // Moved by the octaves that the current puzzle or pack is lifted. A drum is no other drum an octave higher.
    Note GetLiftedNote(Note playNote) const;
    Note GetOctaveFixedNote(Note playNote) const;  // the same, but for rivers
    // The octaves by which a note must move to be played; 0 also where the current lift goes that far already.
    int CalculatePuzzleOctaveLift(Note playNote, int currentOctaveLift) const;

private:
    int FindFirstScaleRoot(std::span<const Note> scaleNotes) const;

    const InstrumentData* m_Data;
    std::vector<Note> m_ScaleNotes;
    int m_FirstScaleRootIndex = 0;
};
