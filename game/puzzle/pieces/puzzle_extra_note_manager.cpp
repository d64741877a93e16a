/*
 * Picks decoy notes near a template melody. Each Activate method records the template, turns its
 * range into a span of places in a scale, and splits that span into a lower and an upper pool.
 * Draws then alternate between the pools, and a pool refills once it is used up. The group sizes
 * and lengths handed out for a decoy come from the same template, so they belong to the latest
 * Activate call.
 */
#include "game/puzzle/pieces/puzzle_extra_note_manager.h"

#include "game/core/context/tuner.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/types/instrument_type.h"

COMPONENT(PuzzleExtraNoteManager, Component)

namespace {
constexpr int StaircaseReach = 3;  // scale notes below and above it
constexpr int Third = 2;           // scale notes from one note of a decoy to the next

const std::string& PuzzleInstrument() { return GameController::Instance()->currentPuzzleInstrument; }

// -1 where it has none.
int PlaceIn(const std::vector<Note>& scale, Note note) {
    const auto found = std::ranges::find(scale, note);
    return found == scale.end() ? -1 : static_cast<int>(found - scale.begin());
}

// Takes the -1 of PlaceIn as well and answers false, so callers needn't check for a missing note
// first.
bool IsPlayableAt(const std::vector<Note>& scale, int place) {
    return place >= 0 && place < std::ssize(scale) &&
           InstrumentManager::Instance()->IsSupportedNote(PuzzleInstrument(), scale[place]);
}

template <class T>
void AddOnce(std::vector<T>& list, T value) {
    if (std::ranges::count(list, value) == 0) list.push_back(value);
}

template <class T>
T AnyOf(const std::vector<T>& list, T otherwise) {
    return list.empty() ? otherwise : Random::OneOf(list);
}

// Its runs keep to the two lowest drums of these kits.
bool IsTwoDrumPractice() {
    if (!SongDataManager::IsCurrentlyPracticeMode()) return false;
    const PracticeModeManager& practice = *PracticeModeManager::Instance();
    const EInstrumentType kit = practice.CurrentInstrument();
    return practice.CurrentGameType() == ELevelType::RiverMelody &&
           (kit == EInstrumentType::Drum_Pop || kit == EInstrumentType::Drum_Machine_1);
}
}  // namespace

void PuzzleExtraNoteManager::ActivateStaircase(std::span<const NoteGroup> steps, bool isRising) {
    SetTemplateMelody({steps});
    // With nothing but rests the pools stay empty, as SetTemplateMelody has just cleared them, and
    // each request for a staircase note yields Z.
    if (m_TemplateNotes.empty()) return;
    const std::vector<Note>& scale = NoteManager::Instance()->ScaleNotes();
    const int foot = PlaceIn(scale, isRising ? m_TemplateNotes.front() : m_TemplateNotes.back());
    // Counts on one scale note for each step: a foot at place 4 with 5 steps gives a top at 8,
    // widened to 1 to 11 if the instrument reaches that far. A foot outside the scale ends up as
    // place 0 alone.
    const int top = foot < 0 ? -1 : foot + static_cast<int>(steps.size()) - 1;
    CreatePools(scale, Widened(scale, {foot, top}, StaircaseReach));
}

void PuzzleExtraNoteManager::ActivateMelody(const Model& melody, int extraNoteBlocks) {
    SetTemplateMelody(melody);
    const std::vector<Note>& scale = NoteManager::Instance()->ScaleNotes();
    CreatePools(scale, MelodySpan(scale));
    SelectAdditionalNotes(extraNoteBlocks);
}

void PuzzleExtraNoteManager::ActivateRhythm(const Model& rhythm, int extraNoteBlocks) {
    SetTemplateMelody(rhythm);
    const std::vector<Note>& scale = NoteManager::Instance()->BaseScaleNotes();
    CreatePools(scale, IsTwoDrumPractice() ? Span{0, 1} : MelodySpan(scale));
    SelectAdditionalNotes(extraNoteBlocks);
}

NoteGroup PuzzleExtraNoteManager::SelectAdditionalNoteGroup(Note rootNote) const {
    const NoteManager& notes = *NoteManager::Instance();
    // A root from between the song's notes takes its thirds from the next one of the song.
    const std::vector<Note>& scale = notes.SongInfoScaleNotes();
    // The binary search needs the scale in ascending order. A root above its last note lands on
    // the end, so the loop adds nothing and the root stays alone.
    size_t place = std::ranges::lower_bound(scale, rootNote) - scale.begin();
    NoteGroup group{{rootNote}, std::string(Enum::Name(rootNote))};
    // A size of 3 from place 4 adds places 6 and 8. The group comes out smaller where the scale
    // ends first.
    for (int size = AnyOf(m_GroupSizes, 1); size > 1 && (place += Third) < scale.size(); --size) {
        group.notes.push_back(scale[place]);
        group.stamp += Join("-", Enum::Name(scale[place]));
    }
    return group;
}

float PuzzleExtraNoteManager::SelectAdditionalNoteLength() const { return AnyOf(m_Lengths, 1.f); }

