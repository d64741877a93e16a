/*
 * Holds the options of a practice run and keeps them fitting one another, whether they are stepped
 * by hand, set from outside or drawn at random. The Available methods build lists from theme,
 * difficulty and scale; Cycle walks along such a list, and Fit pulls back a value that is not on
 * it. Choices depend on each other in one direction: theme, difficulty and note type limit the
 * scale, and the scale limits keys and note amounts. Outside values are written straight into the
 * fields, then fitted, and the wanted key is put back last.
 */
#include "game/practice/options/practice_options.h"

#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/groups/data/teacher_task_practice_data.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/types/instrument_type.h"

namespace {
constexpr int MissionScaleNotes = 8;
constexpr std::array NoteTypes{EScaleNoteType::SingleNote, EScaleNoteType::Interval_3, EScaleNoteType::Interval_5,
                               EScaleNoteType::Chord_Triad};

bool Holds(const auto& list, auto value) { return std::ranges::count(list, value) > 0; }

// A value that isn't listed gives way to the first.
void Fit(auto& value, const auto& list) {
    // An empty list leaves the value alone, as there is nothing to replace it with.
    if (!list.empty() && !Holds(list, value)) value = list.front();
}

void Cycle(auto& value, const auto& list, int step) {
    if (list.empty()) return;
    const auto count = std::ssize(list);
    // An unlisted value gets the place behind the last. With 3 entries that is 3, so a step of 1
    // gives (3 + 1 + 3) % 3 = 1, the second entry, and a step of -1 gives 2, the last.
    const auto place = std::ranges::find(list, value) - list.begin();
    value = list[(place + step + count) % count];
}

// RandomChoice stands between the last and the first.
void CycleIndex(int& index, size_t count, int step) {
    const int choices = static_cast<int>(count) + 1;
    // Shifted by one so that RandomChoice, -1, becomes 0. With 3 patterns there are 4 choices:
    // from index 2 a step of 1 gives (2 + 1 + 1 + 4) % 4 - 1 = -1, and a step of -1 from there
    // gives 2 again. With no patterns the result is always RandomChoice.
    index = (index + 1 + step + choices) % choices - 1;
}

// The options don't grow with the player: only the entry that needs no runs counts.
template <class Entry>
Entry EntryInForce(const std::vector<Entry>& table) {
    // Searched from the back, so the last entry that needs no runs wins. Where there is none, an
    // empty entry comes back and the caller gets an empty list.
    const auto found =
        std::find_if(table.rbegin(), table.rend(), [](const Entry& entry) { return entry.practiceCompletions <= 0; });
    return found == table.rend() ? Entry() : *found;
}

size_t PlaceOf(ESongDifficulty difficulty) {
    const auto& all = PracticeOptions::Difficulties;
    // An unlisted difficulty is found at the end, 3, and 3 % 3 makes it 0: it shares the place of
    // Easy, and the index stays inside m_IntervalDegrees.
    return (std::ranges::find(all, difficulty) - all.begin()) % all.size();
}

bool Suits(EInstrumentType instrument, ELevelType theme) {
    const std::string id = InstrumentManager::GetInstrumentId(instrument);
    const bool isDrum = InstrumentManager::GetInstrumentCategory(id) == EInstrumentCategory::Drums;
    // Drums belong to this theme alone, and it takes nothing else. Interval and chord themes also
    // need an instrument with sequencer chords.
    if (theme == ELevelType::RiverMelody) return isDrum;
    const bool needsChords = theme == ELevelType::Interval || theme == ELevelType::Chord;
    return !isDrum && (!needsChords || InstrumentManager::IsEnableSequencerChords(id));
}
}  // namespace

// ---- The choice

ETimeSignature PracticeOptions::CurrentTimeSignature() const {
    // The pattern's own signature covers m_TimeSignature without overwriting it, so the player's
    // choice is back once another pattern is picked.
    return HasPatternOwnTimeSignature() ? CurrentPattern()->timeSignature : m_TimeSignature;
}

// Each difficulty has its own table of degrees and so remembers its own index; switching back
// brings the earlier choice with it.
int PracticeOptions::CurrentIntervalDegreeIndex() const { return m_IntervalDegrees[PlaceOf(m_Difficulty)]; }

int& PracticeOptions::DegreeIndex() { return m_IntervalDegrees[PlaceOf(m_Difficulty)]; }

int PracticeOptions::CurrentIntervalDegreeValue() const {
    const int index = CurrentIntervalDegreeIndex();
    return index == RandomChoice ? RandomChoice : CurrentTables().intervalDegree.interval.at(index);
}

