#pragma once

#include "game/puzzle/pieces/note_chord_object.h"

// A solved chord, only to be looked at.
class ChordObject : public NoteBaseObject {
public:
    std::vector<Ref<SmoothSpriteColor>> smoothColors;  // the lowest note's first

    void SetNotes(const NoteGroup& group);
    void SetColors(const NoteGroup& group) { NoteBandObject::PaintBands(smoothColors, group); }
    void RefreshNoteFace() { ShowCorrectNoteFace(m_NoteGroup, {}); }

private:
    NoteGroup m_NoteGroup;
    TriadNamer m_Namer;
};
