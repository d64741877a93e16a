#pragma once

#include "engine/objects/component.h"
#include "game/types/analytics_types.h"

// Counts what a player does in one puzzle, and sends it as one event when the puzzle is solved or left.
class PuzzleAnalytics : public SingletonComponent<PuzzleAnalytics> {
public:
    // The hints that the player has followed.
    struct TutorialSteps {
        bool isDictation = false, isNoteDrag = false, isSoloTap = false, isIntervalDoubleTap = false, isChordSpringPull = false;
    } tutorialSteps;

    void AddSoloTap() { ++m_Counts.soloTaps; }
    void AddNoteTap() { ++m_Counts.noteTaps; }
    void AddDictationTap() { ++m_Counts.dictationTaps; }
    void AddOneByOneActivation() { ++m_Counts.oneByOneActivations; }
    void AddNoteSnap() { ++m_Counts.noteSnaps; }
    void AddLivesLost() { ++m_Counts.livesLost; }
    void SetExitLevel() { m_PuzzleResult = EPuzzleResult::ExitLevel; }
    void SetCompleted() { m_PuzzleResult = EPuzzleResult::Completed; }

    void SendData();  // of the current puzzle; then all is cleared
    void SendData(int puzzleNumber);
    void Clear();
    static std::string_view GetPuzzleType();

private:
    struct Counts {
        int soloTaps = 0, noteTaps = 0, dictationTaps = 0, oneByOneActivations = 0, noteSnaps = 0, livesLost = 0;
    } m_Counts;
    EPuzzleResult m_PuzzleResult = EPuzzleResult::Invalid;
};
