/*
 * Finds notes, degrees, ranges and chords by place in one note list, which must be sorted and
 * without doubles, since the lookups search by halves.
 */
#include "game/music/theory/scale.h"

#include <algorithm>

std::optional<int> Scale::Find(Note note) const {
    const auto found = std::ranges::lower_bound(notes, note);
    return found != notes.end() && *found == note ? std::optional(static_cast<int>(found - notes.begin())) : std::nullopt;
}

Note Scale::At(int index) const { return index >= 0 && index < std::ssize(notes) ? notes[index] : Note::Z; }

// The remainder can be negative: C1 in G major gives (0 - 4) % 7 = -4, and adding 7 makes it
// degree 3.
int Scale::DegreeOf(Note note) const { return ((IndexOf(note) - IndexOf(key)) % octaveSize + octaveSize) % octaveSize; }

std::vector<Note> Scale::Between(Note bottom, Note top) const {
    if (top < bottom) return {};
    return {std::ranges::lower_bound(notes, bottom), std::ranges::upper_bound(notes, top)};
}

std::vector<Note> Scale::Stack(Note base, std::span<const int> steps) const {
    std::optional<int> index = Find(base);
    if (!index) return {};
    std::vector<Note> stack{base};
    for (const int step : steps) {
        // The index moves on even when no note is there, so later steps still count from the right
        // place.
        if (const Note note = At(*index += step); note != Note::Z) stack.push_back(note);
    }
    return stack;
}
