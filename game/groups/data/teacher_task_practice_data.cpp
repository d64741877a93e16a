/*
 * Holds the settings of a practice task as text, as they are stored, and turns them into typed
 * values, into a PracticePreset and back. The number getters parse on each call and fall back to a
 * default, so a task with a damaged field can still be used. SetPreset writes what Preset reads,
 * so a new setting needs a place in both and in the list of stored fields. The task also gathers
 * the students' results, numbers their runs and works out how many members have finished.
 */
#include "game/groups/data/teacher_task_practice_data.h"

#include "engine/data/numbers.h"
#include "game/core/util/number_utils.h"
#include "game/core/util/text_utils.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/options/practice_preset.h"
#include "game/types/instrument_type.h"

// The students' results aren't among these fields. They come in through AddStudentResult.
RECORD(TeacherTaskPracticeData, uniqueId, timestamp, runsRequired, groupId, name, description, gameType, difficulty, instrument,
       scale, key, timeSignature, tempo, scaleNoteAmount, scaleNoteType, melodyPatternIndex, intervalDegreeIndex, scaleKey)

using StudentResult = TeacherTaskPracticeData::StudentResult;

int64_t TeacherTaskPracticeData::Timestamp() const { return Numbers::ParseInt64(timestamp).value_or(0); }
// At least one run, also where the text is empty, unreadable, zero or negative.
int TeacherTaskPracticeData::RunsRequired() const { return std::max(1, Numbers::ParseInt(runsRequired).value_or(1)); }
ELevelType TeacherTaskPracticeData::GameType() const { return Enum::Parse<ELevelType>(gameType); }
ESongDifficulty TeacherTaskPracticeData::Difficulty() const { return Enum::Parse<ESongDifficulty>(difficulty); }
EInstrumentType TeacherTaskPracticeData::InstrumentType() const { return InstrumentManager::GetInstrumentType(instrument); }
ScaleType TeacherTaskPracticeData::ScaleType() const { return Enum::Parse<::ScaleType>(scale); }
ETimeSignature TeacherTaskPracticeData::TimeSignature() const { return Enum::Parse<ETimeSignature>(timeSignature); }
int TeacherTaskPracticeData::ScaleNoteAmount() const { return Numbers::ParseInt(scaleNoteAmount).value_or(0); }
int TeacherTaskPracticeData::ScaleNoteType() const { return Numbers::ParseInt(scaleNoteType).value_or(0); }
// An empty text gives RandomChoice. SetPreset writes one for themes without patterns.
int TeacherTaskPracticeData::MelodyPatternIndex() const { return Numbers::ParseInt(melodyPatternIndex).value_or(RandomChoice); }
int TeacherTaskPracticeData::IntervalDegreeIndex() const { return Numbers::ParseInt(intervalDegreeIndex).value_or(RandomChoice); }

float TeacherTaskPracticeData::Tempo() const {
    // The text is tidied up before it is parsed. If it still is no number, the tempo of a default
    // preset holds.
    return Numbers::ParseFloat(TextUtils::SanitizeDecimalNumber(tempo)).value_or(PracticePreset().tempo);
}

// Changes the stored text itself, while Tempo() tidies up only what it parses.
void TeacherTaskPracticeData::MendTempo() { tempo = TextUtils::SanitizeDecimalNumber(tempo); }

Note TeacherTaskPracticeData::ScaleKey() const {
    // A name in key goes before the number in scaleKey, and MaxCount means that key holds no known
    // name. If neither can be read the result is -1, which Preset turns into 0.
    const NoteScale named = Enum::Parse<NoteScale>(key);
    if (named != NoteScale::MaxCount) return NoteManager::GetScaleKey(named);
    return static_cast<Note>(Numbers::ParseInt(scaleKey).value_or(-1));
}

