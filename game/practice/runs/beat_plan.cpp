/*
 * Decides the length of each slot of a run and turns these lengths into slots with a start, a step
 * count and repeats. The constructor first picks the table of random lengths, then builds the
 * order from the player's progress or, where that gives none, by chance. FillBars and FillScale
 * walk through this order and place the slots end to end. Both phases count into the same usage
 * counters, so these are cleared between them.
 */
#include "game/practice/runs/beat_plan.h"

#include "game/practice/runs/draws.h"

namespace {
constexpr int Quarter = 4, Eighth = 8, Sixteenth = 16;  // length codes
constexpr int BeatSteps = 4, BarsPerGroup = 2;          // limits hold for two bars at a time
constexpr int NoLimit = 100, OnlyEighths = 8;
constexpr int MostLengthDraws = 200, MostUnusedDraws = 100;

// In sixteenth steps: code 8 gives 2, code 16 gives 1, and any other code a whole beat of 4.
int StepsOf(int length) { return length == Eighth || length == Sixteenth ? Sixteenth / length : BeatSteps; }

// An option with useLimit 0 never passes; GetPuzzleSlotFillOption treats it as unlimited instead.
bool HasUsesLeft(const PuzzleSlotFillOption& option) { return option.currentUseCount < option.useLimit; }
}  // namespace

// Keeps a pointer to the options, which must outlive the plan.
BeatPlan::BeatPlan(const PracticeOptions& options, RunVariety& variety, Demand demand) : m_Options(&options) {
    // Comes first, since both the progress order and the random draws read the lengths and the
    // limit set here.
    PrepareRandomNoteLength(variety, options.CurrentGameType() == ELevelType::Stairs ? 0 : demand.completedRuns);
    m_IsPlayerProgress = options.CurrentDifficulty() == ESongDifficulty::Easy ? SetEasyOrder(demand) : SetProgressOrder(demand);
    if (m_IsPlayerProgress) return;
    for (int slot = 0; slot < demand.slots; ++slot) m_Order.push_back(GetRandomNoteLength());
    // Limited eighths are used up by the early draws, so without shuffling they would crowd at the
    // start.
    Random::Shuffle(m_Order);
}

// ---- Lengths by chance

void BeatPlan::PrepareRandomNoteLength(RunVariety& variety, int completedRuns) {
    m_Lengths = {.practiceCompletions = -1, .noteLength = {Quarter}, .probability = {1}};
    for (const PracticeNoteLength& entry : m_Options->CurrentTables().noteLength) {
        const int needed = entry.practiceCompletions;
        // Keeps the entry with the highest threshold already reached: of 0, 3 and 6, four
        // completed runs select 3.
        if (needed <= completedRuns && needed > m_Lengths.practiceCompletions) m_Lengths = entry;
    }
    m_MostEighths = NoLimit;
    if (m_Options->CurrentDifficulty() != ESongDifficulty::Easy) return;
    m_MostEighths = Draws::FromBag(variety.eighthLimits, m_Options->easyNoteLengthMaxAmount_Eight, variety.previousEighthLimit);
    variety.previousEighthLimit = m_MostEighths;
}

void BeatPlan::ClearRandomNoteLength() {
    m_Used.clear();
    for (PuzzleSlotFillOption& option : m_ProgressOptions) option.currentUseCount = 0;
}

int BeatPlan::GetRandomNoteLength() {
    if (m_MostEighths == OnlyEighths) return Eighth;
    int length = Quarter;
    for (int draw = 0; draw < MostLengthDraws; ++draw) {
        length = m_Lengths.noteLength.at(Draws::WeightedIndex(m_Lengths.probability));
        // With a limit of 2, the third eighth raises the count to 3 and fails. Easy then settles
        // for a quarter, while other difficulties draw again.
        if (++m_Used[length] <= (length == Eighth ? m_MostEighths : NoLimit)) break;
        if (m_Options->CurrentDifficulty() == ESongDifficulty::Easy) return Quarter;
    }
    return length;
}

// ---- Lengths by progress

// Each good run turns one more beat into eighths.
bool BeatPlan::SetEasyOrder(Demand demand) {
    // With 8 slots and a decrease of 2, three completed runs give 5 quarters and 3 eighths; from
    // the seventh on, the order is left to chance.
    if (demand.completedRuns > demand.slots - m_Options->playerProgressEasyEightSlotFillDecrease) return false;
    m_Order.assign(demand.slots - demand.completedRuns, Quarter);
    m_Order.resize(demand.slots, Eighth);
    Random::Shuffle(m_Order);
    return true;
}

