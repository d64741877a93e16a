#pragma once

#include "engine/objects/component.h"
#include "game/practice/options/practice_options.h"
#include "game/practice/player_practice_run_data.h"
#include "game/practice/runs/practice_run.h"

// Practice: what is chosen (see PracticeOptions), the run that is made of it, and the records of all runs.
class PracticeModeManager : public SingletonComponent<PracticeModeManager>, public PracticeOptions {
public:
    void Init();

    // ---- The run
    void CreatePracticeTracks();  // composes it, has it cut into puzzles and makes it the game's current song
    bool IsCreatingTracks() const { return m_Creating.IsRunning(); }
    void CreateTracksData();  // only composes it
    void StartRun();          // covers the screen, makes a run and opens its puzzles
    bool IsStartingRun() const { return m_Starting.IsRunning(); }

    const SequencerSong* PracticeSong() const { return m_Run ? &m_Run->song : nullptr; }
    const std::string& CurrentPracticeRunId() const { return m_RunId; }
    int CurrentPracticeRunIntervalDegree() const { return m_Run ? m_Run->intervalDegree : 0; }
    int ForcedMelodyPuzzleBars() const { return m_Run ? m_Run->forcedMelodyPuzzleBars : 0; }
    bool IsPlayerProgressPracticeRun() const { return m_Run && m_Run->isPlayerProgress; }

    // ---- Its puzzles
    int GetPracticePuzzleBarsMax() const;  // 0 without a pattern
    int GetExtraFloatingNotes(ELevelType puzzleType) const;
    int GetMinimumNoteSlotsForFixedNotes() const { return CurrentTables().fixedNotesMinimumNoteSlots; }
    int GetFixedNotesAmountMax() const { return CurrentTables().fixedNotesAmountMax; }
    float GetFixedNotesPercentage() const;

    // ---- Records
    const std::vector<PlayerPracticeRunData>& GetPlayerPracticeRunData() const { return m_Records; }  // by their numbers
    int GetProgressCompletedRuns() const;  // the good runs with options like the current ones
    void LoadPracticeRunData();
    bool IsBusy() const { return m_Converting.IsRunning(); }
    void AddPracticeRunData(bool isCompleted);  // of the run that has just ended: saved at once, then sent to the statistics
    bool IsSavingPracticeRunData() const { return m_Pushing.IsRunning(); }

private:
    Routine CreateRun();
    Routine CoverAndStartRun();
    PlayerPracticeRunData MakeRecord(bool isCompleted) const;
    Routine PushRecord(PlayerPracticeRunData record);
    Routine RemoveOlderFormsFromBackend();

    std::optional<PracticeRun> m_Run;
    std::string m_RunId;
    RunVariety m_Variety;
    std::vector<PlayerPracticeRunData> m_Records;
    RoutineHandle m_Creating, m_Starting, m_Converting, m_Pushing;
};
