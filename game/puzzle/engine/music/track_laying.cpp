/*
 * Turns lengths in quarter notes into grid columns and writes a puzzle's melodies into a track's
 * table. FillWithBars walks a list of melodies and hands each to AddMelody, which lays one step
 * after another through AddGroup. The running column is passed along and returned, so each melody
 * starts where the one before it ended.
 */
#include "game/puzzle/engine/music/track_laying.h"

#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/track_note_controller.h"

namespace {
// A row may name more notes than lengths, or fewer.
size_t StepCount(const MelodyData& melody) { return std::min(melody.Notes().size(), melody.LengthMultiplier().size()); }
}  // namespace

// The cast cuts off fractions: at 4 columns per quarter note, 0.5 gives 2 and 0.2 gives 0.
int TrackLaying::Columns(float quarterNotes) {
    return static_cast<int>(quarterNotes * static_cast<float>(SequencerManager::Instance()->gridNoteLengthSteps));
}

// Each step is cut to whole columns before adding, as in AddMelody, so the sum equals the distance
// AddMelody moves without an end.
int TrackLaying::Columns(const MelodyData& melody) {
    int columns = 0;
    for (size_t step = 0; step < StepCount(melody); ++step) columns += Columns(melody.LengthMultiplier()[step]);
    return columns;
}

void TrackLaying::AddGroup(SequencerTrackNoteController& table, const NoteGroup& group, int column, int length) {
    const InstrumentManager& instruments = *InstrumentManager::Instance();
    const std::string& instrument = table.InstrumentName();
    for (const Note note : group.notes) {
        if (note == Note::Z) continue;
        table.AddNote(instruments.GetNoteGridY(instrument, instruments.GetOctaveFixedNote(instrument, note)), column, length);
    }
}

// Without an end the comparison always differs, so the whole melody is laid. With one, laying
// stops only where a step would start exactly on it.
int TrackLaying::AddMelody(SequencerTrackNoteController& table, const MelodyData& melody, int column, std::optional<int> end) {
    for (size_t step = 0; step < StepCount(melody) && column != end; ++step) {
        const int length = Columns(melody.LengthMultiplier()[step]);
        AddGroup(table, melody.Notes()[step], column, length);
        column += length;
    }
    return column;
}

void TrackLaying::FillWithBars(SequencerTrackNoteController& table, std::span<const int> melodyIds,
                               std::span<const float> tails) {
    const SongDataManager& songs = *SongDataManager::Instance();
    const int width = table.GridCountX(), bar = SequencerManager::Instance()->GetGridCountPerBar();
    // In a table of 64 columns with bars of 16, the ending starts at column 48.
    const int lastBar = std::max(width - bar, bar);
    // Each round moves on by a column at least, unless a melody is empty.
    for (int round = 0, column = 0; !melodyIds.empty() && round < width && column < width; ++round) {
        const size_t index = round % melodyIds.size();
        const int id = melodyIds[index];
        const MelodyData* melody = id < 0 ? nullptr : songs.GetMelodyWithID(id);
        if (!melody) {
            column += bar;
            continue;
        }
        // A melody with no ending is laid whole; its tail then adds silent columns, or none if the
        // list of tails is shorter.
        if (melody->LastBarId() < 0) {
            column = AddMelody(table, *melody, column) + (index < tails.size() ? Columns(tails[index]) : 0);
            continue;
        }
        column = AddMelody(table, *melody, column, lastBar);
        if (column != lastBar) continue;
        AddMelody(table, *songs.GetMelodyWithID(melody->LastBarId()), column);
        return;
    }
}
