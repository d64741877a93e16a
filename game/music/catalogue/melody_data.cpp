/*
 * Turns the space-separated texts of a melody row into note groups and length factors. Both lists
 * go through ForEachPiece, so each ends at its own first empty piece.
 */
#include "game/music/catalogue/melody_data.h"

#include "game/music/catalogue/row_texts.h"
#include "game/music/theory/note_manager.h"

RECORD(MelodyData, melodyId, lastBarId, melodyName, notes, length, melodyType)

namespace {
// Up to the first empty one.
void ForEachPiece(std::string_view text, const auto& take) {
    for (std::string_view piece; !(piece = text.substr(0, text.find(' '))).empty();) {
        take(piece);
        // After the last piece there is no blank left to skip, so the cut is held to the text's
        // size; cutting more would be undefined.
        text.remove_prefix(std::min(piece.size() + 1, text.size()));
    }
}

// Stamped with the notes' member names: "C4_Sharp-E4".
NoteGroup ReadGroup(std::string_view text) {
    NoteGroup group = NoteManager::GetNoteGroup(text);
    group.stamp.clear();
    for (const Note note : group.notes) group.stamp.append(group.stamp.empty() ? "" : "-").append(Enum::Name(note));
    return group;
}
}  // namespace

void MelodyData::Init() {
    m_MelodyId = RowTexts::Number(melodyId, "melodyId");
    m_LastBarId = RowTexts::OptionalNumber(lastBarId, "lastBarId", -1);
    const size_t steps = std::ranges::count(notes, ' ') + 1;
    m_Notes.clear();
    m_Notes.reserve(steps);
    ForEachPiece(notes, [this](std::string_view piece) { m_Notes.push_back(ReadGroup(piece)); });
    m_LengthMultiplier.clear();
    m_LengthMultiplier.reserve(steps);
    ForEachPiece(length, [this](std::string_view piece) {
        // Pushing 0 instead of skipping the piece keeps the later lengths at the index of their
        // group.
        m_LengthMultiplier.push_back(NoteManager::ParseNoteLength(piece).value_or(0));
    });
    // An unknown name leaves the default, Melody, in place.
    if (const auto type = Enum::Parse<EMelodyType>(melodyType); type != EMelodyType::Max) m_MelodyType = type;
}

int MelodyData::CompareTo(const MelodyData& otherMelody) const {
    return (m_Notes.size() > otherMelody.m_Notes.size()) - (m_Notes.size() < otherMelody.m_Notes.size());
}