const MelodyPattern* PracticeOptions::PatternOf(ELevelType theme) const {
    const auto patterns = PatternsOf(theme);
    // This start value does no harm for themes without patterns: their span is empty, so the range
    // check below gives null. RandomChoice gives null in the same way.
    int index = m_MelodyPattern;
    if (theme == ELevelType::Interval) index = m_IntervalPattern;
    if (theme == ELevelType::Chord) index = m_ChordPattern;
    return index >= 0 && index < std::ssize(patterns) ? &patterns[index] : nullptr;
}

std::span<const MelodyPattern> PracticeOptions::PatternsOf(ELevelType theme) const {
    switch (theme) {
        case ELevelType::Melody: return melodyPatterns;
        case ELevelType::Interval: return intervalPatterns;
        case ELevelType::Chord: return chordPatterns;
        default: return {};
    }
}

// Points at the field itself, so callers can write through it; they must test for null, which
// stands for a theme without patterns.
int* PracticeOptions::PatternIndexOf(ELevelType theme) {
    switch (theme) {
        case ELevelType::Melody: return &m_MelodyPattern;
        case ELevelType::Interval: return &m_IntervalPattern;
        case ELevelType::Chord: return &m_ChordPattern;
        default: return nullptr;
    }
}

// ---- What can be chosen

std::vector<EInstrumentType> PracticeOptions::AvailableInstruments() const {
    std::vector<EInstrumentType> instruments = Enum::Values<EInstrumentType>();
    std::erase_if(instruments,
                  [&](auto type) { return type == EInstrumentType::Special_Joker_Notes || !Suits(type, m_GameType); });
    std::ranges::sort(instruments, [](auto first, auto second) {
        // Category decides first, and the name only orders instruments within the same category.
        const int byCategory = InstrumentManager::SortInstrumentByCategory(first, second);
        return (byCategory != 0 ? byCategory : InstrumentManager::SortInstrumentByName(first, second)) < 0;
    });
    return instruments;
}

std::vector<ScaleType> PracticeOptions::ScalesOfDifficulty() const { return EntryInForce(CurrentTables().songScale).songScale; }

bool PracticeOptions::IsAllowed(ScaleType scaleType) const {
    const bool isStairs = m_GameType == ELevelType::Stairs;
    const bool hasChords = m_GameType == ELevelType::Chord || (isStairs && m_ScaleNoteType == EScaleNoteType::Chord_Triad);
    // Triads make this true as well, but hasChords is asked first below, so they are judged by the
    // chord scales.
    const bool hasIntervals = m_GameType == ELevelType::Interval || (isStairs && m_ScaleNoteType != EScaleNoteType::SingleNote);
    if (!hasChords && !hasIntervals) return true;
    const std::vector<ScaleType>& allowed = hasChords ? validChordScales : validIntervalScales;
    // An empty list sets no limit.
    return allowed.empty() || Holds(allowed, scaleType);
}

std::vector<ScaleType> PracticeOptions::AvailableScaleTypes() const {
    std::vector<ScaleType> scales = ScalesOfDifficulty();
    std::erase_if(scales, [&](ScaleType scale) { return !IsAllowed(scale); });
    return scales;
}

std::vector<Note> PracticeOptions::AvailableKeys() const {
    const auto& table = CurrentTables().scaleKeys;
    const auto entry = std::ranges::find(table, m_ScaleType, &SongScaleKeys::scale);
    // A scale without an entry offers no keys, and then Fit and Cycle leave the current key as it
    // is.
    if (entry == table.end()) return {};
    if (!entry->includeAllScaleKeys) return entry->keys;
    std::vector<Note> keys;
    for (Note key = Note::C1; key <= Note::B1; key = key + 1) keys.push_back(key);
    return keys;
}

std::vector<ETimeSignature> PracticeOptions::AvailableTimeSignatures() const {
    if (m_GameType == ELevelType::Stairs) return {ETimeSignature::FourByFour};
    return EntryInForce(CurrentTables().timeSignature).timeSignature;
}

// Up to an octave with its top note, unless the difficulty asks for more.
std::vector<int> PracticeOptions::AvailableScaleNoteAmounts() const {
    const PracticeDifficulty& tables = CurrentTables();
    // The 1 is for the top note. With an octave of 7 and a table from 5 to 12, min(12, 8) gives 8
    // and the list is 5, 6, 7, 8.
    const int most = std::min(tables.scaleNoteAmountMax, NoteManager::Instance()->CalculateScaleOctaveSize(m_ScaleType) + 1);
    // The minimum goes in before any comparison, so the list is never empty; FitScaleNoteAmount
    // relies on that for front and back.
    std::vector<int> amounts{tables.scaleNoteAmountMin};
    while (amounts.back() < most) amounts.push_back(amounts.back() + 1);
    return amounts;
}

