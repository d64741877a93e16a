#pragma once

#include <optional>
#include <span>

#include "game/music/theory/note.h"
#include "game/types/music_types.h"

// A scale in a key, spread over all octaves.
struct Scale {
    ScaleType type = ScaleType::Major;
    Note key = Note::C1;      // in the first octave
    int octaveSize = 7;       // notes in an octave
    std::vector<Note> notes;  // rising from C1 to C8, so the first need not be the key

    std::optional<int> Find(Note note) const;
    bool Has(Note note) const { return Find(note).has_value(); }
    int IndexOf(Note note) const { return Find(note).value_or(0); }
    Note At(int index) const;       // Z outside the list
    int DegreeOf(Note note) const;  // 0 for the key; a note outside the scale counts as the first of the list
    std::vector<Note> Between(Note bottom, Note top) const;  // both included
    // The base and, step upon step, the notes above it, as far as there are any. Empty for a base outside the scale.
    std::vector<Note> Stack(Note base, std::span<const int> steps) const;
};
