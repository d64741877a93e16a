/*
 * Lets a change to the notes be tried again from the same starting point. BringBack comes before
 * the change and NoteOutcome after it. If the notes are still what the last change left, BringBack
 * restores the song from before it; otherwise the present song becomes the new starting point.
 */
#include "game/composer/written_notes.h"

#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"

namespace {
SequencerManager& Model() { return *SequencerManager::Instance(); }

std::vector<std::vector<GridNote>> NotesNow() {
    std::vector<std::vector<GridNote>> notes;
    for (const SequencerTrackData* track : Model().Tracks()) notes.push_back(track->Notes());
    return notes;
}
}  // namespace

void WrittenNotes::BringBack() {
    m_IsChanging = true;
    if (!m_Song || NotesNow() != m_Outcome) {
        m_Song = Model().Song();
        m_PreChromatic = NoteManager::Instance()->GetPreChromaticScaleType();
        return;
    }
    const std::vector<SequencerTrackData*> tracks = Model().Tracks();
    // Relies on the model's tracks standing in the same order as in the stored song.
    for (size_t index = 0; index < tracks.size(); ++index) tracks[index]->SetNotes(m_Song->songTracksData[index].Notes());
    Model().SetSongScale(m_Song->songMainData.scaleType, m_Song->songMainData.scaleKey);
    NoteManager::Instance()->SetPrechromaticScaleType(m_PreChromatic);
}

void WrittenNotes::NoteOutcome() {
    // Without a BringBack before it, this records nothing, so other edits are never taken for an
    // outcome.
    if (std::exchange(m_IsChanging, false)) m_Outcome = NotesNow();
}