// ---- Choosing

void PracticeOptions::OnGameType(ELevelType gameType) {
    // What is no theme leaves the old one in place, but the fitting below still runs.
    if (Holds(PracticeThemes, gameType)) m_GameType = gameType;
    FitInstrument();
    RefreshParameters();
}

void PracticeOptions::SetInstrument(EInstrumentType instrumentType) {
    m_Instrument = instrumentType;
    FitInstrument();
}

void PracticeOptions::SetCurrentTempo(float tempo) {
    const Tuner& tuner = *Tuner::Instance();
    m_Tempo = std::clamp<float>(tempo, tuner.sequencerTempoMin, tuner.sequencerTempoMax);
}

void PracticeOptions::StepDifficulty(int step) {
    Cycle(m_Difficulty, Difficulties, step);
    RefreshParameters();
}

void PracticeOptions::StepScale(int step) {
    Cycle(m_ScaleType, AvailableScaleTypes(), step);
    RefreshParameters();
}

void PracticeOptions::StepScaleNoteType(int step) {
    Cycle(m_ScaleNoteType, NoteTypes, step);
    // In a scale run the note type decides which scales are allowed, so a new one may move the
    // scale and, with it, the key.
    RefreshParameters();
}

// No other option depends on the key, so nothing is fitted after this step; the same holds for the
// steps below.
void PracticeOptions::StepKey(int step) { Cycle(m_ScaleKey, AvailableKeys(), step); }
void PracticeOptions::StepTimeSignature(int step) { Cycle(m_TimeSignature, AvailableTimeSignatures(), step); }
void PracticeOptions::StepScaleNoteAmount(int step) { Cycle(m_ScaleNoteAmount, AvailableScaleNoteAmounts(), step); }
void PracticeOptions::StepMelodyPreset(int step) { CycleIndex(m_MelodyPattern, melodyPatterns.size(), step); }
void PracticeOptions::StepIntervalPreset(int step) { CycleIndex(m_IntervalPattern, intervalPatterns.size(), step); }
void PracticeOptions::StepChordPreset(int step) { CycleIndex(m_ChordPattern, chordPatterns.size(), step); }

void PracticeOptions::StepIntervalDegree(int step) {
    CycleIndex(DegreeIndex(), CurrentTables().intervalDegree.interval.size(), step);
}

void PracticeOptions::RefreshParameters() {
    // The scale must come first: keys and note amounts are both read from m_ScaleType, and would
    // otherwise be fitted to a scale that is about to change.
    Fit(m_ScaleType, AvailableScaleTypes());
    Fit(m_ScaleKey, AvailableKeys());
    Fit(m_TimeSignature, AvailableTimeSignatures());
    FitScaleNoteAmount();
}

bool PracticeOptions::ValidateCurrentInstrument() {
    SaveManager& save = *SaveManager::Instance();
    // Ownership is asked here and not while fitting, which goes by the theme alone. A replacement
    // is also written to the save.
    if (save.IsInstrumentPurchased(InstrumentManager::GetInstrumentId(m_Instrument))) return true;
    m_Instrument = DefaultInstrument();
    save.SavePracticeInstrument(Enum::Name(m_Instrument));
    return false;
}

EInstrumentType PracticeOptions::DefaultInstrument() const {
    return m_GameType == ELevelType::RiverMelody ? defaultInstrumentRhythm : defaultInstrumentMelody;
}

void PracticeOptions::FitInstrument() {
    const std::vector<EInstrumentType> instruments = AvailableInstruments();
    if (!Holds(instruments, m_Instrument)) m_Instrument = DefaultInstrument();
    // Matters where the default itself isn't listed for the theme: the first listed instrument
    // then takes its place.
    Fit(m_Instrument, instruments);
}

void PracticeOptions::FitScaleNoteAmount() {
    const std::vector<int> amounts = AvailableScaleNoteAmounts();
    // Clamped instead of fitted, so the amount stays as near as possible: 12 in a range of 5 to 8
    // becomes 8, where Fit would give 5.
    m_ScaleNoteAmount = std::clamp(m_ScaleNoteAmount, amounts.front(), amounts.back());
}

