// The RunComposer's runs without a pattern. They keep to a few different notes, so that the ear meets each again.

#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/runs/draws.h"
#include "game/practice/runs/run_composer.h"
#include "game/types/instrument_type.h"

namespace {
constexpr int MostPlayableDraws = 60, MostNewDraws = 100;
// Indexed by the number of upper notes: a single note has 7 possible starts, an interval 5 and a
// chord 3.
constexpr int LowestNotes[] = {7, 5, 3};  // among which a note, an interval and a chord begin, from the key note up
constexpr int KickAndSnare = 2, DefaultInterval = 3;
constexpr float RestChanceStep = 0.05f;

int BarsOfRandomRun(const PracticeDifficulty& tables) {
    // Only the entry for 0 completions is used; without one the run has a single bar.
    const auto entry = std::ranges::find(tables.trackBars, 0, &PracticeTrackBars::practiceCompletions);
    return entry == tables.trackBars.end() ? 1 : entry->trackBars;
}

bool DrawRest(PracticeRange chances) {
    if (chances.max <= 0) return false;
    const int steps = RoundToInt((chances.max - chances.min) / RestChanceStep);
    // Draws the chance itself in steps of 0.05: a range of 0.1 to 0.3 has 4 steps, so 0.1, 0.15,
    // 0.2, 0.25 or 0.3. The cap holds if rounding would go above the maximum.
    const float chance = std::min(chances.min + RestChanceStep * static_cast<float>(Random::Int(0, steps + 1)), chances.max);
    return Random::Float() < chance;
}
}  // namespace

int RunComposer::GetRandomInterval() const {
    const IntervalDegree& degrees = m_Options.CurrentTables().intervalDegree;
    if (degrees.interval.empty()) return DefaultInterval;
    if (degrees.isEvenRandom) return Random::OneOf(degrees.interval);
    // The weights may not outnumber the intervals, or the lookup throws.
    return degrees.probability.empty() ? DefaultInterval : degrees.interval.at(Draws::WeightedIndex(degrees.probability));
}

void RunComposer::CreateRandomMelodyTracks() {
    const PracticeDifficulty& tables = m_Options.CurrentTables();
    const int bars = BarsOfRandomRun(tables);
    // The budget and the heard groups are shared by all tracks, so later tracks repeat what
    // earlier ones brought in.
    int budget = DrawUniqueBudget();
    BeatPlan plan = PlanBeats(bars * Beats());
    std::vector<Group> heard;
    for (int track = 0; track < tables.tracksCount; ++track) {
        const Slots slots = plan.FillBars(bars);
        std::vector<Group> groups;
        int silentSteps = 0;
        for (const BeatPlan::Slot& slot : slots) {
            // A bar of nothing but rests would be no puzzle.
            const int barSteps = Beats() * InstrumentManager::Beat;
            if (slot.start % barSteps == 0) silentSteps = 0;
            // The first slot of a track always sounds. In a bar of 16 steps, three rests of 4 are
            // allowed, but a fourth would make 16 and is refused.
            const bool mayRest = slot.count == 1 && slot.start > 0 && silentSteps + slot.steps < barSteps;
            const bool isRest = mayRest && DrawRest(tables.emptyNoteProbability);
            if (isRest) silentSteps += slot.steps;
            // An empty group is a rest: AddTrack finds no notes in it, and the next slot keeps its
            // own start.
            groups.push_back(isRest ? Group() : NextRandomGroup(heard, budget));
        }
        AddTrack(slots, groups);
    }
}

int RunComposer::DrawUniqueBudget() {
    const PracticeDifficulty& tables = m_Options.CurrentTables();
    const ESongDifficulty level = m_Options.CurrentDifficulty();
    // Intervals and chords draw their budget from a bag for each difficulty, so it changes from
    // run to run; melodies have a fixed one.
    if (m_Theme == ELevelType::Interval) return Draws::FromBag(m_Variety.uniqueIntervals[level], tables.uniqueIntervalsPerRun);
    if (m_Theme == ELevelType::Chord) return Draws::FromBag(m_Variety.uniqueChords[level], tables.uniqueChordsPerRun);
    return tables.uniqueMelodyTonesPerRun;
}

// New ones while the budget lasts, then those again.
RunComposer::Group RunComposer::NextRandomGroup(std::vector<Group>& heard, int& budget) const {
    if (m_Theme == ELevelType::RiverMelody) return DrawDrum();
    // With nothing heard yet, even a budget of 0 lets one group be drawn.
    if (budget <= 0 && !heard.empty()) return Random::OneOf(heard);
    --budget;
    Group group;
    for (int draw = 0; draw < MostNewDraws; ++draw) {
        group = DrawGroup();
        if (std::ranges::count(heard, group) == 0) return heard.emplace_back(group);
    }
    // After 100 draws without a new group the last one is repeated, and it has still used up
    // budget.
    return group;
}

RunComposer::Group RunComposer::DrawGroup() const {
    const NoteManager& notes = *NoteManager::Instance();
    const int keyNote = notes.GetInstrumentBaseScaleNoteIndex(m_Instrument);
    for (int draw = 0; draw < MostPlayableDraws; ++draw) {
        // Counts in notes of the scale: an interval begins 0 to 4 notes above the key note.
        const Group group = Stack(notes.CurrentScale(), keyNote + Random::Int(0, LowestNotes[m_UpperNotes.size()]));
        if (IsPlayable(group)) return group;
    }
    // If nothing playable turns up, the slot stays silent.
    return {};
}

RunComposer::Group RunComposer::DrawDrum() const {
    const InstrumentManager& instruments = *InstrumentManager::Instance();
    const EInstrumentType drum = m_Options.CurrentInstrument();
    const bool isKit = drum == EInstrumentType::Drum_Pop || drum == EInstrumentType::Drum_Machine_1;
    // These two kits use only their first two notes, other drums all they have.
    return {instruments.GetNote(m_Instrument, Random::Int(0, isKit ? KickAndSnare : instruments.GetNoteCount(m_Instrument)))};
}
