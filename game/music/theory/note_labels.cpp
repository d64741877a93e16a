// NoteManager: what a note means in the current scale, as a number, a name or a colour.

#include "game/core/context/game_controller.h"
#include "game/music/theory/note_manager.h"

namespace {
// Counted in scale degrees, not semitones, so the same pair finds major and minor triads alike.
constexpr int StepsToThird = 2, StepsToFifth = 4;

// Null for a negative or too large index, so callers can pass the result of a subtraction
// unchecked. The pointer leads into the list and holds only while the list is not resized.
template <class Item>
const Item* ItemAt(const std::vector<Item>& list, int index) {
    return index >= 0 && index < std::ssize(list) ? &list[index] : nullptr;
}

// The fallback is kept out of type deduction, so that a plain "" can stand in for a std::string
// item.
template <class Item>
Item ItemOr(const std::vector<Item>& list, int index, std::type_identity_t<Item> otherwise) {
    const Item* item = ItemAt(list, index);
    return item ? *item : otherwise;
}

// The first matching row wins; the pointer leads into the table, and null means that no row has
// the key.
template <class Row, class Key>
const Row* RowWith(const std::vector<Row>& table, Key Row::*column, Key key) {
    const auto found = std::ranges::find(table, key, column);
    return found == table.end() ? nullptr : &*found;
}
}  // namespace

// ---- Numbers and names

int NoteManager::NumberIn(const Scale& scale, Note note) const {
    // A rest has to leave here: DegreeOf would treat it as a note outside the scale and still give
    // it a degree.
    if (note == Note::Z) return 0;
    const int degree = scale.DegreeOf(note);
    const ScaleRowValues* row = RowWith(scaleRowValues, &ScaleRowValues::scale, scale.type);
    // Without a row, or past the end of a short one, notes count upwards from the key: degree 4
    // becomes 5.
    return row ? ItemOr(row->noteRowNumbers, degree, degree + 1) : degree + 1;
}

int NoteManager::GetBaseScaleNoteNumber(Note note) const { return note == Note::Z ? 0 : GetBaseScaleOctaveNoteIndex(note) + 1; }

// Leaves the root behind for the chord labels below, as a place in the group and as a scale
// number. Both are cleared first, so a refused group never keeps the root of an earlier one.
bool NoteManager::IsChordTriad(const NoteGroup& noteGroup) {
    m_TriadRootIndex = m_TriadRootNumber = 0;
    if (m_SongInfo.type != ScaleType::Major && m_SongInfo.type != ScaleType::Minor) return false;

    std::vector<int> numbers;
    const auto has = [&numbers](int number) { return std::ranges::count(numbers, number) > 0; };
    for (const Note note : noteGroup.notes) {
        if (!m_SongInfo.Has(note)) return false;  // it would count as another, and A major be called A minor
        const int number = GetSongInfoScaleNoteNumber(note);
        if (numbers.empty()) m_TriadRootNumber = number;  // what is no triad is labelled by its first note
        // A note doubled in another octave has the same number, so such a group is refused too.
        if (has(number)) return false;
        numbers.push_back(number);
    }
    const int size = m_SongInfo.octaveSize;
    const auto root = std::ranges::find_if(numbers, [&](int number) {
        // Wraps round the octave: from 6 in a scale of seven, the third is (5 + 2) % 7 + 1 = 1 and
        // the fifth (5 + 4) % 7 + 1 = 3. Inversions are therefore found as well.
        const auto above = [&](int steps) { return (number - 1 + steps) % size + 1; };
        return number >= 1 && number <= size && has(above(StepsToThird)) && has(above(StepsToFifth));
    });
    if (root == numbers.end()) return false;
    // Each note added exactly one number, so a place in numbers is also the place in
    // noteGroup.notes.
    m_TriadRootIndex = static_cast<int>(root - numbers.begin());
    m_TriadRootNumber = *root;
    return true;
}

std::string NoteManager::GenerateTriadChordName(const NoteGroup& noteGroup) {
    // Tests the group anew, which also replaces the remembered root that the next two lines read.
    if (!IsChordTriad(noteGroup)) return "";
    const std::string root = GetScaleKeySimpleText(noteGroup.notes[m_TriadRootIndex]);
    const auto quality = QualityOf(m_TriadRootNumber);
    return Join(quality ? Join(root, " ", Enum::Name(*quality)) : root, "\nchord");
}

