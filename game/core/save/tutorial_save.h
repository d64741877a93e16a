#pragma once

#include "game/types/composer_types.h"
#include "game/types/tutorial_types.h"

// The part of the SaveManager that keeps what is shown once. A hint's flag is true while it is still to be shown.
class TutorialSave {
public:
    bool IsTutorialFirstTime() const;
    void SetTutorialFirstTime(bool enable);
    void FixOldTutorialMapFlow();  // who has left the tutorial, but never its first guided step, plays it again

    // ---- The guided first play-through
    EFirstTimeUserExperience TutorialState_FTUE() const { return m_TutorialState_FTUE; }
    void SetTutorialState_FTUE(EFirstTimeUserExperience state) { m_TutorialState_FTUE = state; }  // without saving
    void SaveTutorial_FTUE(EFirstTimeUserExperience state);
    void AdvanceTutorial_FTUE();
    static EFirstTimeUserExperience ResumedStep(EFirstTimeUserExperience stored);  // where a save with that step goes on

    // ---- Hints in puzzles
    bool IsFirstPuzzleTutorial() const;  // of the kind of puzzle that is being played
    void SetFirstPuzzleTutorialCompleted();
    bool IsFirstPuzzleTutorialOneByOne() const;
    void SetFirstPuzzleTutorialCompletedOneByOne();
    bool IsTutorialPuzzleEndMessage() const;
    void SetTutorialPuzzleEndMessage(bool enable);  // only ever switches it off
    bool IsTutorialPuzzleExtremeRhythmStartMessage() const;
    void SetTutorialPuzzleExtremeRhythmStartMessage(bool enable);  // only ever switches it off

    // ---- Other hints
    bool IsTutorialSequencerInfo() const;
    void SetTutorialSequencerInfo(bool enable);
    bool IsTutorialSequencerTrack() const;
    void SetTutorialSequencerTrack(bool enable);
    bool IsTutorialSequencerEditorTapToAdd() const;
    bool IsTutorialSequencerEditorSwipeToDrag() const;
    bool IsTutorialSequencerEditorTapToRemove() const;
    void SetTutorialSequencerEditor(ETutorialStep tutorialStep, bool enable);
    bool IsTutorialStudyGroupAdd() const;
    void SetTutorialStudyGroupAdd(bool enable);
    bool IsInfoBubbleTutorialSkipButton() const;
    void SetInfoBubbleTutorialSkipButton(bool enable);
    bool IsFirstTimeHintPracticeScreen() const;
    void DisableFirstTimeHintPracticeScreen();

    // ---- What the new-content marks go by
    bool IsScreenVisitedNewWelcomeScreen() const;
    void SetScreenVisitedNewWelcomeScreen(bool enable);
    bool IsScreenVisitedPerformanceIntro() const;
    void SetScreenVisitedPerformanceIntro(bool enable);
    bool IsScreenVisitedLibrary() const;
    void SetScreenVisitedLibrary(bool enable);
    bool IsScreenVisitedMySongs() const;
    void SetScreenVisitedMySongs(bool enable);
    bool IsScreenVisitedSharedSongs() const;
    void SetScreenVisitedSharedSongs(bool enable);
    bool IsScreenVisitedSequencer() const;
    void SetScreenVisitedSequencer(bool enable);
    bool IsScreenVisitedShop() const;
    void SetScreenVisitedShop(bool enable);
    bool IsScreenVisitedDailyRewards() const;
    void SetScreenVisitedDailyRewards(bool enable);
    bool IsScreenVisitedStudyGroups() const;
    void SetScreenVisitedStudyGroups(bool enable);
    bool IsSongUnlockedExclamation(int songPackId) const;
    void SetSongUnlockedExclamation(int songPackId, bool enable);

protected:
    void LoadTutorial_FTUE();

private:
    EFirstTimeUserExperience m_TutorialState_FTUE = EFirstTimeUserExperience::FirstSong;
};
