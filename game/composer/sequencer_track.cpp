/*
 * Holds a track's notes twice: in the song's data, and in a table that has cells only for the
 * instrument's rows and the song's steps. Edits go to the table first, and WriteSong then carries
 * them to the data; clearing and reversing change the data and refill the table from it. Either
 * way OnTableChanged renews the sorted list and the player's schedule.
 */
#include "game/composer/sequencer_track.h"

#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"

SequencerTrack::SequencerTrack(int trackNumber) : m_TrackNumber(trackNumber) {
    // The table comes first, as the instrument's name and the row count are read from it.
    m_Table.Init(Data().instrumentName);
    InstrumentManager::Instance()->EnableAudioSources(InstrumentName(), true);
    player.Init(InstrumentName(), m_Table);
    player.SetMasterVolume(Data().trackVolume);
    // Works on the song's data, so it has to run before the table is filled from there.
    ClearInvalidChords();
    FillTable();
}

SequencerTrackData& SequencerTrack::Data() const { return *NotNone(SequencerManager::Instance()->GetTrack(m_TrackNumber)); }

// ---- The rules

bool SequencerTrack::IsDrum() const { return InstrumentManager::IsDrumInstrument(InstrumentName()); }

int SequencerTrack::NotesOnColumnMax() const {
    if (IsDrum()) return std::numeric_limits<int>::max();
    return InstrumentManager::IsEnableSequencerChords(InstrumentName()) ? SequencerManager::Instance()->notesOnColumnMax : 1;
}

int SequencerTrack::FreeLength(GridNote note) const {
    // A note of length 8 on step 28 of 32 has at most 4 steps; if its row has another note on step
    // 30, it gets 2. The result is at least 1.
    const int most = std::min({note.length, StepCount() - note.gridX, LongestNoteSteps});
    int length = 1;
    while (length < most && m_Table.GetNoteLength(note.gridY, note.gridX + length) == 0) ++length;
    return length;
}

// A column that holds more notes than the instrument can play at once is emptied.
void SequencerTrack::ClearInvalidChords() {
    std::vector<GridNote> notes = Data().Notes();
    std::map<int, int> counts;
    // Notes above the table's rows count as 0 and are not erased, since they are not heard.
    for (const GridNote& note : notes) counts[note.gridX] += note.gridY < RowCount();
    const int most = NotesOnColumnMax();
    const auto isInvalid = [&](const GridNote& note) { return note.gridY < RowCount() && counts[note.gridX] > most; };
    if (std::erase_if(notes, isInvalid) > 0) Data().SetNotes(notes);
}

// ---- Changes

void SequencerTrack::AddNote(GridNote note) {
    m_Table.AddNote(note.gridY, note.gridX, note.length);
    OnTableChanged();
    WriteSong();
}

void SequencerTrack::RemoveNote(GridNote note) {
    LiftNote(note);
    WriteSong();
}

void SequencerTrack::LiftNote(GridNote note) {
    m_Table.RemoveNote(note.gridY, note.gridX);
    OnTableChanged();
}

void SequencerTrack::DeleteAllNotes() {
    // This also drops the notes that have no cell, which WriteSong would have kept.
    Data().SetNotes({});
    player.FadeOutNotes();
    FillTable();
}

// Notes that ended together would begin together. Where that is too many, the longer ones give up their first steps.
void SequencerTrack::ReverseNotes() {
    std::vector<GridNote> notes = Data().Notes(), reversed;
    // Shorter notes come first and take their columns, so the longer ones, which have steps to
    // spare, do the yielding.
    std::ranges::stable_sort(notes, {}, &GridNote::length);
    std::vector<int> counts(StepCount());
    const int most = NotesOnColumnMax();
    for (GridNote note : notes) {
        if (note.gridX < StepCount() && note.length > 0) {
            note.length = std::min(note.length, StepCount() - note.gridX);
            note.gridX = StepCount() - note.length - note.gridX;
            if (note.gridY < RowCount()) {
                // With one note to a column and 16 steps, notes of length 2 and 4 that both end at
                // step 8 would both begin there. The shorter takes step 8, and the longer begins
                // at 9 with length 3. A note that runs out of steps is dropped.
                for (; note.length > 0 && counts[note.gridX] >= most; --note.length) ++note.gridX;
                if (note.length == 0) continue;
                ++counts[note.gridX];
            }
        }
        // Notes beyond the last step or without length are kept unchanged.
        reversed.push_back(note);
    }
    Data().SetNotes(reversed);
    FillTable();
    WriteSong();
}

void SequencerTrack::SetVolume(float volume) {
    Data().trackVolume = volume;
    player.SetMasterVolume(volume);
}

void SequencerTrack::PlayNote(GridNote note) const {
    player.FadeOutNotes();
    InstrumentManager::Instance()->PlayNote(InstrumentName(), note.gridY, note.length, Volume());
}

void SequencerTrack::FillTable() {
    m_Table.RemoveAllNotes();
    m_Table.AddNotes(Data());
    OnTableChanged();
}

void SequencerTrack::OnTableChanged() {
    m_Notes = m_Table.Notes();
    std::ranges::stable_sort(m_Notes, {}, &GridNote::gridX);
    player.RefreshScheduleNotes();
}

void SequencerTrack::WriteSong() {
    std::vector<GridNote> notes = m_Notes;
    for (const GridNote& note : Data().Notes()) {
        // The table knows nothing of these notes, so without this they would be lost from the song
        // at the first edit.
        if (note.gridX >= StepCount() || note.gridY >= RowCount()) notes.push_back(note);
    }
    Data().SetNotes(notes);
}
