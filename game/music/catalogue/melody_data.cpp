#include "game/music/catalogue/melody_data.h"

#include "engine/data/unicode.h"
#include "game/music/catalogue/row_texts.h"
#include "game/music/theory/note_manager.h"

RECORD(MelodyData, melodyId, lastBarId, melodyName, notes, length, melodyType)

namespace {
std::vector<std::string> PiecesBeforeAGap(std::string_view text) {
    std::vector<std::string> pieces = Unicode::Split(text, " ");
    pieces.erase(std::ranges::find(pieces, ""), pieces.end());
    return pieces;
}

// Stamped with the notes' member names: "C4_Sharp-E4".
NoteGroup ReadGroup(std::string_view text) {
    NoteGroup group{NoteManager::GetNoteGroup(text).notes};
    for (const Note note : group.notes) group.stamp += Join(group.stamp.empty() ? "" : "-", Enum::Name(note));
    return group;
}
}  // namespace

void MelodyData::Init() {
    m_MelodyId = RowTexts::Number(melodyId, "melodyId");
    m_LastBarId = RowTexts::OptionalNumber(lastBarId, "lastBarId", -1);
    m_Notes.clear();
    for (const std::string& piece : PiecesBeforeAGap(notes)) m_Notes.push_back(ReadGroup(piece));
    m_LengthMultiplier.clear();
    for (const std::string& piece : PiecesBeforeAGap(length)) {
        m_LengthMultiplier.push_back(NoteManager::ParseNoteLength(piece).value_or(0));
    }
    if (const auto type = Enum::Parse<EMelodyType>(melodyType); type != EMelodyType::Max) m_MelodyType = type;
}

int MelodyData::CompareTo(const MelodyData& otherMelody) const {
    return (m_Notes.size() > otherMelody.m_Notes.size()) - (m_Notes.size() < otherMelody.m_Notes.size());
}