std::string NoteManager::GeneratePuzzleTriadChordBlockLetter(std::span<const Note> chordNotes) const {
    // The notes must come in the order in which they were tested, because only the place of the
    // root is kept. The check also covers an empty span.
    if (m_TriadRootIndex >= std::ssize(chordNotes)) return "";
    return GeneratePuzzleTriadChordBlockLetter(chordNotes[m_TriadRootIndex], m_TriadRootNumber);
}

std::string NoteManager::GeneratePuzzleTriadChordBlockLetter(Note chordRootNote, int rootNoteNumberValue) const {
    // A number without a quality, such as 0, is lettered as major.
    const ChordNameExtension quality = QualityOf(rootNoteNumberValue).value_or(ChordNameExtension::major);
    const auto* row = RowWith(chordBlockLetterExtension, &ChordBlockLetterExtension::extensionType, quality);
    return GetScaleKeySimpleText(chordRootNote) + (row ? row->extrablockLetter : "");
}

std::string NoteManager::GeneratePuzzleTriadChordBlockNumber() const {
    return GeneratePuzzleTriadChordBlockNumber(m_TriadRootNumber);
}

std::string NoteManager::GeneratePuzzleTriadChordBlockNumber(int rootNoteNumberValue) const {
    const auto* row = RowWith(chordBlockNumbers, &ChordBlockNumbers::scaleType, m_SongInfo.type);
    // Numbers count from 1 and the list from 0; the 0 of a refused group becomes -1 and gives an
    // empty text.
    return row ? ItemOr(row->chordBlockNumber, rootNoteNumberValue - 1, "") : "";
}

std::optional<ChordNameExtension> NoteManager::QualityOf(int rootNumber) const {
    const auto* row = RowWith(chordNameExtensions, &ChordNameExtensionScale::scaleType, m_SongInfo.type);
    const ChordNameExtension* quality = row ? ItemAt(row->extensions, rootNumber - 1) : nullptr;
    return quality ? std::optional(*quality) : std::nullopt;
}

// One half step is entry 0, so a unison has no name.
std::string NoteManager::GetIntervalPuzzleName(int halfSteps) const { return ItemOr(intervalPuzzleNames, halfSteps - 1, ""); }

std::string NoteManager::GetIntervalBlockName(int halfSteps) const { return ItemOr(intervalBlockNames, halfSteps - 1, ""); }

// ---- Colours

void NoteManager::SetChromaticColors() {
    for (const int index : chromaticInBetweenColorIndex) {
        for (std::vector<Color>* wheel : {&chromaticColors, &virtualPianoDefaultColors, &virtualPianoLightColors}) {
            // The wheels are mixed in place: where a neighbour is itself a mixed place, the order
            // of the index list decides which of its colours is used. A place at either end has
            // only one neighbour and keeps its colour.
            const Color *below = ItemAt(*wheel, index - 1), *above = ItemAt(*wheel, index + 1);
            if (below && above) (*wheel)[index] = Lerp(*below, *above, 0.5f).WithAlpha(1);
        }
    }
}

Color NoteManager::GetScaleNoteColor(Note note) const {
    return ItemOr(chromaticColors, GetVirtualPianoColorIndex(note), scaleColorEmpty);
}

Color NoteManager::GetBaseNoteColor(Note note) const {
    return ItemOr(scaleColors, GetBaseScaleNoteNumber(note) - 1, scaleColorEmpty);
}

Color NoteManager::GetDrumRowColor(int gridY) const { return ItemOr(scaleColors, gridY, scaleColorEmpty); }

int NoteManager::GetVirtualPianoColorIndex(Note note) const {
    if (note == Note::Z) return -1;
    const int degree = GetScaleOctaveNoteIndex(note);
    const ScaleRowValues* row = RowWith(scaleRowValues, &ScaleRowValues::scale, m_Current.type);
    // The table counts from 1 and the wheel from 0, so an entry of 5 gives 4. A missing entry
    // reads as 0 and ends as -1, no place.
    const int index = row ? ItemOr(row->targetIndex, degree, 0) - 1 : degree;
    return ItemAt(chromaticColors, index) ? index : -1;
}

Color NoteManager::KeyColor(const std::vector<Color>& wheel, int index) const {
    const bool isPad = IsRiver(GameController::Instance()->currentLevelType);
    // Two lookups for a pad: its place on the wheel, then the colour. A pad without a place passes
    // -1 on and gets the disabled colour.
    return ItemOr(wheel, isPad ? ItemOr(virtualDrumKeyboardColorIndex, index, -1) : index, virtualPianoDisabledColor);
}
