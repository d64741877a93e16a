/*
 * Answers questions about a song's levels straight from public fields, so whatever sets these
 * decides the result; nothing is computed from notes.
 */
#pragma once

#include "game/core/stand_in.h"
#include "game/music/theory/note.h"
#include "game/types/level_type.h"

class PuzzleData;

// Makes levels of a song.
template <class T>
class SongAnalyzeStandIn : public ResidentStandIn<T> {
public:
    bool isAnalyzing = false;
    int mapLevelCount = 0, notesPerBar = 4;
    std::vector<PuzzleData*> puzzles;  // of every level

    bool IsAnalyzing() const { return isAnalyzing; }
    int MapLevelCount() const { return mapLevelCount; }
    int NotesPerBar() const { return notesPerBar; }
    int GetGridCountPerBar() const { return notesPerBar * 4; }
    // The level is ignored: each one gets a copy of the same list, whose pointers still lead to
    // the shared puzzles.
    std::vector<PuzzleData*> GetSongLevelPuzzles(int /*level*/) const { return puzzles; }
};

class PracticeModeAnalyzeManager : public SongAnalyzeStandIn<PracticeModeAnalyzeManager> {};
