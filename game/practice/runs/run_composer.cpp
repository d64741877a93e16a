/*
 * Composes a practice run from the chosen options: a scale, a pattern or random notes. Compose
 * fills in the song's main data and the upper notes first, then hands over to one of three track
 * builders. Each builder gets its rhythm from PlanBeats and its pitches as groups of stacked
 * notes, and AddTrack joins the two, matching slot and group by position. Pitches are handled as
 * indexes into a scale, so a step means a note of the scale and not a semitone.
 */
#include "game/practice/runs/run_composer.h"

#include "game/music/instruments/instrument_data.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/types/instrument_type.h"

namespace {
// Counted from the lowest note: in C major, C plus 2 steps is E and plus 4 is G.
constexpr int Third = 2, Fifth = 4;  // steps of the scale
constexpr int MostPentatonicPatternBars = 3;
constexpr int MostRunsOfOneForm = 2;

std::vector<int> UpperNotesOf(EScaleNoteType type) {
    switch (type) {
        case EScaleNoteType::Interval_3: return {Third};
        case EScaleNoteType::Interval_5: return {Fifth};
        case EScaleNoteType::Chord_Triad: return {Third, Fifth};
        default: return {};
    }
}

// Intervals and chords lie lower, to leave room for their upper notes.
int OctavesFor(const PracticeTables& tables, size_t upperNotes) {
    if (upperNotes == 0) return 0;
    return upperNotes == 1 ? tables.puzzleOctaveOffsetIntervalBlocks : tables.puzzleOctaveOffsetChordBlocks;
}

int OctaveOfPuzzles(const std::string& instrument) {
    // A negative default note counts as octave 0; note 48 divided by 12 gives octave 4.
    return std::max(ToInt(InstrumentManager::GetPuzzleDefaultNote(instrument)), 0) / SemitonesPerOctave;
}
}  // namespace

// The options and the variety are held by reference and must outlive the composer. Composing
// changes the variety, so that the next run can differ.
RunComposer::RunComposer(const PracticeOptions& options, RunVariety& variety, int completedRuns)
    : m_Options(options),
      m_Variety(variety),
      m_CompletedRuns(completedRuns),
      m_Theme(options.CurrentGameType()),
      m_Instrument(InstrumentManager::GetInstrumentId(options.CurrentInstrument())) {}

PracticeRun RunComposer::Compose() {
    SequencerMainData& main = m_Run.song.songMainData;
    main.activeTracks = m_Options.CurrentTables().tracksCount;
    main.tempo = m_Options.CurrentTempo();
    main.timeSignature = m_Options.CurrentTimeSignature();
    main.SetScale(m_Options.CurrentScaleType(), m_Options.CurrentScaleKey());

    if (m_Theme == ELevelType::Interval) {
        const int chosen = m_Options.CurrentIntervalDegreeValue();
        m_Run.intervalDegree = chosen == RandomChoice ? GetRandomInterval() : chosen;
        // A degree counts the lowest note too, so a third is 2 steps up.
        m_UpperNotes = {m_Run.intervalDegree - 1};
    }
    if (m_Theme == ELevelType::Chord) m_UpperNotes = UpperNotesOf(EScaleNoteType::Chord_Triad);

    if (m_Theme == ELevelType::Stairs) {
        CreateScaleTrack();
    } else if (const MelodyPattern* pattern = m_Options.CurrentPattern()) {
        CreatePatternMelodyTrack(*pattern);
    } else {
        CreateRandomMelodyTracks();
    }
    // The run is moved out, so a composer is good for one Compose only.
    return std::move(m_Run);
}

BeatPlan RunComposer::PlanBeats(int slots) {
    BeatPlan plan(m_Options, m_Variety, {.slots = slots, .completedRuns = m_CompletedRuns});
    // Noted here because the plan itself is gone once the tracks are filled.
    m_Run.isPlayerProgress = plan.IsPlayerProgress();
    return plan;
}

