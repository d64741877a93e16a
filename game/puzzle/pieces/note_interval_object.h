#pragma once

#include "game/puzzle/pieces/note_band_object.h"

// Two notes. Its label is the interval's name.
class NoteIntervalObject : public NoteBandObject {
public:
    using NoteObject::SetNote;
    void SetNote(const NoteGroup& group) override;
};
