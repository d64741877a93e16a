#pragma once

#include "game/analytics/events/event_family.h"

// Puzzles, and the steps of the first start. The game counts puzzles from 0, the events from 1.
class PuzzleEvents : protected EventFamily {
public:
    void SendPuzzleStartEvent() { Send("PuzzleStart"); }
    void SendPuzzleCompleteEvent(int puzzleNumber) { Send("PuzzleComplete", {{"PuzzleNumber", puzzleNumber + 1}}); }
    void SendPuzzleFailEvent() { Send("PuzzleFail"); }
    void SendPuzzleQuitEvent() { Send("PuzzleQuit"); }
    void SendLastPlayedLevelEvent();
    void SendPuzzleEndSoloJumpEvent() { SendName("PuzzleEndSoloJump"); }
    void SendPuzzleZoomInEvent() { Send("ButtonPuzzleZoomIn"); }
    void SendPuzzleZoomOutEvent() { Send("ButtonPuzzleZoomOut"); }
    void SendPuzzleOneByOneEnabledEvent(bool isButtonAutoAction);  // PuzzleAnalytics counts it too
    void SendPuzzleOneByOneDisabledEvent(bool isButtonAutoAction);
    void SendFailedCustomMelodyPuzzleEvent(EPuzzleResult result, bool isPillars) { SendFailed("Custom", result, isPillars); }
    void SendFailedMySongMelodyPuzzleEvent(EPuzzleResult result, bool isPillars) { SendFailed("MySong", result, isPillars); }

    // These two are silent once the first start's guide has finished.
    void SendTutorialStartEvent(Text tutorialId);
    void SendTutorialCompleteEvent(Text tutorialId, bool useWordStep = true);
    void SendTutorialLevelStartEvent();
    void SendTutorialLevelStepEvent(int puzzleNumber);
    void SendTutorialLevelCompleteEvent();

private:
    void SendFailed(Text song, EPuzzleResult result, bool isPillars);
};
