// NoteManager: notes, groups, melodies and lengths as the texts that every data file uses.

#include "engine/data/unicode.h"
#include "game/music/theory/note_manager.h"

namespace {
// The place is the semitone within the octave, for reading and writing alike. Only sharps are
// listed, so a text such as "Db4" is read as no name.
constexpr std::array<std::string_view, SemitonesPerOctave> Letters{"C",  "C#", "D",  "D#", "E",  "F",
                                                                   "F#", "G",  "G#", "A",  "A#", "B"};
constexpr std::string_view RestName = "Z";
constexpr std::string_view NoteDivider = "-", GroupDivider = " ";

struct LengthName {
    std::string_view name;
    float quarters;
};
// These fractions are exact as floats, which lets GetTextNoteLength find them by plain equality.
constexpr std::array<LengthName, 3> LengthNames{{{"1/4", 1}, {"1/8", 0.5f}, {"1/16", 0.25f}}};

template <class Item>
std::string JoinAll(std::span<const Item> items, std::string_view divider, auto textOf) {
    std::string text;
    // The first item is known by its address and not by its value, so a repeated note still gets
    // its divider. The loop must therefore go by reference.
    for (const Item& item : items) text += Join(&item == items.data() ? "" : divider, textOf(item));
    return text;
}
}  // namespace

Note NoteManager::GetSheetDataNote(std::string_view key) {
    // The last character is the octave. A bare "4" passes here, but its empty letter is not in the
    // table.
    if (key.empty() || key.back() < '1' || key.back() > '8') return Note::Z;
    const auto letter = std::ranges::find(Letters, key.substr(0, key.size() - 1));
    if (letter == Letters.end()) return Note::Z;
    // "D#4" gives 3 * 12 + 3 = 39. The check below is still needed, since the digit 8 also lets
    // through names above C8.
    const Note note = Note::C1 + (key.back() - '1') * SemitonesPerOctave + static_cast<int>(letter - Letters.begin());
    return IsPitch(note) ? note : Note::Z;
}

std::string NoteManager::GetSheetDataNoteString(Note value) {
    if (value == Note::Z) return std::string(RestName);
    // The way back: 39 / 12 + 1 is octave 4, and the remainder 3 is "D#".
    return IsPitch(value) ? Join(GetScaleKeySimpleText(value), ToInt(value) / SemitonesPerOctave + 1) : "";
}

std::string NoteManager::GetNoteLetter(Note note) {
    return GetSheetDataNoteString(IsPitch(note) && note != Note::C8 ? note : Note::Z);
}

NoteGroup NoteManager::GetNoteGroup(std::string_view noteGroupData) {
    // The text is kept as it came, even where a name in it is unknown and becomes a rest.
    NoteGroup group{{}, std::string(noteGroupData)};
    for (const std::string& name : Unicode::Split(noteGroupData, NoteDivider)) group.notes.push_back(GetSheetDataNote(name));
    return group;
}

std::vector<NoteGroup> NoteManager::GetNoteGroups(std::string_view noteGroups) {
    std::vector<NoteGroup> groups;
    // "C4 E4-G4 Z" gives three groups, of one, two and one notes.
    for (const std::string& piece : Unicode::Split(noteGroups, GroupDivider)) groups.push_back(GetNoteGroup(piece));
    return groups;
}

std::string NoteManager::GetTextNoteGroup(const NoteGroup& noteGroup) {
    // Note has to be named, because the item type of a span can't be deduced from a vector.
    return JoinAll<Note>(noteGroup.notes, NoteDivider, GetSheetDataNoteString);
}

std::string NoteManager::GetTextNoteGroups(std::span<const NoteGroup> listNoteGroups) {
    return JoinAll(listNoteGroups, GroupDivider, GetTextNoteGroup);
}

std::optional<float> NoteManager::ParseNoteLength(std::string_view oneLength) {
    const auto found = std::ranges::find(LengthNames, oneLength, &LengthName::name);
    return found == LengthNames.end() ? std::nullopt : std::optional(found->quarters);
}

std::vector<float> NoteManager::GetNoteLength(std::string_view noteLength) {
    std::vector<float> lengths;
    for (const std::string& piece : Unicode::Split(noteLength, GroupDivider)) {
        // A dropped length moves the later ones forward: "1/4 1/3 1/8" gives 1 and 0.5, so places
        // need not match those in the text.
        if (const auto length = ParseNoteLength(piece)) lengths.push_back(*length);
    }
    return lengths;
}

std::string NoteManager::GetTextNoteLength(std::span<const float> listLengthMultiplier) {
    return JoinAll(listLengthMultiplier, GroupDivider, [](float quarters) {
        const auto found = std::ranges::find(LengthNames, quarters, &LengthName::quarters);
        // An unknown length becomes an empty piece, and its divider stays.
        return found == LengthNames.end() ? std::string_view() : found->name;
    });
}

std::string NoteManager::GetScaleKeyText(Note scaleKey) {
    const std::string sharp = GetScaleKeySimpleText(scaleKey);
    // In the table each sharp is followed by a plain letter, so the next semitone with a "b" is
    // the same key's flat name.
    return sharp.ends_with('#') ? Join(sharp, " / ", GetScaleKeySimpleText(scaleKey + 1), "b") : sharp;
}

std::string NoteManager::GetScaleKeySimpleText(Note scaleKey) {
    // The check comes before the lookup because a rest or a note out of range has no place in the
    // table.
    return std::string(IsPitch(scaleKey) ? Letters[ToInt(scaleKey) % SemitonesPerOctave] : "");
}