// Whatever came from a save, a teacher or the backend.
void PracticeOptions::FitOutsideValues() {
    const auto fitIndex = [](int& index, size_t count) {
        if (index < 0 || index >= static_cast<int>(count)) index = RandomChoice;
    };
    // Theme, difficulty and note type are settled first, because the lists used further down are
    // chosen by them.
    Fit(m_GameType, PracticeThemes);
    Fit(m_Difficulty, Difficulties);
    Fit(m_ScaleNoteType, NoteTypes);
    // Goes through each theme, not just the current one, so that switching themes later doesn't
    // meet a bad index.
    for (const ELevelType theme : PracticeThemes) {
        if (int* index = PatternIndexOf(theme)) fitIndex(*index, PatternsOf(theme).size());
    }
    for (const ESongDifficulty difficulty : Difficulties) {
        fitIndex(m_IntervalDegrees[PlaceOf(difficulty)], TablesOf(difficulty).intervalDegree.interval.size());
    }
    SetCurrentTempo(m_Tempo);
    // Passing the current theme changes nothing in it, but runs the fitting of instrument, scale,
    // key, time signature and note amount.
    OnGameType(m_GameType);
}

// ---- Runs that are set by others

void PracticeOptions::ApplyPreset(const PracticePreset& preset) {
    m_GameType = preset.theme;
    m_Difficulty = preset.difficulty;
    m_Instrument = preset.instrument;
    m_ScaleType = preset.scaleType;
    m_TimeSignature = preset.timeSignature;
    m_Tempo = preset.tempo;
    // Other themes leave these two alone, so a preset for a melody doesn't disturb the scale run's
    // own settings.
    if (preset.theme == ELevelType::Stairs) {
        m_ScaleNoteAmount = preset.scaleNoteAmount;
        m_ScaleNoteType = preset.scaleNoteType;
    }
    if (int* index = PatternIndexOf(preset.theme)) *index = preset.patternIndex;
    // DegreeIndex picks its slot by m_Difficulty, so the preset's difficulty has to be set before
    // this.
    if (preset.theme == ELevelType::Interval) DegreeIndex() = preset.intervalDegreeIndex;
    FitOutsideValues();
    // Comes after the fitting, which would swap a key that the difficulty doesn't list for its
    // first one.
    KeepKey(preset.scaleKey);
}

void PracticeOptions::ApplyValuesFromTeacherTask(const TeacherTaskPracticeData& taskData) { ApplyPreset(taskData.Preset()); }

// The run must count for its mission, so scale and key hold even where this difficulty doesn't offer them.
void PracticeOptions::SetRandomThemeRun(ELevelType theme, ESongDifficulty difficulty, ScaleType scaleType, Note scaleKey) {
    m_GameType = theme;
    m_Difficulty = difficulty;
    // With single notes a scale run allows every scale, so the mission's scale isn't refused below
    // because of an earlier note type.
    m_ScaleNoteType = EScaleNoteType::SingleNote;
    FitOutsideValues();
    if (const auto times = AvailableTimeSignatures(); !times.empty()) m_TimeSignature = Random::OneOf(times);
    // A value outside the enum, or a scale the theme can't use, leaves the fitted scale in place.
    if (Holds(Enum::Values<ScaleType>(), scaleType) && IsAllowed(scaleType)) m_ScaleType = scaleType;
    KeepKey(scaleKey);
    SetRandomThemeRun();
}

void PracticeOptions::SetRandomThemeRun() {
    // The range begins at RandomChoice, so the draw may also leave the pattern open.
    if (int* index = PatternIndexOf(m_GameType)) *index = Random::Int(RandomChoice, std::ssize(PatternsOf(m_GameType)));
    if (m_GameType == ELevelType::Interval) {
        DegreeIndex() = Random::Int(RandomChoice, std::ssize(CurrentTables().intervalDegree.interval));
    }
    if (m_GameType != ELevelType::Stairs) return;
    m_ScaleNoteAmount = MissionScaleNotes;
    // Brings the wanted 8 into the range of this scale and difficulty: where at most 6 are
    // offered, it becomes 6.
    FitScaleNoteAmount();
    m_ScaleNoteType = Random::OneOf(NoteTypes);
    // The scale outranks the drawn note type: if the two don't go together, the steps fall back to
    // single notes, which suit any scale.
    if (!IsAllowed(m_ScaleType)) m_ScaleNoteType = EScaleNoteType::SingleNote;
}

void PracticeOptions::KeepKey(Note key) {
    // Checks the octave but not the keys on offer, so a key the difficulty doesn't list is kept.
    // Any note beyond C1 to B1 leaves the current key.
    if (key >= Note::C1 && key <= Note::B1) m_ScaleKey = key;
}
