/*
 * Cuts the bars of each track into groups and turns the groups into puzzles. TrackCutter first
 * settles how many bars a group of its track has; then CutGroup adds a melody for each group that
 * sounds, with beat lines on drums, or with intervals and chords on other instruments. It writes
 * emptyBarOrder along with them, so that the phrases can later be put together with their silent
 * bars. At the end the puzzles of all tracks are sorted into one order of play.
 */
#include "game/puzzle/engine/generator/song_material.h"

#include "game/puzzle/engine/generator/puzzle_song_analyze_manager.h"

namespace {
int LargestDivisor(int number, int atMost) {
    // At least 1, which divides everything, so the search ends: 6 bars with a limit of 4 give 3.
    int divisor = std::max(atMost, 1);
    while (number % divisor != 0) --divisor;
    return divisor;
}

int SoundingSteps(const BarMelody& melody) {
    int steps = 0;
    for (const MySongColumnNotes& column : melody) steps += column.IsRest() ? 0 : column.length;
    return steps;
}

// Adds the material of one track.
class TrackCutter {
public:
    SongMaterial& material;
    const MySongTrackAnalyze& track;
    const BarGrid& grid;
    const PuzzleSongAnalyzeManager& rules;

    void Cut() {
        // Must come first: CutGroup writes to this entry, and Begin takes the track's number,
        // counted from 1, from how many there are.
        material.emptyBarOrder.emplace_back();
        const int bars = BarsPerPuzzle();
        for (int first = 0; first < grid.bars; first += bars) CutGroup(first, first + bars);
    }

private:
    int BarsPerPuzzle() const {
        if (grid.bars == 1) return 1;
        if (track.isDrums) return BarsPerRhythm();
        // A step of 0 would keep Cut on the first bar for good.
        return std::max(rules.OverrideRulesMelodyPuzzleBarCount(BarsPerMelody(), grid.bars), 1);
    }

    int BarsPerRhythm() const {
        // With a limit of 2, 4 bars that all differ go in pairs. With one repeat among them it is
        // 3 that gets divided, which gives 1, and FallBackBars decides.
        const int most = rules.maxBarsPerRhythmPuzzle, bars = LargestDivisor(grid.bars - track.duplicateBars, most);
        return bars == 1 || (bars == most && track.duplicateBars > 0) ? FallBackBars() : bars;
    }

    int BarsPerMelody() const {
        const int most = rules.GetMaxBarsPerMelodyPuzzle(), bars = LargestDivisor(grid.bars, most);
        // Single bars let RecordMaker find repeats that pairs could hide. In a song of two bars
        // one repeat is enough for this, in a longer one it takes two.
        const bool isRepetitive = track.duplicateBars > (grid.bars == 2 ? 0 : 1);
        return bars == 1 || (bars == most && (isRepetitive || IsCrowded(bars))) ? FallBackBars() : bars;
    }

    bool IsCrowded(int bars) const {
        if (!rules.IsLimitingBlocks()) return false;
        for (int first = 0; first < grid.bars; first += bars) {
            // One group over the limit settles it for the whole track: at 12, a group of 13
            // blocks. Rests don't count.
            if (NoteBlockCount(first, first + bars) > rules.maxSolutionNotesPerTwoBars) return true;
        }
        return false;
    }

    // Bar by bar, unless one of them is too thin for a puzzle.
    int FallBackBars() const {
        const int least = rules.minSolutionNotesPerOneBars * BarGrid::Beat;
        const bool hasThinBar = std::ranges::any_of(track.melodies, [=](const auto& bar) { return SoundingSteps(bar) < least; });
        return grid.bars % 2 == 0 && hasThinBar ? 2 : 1;
    }

    int NoteBlockCount(int first, int end) const {
        int count = 0;
        for (int bar = first; bar < end; ++bar) {
            count += std::ranges::count_if(track.melodies.at(bar), std::not_fn(&MySongColumnNotes::IsRest));
        }
        return count;
    }

