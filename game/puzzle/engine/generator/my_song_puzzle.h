#pragma once

#include "game/music/theory/note.h"
#include "game/types/level_type.h"

// The material of one puzzle, cut from one track.
struct MySongPuzzle {
    ELevelType puzzleType = ELevelType::Melody;  // or RiverMelody, Interval, Chord
    std::string instrumentName;
    int trackNumber = 0;               // from 1, among the tracks that have notes
    int barNumber = 0;                 // from 1
    int backgroundTrackBarNumber = 0;  // from which the other tracks play along
    int innerSortValue = 0;            // the order within its bar
    int extraFloatingNotes = 0;
    int beatRowIndex = 0;
    std::vector<NoteGroup> noteGroups = {};
    std::vector<float> lengthMultiplier = {};  // of each group, in beats

    void AddNoteGroup(std::vector<Note> notes, int steps);
    void RemoveEmptyNotesFromMelody();
    bool IsBefore(const MySongPuzzle& other) const;  // in the order of play
};
