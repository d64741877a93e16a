/*
 * Reads the notes that a track has on the grid into bars from which puzzles can be cut. Analyze
 * sorts the notes into bars of hits and joins the hits at one step into columns, which make the
 * melodies. Drums also get beat lines, chosen by the kind of drum, and other instruments their
 * intervals and chords. Each list that is filled has one entry for each bar of the grid, empty
 * where there is nothing, so that a bar has the same index in all of them.
 */
#include "game/puzzle/engine/generator/track_bars.h"

#include <algorithm>
#include <bit>

#include "game/music/instruments/instrument.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_song.h"
#include "game/types/instrument_type.h"

namespace {
constexpr size_t ChordSize = 3;        // and the most that a block holds
constexpr size_t MostDrumsAtOnce = 7;  // that a track plays; with more, a phrase's block would sound unlike its musician

// A note within its bar.
struct Hit {
    Note note;
    int row;  // from 1
    int gridX, length;
};
using Bar = std::vector<Hit>;
using Rows = std::vector<int>;  // of two hits at one step, that of the earlier row stays

std::vector<Bar> CutIntoBars(const SequencerTrackData& track, std::span<const Note> scaleNotes, const BarGrid& grid) {
    std::vector<Bar> bars(grid.bars);
    Instrument* instrument = InstrumentManager::Instance()->GetInstrument(track.instrumentName);
    if (!instrument) return bars;
    InstrumentRows rows = instrument->Rows();
    rows.OnScaleChange(scaleNotes);
    for (const GridNote& placed : track.Notes()) {
        const Note note = rows.GetNote(placed.gridY);
        // A negative gridX would otherwise index before the first bar, and one behind the grid
        // past the last.
        if (note == Note::Z || placed.length < 1 || placed.gridX < 0 || placed.gridX >= grid.FirstStep(grid.bars)) continue;
        // With 16 steps in a bar, step 21 becomes step 5 of the second bar.
        bars[placed.gridX / grid.Steps()].push_back({note, placed.gridY + 1, placed.gridX % grid.Steps(), placed.length});
    }
    return bars;
}

// The longest block that fits.
int BlockLength(int steps) { return static_cast<int>(std::bit_floor<unsigned>(std::min(steps, BarGrid::Beat))); }

// In the order in which their steps first occur.
BarMelody Columns(const Bar& bar) {
    BarMelody columns;
    for (const Hit& hit : bar) {
        auto column = std::ranges::find(columns, hit.gridX, &MySongColumnNotes::gridX);
        if (column == columns.end()) column = columns.insert(column, {.gridX = hit.gridX});
        column->notes.push_back(hit.note);
        column->length = std::max(column->length, hit.length);
    }
    return columns;
}

// And in rising order, however they were stored: intervals and chords are built from below.
void KeepLowestNotes(BarMelodies& melodies, size_t most) {
    for (BarMelody& melody : melodies) {
        for (MySongColumnNotes& column : melody) {
            std::ranges::sort(column.notes);
            column.notes.resize(std::min(column.notes.size(), most));
        }
    }
}

// Nothing rings into the next column or over the bar line, or the blocks would run behind their accompaniment.
BarMelody TrimMelodyNoteLength(BarMelody melody, const BarGrid& grid) {
    std::ranges::sort(melody, {}, &MySongColumnNotes::gridX);
    for (size_t at = 0; at < melody.size(); ++at) {
        const int end = at + 1 < melody.size() ? melody[at + 1].gridX : grid.Steps();
        // With a beat of 4, a column at step 0 of length 8 has 3 steps if the next begins at 3,
        // and is rounded down to a power of two, 2. No two columns share a step, so at least 1 is
        // left.
        melody[at].length = BlockLength(std::min(melody[at].length, end - melody[at].gridX));
    }
    return melody;
}

std::vector<std::vector<NoteGroup>> GetUniqueColumnNotes(const BarMelodies& bars, size_t notesInColumn) {
    std::vector<std::vector<NoteGroup>> found(bars.size());
    std::vector<std::vector<Note>> known;
    for (size_t bar = 0; bar < bars.size(); ++bar) {
        for (const MySongColumnNotes& column : bars[bar]) {
            // A group belongs to the first bar that has it, so a later bar with the same notes can
            // end up with none.
            if (column.notes.size() != notesInColumn || std::ranges::count(known, column.notes) > 0) continue;
            known.push_back(column.notes);
            found[bar].push_back({column.notes});
        }
    }
    return found;
}

int CountDuplicateBars(const BarMelodies& melodies) {
    int count = 0;
    for (auto bar = melodies.begin(); bar != melodies.end(); ++bar) {
        // The bars A, B, A, A count 2. Silent bars are no repeats.
        count += !bar->empty() && std::find(melodies.begin(), bar, *bar) != bar;
    }
    return count;
}

// ---- Drums

std::vector<Rows> BeatRowsOf(EInstrumentType drums, const Bar& bar) {
    using enum EInstrumentType;
    if (drums == Drum_Djembe || drums == Drum_Timpani) return {{2, 1}};
    if (drums == Drum_Machine_1) return {{3, 2, 1}};
    // Any other kind of drum has no lines, so TrackCutter makes no rhythm puzzles of it.
    if (drums != Drum_Pop) return {};
    // Fewer columns than hits means that some hits share a step. A single line would lose one of
    // them, so the bar is spread over three. Each bar is judged by itself.
    const bool isBeatOverlapping = Columns(bar).size() < bar.size();
    if (isBeatOverlapping) return {{5, 3}, {4, 2, 1}, {6, 7}};
    return {{7, 6, 5, 4, 3, 2, 1}};
}

BarMelody CombineBeatRows(const Bar& bar, const Rows& rows) {
    BarMelody line;
    for (const int row : rows) {
        for (const Hit& hit : bar) {
            // With the rows 5 and 3, hits of both at one step leave only that of 5. The line comes
            // out by row, and TrimMelodyNoteLength puts it in order of steps.
            if (hit.row != row || std::ranges::count(line, hit.gridX, &MySongColumnNotes::gridX) > 0) continue;
            line.push_back({{hit.note}, hit.gridX, hit.length});
        }
    }
    return line;
}

void AddBeatRows(MySongTrackAnalyze& track, const std::vector<Bar>& bars, const BarGrid& grid) {
    const EInstrumentType drums = InstrumentManager::GetInstrumentType(track.instrumentName);
    for (BarMelodies& line : track.beatRows) line.resize(bars.size());
    for (size_t bar = 0; bar < bars.size(); ++bar) {
        for (size_t line = 0; const Rows& rows : BeatRowsOf(drums, bars[bar])) {
            track.beatRows.at(line++)[bar] = TrimMelodyNoteLength(CombineBeatRows(bars[bar], rows), grid);
        }
    }
    for (BarMelodies& line : track.beatRows) TrackBars::AddEmptyNotes(line, grid);
}

// Fills up from the end of the last block, so the blocks must already be trimmed and in order.
// With a beat of 4, a gap of 7 steps gets rests of 4, 2 and 1.
void FillGapWithEmptyNotes(BarMelody& melody, int end) {
    int step = melody.empty() ? 0 : melody.back().gridX + melody.back().length;
    for (; step < end; step += melody.back().length) melody.push_back({{Note::Z}, step, BlockLength(end - step)});
}
}  // namespace

