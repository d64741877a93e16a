/*
 * Builds scales from a table of semitone steps and keeps the one in which the game plays.
 * MakeScale turns a type and a key into one sorted octave and then repeats it over the whole
 * range. SetCurrentScaleKey only stores type and key and switches the component on;
 * UpdateCurrentScaleNotes, called from the next frame or directly, rebuilds the note lists and
 * then tells the instruments. Puzzles take one octave of the current notes as a pool, and draw
 * their base notes from its lower part, so the lists must be rebuilt before ResetScaleNotesPool
 * runs.
 */
#include "game/music/theory/note_manager.h"

#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"

RECORD(ScaleFormula, name, scale, formula)
RECORD(ScaleRowValues, scale, targetIndex, noteRowNumbers)
RECORD(ChordNameExtensionScale, scaleType, extensions)
RECORD(ChordBlockLetterExtension, extensionType, extrablockLetter)
RECORD(ChordBlockNumbers, scaleType, chordBlockNumber)
COMPONENT(NoteManager, Component, scaleFormula, majorScales, minorScales, semitonePitchStep, scaleRowValues, chordNameExtensions,
          chordBlockLetterExtension, chordBlockNumbers, intervalPuzzleNames, intervalBlockNames, riverColorNeutral,
          scaleColorNeutral, scaleColorEmpty, virtualPianoDisabledColor, scaleColors, chromaticColors, virtualPianoDefaultColors,
          virtualPianoLightColors, chromaticInBetweenColorIndex, virtualDrumKeyboardColorIndex)

namespace {
// The order has to match NoteScale within its major and its minor half: natural keys first, then
// the sharps.
constexpr std::array<Note, SemitonesPerOctave> KeysOfNoteScales{Note::C1,       Note::D1,       Note::E1,       Note::F1,
                                                                Note::G1,       Note::A1,       Note::B1,       Note::C1_Sharp,
                                                                Note::D1_Sharp, Note::F1_Sharp, Note::G1_Sharp, Note::A1_Sharp};
// Keeps the octave size above zero for a type without steps, since Scale::DegreeOf divides by it.
constexpr int OctaveSizeWithoutFormula = 7;

// The highest notes of the pool that are no base, so that there is room above one.
int RoomAboveBase(ELevelType type) {
    // Of a pool of seven, a chord level keeps the lowest four as bases and an interval level the
    // lowest five.
    if (type == ELevelType::Chord) return 3;
    return type == ELevelType::Interval ? 2 : 0;
}

const std::string& PuzzleInstrument() { return GameController::Instance()->currentPuzzleInstrument; }
}  // namespace

void NoteManager::OnCreate() {
    SceneLauncher::OnStartLoading().Add(this, &NoteManager::OnSceneStartLoading);
    SetChromaticColors();
    // Set here alone, so the base numbers and colours stay tied to C major whatever scale is
    // played.
    m_Base = MakeScale(ScaleType::Major, Note::C1);
    m_Current = m_SongInfo = m_Previous = m_Base;
}

// On only while a change of scale waits, so that several in one frame re-map the instruments once.
void NoteManager::OnFrame() { UpdateCurrentScaleNotes(); }

void NoteManager::OnSceneStartLoading(ESceneType sceneType) {
    // Stands before the return because it concerns every scene: the next call of
    // SetPuzzleBaseNotes then fills the list afresh, even on a later puzzle.
    m_HasLevelBaseNotes = false;
    if (sceneType != ESceneType::Sequencer) return;
    if (const auto song = SequencerManager::Instance()) song->ActivateSongScaleKey();
    m_PreChromaticScaleType = ScaleType::Chromatic;
}

float NoteManager::GetPitchShift(Note rootNote, Note playNote) const {
    // One factor for each semitone: with the default step, 12 up gives about 2, 12 down about 0.5
    // and 7 up about 1.5.
    return std::pow(1 + semitonePitchStep, static_cast<float>(playNote - rootNote));
}

// ---- Any scale

ScaleType NoteManager::GetScaleType(NoteScale noteScale) {
    if (noteScale < NoteScale::Major_C || noteScale >= NoteScale::MaxCount) return ScaleType::MaxCount;
    return noteScale < NoteScale::Minor_C ? ScaleType::Major : ScaleType::Minor;
}

Note NoteManager::GetScaleKey(NoteScale noteScale) {
    if (GetScaleType(noteScale) == ScaleType::MaxCount) return Note::Z;
    // The remainder folds the minor half onto the major one: 5 and 17 both give A1. This needs
    // Major_C at 0 and twelve keys in each half.
    return KeysOfNoteScales[static_cast<size_t>(noteScale) % KeysOfNoteScales.size()];
}

Scale NoteManager::MakeScale(ScaleType scaleType, Note scaleKey) const {
    return {scaleType, scaleKey, CalculateScaleOctaveSize(scaleType), FillUpScaleNotes(GenerateScaleNotes(scaleType, scaleKey))};
}

