/*
 * Keeps a track's notes as one flat array of lengths in which the cells of a column lie side by
 * side. The Init overloads end in InitByGridSlots, which fixes the size and empties the table;
 * before that it has no rows, and an added note is dropped. Single notes are written through
 * AddNote and read through GetNoteLength, so both pass the same bounds check.
 */
#include "game/music/song/track_note_controller.h"

#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"

void SequencerTrackNoteController::Init(std::string_view instrumentName) {
    Init(instrumentName, SequencerManager::Instance()->gridSlotsCountX);
}

void SequencerTrackNoteController::Init(std::string_view instrumentName, int slotCountX) {
    InitByGridSlots(instrumentName, slotCountX * SequencerManager::Instance()->gridNoteLengthSteps);
}

void SequencerTrackNoteController::InitByGridSlots(std::string_view instrumentName, int gridSlotCountX) {
    m_InstrumentName = instrumentName;
    m_Rows = InstrumentManager::Instance()->GetNoteCount(m_InstrumentName);
    m_Columns = std::max(gridSlotCountX, 0);
    RemoveAllNotes();
}

void SequencerTrackNoteController::RemoveAllNotes() { m_Cells.assign(static_cast<size_t>(m_Rows) * m_Columns, 0); }

void SequencerTrackNoteController::AddNote(int gridY, int gridX, int noteLength) {
    // Length 0 clears the cell, which is how RemoveNote works.
    if (Has(gridY, gridX)) m_Cells[CellOf(gridY, gridX)] = static_cast<uint8_t>(std::clamp(noteLength, 0, LongestNoteSteps));
}

void SequencerTrackNoteController::AddNotes(const SequencerTrackData& track) {
    for (const GridNote& note : track.Notes()) AddNote(note.gridY, note.gridX, note.length);
}

void SequencerTrackNoteController::ShiftRight(int columns) {
    // Zeros for whole columns in front move each note without a copy per row: with 5 rows and 2
    // columns 10 are inserted, and a note of column 3 is then found in column 5. The count must
    // not be negative.
    m_Cells.insert(m_Cells.begin(), static_cast<size_t>(columns) * m_Rows, 0);
    m_Columns += columns;
}

std::vector<GridNote> SequencerTrackNoteController::Notes() const {
    std::vector<GridNote> notes;
    for (int gridY = 0; gridY < m_Rows; ++gridY) {
        for (int gridX = 0; gridX < m_Columns; ++gridX) {
            if (const int length = GetNoteLength(gridY, gridX)) notes.push_back({gridX, gridY, length});
        }
    }
    return notes;
}

int SequencerTrackNoteController::GetNumberOfChordNotes(int gridX) const {
    int count = 0;
    for (int gridY = 0; gridY < m_Rows; ++gridY) count += GetNoteLength(gridY, gridX) > 0;
    return count;
}

bool SequencerTrackNoteController::IsChordOccupied(int gridX) const {
    return GetNumberOfChordNotes(gridX) >= SequencerManager::Instance()->notesOnColumnMax;
}

bool SequencerTrackNoteController::IsGridOccupied(int gridY, int gridX, int noteLength) const {
    // Starts at 0 because a long note may reach in from far left. For gridX 4, a note at 2 with
    // length 3 ends at 5 and overlaps; with length 2 it ends at 4 and doesn't.
    for (int start = 0; start < std::min(m_Columns, gridX + noteLength); ++start) {
        const int length = GetNoteLength(gridY, start);
        if (length > 0 && start + length > gridX) return true;
    }
    return false;
}

bool SequencerTrackNoteController::HasNotesFrom(int gridX) const {
    const auto first = m_Cells.begin() + CellOf(0, std::clamp(gridX, 0, m_Columns));
    return std::any_of(first, m_Cells.end(), std::identity());
}
