#pragma once

#include "game/types/core_types.h"

// What is saved of a level, by default the one in play: under its pack, difficulty and mode, or under a player's song.
namespace LevelSave {
int Level();
LevelState PuzzleState(int puzzleIndex, int level = Level());
bool IsSolved(int puzzleIndex);
void SetPuzzleState(int puzzleIndex, LevelState state, int level = Level());
int Stars(int level = Level());
void SetStars(int stars);
float BestTime(int level = Level());  // 0 for none
void SetBestTime(float seconds);
}  // namespace LevelSave