std::vector<Note> NoteManager::GenerateScaleNotes(ScaleType scaleType, Note scaleKey) const {
    std::vector<Note> notes{scaleKey};
    if (const ScaleFormula* found = FormulaOf(scaleType)) {
        // The last step only leads back to the key an octave higher and is left out, so seven
        // steps give seven notes. Written as step + 1, the test also holds for an empty formula,
        // where size() - 1 would wrap round.
        for (size_t step = 0; step + 1 < found->formula.size(); ++step) notes.push_back(notes.back() + found->formula[step]);
    }
    // A stored song may name any key: it still gives a rising list without doubles.
    for (Note& note : notes) note = Note::C1 + (ToInt(note) % SemitonesPerOctave + SemitonesPerOctave) % SemitonesPerOctave;
    // Folding into the first octave breaks the order: G major runs 7 9 11 0 2 4 6 and has to
    // become 0 2 4 6 7 9 11. Scale::Find searches by halves and relies on this.
    std::ranges::sort(notes);
    return notes;
}

// The template must be rising and lie within one octave, or the joined octaves would not be in
// order.
std::vector<Note> NoteManager::FillUpScaleNotes(std::span<const Note> templateNotes) {
    std::vector<Note> notes;
    if (templateNotes.empty()) return notes;
    // Takes the template back to the first octave: one that begins with C4, at 36, is first
    // shifted by -36. The last round of the loop is there for C8, and notes beyond the range are
    // dropped.
    const int lowest = -(ToInt(templateNotes[0]) / SemitonesPerOctave * SemitonesPerOctave);
    for (int shift = lowest; shift <= lowest + ToInt(Note::C8); shift += SemitonesPerOctave) {
        for (const Note note : templateNotes) {
            if (IsPitch(note + shift)) notes.push_back(note + shift);
        }
    }
    return notes;
}

int NoteManager::CalculateScaleOctaveSize(ScaleType scaleType) const {
    const ScaleFormula* found = FormulaOf(scaleType);
    // The steps go once round the octave, so their number is also the number of notes in it.
    return found && !found->formula.empty() ? static_cast<int>(found->formula.size()) : OctaveSizeWithoutFormula;
}

bool NoteManager::IsMajorScaleType(ScaleType scaleType) const { return std::ranges::count(majorScales, scaleType) > 0; }

bool NoteManager::IsMinorScaleType(ScaleType scaleType) const { return std::ranges::count(minorScales, scaleType) > 0; }

ScaleType NoteManager::GetScaleType(int index) const {
    return index >= 0 && index < GetMaxScaleCount() ? scaleFormula[index].scale : ScaleType::MaxCount;
}

std::string NoteManager::GetScaleTypeText(ScaleType scaleType) const {
    const ScaleFormula* found = FormulaOf(scaleType);
    return found ? found->name : "";
}

const ScaleFormula* NoteManager::FormulaOf(ScaleType scaleType) const {
    const auto found = std::ranges::find(scaleFormula, scaleType, &ScaleFormula::scale);
    return found == scaleFormula.end() ? nullptr : &*found;
}

// ---- The current scale

void NoteManager::SetCurrentScaleKey(ScaleType scaleType, Note scaleKey) {
    // The notes and octave sizes still belong to the old scale until UpdateCurrentScaleNotes has
    // run.
    m_Current.type = m_SongInfo.type = scaleType;
    m_Current.key = m_SongInfo.key = scaleKey;
    SetOn(true);
}

void NoteManager::SetCurrentScaleKey(NoteScale noteScale) {
    // Put back below, because the other overload sets both types.
    const ScaleType songInfoType = m_SongInfo.type;
    SetCurrentScaleKey(GetScaleType(noteScale), GetScaleKey(noteScale));
    m_SongInfo.type = songInfoType;
}

void NoteManager::SetCurrentSongInfoScaleType(ScaleType scaleType) { m_SongInfo = MakeScale(scaleType, m_Current.key); }

void NoteManager::UpdateCurrentScaleNotes(bool isUpdateInstruments) {
    // Comes first, so that a scale set while the instruments are being told switches the component
    // on again and is handled in the next frame.
    SetOn(false);
    m_Current = MakeScale(m_Current.type, m_Current.key);
    // Rebuilds the song's scale on the new key, so it has to follow m_Current and come before the
    // instruments hear of the change.
    SetCurrentSongInfoScaleType(m_SongInfo.type);
    if (const auto instruments = InstrumentManager::Instance(); instruments && isUpdateInstruments) instruments->OnScaleChange();
}

void NoteManager::CreateMajorScaleNotes() { m_Major = MakeScale(ScaleType::Major, m_Current.key); }

void NoteManager::CreateMinorScaleNotes() { m_Minor = MakeScale(ScaleType::Minor, m_Current.key); }

void NoteManager::CreatePentatonicScaleNotes() {
    // Emptied first, so that a type with no pentatonic form does not keep the notes of an earlier
    // key.
    m_Pentatonic = {};
    if (m_Current.type == ScaleType::Major) m_Pentatonic = MakeScale(ScaleType::Major_Pentatonic, m_Current.key);
    if (m_Current.type == ScaleType::Minor) m_Pentatonic = MakeScale(ScaleType::Minor_Pentatonic, m_Current.key);
}

