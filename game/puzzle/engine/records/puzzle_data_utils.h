#pragma once

#include <array>
#include <optional>
#include <span>

#include "game/music/catalogue/puzzle_data.h"
#include "game/types/level_type.h"
#include "game/types/tutorial_types.h"

// What the texts of a puzzle's record mean. Number, difficulty and instrument are the record's own to tell.
namespace PuzzleDataUtils {
ELevelType GetLevelType(const PuzzleData& puzzleData);
std::vector<EPuzzleTutorialType> GetPuzzleTutorials(const PuzzleData& puzzleData);
EPuzzleTutorialType GetPuzzleTutorialType(std::string_view value);  // MaxValue for an unknown name

bool IsRhythmPuzzleMelody(const PuzzleRhythmData& puzzleData);
EScalePuzzleType GetScalePuzzleType(const PuzzleScaleData& puzzleData);
int GetScalePuzzleDirection(const PuzzleScaleData& puzzleData);                // 0 ascends, 1 descends
std::vector<int> GetScalePuzzleEmptySlots(const PuzzleScaleData& puzzleData);  // steps, from 1
Note GetIntervalPuzzleRootNote(const PuzzleIntervalData& puzzleData);          // Z for none
Note GetChordPuzzleRootNote(const PuzzleChordData& puzzleData);
bool IsChordPuzzleRandomFixedNotes(const PuzzleChordData& puzzleData);
std::optional<std::array<bool, 3>> GetChordPuzzleFixedNotes(const PuzzleChordData& puzzleData);
std::vector<int> GetComposePuzzleSolutionMelodyID(const PuzzleComposeData& puzzleData);            // -1 is an empty bar
std::vector<float> GetComposePuzzleSolutionMelodyTailLength(const PuzzleComposeData& puzzleData);  // beats

bool IsBackgroundTrackOnly(const PuzzleData& puzzleData);  // only some kinds can be
std::vector<PuzzleData*>& RemoveBackgroundTrackOnlyPuzzles(std::vector<PuzzleData*>& myPuzzleDataList);
}  // namespace PuzzleDataUtils
