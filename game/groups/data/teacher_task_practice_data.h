#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/music/theory/note.h"
#include "game/types/level_type.h"
#include "game/types/music_types.h"

enum class EInstrumentType;

struct PracticePreset;

// A practice task of a group, of a teacher's library or among the templates; in a group also what its students have reached.
class TeacherTaskPracticeData {
public:
    struct StudentResult {
        std::string playerId;
        int runNumber = 0;  // from 1
        int mistakes = 0;
        float playTime = 0;  // seconds
        std::string practiceRunId;
    };

    // ---- As it is stored
    std::string uniqueId, timestamp, runsRequired, groupId, name, description;
    std::string gameType, difficulty, instrument, scale, key, timeSignature, tempo;
    std::string scaleNoteAmount, scaleNoteType, melodyPatternIndex, intervalDegreeIndex, scaleKey;

    // ---- What the texts say. A name that is unknown reads as MaxCount or Max.
    int64_t Timestamp() const;
    int RunsRequired() const;  // at least 1
    ELevelType GameType() const;
    ESongDifficulty Difficulty() const;
    EInstrumentType InstrumentType() const;
    ::ScaleType ScaleType() const;
    Note ScaleKey() const;  // -1 without one
    ETimeSignature TimeSignature() const;
    float Tempo() const;
    int ScaleNoteAmount() const;
    int ScaleNoteType() const;
    int MelodyPatternIndex() const;   // of the theme's patterns; -1 for a random one
    int IntervalDegreeIndex() const;  // -1 for a random one
    PracticePreset Preset() const;    // all of them

    void SetTimestamp(int64_t ticks) { timestamp = std::to_string(ticks); }
    void SetRequiredRuns(int runs) { runsRequired = std::to_string(runs); }
    void SetPreset(const PracticePreset& preset);
    void MendTempo();  // "1,5", as some devices have written it, becomes "1.5"
    int CompareTo(const TeacherTaskPracticeData& other) const { return other.timestamp.compare(timestamp); }  // newer first

    // ---- Results: one for each student and run
    void AddStudentResult(StudentResult result);  // replaces one of the same run
    void ClearStudentResults() { m_StudentResults.clear(); }
    std::vector<StudentResult> GetStudentResults(std::string_view playerId) const;
    int GetStudentRunCount(std::string_view playerId) const;  // the highest run
    int GetTotalCompletionRate(int studentCount) const;       // per cent of the members who have played the last run

private:
    std::vector<StudentResult> m_StudentResults;
};

using PracticeTaskPtr = std::shared_ptr<TeacherTaskPracticeData>;
