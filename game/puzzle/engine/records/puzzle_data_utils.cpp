/*
 * Reads the typed meaning out of puzzle records, whose fields are mostly plain text. The kind of a
 * puzzle comes from the record's class, found by GetLevelType, and IsBackgroundTrackOnly builds on
 * that. Lists of numbers go through one lenient parser, while enum names and flags fall back to a
 * fixed value, so a badly written field gives a default here and no error.
 */
#include "game/puzzle/engine/records/puzzle_data_utils.h"

#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "game/music/catalogue/row_texts.h"
#include "game/music/theory/note_manager.h"

namespace {
// Pieces that are no number are passed over.
std::vector<int> NumbersOf(std::string_view text) {
    // "1 x 3" gives 1 and 3. Later numbers move up, so a position in the result need not match the
    // position in the text.
    std::vector<int> numbers;
    for (const std::string& piece : Unicode::Split(text, " ")) {
        if (const auto number = Numbers::ParseInt(piece)) numbers.push_back(*number);
    }
    return numbers;
}
}  // namespace

namespace PuzzleDataUtils {
ELevelType GetLevelType(const PuzzleData& puzzleData) {
    // The casts are made on pointers, so a record of another class gives null and the next kind is
    // tried. MaxCount means that none matched.
    if (const auto* river = dynamic_cast<const PuzzleRhythmData*>(&puzzleData)) {
        return IsRhythmPuzzleMelody(*river) ? ELevelType::RiverMelody : ELevelType::RiverBasic;
    }
    if (dynamic_cast<const PuzzleScaleData*>(&puzzleData)) return ELevelType::Stairs;
    if (dynamic_cast<const PuzzleMelodyData*>(&puzzleData)) return ELevelType::Melody;
    if (dynamic_cast<const PuzzleIntervalData*>(&puzzleData)) return ELevelType::Interval;
    if (dynamic_cast<const PuzzleChordData*>(&puzzleData)) return ELevelType::Chord;
    return dynamic_cast<const PuzzleComposeData*>(&puzzleData) ? ELevelType::Compose : ELevelType::MaxCount;
}

std::vector<EPuzzleTutorialType> GetPuzzleTutorials(const PuzzleData& puzzleData) {
    std::vector<EPuzzleTutorialType> tutorials;
    for (const std::string& name : {puzzleData.tutorial_01, puzzleData.tutorial_02, puzzleData.tutorial_03,
                                    puzzleData.tutorial_04, puzzleData.tutorial_05}) {
        // Empty fields leave no gap, but an unknown name still adds an entry, MaxValue, which
        // callers must expect.
        if (!name.empty()) tutorials.push_back(GetPuzzleTutorialType(name));
    }
    return tutorials;
}

EPuzzleTutorialType GetPuzzleTutorialType(std::string_view value) {
    return Enum::Find<EPuzzleTutorialType>(value).value_or(EPuzzleTutorialType::MaxValue);
}

bool IsRhythmPuzzleMelody(const PuzzleRhythmData& puzzleData) { return RowTexts::Flag(puzzleData.isMelody); }

EScalePuzzleType GetScalePuzzleType(const PuzzleScaleData& puzzleData) {
    return Enum::Find<EScalePuzzleType>(puzzleData.scaleType).value_or(EScalePuzzleType::missingFromSlots);
}

// Only the exact text "ascending" gives 0; an empty field or other capitals count as descending.
int GetScalePuzzleDirection(const PuzzleScaleData& puzzleData) { return puzzleData.direction == "ascending" ? 0 : 1; }

std::vector<int> GetScalePuzzleEmptySlots(const PuzzleScaleData& puzzleData) { return NumbersOf(puzzleData.emptySlots); }

Note GetIntervalPuzzleRootNote(const PuzzleIntervalData& puzzleData) {
    return NoteManager::GetSheetDataNote(puzzleData.rootNote);
}

Note GetChordPuzzleRootNote(const PuzzleChordData& puzzleData) { return NoteManager::GetSheetDataNote(puzzleData.rootNote); }

bool IsChordPuzzleRandomFixedNotes(const PuzzleChordData& puzzleData) {
    // Spaces around the word and its capitals don't matter, but "1" or "yes" count as false.
    return Unicode::Lower(Unicode::Trim(puzzleData.isRandomFixedNotes)) == "true";
}

// An empty field gives no array at all, which differs from an array of three false values, the
// result for a text such as "0". "1 3" gives true, false, true.
std::optional<std::array<bool, 3>> GetChordPuzzleFixedNotes(const PuzzleChordData& puzzleData) {
    if (puzzleData.fixedNotes.empty()) return std::nullopt;
    std::array<bool, 3> isFixed{};
    for (const int number : NumbersOf(puzzleData.fixedNotes)) {
        // Notes count from 1 in the text and from 0 in the array; numbers outside 1 to 3 are
        // dropped, which keeps the index in range.
        if (number >= 1 && number <= std::ssize(isFixed)) isFixed[number - 1] = true;
    }
    return isFixed;
}

std::vector<int> GetComposePuzzleSolutionMelodyID(const PuzzleComposeData& puzzleData) {
    return NumbersOf(puzzleData.solutionIds);
}

std::vector<float> GetComposePuzzleSolutionMelodyTailLength(const PuzzleComposeData& puzzleData) {
    std::vector<float> tails;
    if (puzzleData.melodyTailLength.empty()) return tails;
    for (const std::string& piece : Unicode::Split(puzzleData.melodyTailLength, " ")) {
        // An unreadable piece becomes 0 and is not skipped, because TrackLaying::FillWithBars
        // pairs tails with melodies by position.
        tails.push_back(NoteManager::ParseNoteLength(piece).value_or(0));
    }
    return tails;
}

// The record's flag alone isn't enough: a RiverBasic puzzle, for one, gives false even when it is
// set.
bool IsBackgroundTrackOnly(const PuzzleData& puzzleData) {
    const ELevelType type = GetLevelType(puzzleData);
    return puzzleData.isBackgroundTrackOnly &&
           (type == ELevelType::Stairs || type == ELevelType::RiverMelody || type == ELevelType::Melody);
}

// Shortens the caller's own list and returns that same list. Only pointers are erased, the records
// live on; no entry may be null.
std::vector<PuzzleData*>& RemoveBackgroundTrackOnlyPuzzles(std::vector<PuzzleData*>& myPuzzleDataList) {
    std::erase_if(myPuzzleDataList, [](const PuzzleData* puzzle) { return IsBackgroundTrackOnly(*puzzle); });
    return myPuzzleDataList;
}
}  // namespace PuzzleDataUtils
