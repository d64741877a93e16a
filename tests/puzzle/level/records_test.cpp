/*
 * Checks how puzzle records and the tuner turn loosely written values into usable ones, without
 * loading a level. Lists are read entry by entry, and the tuner picks its amounts by difficulty
 * and number of slots.
 */
#include "game/puzzle/engine/records/puzzle_data_utils.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "tests/driver/core_test.h"

using namespace testing;
using namespace PuzzleDataUtils;
using enum ESongDifficulty;

namespace {
class PuzzleRecordsTest : public CoreTest {};

TEST_F(PuzzleRecordsTest, ListsInARowAreReadWithoutTrust) {
    PuzzleChordData chord;
    EXPECT_FALSE(GetChordPuzzleFixedNotes(chord));
    // Positions count from 1. The double space, 4, 0 and x are passed over, which leaves the first
    // and third of three notes fixed.
    chord.fixedNotes = "1  3 4 0 x";
    EXPECT_THAT(*GetChordPuzzleFixedNotes(chord), ElementsAre(true, false, true));

    PuzzleComposeData compose;
    compose.melodyTailLength = "1/8 0 1/2";
    // An unknown tutorial name is kept as MaxValue, while the fields left empty between the two
    // add nothing.
    compose.tutorial_01 = "Dictation", compose.tutorial_05 = "Unheard";
    EXPECT_THAT(GetComposePuzzleSolutionMelodyTailLength(compose), ElementsAre(0.5f, 0, 0));
    EXPECT_THAT(GetPuzzleTutorials(compose), ElementsAre(EPuzzleTutorialType::Dictation, EPuzzleTutorialType::MaxValue));
}

TEST_F(PuzzleRecordsTest, APlainRiverIsNeverOnlyAccompaniment) {
    PuzzleRhythmData plain, drums;
    drums.isMelody = "True";
    // Both carry the flag, but it removes only the river marked as a melody.
    plain.isBackgroundTrackOnly = drums.isBackgroundTrackOnly = true;
    std::vector<PuzzleData*> puzzles{&drums, &plain};
    EXPECT_THAT(RemoveBackgroundTrackOnlyPuzzles(puzzles), ElementsAre(&plain));
}

TEST_F(PuzzleRecordsTest, TheTunerDrawsByDifficulty) {
    TunerPuzzles& tuner = *TunerPuzzles::Instance();
    // Medium and Hard share the range 1 to 3. Medium draws just its ends, 3 in about 65 of 100
    // cases; Hard draws evenly, so 2 comes up in about a third.
    tuner.chordFreeSlotsAmount = {{{{1, 1}, {1, 3}, {1, 3}}}};
    std::map<ESongDifficulty, std::multiset<int>> draws;
    for (int draw = 0; draw < 1000; ++draw) {
        for (const auto difficulty : {Tutorial, Medium, Hard}) draws[difficulty].insert(tuner.ChordFreeSlotsAmount(difficulty));
    }
    EXPECT_THAT(draws[Tutorial], Each(1));
    EXPECT_EQ(draws[Medium].count(2), 0u);
    EXPECT_NEAR(draws[Medium].count(3), 650, 50);
    EXPECT_NEAR(draws[Hard].count(2), 333, 50);

    tuner.phrasePuzzleFixedNotes = {{.slotAmountMax = 7, .fixedBlockPercentage = 50, .isPercentageValue = true},
                                    {.slotAmountMax = 9, .fixedBlockAmountMin = 1, .fixedBlockAmountMax = 1}};
    // The first row with room for the slots applies. Half of 5 is 2.5 and gives 2, half of 7 is
    // 3.5 and gives 4, so halves go to the even number. Nine slots use the second row, and ten fit
    // none and get 0.
    for (const auto& [slots, fixed] : {std::pair{5, 2}, {7, 4}, {9, 1}, {10, 0}}) {
        EXPECT_EQ(tuner.GetPhrasePuzzleFixedAmount(Easy, slots), fixed) << slots;
    }
}
}  // namespace
