#pragma once

#include "game/puzzle/pieces/note_band_object.h"

// Names a triad. The first chord decides whether it is one and which of its notes is the root; later ones keep that shape.
class TriadNamer {
public:
    struct Names {
        std::string letter, number;  // empty for what is no triad
    };

    Names Name(const NoteGroup& group);

private:
    bool m_IsCheckTriadChord = true, m_IsValidTriadChord = false;
    int m_TriadChordRootNoteArrayIndex = 0;
};

// Three notes. Its label is the triad's name.
class NoteChordObject : public NoteBandObject {
public:
    using NoteObject::SetNote;
    void SetNote(const NoteGroup& group) override;

protected:
    void OnReset() override;

private:
    TriadNamer m_Namer;
};