    void CutGroup(int first, int end) {
        const int blocks = NoteBlockCount(first, end);
        std::vector<bool>& order = material.emptyBarOrder.back();
        // A silent group gives one true for each of its bars, a sounding one a single false. In
        // pairs, two silent bars and two that sound give true, true, false. AddCompose relies on
        // this.
        order.insert(order.end(), blocks == 0 ? end - first : 1, blocks == 0);
        if (blocks == 0) return;

        // Stays a local until the end, since the calls below grow material.puzzles, and a
        // reference into it would dangle.
        MySongPuzzle melody = Begin(ELevelType::Melody, first);
        for (int bar = first; bar < end; ++bar) AddBar(melody, track.melodies[bar]);
        if (track.isDrums) {
            for (int row = 1; row <= MySongTrackAnalyze::BeatRowCount; ++row) AddRhythm(row, first, end);
        } else {
            for (int bar = first; bar < end; ++bar) AddHarmonies(bar);
            melody.barNumber = end;  // behind the intervals and chords that it is made of
            melody.innerSortValue = std::numeric_limits<int>::max();
            melody.extraFloatingNotes = ExtraNotes(blocks, end - first);
            rules.RemoveEmptyNotesFromMelody(melody);
        }
        material.puzzles.push_back(std::move(melody));
    }

    int ExtraNotes(int blocks, int bars) const {
        // With limits of 10 and 4, two bars of 8 blocks get 2 more, those of 3 blocks get 4
        // instead of 7, and those of 11 get none.
        const int wanted =
            bars == 2 ? rules.maxSolutionNotesPerTwoBarsExtraFloatingNotes : rules.maxSolutionNotesPerOneBarExtraFloatingNotes;
        return std::max(std::min(wanted - blocks, rules.extraFloatingNotesPerMelodyPuzzleMax), 0);
    }

    // It ends with its last hit's bar.
    void AddRhythm(int row, int first, int end) {
        // Only silent bars at the end are cut. The line still begins at the group's first bar, so
        // that all lines of a group share the bar number by which RecordMaker joins them.
        const BarMelodies& line = track.beatRows[row - 1];
        while (end > first && line[end - 1].empty()) --end;
        if (end == first) return;
        MySongPuzzle rhythm = Begin(ELevelType::RiverMelody, first);
        rhythm.beatRowIndex = row;
        for (int bar = first; bar < end; ++bar) AddBar(rhythm, line[bar]);
        material.puzzles.push_back(std::move(rhythm));
    }

    void AddHarmonies(int bar) {
        const auto add = [&](ELevelType kind, const std::vector<NoteGroup>& groups, std::array<int, 2> extraNotes) {
            for (int place = 0; const NoteGroup& group : groups) {
                MySongPuzzle& puzzle = material.puzzles.emplace_back(Begin(kind, bar));
                puzzle.innerSortValue = place++;
                // Drawn at random, so two runs on the same song can differ.
                puzzle.extraFloatingNotes = extraNotes[Random::Int(0, 2)];
                puzzle.AddNoteGroup(group.notes, BarGrid::Beat);
            }
        };
        if (rules.IsEnableIntervalPuzzles()) {
            add(ELevelType::Interval, track.intervals[bar], {rules.extraNotesIntervalMin, rules.extraNotesIntervalMax});
        }
        if (rules.IsEnableChordPuzzles()) {
            add(ELevelType::Chord, track.chords[bar], {rules.extraNotesChordMin, rules.extraNotesChordMax});
        }
    }

    MySongPuzzle Begin(ELevelType kind, int bar) const {
        return {.puzzleType = kind,
                .instrumentName = track.instrumentName,
                .trackNumber = static_cast<int>(material.emptyBarOrder.size()),
                .barNumber = bar + 1,
                .backgroundTrackBarNumber = bar + 1};
    }

    void AddBar(MySongPuzzle& puzzle, const BarMelody& bar) const {
        for (const MySongColumnNotes& column : bar) puzzle.AddNoteGroup(column.notes, column.length);
        // An empty bar still takes its time: four beats become four rests.
        for (int beat = 0; bar.empty() && beat < grid.beats; ++beat) puzzle.AddNoteGroup({Note::Z}, BarGrid::Beat);
    }
};
}  // namespace

SongMaterial SongMaterial::Of(std::span<const MySongTrackAnalyze> tracks, const BarGrid& grid,
                              const PuzzleSongAnalyzeManager& rules) {
    SongMaterial material;
    for (const MySongTrackAnalyze& track : tracks) TrackCutter{material, track, grid, rules}.Cut();
    // Stable, so puzzles that IsBefore doesn't tell apart stay in the order in which they were
    // cut.
    std::ranges::stable_sort(material.puzzles, &MySongPuzzle::IsBefore);
    return material;
}