MySongTrackAnalyze TrackBars::Analyze(const SequencerTrackData& track, std::span<const Note> scaleNotes, const BarGrid& grid) {
    MySongTrackAnalyze result{.instrumentName = track.instrumentName,
                              .isDrums = InstrumentManager::IsDrumInstrument(track.instrumentName)};
    const std::vector<Bar> bars = CutIntoBars(track, scaleNotes, grid);
    for (const Bar& bar : bars) result.melodies.push_back(Columns(bar));
    // Must come before the search for intervals and chords. It cuts a column of five notes to its
    // three lowest, which then count as a chord, and its sorting makes equal columns compare as
    // equal.
    KeepLowestNotes(result.melodies, result.isDrums ? MostDrumsAtOnce : ChordSize);
    if (result.isDrums) {
        AddBeatRows(result, bars, grid);
    } else {
        result.intervals = GetUniqueColumnNotes(result.melodies, 2);
        result.chords = GetUniqueColumnNotes(result.melodies, ChordSize);
    }
    for (BarMelody& melody : result.melodies) melody = TrimMelodyNoteLength(std::move(melody), grid);
    // Counted after the trimming, so that tails which are cut off anyway don't make two bars
    // differ.
    result.duplicateBars = CountDuplicateBars(result.melodies);
    return result;
}

void TrackBars::AddEmptyNotes(BarMelodies& melodies, const BarGrid& grid) {
    for (BarMelody& melody : melodies) {
        // A silent bar must stay empty: AddRhythm tells by it where a line ends, and AddBar gives
        // it whole beats of rest.
        if (melody.empty()) continue;
        BarMelody filled;
        for (MySongColumnNotes& column : melody) {
            FillGapWithEmptyNotes(filled, column.gridX);
            filled.push_back(std::move(column));
        }
        FillGapWithEmptyNotes(filled, grid.Steps());
        melody = std::move(filled);
    }
}
