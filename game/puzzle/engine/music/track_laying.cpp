#include "game/puzzle/engine/music/track_laying.h"

#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/track_note_controller.h"

namespace {
// From `column` until the melody or `end` is reached; gives the column after it.
int Lay(SequencerTrackNoteController& table, const MelodyData& melody, int column, std::optional<int> end = {}) {
    const size_t count = std::min(melody.Notes().size(), melody.LengthMultiplier().size());
    for (size_t index = 0; index < count && column != end; ++index) {
        const int length = TrackLaying::Columns(melody.LengthMultiplier()[index]);
        TrackLaying::AddGroup(table, melody.Notes()[index], column, length);
        column += length;
    }
    return column;
}
}  // namespace

int TrackLaying::Columns(float quarterNotes) {
    return static_cast<int>(quarterNotes * static_cast<float>(SequencerManager::Instance()->gridNoteLengthSteps));
}

void TrackLaying::AddGroup(SequencerTrackNoteController& table, const NoteGroup& group, int column, int length) {
    const InstrumentManager& instruments = *InstrumentManager::Instance();
    const std::string& instrument = table.InstrumentName();
    for (const Note note : group.notes) {
        if (note == Note::Z) continue;
        table.AddNote(instruments.GetNoteGridY(instrument, instruments.GetOctaveFixedNote(instrument, note)), column, length);
    }
}

void TrackLaying::FillWithBars(SequencerTrackNoteController& table, std::span<const int> melodyIds) {
    const SongDataManager& songs = *SongDataManager::Instance();
    const int width = table.GridCountX(), bar = SequencerManager::Instance()->GetGridCountPerBar();
    const int lastBar = std::max(width - bar, bar);
    // Each round moves on by a column at least, unless a melody is empty.
    for (int round = 0, column = 0; !melodyIds.empty() && round < width && column < width; ++round) {
        const int id = melodyIds[round % melodyIds.size()];
        const MelodyData* melody = id < 0 ? nullptr : songs.GetMelodyWithID(id);
        if (!melody) {
            column += bar;
            continue;
        }
        if (melody->LastBarId() < 0) {
            column = Lay(table, *melody, column);
            continue;
        }
        column = Lay(table, *melody, column, lastBar);
        if (column != lastBar) continue;
        Lay(table, *songs.GetMelodyWithID(melody->LastBarId()), column);
        return;
    }
}
