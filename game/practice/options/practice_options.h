#pragma once

#include <array>
#include <span>
#include <string_view>

#include "game/practice/options/practice_preset.h"
#include "game/practice/options/practice_tables.h"
#include "game/types/instrument_type.h"

class TeacherTaskPracticeData;

// The part of the PracticeModeManager that holds what is chosen for the next run. Whatever is chosen can be played: a change
// of one option moves those that no longer fit it.
class PracticeOptions : public PracticeTables {
public:
    static constexpr std::array Difficulties{ESongDifficulty::Easy, ESongDifficulty::Medium, ESongDifficulty::Hard};

    // ---- The choice. An index may be RandomChoice.
    ELevelType CurrentGameType() const { return m_GameType; }
    ESongDifficulty CurrentDifficulty() const { return m_Difficulty; }
    EInstrumentType CurrentInstrument() const { return m_Instrument; }
    ScaleType CurrentScaleType() const { return m_ScaleType; }
    Note CurrentScaleKey() const { return m_ScaleKey; }
    ETimeSignature CurrentTimeSignature() const;  // of the run: a pattern may bring its own
    bool HasPatternOwnTimeSignature() const { return CurrentPattern() && CurrentPattern()->enableTimesignature; }
    float CurrentTempo() const { return m_Tempo; }
    int CurrentScaleNoteAmount() const { return m_ScaleNoteAmount; }
    EScaleNoteType CurrentScaleNoteType() const { return m_ScaleNoteType; }
    int CurrentMelodyPatternIndex() const { return m_MelodyPattern; }
    int CurrentIntervalProgressionIndex() const { return m_IntervalPattern; }
    int CurrentChordProgressionIndex() const { return m_ChordPattern; }
    int CurrentIntervalDegreeIndex() const;
    int CurrentIntervalDegreeValue() const;                                        // 3 for a third, or RandomChoice
    const MelodyPattern* CurrentPattern() const { return PatternOf(m_GameType); }  // none for a scale and a random run
    const PracticeDifficulty& CurrentTables() const { return TablesOf(m_Difficulty); }

    // ---- What can be chosen with it
    std::vector<EInstrumentType> AvailableInstruments() const;  // owned or not
    std::vector<ScaleType> AvailableScaleTypes() const;
    std::vector<Note> AvailableKeys() const;
    std::vector<ETimeSignature> AvailableTimeSignatures() const;
    std::vector<int> AvailableScaleNoteAmounts() const;

    // ---- Choosing. A `step` is 1 for the next value and -1 for the previous one, round and round.
    void OnGameType(ELevelType gameType);
    void SetInstrument(EInstrumentType instrumentType);  // one that the theme can't use gives way to its default
    void SetCurrentTempo(float tempo);
    void StepDifficulty(int step);
    void StepScale(int step);
    void StepKey(int step);
    void StepTimeSignature(int step);
    void StepScaleNoteAmount(int step);
    void StepScaleNoteType(int step);
    void StepMelodyPreset(int step);
    void StepIntervalPreset(int step);
    void StepChordPreset(int step);
    void StepIntervalDegree(int step);
    void RefreshParameters();          // moves what theme and difficulty don't offer
    bool ValidateCurrentInstrument();  // false where it isn't owned, and has given way to the theme's default

    // ---- Runs that are set by others; none of them is saved
    void ApplyPreset(const PracticePreset& preset);
    void ApplyValuesFromTeacherTask(const TeacherTaskPracticeData& taskData);
    void SetRandomThemeRun(ELevelType theme, ESongDifficulty difficulty, ScaleType scaleType, Note scaleKey);  // of a mission
    void SetRandomThemeRun();                                                                                  // another like it

    void ResetCurrentValues();  // from the save
    void SaveCurrentPracticeValues() const;

    // ---- In words
    static std::string GetGameTypeDescription(ELevelType theme);  // "-" for what is no theme
    static std::string GetTimeSignatureDescription(ETimeSignature timeSignature);
    static std::string GetScaleNoteTypeDescription(EScaleNoteType noteType);
    std::string GetGameTypeDescription() const { return GetGameTypeDescription(m_GameType); }
    std::string GetTimeSignatureDescription() const { return GetTimeSignatureDescription(CurrentTimeSignature()); }
    std::string GetScaleNoteTypeDescription() const { return GetScaleNoteTypeDescription(m_ScaleNoteType); }
    std::string GetDifficultyDescription() const;
    std::string GetScaleDescription() const;
    std::string GetKeyDescription() const;
    std::string GetPresetDescription(ELevelType theme) const;  // the name of its chosen pattern, or "Random"
    std::string GetMelodyPresetDescription() const { return GetPresetDescription(ELevelType::Melody); }
    std::string GetIntervalPresetDescription() const { return GetPresetDescription(ELevelType::Interval); }
    std::string GetChordPresetDescription() const { return GetPresetDescription(ELevelType::Chord); }
    std::string GetIntervalDegreeDescription() const;
    std::string GetIntervalDegreeDescription(int interval) const;  // empty for one that this difficulty hasn't

    // ---- From stored words: MaxCount, Max or RandomChoice for what names nothing
    static ELevelType GetGameType(std::string_view textValue);
    static ESongDifficulty GetDifficulty(std::string_view textValue);
    static ScaleType GetScaleType(std::string_view textValue);  // also from its name on the screen
    static ETimeSignature GetTimeSignature(std::string_view textValue);
    static EScaleNoteType GetScaleNoteType(std::string_view description);  // SingleNote for any other
    int GetPatternIndex(ELevelType theme, std::string_view name) const;
    int GetIntervalDegreeIndex(ESongDifficulty difficulty, std::string_view degreeName) const;

private:
    std::span<const MelodyPattern> PatternsOf(ELevelType theme) const;
    const MelodyPattern* PatternOf(ELevelType theme) const;
    int* PatternIndexOf(ELevelType theme);
    int& DegreeIndex();
    bool IsAllowed(ScaleType scaleType) const;  // by the theme and by what a scale's steps hold
    std::vector<ScaleType> ScalesOfDifficulty() const;
    EInstrumentType DefaultInstrument() const;
    void FitInstrument();
    void KeepKey(Note key);
    void FitScaleNoteAmount();
    void FitOutsideValues();

    ELevelType m_GameType = ELevelType::Stairs;
    ESongDifficulty m_Difficulty = ESongDifficulty::Easy;
    EInstrumentType m_Instrument = EInstrumentType::Piano_Upright;
    ScaleType m_ScaleType = ScaleType::Major;
    Note m_ScaleKey = Note::C1;
    ETimeSignature m_TimeSignature = ETimeSignature::FourByFour;
    float m_Tempo = 120;
    int m_ScaleNoteAmount = 0;
    EScaleNoteType m_ScaleNoteType = EScaleNoteType::SingleNote;
    int m_MelodyPattern = 0, m_IntervalPattern = 0, m_ChordPattern = 0;
    std::array<int, Difficulties.size()> m_IntervalDegrees{};
};
