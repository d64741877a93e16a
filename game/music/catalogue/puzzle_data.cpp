/*
 * Parses the texts of puzzle rows into numbers and works out how far a dictation must move to fit
 * its instrument. Init and InitMySong both end in Parse, which reads the shared numbers and then
 * lets the kind read its own through ParseOwnTexts. Flags and the difficulty stay as text and are
 * interpreted at each call. Prepare comes after that, since it needs the parsed melody id.
 */
#include "game/music/catalogue/puzzle_data.h"

#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/row_texts.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/types/tutorial_types.h"

ENUM(EScalePuzzleType, missingLast, missingInBetween, missingFromSlots)

#define COMMON_TEXTS songId, difficulty, level, puzzle, instrument, isPhrasePuzzle
#define TUTORIAL_TEXTS tutorial_01, tutorial_02, tutorial_03, tutorial_04, tutorial_05
RECORD(PuzzleScaleData, COMMON_TEXTS, scaleType, direction, notesInScale, missingNotes, emptySlots, extraFloatingNotes,
       TUTORIAL_TEXTS)
RECORD(PuzzleRhythmData, COMMON_TEXTS, notesCount, melodyId, isRandomDictation, isMelody, TUTORIAL_TEXTS, isBackgroundTrack)
RECORD(PuzzleMelodyData, COMMON_TEXTS, melodyLength, melodyId, extraFloatingNotes, TUTORIAL_TEXTS, isBackgroundTrack)
RECORD(PuzzleIntervalData, COMMON_TEXTS, interval, floatingNotes, rootNote, TUTORIAL_TEXTS)
RECORD(PuzzleChordData, COMMON_TEXTS, fixedNotes, isRandomFixedNotes, randomFixedNoteCount, extraFloatingNotes, rootNote,
       TUTORIAL_TEXTS)
RECORD(PuzzleComposeData, COMMON_TEXTS, solutionIds, melodyTailLength, TUTORIAL_TEXTS, isBackgroundTrack)

void PuzzleData::Init() { Parse(RowTexts::Number(songId, "songId")); }

// The id of such a song is kept as text only: it never goes through RowTexts::Number, and m_SongId
// becomes -1 for all of them.
void PuzzleData::InitMySong(std::string_view mySongId) {
    songId = mySongId;
    Parse(GeneratedSongId);
}

void PuzzleData::Parse(int parsedSongId) {
    m_SongId = parsedSongId;
    m_LevelNumber = RowTexts::Number(level, "level");
    m_PuzzleNumber = RowTexts::Number(puzzle, "puzzle");
    ParseOwnTexts();
}

ESongDifficulty PuzzleData::Difficulty() const {
    const auto named = Enum::Parse<ESongDifficulty>(difficulty);
    return named == ESongDifficulty::Medium || named == ESongDifficulty::Hard ? named : ESongDifficulty::Easy;
}

bool PuzzleData::IsPhrasePuzzle() const { return RowTexts::Flag(isPhrasePuzzle); }

// Number and text change together, so a later Init would read the same level back.
void PuzzleData::SetLevelNumber(int levelNumber) { level = std::to_string(m_LevelNumber = levelNumber); }

void PuzzleData::SetPuzzleNumber(int puzzleNumber) { puzzle = std::to_string(m_PuzzleNumber = puzzleNumber); }

void PuzzleData::SetPhrasePuzzle(bool isPhrase) { isPhrasePuzzle = RowTexts::FlagText(isPhrase); }

void PuzzleData::ClearTutorials() {
    tutorial_01 = tutorial_02 = tutorial_03 = tutorial_04 = tutorial_05 = Enum::Name(EPuzzleTutorialType::MaxValue);
}

// The tuples are compared from left to right, so the puzzle number decides only within one song,
// difficulty and level.
int PuzzleData::CompareTo(const PuzzleData& otherPuzzle) const {
    const auto rank = [](const PuzzleData& record) {
        return std::tuple(record.m_SongId, record.Difficulty(), record.m_LevelNumber, record.m_PuzzleNumber);
    };
    const auto order = rank(*this) <=> rank(otherPuzzle);
    return (order > 0) - (order < 0);
}

bool PuzzleTrackData::IsBackgroundTrack() const { return RowTexts::Flag(isBackgroundTrack); }

void PuzzleTrackData::SetBackgroundTrack(bool isBackground) { isBackgroundTrack = RowTexts::FlagText(isBackground); }

// The texts are filled in first because the base call at the end parses them.
void PuzzleRhythmData::InitMySong(std::string_view mySongId, int myMelodyId) {
    melodyId = std::to_string(myMelodyId);
    isRandomDictation = RowTexts::FlagText(false);
    isMelody = RowTexts::FlagText(true);
    PuzzleData::InitMySong(mySongId);
}

void PuzzleRhythmData::ParseOwnTexts() {
    m_MelodyLength = RowTexts::OptionalNumber(notesCount, "notesCount");
    m_MelodyId = RowTexts::OptionalNumber(melodyId, "melodyId");
}

// Parsing sets the lift to 0 and the raised flag makes Prepare return at once, so the lift stays
// 0.
void PuzzleMelodyData::InitMySong(std::string_view mySongId, int myMelodyId) {
    m_IsPrepared = true;  // it was written for this instrument
    melodyId = std::to_string(myMelodyId);
    PuzzleData::InitMySong(mySongId);
}

void PuzzleMelodyData::ParseOwnTexts() {
    m_MelodyLength = RowTexts::OptionalNumber(melodyLength, "melodyLength");
    m_MelodyId = RowTexts::OptionalNumber(melodyId, "melodyId");
    m_ExtraFloatingNotes = RowTexts::OptionalNumber(extraFloatingNotes, "extraFloatingNotes");
    m_PuzzleOctaveLift = 0;
}

void PuzzleMelodyData::Prepare(const MelodyData& melody) {
    const auto instruments = InstrumentManager::Instance();
    // Returning here leaves the flag as it was, so a call made before the instrument is loaded can
    // be repeated later.
    if (m_IsPrepared || m_MelodyId < 1 || !instruments || !instruments->GetInstrument(instrument)) return;
    for (const NoteGroup& group : melody.Notes()) {
        for (const Note note : group.notes) {
            // Asked with the lift so far, a second note out of range or any that fits would take the lift back.
            const int lift = instruments->CalculatePuzzleOctaveLift(instrument, note, 0);
            m_PuzzleOctaveLift = CombineOctaveLifts(m_PuzzleOctaveLift, lift);
        }
    }
    // Raised even if the lift came out as 0, so the notes aren't gone through again.
    m_IsPrepared = true;
}

// With lifts of -1, 1 and -2 in turn, 0 gives way to -1, min(-1, 1) stays -1, and min(-1, -2)
// gives -2. A lift of 0 changes nothing in either direction.
int PuzzleMelodyData::CombineOctaveLifts(int soFar, int next) {
    if (soFar == 0) return next;
    return soFar > 0 ? std::max(soFar, next) : std::min(soFar, next);
}