// ---- Places in a scale

std::vector<Note> NoteManager::GetScaleNoteSelection(Note bottomNote, Note topNote, bool enableExtraNotes) const {
    std::vector<Note> notes = m_Current.Between(bottomNote, topNote);
    if (!enableExtraNotes || notes.size() != 1) return notes;
    const int index = m_Current.IndexOf(notes[0]);
    // A lone note at the bottom is joined by the one below it, a lone note at the top by the one
    // above, so the extra note lies outside the asked range. It is added at the end, and the pair
    // may therefore fall. A lone note between the two limits stays alone.
    if (notes[0] == bottomNote && index > 0) {
        notes.push_back(m_Current.At(index - 1));
    } else if (notes[0] == topNote && m_Current.At(index + 1) != Note::Z) {
        notes.push_back(m_Current.At(index + 1));
    }
    return notes;
}

int NoteManager::GetIntervalBetweenNotes(const NoteGroup& noteGroup) const {
    const auto placeOf = [&](size_t index) {
        return index < noteGroup.notes.size() ? m_Current.Find(noteGroup.notes[index]).value_or(-1) : -1;
    };
    // C4 and E4 stand at 21 and 23 in C major, which gives 3, a third. The order counts: E4 before
    // C4 gives -1. A note that is missing or outside the scale is placed at -1.
    return placeOf(1) - placeOf(0) + 1;
}

std::vector<Note> NoteManager::GetScaleIntervalNotes(Note baseNote, int interval, bool isSongInfoScaleType) const {
    return (isSongInfoScaleType ? m_SongInfo : m_Current).Stack(baseNote, std::array{interval});
}

std::vector<Note> NoteManager::GetScaleChordNotes(Note baseNote, std::array<int, 2> intervals, bool isSongInfoScaleType) const {
    // Each interval is counted from the note before it, not from the base: 2 and 2 make a triad.
    return (isSongInfoScaleType ? m_SongInfo : m_Current).Stack(baseNote, intervals);
}

// ---- The notes that puzzles draw from

Note NoteManager::GetInstrumentBaseNote(std::string_view instrumentName) {
    return InstrumentManager::GetPuzzleDefaultNote(instrumentName);
}

Note NoteManager::GetInstrumentBaseScaleNote() const { return GetInstrumentBaseScaleNote(PuzzleInstrument()); }

Note NoteManager::GetInstrumentBaseScaleNote(std::string_view instrumentName) const {
    // Any value below C1 is counted into the first octave.
    const int octave = std::max(ToInt(GetInstrumentBaseNote(instrumentName)), 0) / SemitonesPerOctave;
    // Works because the list begins in the first octave and has octaveSize notes in each: C4 gives
    // octave 3, and 3 * 7 = 21 is C4 again in C major. In G major it is also C4, the first scale
    // note of that octave and not the key.
    return m_Current.At(octave * m_Current.octaveSize);
}

int NoteManager::GetInstrumentBaseScaleNoteIndex() const { return m_Current.IndexOf(GetInstrumentBaseScaleNote()); }

int NoteManager::GetInstrumentBaseScaleNoteIndex(std::string_view instrumentName) const {
    const int base = m_Current.IndexOf(GetInstrumentBaseScaleNote(instrumentName));
    // Climbs by octaves until the key is no lower than the base: in G major, with the base at 21,
    // it goes 4, 11, 18, 25 and stops at G4.
    int key = m_Current.IndexOf(m_Current.key);
    while (key < base) key += m_Current.octaveSize;
    return key;
}

void NoteManager::ResetScaleNotesPool() {
    const auto first = m_Current.notes.begin() + GetInstrumentBaseScaleNoteIndex();
    // One octave from the key upwards, cut short where the scale's notes end.
    m_ScaleNotesPool.assign(first, first + std::min<ptrdiff_t>(m_Current.octaveSize, m_Current.notes.end() - first));
    SetPuzzleBaseNotes();
}

void NoteManager::SetPuzzleBaseNotes() {
    const GameController& game = *GameController::Instance();
    if (game.currentPuzzleNumber > 0 && m_HasLevelBaseNotes) return;  // a resumed level begins with a later puzzle
    // The pool rises, so shortening the copy drops its highest notes. A pool smaller than the room
    // above leaves no bases.
    m_PuzzleSolutionBaseNotes = m_ScaleNotesPool;
    m_PuzzleSolutionBaseNotes.resize(std::max<ptrdiff_t>(std::ssize(m_ScaleNotesPool) - RoomAboveBase(game.currentLevelType), 0));
    m_HasLevelBaseNotes = true;
}

Note NoteManager::GetValidBaseNote() {
    // On a later puzzle of the same level this leaves the list empty, and C1 is given instead.
    if (m_PuzzleSolutionBaseNotes.empty()) SetPuzzleBaseNotes();
    return m_PuzzleSolutionBaseNotes.empty() ? Note::C1 : Random::TakeOne(m_PuzzleSolutionBaseNotes);
}

void NoteManager::RemoveValidBaseNote(Note note) { std::erase(m_PuzzleSolutionBaseNotes, note); }
