/*
 * Names a block by the distance between its first two notes, then has it drawn.
 */
#include "game/puzzle/pieces/note_interval_object.h"

#include "game/music/theory/note_manager.h"

COMPONENT(NoteIntervalObject, NoteBandObject)

void NoteIntervalObject::SetNote(const NoteGroup& group) {
    // With fewer than two notes the earlier names stay.
    if (group.notes.size() > 1)
        m_NoteBlockLetter = m_NoteBlockNumber = NoteManager::Instance()->GetIntervalBlockName(group.notes[1] - group.notes[0]);
    NoteObject::SetNote(group);
}