bool BeatPlan::SetProgressOrder(Demand demand) {
    const auto& ladder = m_Options->CurrentTables().playerProgressSlotFillOptions;
    // The ladder counts from 1, so a player without completed runs gets the step for run 1.
    const auto step = std::ranges::find(ladder, demand.completedRuns + 1, &PlayerProgressSlotFillOptions::practiceRun);
    if (step == ladder.end()) return false;
    // A copy, because the use counts are changed while planning.
    m_ProgressOptions = step->slotFillOptions;

    const int groupSize = BarsPerGroup * BeatsPerBar(m_Options->CurrentTimeSignature());
    // 12 slots in 4/4 make a group of 8 and one of 4. Each is shuffled by itself, so that the use
    // limits hold within it.
    for (int left = demand.slots; left > 0; left -= groupSize) {
        std::vector<int> group, usedLengths;
        while (std::ssize(group) < std::min(left, groupSize)) group.push_back(NextProgressLength(usedLengths));
        Random::Shuffle(group);
        m_Order.insert(m_Order.end(), group.begin(), group.end());
        ClearRandomNoteLength();
    }
    return true;
}

int BeatPlan::NextProgressLength(std::vector<int>& usedLengths) {
    if (const auto option = std::ranges::find_if(m_ProgressOptions, HasUsesLeft); option != m_ProgressOptions.end()) {
        // The use counts even if the length is missing from the current table and a random one
        // takes its place.
        ++option->currentUseCount;
        usedLengths.push_back(option->noteLength);
        return std::ranges::count(m_Lengths.noteLength, option->noteLength) > 0 ? option->noteLength : GetRandomNoteLength();
    }
    for (int draw = 0; draw < MostUnusedDraws; ++draw) {
        // Once the options are used up, the rest of the group avoids their lengths.
        if (const int length = GetRandomNoteLength(); std::ranges::count(usedLengths, length) == 0) return length;
    }
    return Quarter;
}

// ---- Filling the slots

std::vector<BeatPlan::Slot> BeatPlan::FillScale() {
    ClearRandomNoteLength();
    std::vector<Slot> slots;
    int step = 0;
    for (const int length : m_Order) {
        slots.push_back(MakeSlot(step, length));
        step += slots.back().steps * slots.back().count;
    }
    return slots;
}

std::vector<BeatPlan::Slot> BeatPlan::FillBars(int bars) {
    const int barSteps = BeatSteps * BeatsPerBar(m_Options->CurrentTimeSignature()), end = bars * barSteps;
    ClearRandomNoteLength();
    std::vector<Slot> slots;
    bool isFirstGroup = true;
    for (int step = 0; step < end; step += slots.back().steps * slots.back().count) {
        // The test is >= because a slot with several notes can step over the exact bar line.
        if (step >= BarsPerGroup * barSteps && std::exchange(isFirstGroup, false)) ClearRandomNoteLength();
        const int left = end - step;
        if (left < BeatSteps) {
            // Less than a beat is left, so it is filled with short single notes: 3 steps become 2
            // and 1.
            slots.push_back({.start = step, .steps = std::min(left, StepsOf(Eighth))});
            continue;
        }
        // Slots shorter than a beat can outnumber the planned order; the extra ones are drawn at
        // random.
        Slot slot = MakeSlot(step, slots.size() < m_Order.size() ? m_Order[slots.size()] : GetRandomNoteLength());
        // Keeps the repeats inside the last bar: with 4 steps left, four eighths are cut to two.
        // At least one always fits, as no note is longer than a beat.
        slot.count = std::min(slot.count, left / slot.steps);
        slots.push_back(slot);
    }
    return slots;
}

BeatPlan::Slot BeatPlan::MakeSlot(int start, int length) {
    Slot slot{.start = start, .steps = StepsOf(length)};
    const PuzzleSlotFillOption* option = length == Quarter ? nullptr : GetPuzzleSlotFillOption(length);
    if (option && !option->noteBlockCount.empty() && !option->probability.empty()) {
        slot.count = std::max(option->noteBlockCount.at(Draws::WeightedIndex(option->probability)), 1);
    }
    // GetRandomNoteLength has counted the first note of a length it drew, so only the repeats are
    // added.
    m_Used[length] += slot.count - 1;
    return slot;
}

// The step of the ladder comes first: an option of it with uses left, else one without a limit.
const PuzzleSlotFillOption* BeatPlan::GetPuzzleSlotFillOption(int length) {
    std::vector<PuzzleSlotFillOption*> open;
    for (PuzzleSlotFillOption& option : m_ProgressOptions) {
        if (option.noteLength == length && HasUsesLeft(option)) open.push_back(&option);
    }
    if (!open.empty()) {
        PuzzleSlotFillOption* option = Random::OneOf(open);
        ++option->currentUseCount;
        return option;
    }
    for (const PuzzleSlotFillOption& option : m_ProgressOptions) {
        if (option.noteLength == length && option.useLimit == 0) return &option;
    }
    const auto& usual = m_Options->CurrentTables().puzzleSlotFillOptions;
    const auto option = std::ranges::find(usual, length, &PuzzleSlotFillOption::noteLength);
    return option == usual.end() ? nullptr : &*option;
}
