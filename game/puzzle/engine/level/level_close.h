#pragma once

#include "engine/objects/component.h"

// Settles a level whose last puzzle is solved, and leads out of it. What the next screen shows goes into the GameController.
class LevelClose : public Component {
public:
    // At the solution, all in one frame: so a kill leaves either the whole reward or none.
    void Settle(int lastPuzzle);
    Routine Leave(int lastPuzzle);  // after the victory

    static void ReportPuzzle(int puzzle, bool isLevelComplete);  // to the analytics
    static bool IsEnabledMapLevelRewards();                      // a player's own song pays no coins

private:
    void SetSongPackFinishedLogic(int lastPuzzle);
    void SetTutorialPuzzlesFinishedLogic();
    Routine LeaveTutorial();
    Routine LeavePracticeRun(int lastPuzzle);
    void GoOnAfterPracticeRun();
    Routine LeaveToMap();
    Routine ShowMissions();
    Routine ShowResults();
    Routine FadeOut();

    bool m_IsIncreaseSongPackMissions = false;
};
