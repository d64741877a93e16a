/*
 * Overrides the base analyzer's decisions with fixed answers or ones that depend on IsScale.
 * Analyze stores the puzzle type these answers rest on, so it is the entry point for each run.
 */
#pragma once

#include "game/puzzle/engine/generator/puzzle_song_analyze_manager.h"

// Cuts a practice run into the puzzles of one level. A scale stays in one piece, without rests.
class PracticeModeAnalyzeManager : public SingletonComponent<PracticeModeAnalyzeManager, PuzzleSongAnalyzeManager> {
public:
    void Analyze(ELevelType puzzleType, const SequencerSong& song);

    bool IsEnableIntervalPuzzles() const override { return !IsScale(); }
    bool IsEnableChordPuzzles() const override { return !IsScale(); }
    void AddEmptyNotes(BarMelodies& melodies, const BarGrid& grid) const override;
    void RemoveEmptyNotesFromMelody(MySongPuzzle& puzzleData) const override;
    bool IsLimitingBlocks() const override { return false; }
    int GetMaxBarsPerMelodyPuzzle() const override;
    int OverrideRulesMelodyPuzzleBarCount(int barsPerPuzzle, int songBars) const override;
    // The level number stays the same while the puzzle number below keeps counting up, so all
    // puzzles belong to one level.
    int IncreaseMapLevelNumber(int currentLevelNumber) const override { return currentLevelNumber; }
    int ResetMapLevelPuzzleNumber(int currentPuzzleNumber) const override { return currentPuzzleNumber + 1; }
    bool IsPuzzleTypeIncluded(ELevelType puzzleType) const override { return !IsScale() || puzzleType != ELevelType::Compose; }

private:
    bool IsScale() const { return m_PracticePuzzleType == ELevelType::Stairs; }

    // Until Analyze sets it, the overrides answer as for a run that isn't a scale.
    ELevelType m_PracticePuzzleType = ELevelType::Empty;
};
