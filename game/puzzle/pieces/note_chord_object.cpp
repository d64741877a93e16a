/*
 * Turns a chord into the letter and number on the block's face: SetNote asks the namer, stores
 * both names, and only then passes the group on to be drawn.
 */
#include "game/puzzle/pieces/note_chord_object.h"

#include "game/music/theory/note_manager.h"

COMPONENT(NoteChordObject, NoteBandObject)

TriadNamer::Names TriadNamer::Name(const NoteGroup& group) {
    NoteManager& notes = *NoteManager::Instance();
    if (std::exchange(m_IsCheckTriadChord, false)) {
        m_IsValidTriadChord = notes.IsChordTriad(group);
        if (!m_IsValidTriadChord) return {};
        m_TriadChordRootNoteArrayIndex = notes.TriadChordRootNoteArrayIndex();
        return {notes.GeneratePuzzleTriadChordBlockLetter(group.notes), notes.GeneratePuzzleTriadChordBlockNumber()};
    }
    if (!m_IsValidTriadChord) return {};
    // A later chord must have enough notes for the stored index, or at() throws.
    const Note root = group.notes.at(m_TriadChordRootNoteArrayIndex);
    const int number = notes.GetSongInfoScaleNoteNumber(root);
    return {notes.GeneratePuzzleTriadChordBlockLetter(root, number), notes.GeneratePuzzleTriadChordBlockNumber(number)};
}

void NoteChordObject::OnReset() {
    NoteBandObject::OnReset();
    // A fresh namer lets the next chord decide anew.
    m_Namer = {};
}

void NoteChordObject::SetNote(const NoteGroup& group) {
    const TriadNamer::Names names = m_Namer.Name(group);
    m_NoteBlockLetter = names.letter;
    m_NoteBlockNumber = names.number;
    NoteObject::SetNote(group);
}