bool RunComposer::IsPlayable(const Group& group) const {
    // An empty group passes, which lets rests through.
    return std::ranges::all_of(group,
                               [&](Note note) { return InstrumentManager::Instance()->IsSupportedNote(m_Instrument, note); });
}

RunComposer::Group RunComposer::Stack(const Scale& scale, int index) const {
    Group group{scale.At(index)};
    for (const int steps : m_UpperNotes) group.push_back(scale.At(index + steps));
    return group;
}

// What the instrument can't play stays silent, and keeps its time.
void RunComposer::AddTrack(const Slots& slots, const std::vector<Group>& groups) {
    SequencerSong& song = m_Run.song;
    SequencerTrackData track(m_Instrument, static_cast<int>(song.songTracksData.size()) + 1, 0);
    // There may be fewer groups than slots, and the remaining slots stay silent; more groups than
    // slots would throw.
    for (size_t place = 0; place < groups.size(); ++place) {
        if (!IsPlayable(groups[place])) continue;
        const BeatPlan::Slot& slot = slots.at(place);
        for (int repeat = 0; repeat < slot.count; ++repeat) {
            for (const Note note : groups[place]) {
                // A slot at step 8 with 2 steps and a count of 2 gives notes at 8 and 10.
                track.AddNote({.gridX = slot.start + repeat * slot.steps,
                               .gridY = InstrumentManager::Instance()->GetNoteGridY(m_Instrument, note),
                               .length = slot.steps});
            }
        }
    }
    // The track's length has to be updated before the song takes the longest one from it.
    track.UpdateTrackLengthBars(song.songMainData.timeSignature);
    song.songMainData.songLengthBars = std::max(song.songMainData.songLengthBars, track.GetTrackLengthBars());
    song.songTracksData.push_back(std::move(track));
}

// ---- A scale

void RunComposer::CreateScaleTrack() {
    const Scale& scale = NoteManager::Instance()->CurrentScale();
    const int amount = m_Options.CurrentScaleNoteAmount();
    m_UpperNotes = UpperNotesOf(m_Options.CurrentScaleNoteType());

    int start = NoteManager::Instance()->GetInstrumentBaseScaleNoteIndex(m_Instrument);
    const auto moveBy = [&](int octaves) {
        // Moves only if the first group can be played there; otherwise the start stays where it
        // was.
        if (IsPlayable(Stack(scale, start + octaves * scale.octaveSize))) start += octaves * scale.octaveSize;
    };
    moveBy(OctavesFor(m_Options, m_UpperNotes.size()));
    // Looks at the last group: in a scale of five notes, the eighth lies 7 steps up, more than an
    // octave above the start.
    if (!IsPlayable(Stack(scale, start + amount - 1))) moveBy(-1);  // eight notes of a pentatonic scale reach far

    std::vector<Group> groups;
    for (int place = 0; place < amount; ++place) groups.push_back(Stack(scale, start + place));
    // Half of the scales run downwards.
    if (Random::Int(0, 2) == 1) std::ranges::reverse(groups);
    // One slot for each group, whatever time the slots take up in all.
    AddTrack(PlanBeats(amount).FillScale(), groups);
}

// ---- A pattern