PracticePreset TeacherTaskPracticeData::Preset() const {
    // A number from stored text may lie outside its enum, so it is brought into range before the
    // cast. The note type is clamped to the last valid one, and the key wraps around the octave:
    // 14 becomes 2.
    constexpr int LastNoteType = static_cast<int>(EScaleNoteType::MaxCount) - 1;
    return {.theme = GameType(),
            .difficulty = Difficulty(),
            .instrument = InstrumentType(),
            .scaleType = ScaleType(),
            .scaleKey = static_cast<Note>(std::max(0, static_cast<int>(ScaleKey())) % SemitonesPerOctave),
            .timeSignature = TimeSignature(),
            .tempo = Tempo(),
            .scaleNoteAmount = ScaleNoteAmount(),
            .scaleNoteType = static_cast<EScaleNoteType>(std::clamp(ScaleNoteType(), 0, LastNoteType)),
            .patternIndex = MelodyPatternIndex(),
            .intervalDegreeIndex = IntervalDegreeIndex()};
}

void TeacherTaskPracticeData::SetPreset(const PracticePreset& preset) {
    using enum ELevelType;
    // For the other themes the index is stored as an empty text, so one left over from an earlier
    // choice isn't handed out with the task.
    const bool hasPatterns = preset.theme == Melody || preset.theme == Interval || preset.theme == Chord;
    gameType = Enum::Name(preset.theme);
    difficulty = Enum::Name(preset.difficulty);
    instrument = Enum::Name(preset.instrument);
    scale = Enum::Name(preset.scaleType);
    scaleKey = std::to_string(static_cast<int>(preset.scaleKey));
    timeSignature = Enum::Name(preset.timeSignature);
    tempo = Numbers::Shortest(preset.tempo);
    scaleNoteAmount = std::to_string(preset.scaleNoteAmount);
    scaleNoteType = std::to_string(static_cast<int>(preset.scaleNoteType));
    melodyPatternIndex = hasPatterns ? std::to_string(preset.patternIndex) : "";
    intervalDegreeIndex = std::to_string(preset.intervalDegreeIndex);
}

// ---- Results

// Two devices that didn't know of each other may have given two runs one number. They are read in any order, so the second
// gets the next free one.
void TeacherTaskPracticeData::AddStudentResult(StudentResult result) {
    // Of n known results at most n places can be taken, so with n + 1 places one is free and the
    // search below finds it.
    std::vector<bool> taken(m_StudentResults.size() + 1);  // from its own number on
    for (StudentResult& known : m_StudentResults) {
        if (known.playerId != result.playerId) continue;
        // The same run under the same number is replaced where it stands, so a result that is read
        // twice counts once.
        if (known.runNumber == result.runNumber && known.practiceRunId == result.practiceRunId) {
            known = std::move(result);
            return;
        }
        // Computed in 64 bits, so that extreme run numbers can't overflow. Numbers below the new
        // one, or too far above it to matter, are left out.
        const int64_t place = int64_t{known.runNumber} - result.runNumber;
        if (place >= 0 && place < std::ssize(taken)) taken[place] = true;
    }
    // Moves on to the first free number. If the player has runs 1, 2 and 4 and another run 1
    // comes, places 0, 1 and 3 are taken, and it becomes run 3.
    result.runNumber += std::ranges::find(taken, false) - taken.begin();
    m_StudentResults.push_back(std::move(result));
}

// Returns copies in the order in which they were added, which need not be that of the run numbers.
std::vector<StudentResult> TeacherTaskPracticeData::GetStudentResults(std::string_view playerId) const {
    std::vector<StudentResult> results;
    for (const StudentResult& result : m_StudentResults) {
        if (result.playerId == playerId) results.push_back(result);
    }
    return results;
}

// The highest run number rather than the number of results: runs 1 and 3 give 3. A player without
// results has 0.
int TeacherTaskPracticeData::GetStudentRunCount(std::string_view playerId) const {
    int highest = 0;
    for (const StudentResult& result : m_StudentResults) {
        if (result.playerId == playerId) highest = std::max(highest, result.runNumber);
    }
    return highest;
}

int TeacherTaskPracticeData::GetTotalCompletionRate(int studentCount) const {
    const GroupPtr group = ServerStudyGroupManager::Instance()->GetGroupData(groupId);
    if (!group) return 0;
    const int lastRun = RunsRequired();
    // A student has finished with a result for the last required run. AddStudentResult keeps the
    // numbers of one player distinct, so each student counts once, however many runs follow.
    // Players who are no longer members are left out.
    const auto finished = std::ranges::count_if(m_StudentResults, [&](const StudentResult& result) {
        return result.runNumber == lastRun && group->IsMember(result.playerId);
    });
    return NumberUtils::GetPercentage(finished, studentCount);
}
