/*
 * Answers questions about practice, the daily challenge and their pop-ups with fixed values and
 * plain flags, without making or storing a run. Questions about work in progress say that it is
 * over, so a caller that starts something and then waits for it goes on at once. Callers steer the
 * rest through the public fields, and a derived class can replace the virtual methods.
 * PracticeModeManager has the same name as the class in practice_mode_manager.h, so one source
 * file can't include both headers.
 */
#pragma once

#include <string>

#include "game/core/stand_in.h"
#include "game/types/level_type.h"
#include "game/types/music_types.h"

// A forward declaration is enough, as the song is handed on by pointer only.
struct SequencerSong;

class PracticeModeManager : public ResidentStandIn<PracticeModeManager> {
public:
    // Set directly from outside; CurrentDifficulty() and CurrentGameType() just return what stands
    // here.
    ESongDifficulty currentDifficulty = ESongDifficulty::Easy;
    ELevelType currentGameType = ELevelType::Stairs;
    bool isPlayerProgressPracticeRun = false;

    // Null means that there is no run, so callers have to check before they use the song.
    virtual const SequencerSong* PracticeSong() const { return nullptr; }  // of the run that was made last

    // The run's options.
    virtual int GetMinimumNoteSlotsForFixedNotes() const { return 0; }
    // With 0 per cent and an upper limit of 0, no notes are asked to be fixed.
    virtual float GetFixedNotesPercentage() const { return 0; }
    virtual int GetFixedNotesAmountMax() const { return 0; }
    ELevelType CurrentGameType() const { return currentGameType; }
    ESongDifficulty CurrentDifficulty() const { return currentDifficulty; }
    EInstrumentType CurrentInstrument() const { return EInstrumentType::Piano_Upright; }
    ETimeSignature CurrentTimeSignature() const { return ETimeSignature::FourByFour; }
    // Differs from the defaultTempo of 120 in PracticeTables.
    virtual float CurrentTempo() const { return 90; }
    virtual int GetExtraFloatingNotes(ELevelType) const { return 0; }
    std::string CurrentPracticeRunId() const { return ""; }
    std::string GetGameTypeDescription(ELevelType) const { return "-"; }
    std::string GetScaleDescription() const { return "-"; }
    std::string GetKeyDescription() const { return "-"; }
    std::string GetScaleNoteTypeDescription() const { return "-"; }
    std::string GetMelodyPresetDescription() const { return "-"; }
    std::string GetIntervalPresetDescription() const { return "-"; }
    std::string GetIntervalDegreeDescription() const { return "-"; }
    std::string GetChordPresetDescription() const { return "-"; }
    static std::string GetTimeSignatureDescription(ETimeSignature timeSignature) {
        // The two signatures are written out here, so no content has to be loaded for them; others
        // give a dash.
        if (timeSignature == ETimeSignature::FourByFour) return "4/4";
        return timeSignature == ETimeSignature::ThreeByFour ? "3/4" : "-";
    }
    virtual void LoadPracticeRunData() {}
    bool IsBusy() const { return false; }
    virtual void AddPracticeRunData(bool /*isCompleted*/) {}
    virtual bool IsSavingPracticeRunData() const { return false; }
    virtual void SetRandomThemeRun() {}
    virtual void CreatePracticeTracks() {}
    // False even right after CreatePracticeTracks(), which makes nothing that could be waited for.
    virtual bool IsCreatingTracks() const { return false; }
};

class DailyChallengeManager : public ResidentStandIn<DailyChallengeManager> {
public:
    // Nothing in this class sets or clears it: the code that starts and ends the challenge has to.
    bool isDailyChallenge = false;  // its run is being played
    bool isWaitingWeeklyChallengeReward = false;
    bool isValidServerData = true;

    bool IsValidServerData() const { return isValidServerData; }
    int CurrentWeeklyChallengeId() const { return 0; }
    int CurrentChallengeDayIndex() const { return 0; }
    virtual void RefreshWeeklyChallengeReward() {}
    bool IsWaitingWeeklyChallengeReward() const { return isWaitingWeeklyChallengeReward; }
    // Clears the flag as if the reward had been seen, so a wait on
    // IsWaitingWeeklyChallengeReward() ends.
    virtual void ShowWeeklyChallengeReward() { isWaitingWeeklyChallengeReward = false; }
    virtual void Init() {}
    bool IsInitialized() const { return true; }
    virtual void SetCurrentDailyChallengeCompleted() {}
};

class DailyChallengePopUp : public PopUpStandIn<DailyChallengePopUp> {
public:
    virtual void ShowPopUp() { isOpen = true; }
};

class PracticeModePopUp : public PopUpStandIn<PracticeModePopUp> {
public:
    bool isWaitingToReturn = false;  // for the choice of an instrument

    // Only marks the pop-up as open; it stays so until ForceClose() or other code resets isOpen.
    virtual void ShowPopUp() { isOpen = true; }
    virtual void OnPlayConfirmed() {}
    virtual void ForceClose() { isOpen = false; }
};

// Shows the results of a practice run, and of the tutorial.
class PracticeRunCompleteManager : public ResidentStandIn<PracticeRunCompleteManager> {
public:
    virtual void CreateActions() {}
    virtual void Activate() {}
    // True from the start, since CreateActions() and Activate() begin nothing here.
    virtual bool IsFinishedWithActions() const { return true; }
};
