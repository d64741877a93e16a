#pragma once

#include "game/music/song/track_audio_controller.h"
#include "game/music/song/track_note_controller.h"

// A track of the loaded song while the composer is open: its table of notes, its player, and the rules of editing.
// Every change is in the song, and is heard, when the call returns. The song keeps the notes for which the table has no cell.
class SequencerTrack {
public:
    SequencerTrackAudioController player;

    explicit SequencerTrack(int trackNumber);
    SequencerTrack(const SequencerTrack&) = delete;

    int TrackNumber() const { return m_TrackNumber; }
    const std::string& InstrumentName() const { return m_Table.InstrumentName(); }
    bool IsDrum() const;
    float Volume() const { return player.MasterVolume(); }
    int StepCount() const { return m_Table.GridCountX(); }
    int RowCount() const { return m_Table.GridCountY(); }
    const std::vector<GridNote>& Notes() const { return m_Notes; }  // those that are seen and heard, from left to right

    bool IsGridOccupied(GridNote note) const { return m_Table.IsGridOccupied(note.gridY, note.gridX, note.length); }
    bool IsFullChordNotes(int gridX) const { return m_Table.GetNumberOfChordNotes(gridX) >= NotesOnColumnMax(); }
    int FreeLength(GridNote note) const;  // its length, but only up to the next note of its row or the song's end

    void AddNote(GridNote note);
    void RemoveNote(GridNote note);
    void LiftNote(GridNote note);  // for a drag: out of the table, but still in the song until it is added again
    void DeleteAllNotes();
    void ReverseNotes();
    void SetVolume(float volume);
    void PlayNote(GridNote note) const;  // at once, in place of what the instrument sounds

private:
    SequencerTrackData& Data() const;
    int NotesOnColumnMax() const;
    void ClearInvalidChords();
    void FillTable();
    void OnTableChanged();
    void WriteSong();

    int m_TrackNumber;
    SequencerTrackNoteController m_Table;
    std::vector<GridNote> m_Notes;
};
