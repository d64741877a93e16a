#pragma once

#include <cstdint>

#include "game/music/song/sequencer_song.h"

// A track in the form in which it is played and edited: a row for each note of its instrument in the current scale, a
// column for each step, and in a cell the length of the note that starts there. Outside the table all cells read 0.
class SequencerTrackNoteController {
public:
    // Each leaves it empty.
    void Init(std::string_view instrumentName);                  // as wide as the song
    void Init(std::string_view instrumentName, int slotCountX);  // beats
    void InitByGridSlots(std::string_view instrumentName, int gridSlotCountX);
    void RemoveAllNotes();

    void AddNote(int gridY, int gridX, int noteLength);  // may overlap others: ask IsGridOccupied first
    void AddNotes(const SequencerTrackData& track);
    void RemoveNote(int gridY, int gridX) { AddNote(gridY, gridX, 0); }
    void ShiftRight(int columns);  // it grows by so many empty columns at its beginning

    const std::string& InstrumentName() const { return m_InstrumentName; }
    int GridCountX() const { return m_Columns; }
    int GridCountY() const { return m_Rows; }
    int GetNoteLength(int gridY, int gridX) const { return Has(gridY, gridX) ? m_Cells[CellOf(gridY, gridX)] : 0; }
    std::vector<GridNote> Notes() const;  // row by row

    int GetNumberOfChordNotes(int gridX) const;  // that start there
    bool IsChordOccupied(int gridX) const;       // no more may
    bool IsIntervalGridX(int gridX) const { return GetNumberOfChordNotes(gridX) == 2; }
    bool IsChordGridX(int gridX) const { return GetNumberOfChordNotes(gridX) == 3; }
    bool IsGridOccupied(int gridY, int gridX, int noteLength) const;  // such a note would overlap one of its row
    bool HasNotesFrom(int gridX) const;

private:
    bool Has(int gridY, int gridX) const { return gridY >= 0 && gridY < m_Rows && gridX >= 0 && gridX < m_Columns; }
    int CellOf(int gridY, int gridX) const { return gridX * m_Rows + gridY; }

    std::string m_InstrumentName;
    std::vector<uint8_t> m_Cells;  // column by column, as they are played
    int m_Rows = 0, m_Columns = 0;
};