void RunComposer::CreatePatternMelodyTrack(const MelodyPattern& pattern) {
    const bool isMelody = m_Theme == ELevelType::Melody;
    if (isMelody && m_Options.CurrentDifficulty() == ESongDifficulty::Easy) {
        m_Run.forcedMelodyPuzzleBars = pattern.forcedPuzzleBarsEasy;
    }
    const int usableBars = GetMelodyPatternArrayCountMax(pattern);
    // A melody has the bar count of its table, even if the pattern is shorter; intervals and
    // chords are as long as the usable pattern.
    const int bars = isMelody ? m_Options.CurrentTables().patternTrackBarsCount : usableBars;
    // Three usable bars give 2 starts, bar 0 and bar 2.
    const int starts = pattern.isLinearPattern ? 1 : (usableBars + 1) / 2;  // every other bar
    const Slots slots = PlanBeats(bars * Beats()).FillBars(bars);

    // The octave is that in which it fits from the highest key, so that it is the same in all keys.
    const Scale highest = NoteManager::Instance()->MakeScale(m_Options.CurrentScaleType(), Note::B1);
    // Goes down as far as octave 0 and no further.
    const int lowest = -OctaveOfPuzzles(m_Instrument);
    Placing placing{.scale = &highest,
                    .startBar = 2 * (starts - 1),
                    .octaves = std::max(lowest, OctavesFor(m_Options, m_UpperNotes.size())),
                    .isLowered = !isMelody && ChooseLoweredForm(pattern)};
    const auto isPlayable = [&](const Group& group) { return IsPlayable(group); };
    // Goes down an octave at a time until the whole pattern fits or the lowest octave is reached.
    while (placing.octaves > lowest && !std::ranges::all_of(PatternGroups(pattern, slots.size(), placing), isPlayable)) {
        --placing.octaves;
    }

    // From here on the real key and a random start are used, with the octave found above.
    placing.scale = &NoteManager::Instance()->CurrentScale();
    placing.startBar = 2 * Random::Int(0, starts);
    AddTrack(slots, PatternGroups(pattern, slots.size(), placing));
}

int RunComposer::GetMelodyPatternArrayCountMax(const MelodyPattern& pattern) const {
    const ScaleType scale = m_Options.CurrentScaleType();
    const bool isPentatonic = scale == ScaleType::Major_Pentatonic || scale == ScaleType::Minor_Pentatonic;
    const int most = InstrumentData::Of(m_Options.CurrentInstrument()).mostPatternBars;
    // At least one bar, even for an empty pattern. Four bars on an instrument that allows four
    // become three in a pentatonic scale.
    return std::clamp(static_cast<int>(pattern.bars.size()), 1, isPentatonic ? std::min(most, MostPentatonicPatternBars) : most);
}

bool RunComposer::ChooseLoweredForm(const MelodyPattern& pattern) {
    if (pattern.isForcedLowerOctaveProgression) return true;
    if (!pattern.isRandomLowerOctaveProgression) return false;
    // After two runs of the same form the other one is due; before that it is an even chance.
    const bool isLowered = m_Variety.sameFormCount >= MostRunsOfOneForm ? !m_Variety.wasLowered : Random::Int(0, 2) == 0;
    // Compares with the last form, so it has to come before that is overwritten.
    m_Variety.sameFormCount = isLowered == m_Variety.wasLowered ? m_Variety.sameFormCount + 1 : 1;
    m_Variety.wasLowered = isLowered;
    return isLowered;
}

// At most `count`: the pattern may end before.
std::vector<RunComposer::Group> RunComposer::PatternGroups(const MelodyPattern& pattern, size_t count, Placing placing) const {
    std::vector<int> cells;
    // The first empty bar ends the pattern, even if more bars follow.
    for (size_t bar = placing.startBar; bar < pattern.bars.size() && !pattern.bars[bar].empty(); ++bar) {
        cells.insert(cells.end(), pattern.bars[bar].begin(), pattern.bars[bar].end());
    }
    cells.resize(std::min(cells.size(), count));

    const Scale& scale = *placing.scale;
    // The index of the key note in the wanted octave: puzzle octave 4 with an offset of -1 lies 3
    // octaves up.
    const int root = scale.IndexOf(scale.key) + (OctaveOfPuzzles(m_Instrument) + placing.octaves) * scale.octaveSize;
    std::vector<Group> groups;
    for (const int cell : cells) {
        const Group lowered = Stack(scale, root + cell - 1 - scale.octaveSize);
        // Cells equal to the first one keep their height, and so does a group that couldn't be
        // played an octave lower.
        const bool isLowered = placing.isLowered && cell != cells.front() && IsPlayable(lowered);
        // Cells count from 1, so cell 1 is the key note and cell 5 lies 4 steps above it.
        groups.push_back(isLowered ? lowered : Stack(scale, root + cell - 1));
    }
    return groups;
}
