#pragma once

#include <string>
#include <vector>

#include "game/types/core_types.h"

// What is saved of the song whose map is open: a pack in its difficulty and mode, or a player's song. Levels count from 1.
namespace MapSave {
int LevelCount();
LevelState State(int level);  // that of its first puzzle
bool IsShut(int level);       // locked, or of no valid state
void SetState(int level, LevelState state);
int Stars(int level);
int LatestLevel();
void SetLatestLevel(int level);

// Of the level's puzzles: each once, or one for each puzzle.
std::vector<std::string> Instruments(int level, bool isDuplicateInstruments);
}  // namespace MapSave
