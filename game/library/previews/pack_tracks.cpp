/*
 * Turns the puzzles of a pack into note tables that a preview can play. LayAll takes the last
 * puzzle as the tune and lays the accompaniment to the tune's width; Lay picks the layout by the
 * kind of puzzle. Both layouts use a Writer, which moves a column through its table and stops when
 * that is full. Rows come from the instrument in the current scale, so the caller must activate
 * the pack's scale first.
 */
#include "game/library/previews/pack_tracks.h"

#include <numeric>

#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"

namespace {
constexpr int BarBeats = 4;

// Fractions of a step are cut off: with 4 steps to a beat, 1.5 beats make 6 steps and 0.3 beats
// make 1.
int Steps(float beats) { return static_cast<int>(beats * static_cast<float>(SequencerManager::Instance()->gridNoteLengthSteps)); }
float BeatsOf(const MelodyData& melody) {
    return std::accumulate(melody.LengthMultiplier().begin(), melody.LengthMultiplier().end(), 0.f);
}
const MelodyData& MelodyOf(int id) { return *NotNone(SongDataManager::Instance()->GetMelodyWithID(id)); }

// Fills a table from left to right.
struct Writer {
    SequencerTrackNoteController table;
    bool isOctaveLift;
    int column = 0;

    Writer(std::string_view instrument, int width, bool isLifted) : isOctaveLift(isLifted) {
        table.InitByGridSlots(instrument, width);
    }

    // The last group may carry the column past the width, so it is compared with >= and not for
    // equality.
    bool IsFull() const { return column >= table.GridCountX(); }

    // The groups of `notes` in the rhythm of `rhythm`; it breaks off where a group ends exactly at `breakColumn`.
    void Write(const MelodyData& notes, const MelodyData& rhythm, int breakColumn = -1) {
        // Notes and rhythm may come from different melodies, as with an ending; the shorter one
        // sets how many groups are written.
        const size_t count = std::min(notes.Notes().size(), rhythm.LengthMultiplier().size());
        for (size_t index = 0; index < count && !IsFull() && column != breakColumn; ++index) {
            Write(notes.Notes()[index], Steps(rhythm.LengthMultiplier()[index]));
        }
    }

    void Write(const NoteGroup& group, int length) {
        // Whatever was played last, a river too, has no say in a pack's octaves.
        const Ref<Instrument> instrument = InstrumentManager::Instance()->GetInstrument(table.InstrumentName());
        for (const Note note : group.notes) {
            // Nothing is added for Z or without an instrument, but the column still moves on
            // below, so the group becomes a rest and later notes keep their time.
            if (note == Note::Z || !instrument) continue;
            const InstrumentRows& rows = instrument->Rows();
            const int row = rows.GetNoteGridY(isOctaveLift ? rows.GetLiftedNote(note) : note);
            if (row >= 0) table.AddNote(row, column, length);
        }
        column += length;
    }
};

SequencerTrackNoteController LayMelody(const PuzzleData& puzzle, int melodyId, std::optional<int> width, bool isOctaveLift) {
    const MelodyData& melody = MelodyOf(melodyId);
    Writer writer(puzzle.instrument, width.value_or(Steps(BeatsOf(melody))), isOctaveLift);
    const bool hasEnding = width && melody.LastBarId() >= 0;
    // The ending takes the last bar. With a width of 64 and 16 steps to a bar, the melody repeats
    // up to column 48. The max keeps a first bar for the melody itself: at a width of 16 the break
    // falls at 16, where the table is full and no ending fits. Without an ending it is -1, which
    // no column ever equals.
    const int lastBar = hasEnding ? std::max(*width - Steps(BarBeats), Steps(BarBeats)) : -1;
    // Also ends the loop at the break column, where the next round writes nothing and the column
    // stands still.
    for (int before = -1; !writer.IsFull() && writer.column > before;) {  // an empty melody gets nowhere
        before = writer.column;
        writer.Write(melody, melody, lastBar);
    }
    // A melody that steps over the break column fills the table without an ending. The ending has
    // its own notes but the rhythm of the main melody.
    if (writer.column == lastBar) writer.Write(MelodyOf(melody.LastBarId()), melody);
    return std::move(writer.table);
}

SequencerTrackNoteController LayPhrases(const PuzzleComposeData& puzzle, std::optional<int> width) {
    const std::vector<int> ids = PuzzleDataUtils::GetComposePuzzleSolutionMelodyID(puzzle);
    std::vector<float> tails = PuzzleDataUtils::GetComposePuzzleSolutionMelodyTailLength(puzzle);
    // Phrases without a tail of their own get 0, and surplus tails are dropped, so both lists
    // share an index.
    tails.resize(ids.size());
    // A negative id is a gap of one bar. At 4 steps to a beat, a phrase of 8 beats with a tail of
    // 1, then a gap, takes 32 + 4 + 16 = 52 steps.
    const auto phraseSteps = [](int id) { return Steps(id < 0 ? BarBeats : BeatsOf(MelodyOf(id))); };
    int length = 0;
    for (size_t index = 0; index < ids.size(); ++index) length += phraseSteps(ids[index]) + Steps(tails[index]);

    Writer writer(puzzle.instrument, width.value_or(length), true);
    // A length of 0 means that no phrase would move the column, and the loop would never end; an
    // empty list is caught by the same test.
    for (size_t index = 0; length > 0 && !writer.IsFull(); index = (index + 1) % ids.size()) {
        const int next = writer.column + phraseSteps(ids[index]) + Steps(tails[index]);
        if (ids[index] >= 0) writer.Write(MelodyOf(ids[index]), MelodyOf(ids[index]));
        // The column is set, not left where the notes ended: that adds the tail or gap, and makes
        // up for steps lost when single notes were rounded down.
        writer.column = next;
    }
    return std::move(writer.table);
}
}  // namespace

std::optional<SequencerTrackNoteController> PackTracks::Lay(const PuzzleData& puzzle, std::optional<int> width) {
    if (const auto* rhythm = dynamic_cast<const PuzzleRhythmData*>(&puzzle))
        return LayMelody(puzzle, rhythm->GetMelodyId(), width, false);
    if (const auto* melody = dynamic_cast<const PuzzleMelodyData*>(&puzzle))
        return LayMelody(puzzle, melody->GetMelodyId(), width, true);
    if (const auto* phrases = dynamic_cast<const PuzzleComposeData*>(&puzzle)) return LayPhrases(*phrases, width);
    return std::nullopt;
}

std::vector<SequencerTrackNoteController> PackTracks::LayAll(const SongData& pack) {
    const auto puzzles = SongDataManager::Instance()->GetSongLevelPuzzles(pack.songId, pack.PerformanceLevelNumber());
    const auto tune = puzzles.empty() ? std::nullopt : Lay(*puzzles.back());
    if (!tune) return {};
    std::vector tracks{*tune};
    // Goes backwards from the puzzle before the tune. A pack without background tracks stops at
    // once and returns the tune alone.
    for (auto puzzle = puzzles.rbegin() + 1; puzzle != puzzles.rend() && pack.IsBackgroundTracks(); ++puzzle) {
        if (!(*puzzle)->IsBackgroundTrack()) continue;
        if (auto track = Lay(**puzzle, tune->GridCountX())) tracks.push_back(std::move(*track));
    }
    return tracks;
}