void PuzzleExtraNoteManager::SetTemplateMelody(const Model& model) {
    const auto& [groups, lengths, isIncludeTemplateNotes] = model;
    m_IsIncludeTemplateNotes = isIncludeTemplateNotes;
    m_AdditionalNoteRange = EAdditionalNoteRange::Lower;
    m_Lower = m_Upper = {};
    m_TemplateNotes.clear();
    m_GroupSizes.clear();
    m_Lengths.clear();
    const bool isDrums = InstrumentManager::IsDrumInstrument(PuzzleInstrument());
    for (size_t step = 0; step < groups.size(); ++step) {
        // Skips by index rather than filtering the rests out, which keeps each group in line with
        // its length.
        if (groups[step].IsRest()) continue;
        const std::vector<Note>& notes = groups[step].notes;
        m_TemplateNotes.push_back(notes.front());
        // Drum decoys are always single hits. Groups of more than 3 notes leave no size behind; if
        // no group leaves one, decoys have a single note.
        if (isDrums || notes.size() <= 3) AddOnce(m_GroupSizes, isDrums ? 1 : static_cast<int>(notes.size()));
        const float length = step < lengths.size() ? lengths[step] : 0;
        // Other lengths, and the 0 of a step without one, are not imitated. If none is left,
        // decoys get a length of 1.
        if (length == 1 || length == 0.5f || length == 0.25f) AddOnce(m_Lengths, length);
    }
}

PuzzleExtraNoteManager::Span PuzzleExtraNoteManager::MelodySpan(const std::vector<Note>& scale) const {
    if (m_TemplateNotes.empty()) return {};
    const auto [lowest, highest] = std::ranges::minmax(m_TemplateNotes);
    return Widened(scale, {PlaceIn(scale, lowest), PlaceIn(scale, highest)},
                   Tuner::Instance()->melodyPuzzleExtraNoteOctaveOffset);
}

PuzzleExtraNoteManager::Span PuzzleExtraNoteManager::Widened(const std::vector<Note>& scale, Span span, int reach) {
    // Only the upper end is trimmed to what the instrument can play; unplayable places lower down
    // are left for Candidates to drop.
    Span wide{std::max(span.start - reach, 0), span.end < 0 ? 0 : span.end + reach};
    while (wide.end > 0 && !IsPlayableAt(scale, wide.end)) --wide.end;
    return wide;
}

void PuzzleExtraNoteManager::CreatePools(const std::vector<Note>& scale, Span span) {
    // A span of 1 to 11 has its middle at 6: the lower pool takes 1 to 6, the upper one 7 to 11.
    const int middle = span.end - (span.end - span.start) / 2;
    m_Lower.all = Candidates(scale, {span.start, middle});
    m_Upper.all = Candidates(scale, {middle + 1, span.end});
    for (Pool* pool : {&m_Lower, &m_Upper}) {
        // An empty half falls back to the whole span, template notes included. The two-drum span
        // of 0 to 1 always needs this: its middle is 1, which leaves nothing for the upper half.
        if (!pool->all.empty()) continue;
        m_IsIncludeTemplateNotes = true;
        pool->all = Candidates(scale, span);
    }
}

std::vector<Note> PuzzleExtraNoteManager::Candidates(const std::vector<Note>& scale, Span span) const {
    std::vector<Note> notes;
    for (int place = span.start; place <= span.end; ++place) {
        if (!IsPlayableAt(scale, place)) continue;
        if (m_IsIncludeTemplateNotes || std::ranges::count(m_TemplateNotes, scale[place]) == 0) notes.push_back(scale[place]);
    }
    return notes;
}

void PuzzleExtraNoteManager::SelectAdditionalNotes(int count) {
    m_SelectedAdditionalNotes.clear();
    for (int decoy = 0; decoy < count; ++decoy) {
        if (const Note note = DrawFromEitherPool(); note != Note::Z) m_SelectedAdditionalNotes.push_back(note);
    }
}

Note PuzzleExtraNoteManager::DrawFromEitherPool() {
    Note note = Note::Z;
    // One try for each pool. The range switches after a success too, so the next decoy starts on
    // the other side.
    for (int attempt = 0; attempt < 2 && note == Note::Z; ++attempt) {
        note = SelectAdditionalNoteValue();
        SwitchAdditionalNoteRange();
    }
    return note;
}

Note PuzzleExtraNoteManager::SelectAdditionalNoteValue() {
    const bool isUpper = m_AdditionalNoteRange == EAdditionalNoteRange::Upper;
    Pool& pool = isUpper ? m_Upper : m_Lower;
    // Notes are drawn without being put back, so a pool's note returns only after the others in it
    // have had their turn.
    if (pool.available.empty()) pool.available = pool.all;
    if (pool.available.empty()) return Note::Z;
    // On stairs the upper decoys come in order from the lowest, and the lower ones at random.
    const int index = isUpper && IsPuzzleKind(ELevelType::Stairs) ? 0 : Random::Int(0, std::ssize(pool.available));
    const Note note = pool.available[index];
    pool.available.erase(pool.available.begin() + index);

    const std::vector<Note>& scale = NoteManager::Instance()->ScaleNotes();
    const auto fits = [&](int size) { return size == 1 || IsPlayableAt(scale, PlaceIn(scale, note) + (size - 1) * Third); };
    // The size of the decoy's group is drawn later, so the note must suit each possible one: at
    // place 5, a group of 3 needs place 9 to be playable. A note that fails is already out of the
    // pool and isn't tried again until the refill.
    return std::ranges::all_of(m_GroupSizes, fits) ? note : Note::Z;
}

void PuzzleExtraNoteManager::SwitchAdditionalNoteRange() {
    using enum EAdditionalNoteRange;
    m_AdditionalNoteRange = m_AdditionalNoteRange == Lower ? Upper : Lower;
}
