/*
 * Steers how the base class cuts a song, depending on the kind of practice and the limits held by
 * PracticeModeManager. Scales skip the filling with empty notes and have them removed from the
 * melody.
 */
#include "game/practice/runs/practice_mode_analyze_manager.h"

#include "game/practice/practice_mode_manager.h"
#include "game/puzzle/engine/generator/my_song_puzzle.h"

COMPONENT(PracticeModeAnalyzeManager, PuzzleSongAnalyzeManager)

void PracticeModeAnalyzeManager::Analyze(ELevelType puzzleType, const SequencerSong& song) {
    // Must be set before AnalyzeSong, since the overrides ask IsScale.
    m_PracticePuzzleType = puzzleType;
    AnalyzeSong(&song, NoSongId);
}

void PracticeModeAnalyzeManager::AddEmptyNotes(BarMelodies& melodies, const BarGrid& grid) const {
    if (!IsScale()) PuzzleSongAnalyzeManager::AddEmptyNotes(melodies, grid);
}

void PracticeModeAnalyzeManager::RemoveEmptyNotesFromMelody(MySongPuzzle& puzzleData) const {
    if (IsScale()) puzzleData.RemoveEmptyNotesFromMelody();
}

int PracticeModeAnalyzeManager::GetMaxBarsPerMelodyPuzzle() const {
    const int bars = PracticeModeManager::Instance()->GetPracticePuzzleBarsMax();
    return bars != 0 ? bars : maxBarsPerMelodyPuzzle;
}

int PracticeModeAnalyzeManager::OverrideRulesMelodyPuzzleBarCount(int barsPerPuzzle, int songBars) const {
    const PracticeModeManager& practice = *PracticeModeManager::Instance();
    // The order is the precedence: a scale takes all bars, then the pattern's forced count wins
    // over the general maximum.
    if (IsScale()) return songBars;
    if (practice.ForcedMelodyPuzzleBars() > 0) return practice.ForcedMelodyPuzzleBars();
    return practice.GetPracticePuzzleBarsMax() > 0 ? practice.GetPracticePuzzleBarsMax() : barsPerPuzzle;
}
