/*
 * SetNotes stores the group and its triad names before it refreshes the face, which is chosen from
 * the stored group.
 */
#include "game/puzzle/pieces/chord_object.h"

#include "game/ui/behaviours/color_fades.h"

COMPONENT(ChordObject, NoteBaseObject, smoothColors)

void ChordObject::SetNotes(const NoteGroup& group) {
    m_NoteGroup = {group.notes};
    SetColors(group);
    const TriadNamer::Names names = m_Namer.Name(group);
    m_NoteBlockLetter = names.letter;
    m_NoteBlockNumber = names.number;
    RefreshNoteFace();
}
