#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "game/music/theory/note.h"
#include "game/types/level_type.h"
#include "game/types/music_types.h"

// One practice run that was finished or left, as the save and the backend's statistics hold it.
class PlayerPracticeRunData {
public:
    // What is stored; empty where the run has none.
    std::string practiceRunId, instrument, theme, difficulty, scaleType, scaleKey, timeSignature, tempo;
    std::string completed, mistakes, playTime, timestamp;
    std::string scaleNoteAmount, scaleNoteType, melodyPattern, intervalProgression, intervalDegree, chordProgression;

    int storageIndex = 0;  // of the player's own: its number in the save and in the statistics. Numbers may have gaps.

    static std::optional<PlayerPracticeRunData> Parse(std::string_view json);  // loaded; none for a text that is no run
    std::string Json() const;
    void Load();  // reads the texts for the questions below

    ELevelType Theme() const { return m_Theme; }
    ESongDifficulty Difficulty() const { return m_Difficulty; }
    ::ScaleType ScaleType() const { return m_ScaleType; }
    Note ScaleKey() const { return m_ScaleKey; }
    bool IsCompleted() const { return m_IsCompleted; }
    int Mistakes() const { return m_Mistakes; }
    float Playtime() const { return m_Playtime; }  // seconds
    int ScaleNoteAmount() const { return m_ScaleNoteAmount; }

private:
    ELevelType m_Theme{};
    ESongDifficulty m_Difficulty{};
    ::ScaleType m_ScaleType{};
    Note m_ScaleKey{};
    float m_Playtime = 0;
    bool m_IsCompleted = false;
    int m_Mistakes = 0, m_ScaleNoteAmount = 0;
};
