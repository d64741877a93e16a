/*
 * Checks how a row of phrases and a list of possible decoys turn into a plan. Begin comes first in
 * each test, since it enters the hub, sets the difficulty and clears the tuner's fixed notes.
 * Melody then adds phrases of one note to the catalogue, and Plan builds a record from their ids.
 */
#include "game/puzzle/types/compose/compose_plan.h"

#include "game/core/context/game_controller.h"
#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "tests/driver/game_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ComposePlanTest : public GameTest {
protected:
    void Begin(ESongDifficulty difficulty) {
        player.GoToHub();
        GameController::Instance()->mapSongDifficulty = difficulty;
        TunerPuzzles::Instance()->phrasePuzzleFixedNotes.clear();
    }

    // The model is the id of the phrase that a decoy imitates.
    static int Melody(std::string note, int model = 0, bool isSimilar = false) {
        MelodyData melody;
        melody.notes = std::move(note);
        melody.length = "1/4";
        melody.templateMelodyId = model;
        melody.isExtraMelodySimilarToSolution = isSimilar;
        melody.Init();
        return SongDataManager::Instance()->AddCustomMelody(melody);
    }

    static ComposePlan Plan(const std::vector<int>& row, std::vector<int> decoys) {
        PuzzleComposeData record;
        // Writes the ids with blanks only between them: 5 and 6 become "5 6".
        for (const int id : row) record.solutionIds += Join(record.solutionIds.empty() ? "" : " ", id);
        record.extraMelodies = std::move(decoys);
        return ComposePlan(record);
    }
};

}  // namespace

TEST_F(ComposePlanTest, PhrasesThatSoundAlikeCountAlikeAndAreNoDecoys) {
    Begin(ESongDifficulty::Easy);
    const int c = Melody("C4"), d = Melody("D4");
    const ComposePlan plan = Plan({c, ComposePlan::EmptyBar, Melody("C4"), d}, {Melody("D4", d)});
    std::vector<int> notes;
    for (const ComposePlan::Step& step : plan.row) notes.push_back(step.solutionNote);
    // Both C4 phrases get number 0 although their ids differ. The empty bar gives -1 and uses up
    // no number, so D4 gets 1.
    EXPECT_THAT(notes, ElementsAre(0, -1, 0, 1));
    EXPECT_THAT(plan.decoys, IsEmpty());
}

TEST_F(ComposePlanTest, DecoysImitateTheOpenPhrasesInTurnTheSimilarOnesFirst) {
    Begin(ESongDifficulty::Hard);
    const int c = Melody("C4"), d = Melody("D4");
    const int likeC = Melody("E4", c, true), likeD = Melody("F4", d, true), unlikeC = Melody("G4", c), unlikeD = Melody("A4", d);
    // Handed in backwards, they come out in turn for c, d and c again; unlikeD is the fourth and
    // drops out.
    EXPECT_THAT(Plan({c, d}, {unlikeD, unlikeC, likeD, likeC}).decoys, ElementsAre(likeC, likeD, unlikeC));
}

TEST_F(ComposePlanTest, BesideTwoEqualPhrasesADecoyIsDoubled) {
    Begin(ESongDifficulty::Easy);
    const int c = Melody("C4");
    const std::vector<int> decoys = Plan({c, c}, {Melody("E4", c, true), Melody("G4", c)}).decoys;
    ASSERT_EQ(decoys.size(), 2u);
    // Two different decoys went in; which of them is doubled is left open.
    EXPECT_EQ(decoys[0], decoys[1]);
}
