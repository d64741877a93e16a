#pragma once

#include "game/types/core_types.h"

// What is saved of the level that is being played: under its pack, difficulty and mode, or under a player's song.
namespace LevelSave {
LevelState PuzzleState(int puzzleIndex);
bool IsSolved(int puzzleIndex);
void SetPuzzleState(int puzzleIndex, LevelState state);
int Stars();
void SetStars(int stars);
float BestTime();  // 0 for none
void SetBestTime(float seconds);
}  // namespace LevelSave
