/*
 * Plans a compose puzzle from its record: the row of steps, which phrases are given, and the
 * decoys offered beside the open ones. The constructor's order matters, since fixing needs the
 * filled row, the decoys depend on which phrases are still open, and the twin case reworks the
 * chosen decoys. Phrases that sound alike share one solution number even if their ids differ.
 */
#include "game/puzzle/types/compose/compose_plan.h"

#include <algorithm>

#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/engine/builder/given_steps.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"

namespace {

const MelodyData& Melody(int id) { return *NotNone(SongDataManager::Instance()->GetMelodyWithID(id)); }

// What the ear can't tell apart must not be judged apart.
bool SoundAlike(int first, int second) {
    return Melody(first).Notes() == Melody(second).Notes() &&
           Melody(first).LengthMultiplier() == Melody(second).LengthMultiplier();
}

// Appends it where it is new.
int PlaceAmong(std::vector<int>& ids, int id) {
    const auto place = std::ranges::find_if(ids, [&](int known) { return SoundAlike(known, id); }) - ids.begin();
    if (place == std::ssize(ids)) ids.push_back(id);
    return static_cast<int>(place);
}

int SimilarDecoyCount(int decoyCount) {
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    const ESongDifficulty difficulty = SongDataManager::GetCurrentSongDifficulty();
    // At 40 percent of 5 decoys the share is 2, but a random minimum of 4 leaves 1. The result can
    // be negative, which ChooseDecoys treats as none.
    const int share = RoundToInt(tuner.PhrasePuzzleExtraSimilarMelodyAppear(difficulty) / 100 * decoyCount);
    return std::min(share, decoyCount - tuner.PhrasePuzzleExtraRandomMelodyAppearMin(difficulty));
}

}  // namespace

ComposePlan::ComposePlan(const PuzzleComposeData& record) {
    ReadRow(record);
    FixSomePhrases();
    ChooseDecoys(record.extraMelodies);
    DoubleADecoyBesideTwins();
}

int ComposePlan::PhraseCount() const { return static_cast<int>(std::ranges::count_if(row, &Step::IsPhrase)); }

void ComposePlan::ReadRow(const PuzzleComposeData& record) {
    const std::vector<float> tails = PuzzleDataUtils::GetComposePuzzleSolutionMelodyTailLength(record);
    std::vector<int> different;
    for (const int id : PuzzleDataUtils::GetComposePuzzleSolutionMelodyID(record)) {
        // The row's size is the index of the step being read; a missing tail becomes 0.
        Step step{.melodyId = id, .tail = row.size() < tails.size() ? tails[row.size()] : 0};
        // If melodies 7 and 9 sound different, the ids 7, 9, 7 get the numbers 0, 1, 0.
        if (step.IsPhrase()) step.solutionNote = PlaceAmong(different, id);
        row.push_back(step);
    }
}

void ComposePlan::FixSomePhrases() {
    std::vector<Step*> phrases;
    for (Step& step : row) {
        if (step.IsPhrase()) phrases.push_back(&step);
    }
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    // With 8 phrases, at most 5 free blocks and a fixed amount of 2, the second term wins and 3
    // are fixed.
    const int count = std::max(tuner.GetPhrasePuzzleFixedAmount(SongDataManager::GetCurrentSongDifficulty(), PhraseCount()),
                               PhraseCount() - tuner.MostFreeBlocks());
    for (Step* step : DrawGivenSteps(phrases, count, &Step::solutionNote)) step->isFixed = true;
}

// Each is a variant of one of the open phrases, which take turns; the similar ones come first.
void ComposePlan::ChooseDecoys(std::vector<int> offered) {
    std::vector<int> open;
    for (const Step& step : row) {
        if (step.IsOpen()) PlaceAmong(open, step.melodyId);
    }
    // A decoy that sounds like an open phrase would be another right answer, so it is taken out
    // before the draw.
    for (const int id : open) std::erase_if(offered, [&](int decoy) { return SoundAlike(decoy, id); });
    if (open.empty() || offered.empty()) return;
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    const int room = tuner.MostFreeBlocks() - static_cast<int>(std::ranges::count_if(row, &Step::IsOpen));
    // With 8 free blocks allowed, 5 steps open and 4 of them different, a minimum of 6 melodies
    // gives min(6 - 4, 8 - 5) = 2. Zero or less adds no decoy.
    const int count = std::min(tuner.PhrasePuzzleUniqueMelodiesMin() - static_cast<int>(open.size()), room);
    int similarLeft = SimilarDecoyCount(count);
    Random::Shuffle(offered);

    for (int decoy = 0; decoy < count; ++decoy) {
        const auto found = std::ranges::find_if(offered, [&](int id) {
            const MelodyData& melody = Melody(id);
            return melody.templateMelodyId == open[decoy % open.size()] &&
                   melody.isExtraMelodySimilarToSolution == (similarLeft > 0);
        });
        if (found == offered.end()) {
            // Offered melodies are not used up, so this pick may repeat a decoy; the similar quota
            // is kept for the next turn.
            decoys.push_back(Random::OneOf(offered));
            continue;
        }
        decoys.push_back(*found);
        --similarLeft;
        std::ranges::rotate(offered, found + 1);  // the next search begins behind it
    }
}

// Two equal blocks among different ones would give the answer away.
void ComposePlan::DoubleADecoyBesideTwins() {
    // Number 0 on both of the only two phrases means that they sound alike.
    const bool areTwins = PhraseCount() == 2 && std::ranges::count_if(row, [](const Step& step) {
                                                    return step.IsOpen() && step.solutionNote == 0;
                                                }) == 2;
    if (!areTwins || decoys.size() < 2) return;
    // The number of decoys stays the same: a, b, c may become a, c, c. Two are needed so that one
    // is left to double.
    decoys.erase(decoys.begin() + Random::Int(0, std::ssize(decoys)));
    decoys.push_back(Random::OneOf(decoys));
}
