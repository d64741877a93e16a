/*
 * Fills a puzzle's parallel lists of groups and lengths, and compares puzzles by their place in
 * the song.
 */
#include "game/puzzle/engine/generator/my_song_puzzle.h"

#include <algorithm>
#include <tuple>

#include "game/puzzle/engine/generator/track_bars.h"

void MySongPuzzle::AddNoteGroup(std::vector<Note> notes, int steps) {
    noteGroups.push_back({std::move(notes)});
    lengthMultiplier.push_back(static_cast<float>(steps) / BarGrid::Beat);
}

void MySongPuzzle::RemoveEmptyNotesFromMelody() {
    // Going backwards, an erasure shifts only entries that were already seen.
    for (auto at = std::ssize(noteGroups) - 1; at >= 0; --at) {
        if (!noteGroups[at].IsRest()) continue;
        noteGroups.erase(noteGroups.begin() + at);
        lengthMultiplier.erase(lengthMultiplier.begin() + at);
    }
}

bool MySongPuzzle::IsBefore(const MySongPuzzle& other) const {
    const auto place = [](const MySongPuzzle& puzzle) {
        // Within a bar, this order breaks ties. The array is static so that iterators from both
        // calls can be compared.
        static constexpr std::array Kinds{ELevelType::RiverMelody, ELevelType::Interval, ELevelType::Chord, ELevelType::Melody};
        return std::tuple(puzzle.trackNumber, puzzle.barNumber, puzzle.innerSortValue,
                          std::ranges::find(Kinds, puzzle.puzzleType), puzzle.beatRowIndex);
    };
    return place(*this) < place(other);
}
