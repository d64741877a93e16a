// The bird in the real game: its timing, and what its verdicts cost.
#include <algorithm>

#include "engine/data/enums.h"
#include "engine/sound/audio.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/music/puzzle_track_controller.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/bird/jump_curve.h"
#include "game/ui/behaviours/params.h"
#include "tests/driver/pupil.h"
#include "tests/driver/pupil_compose.h"
#include "tests/driver/puzzle_test.h"
#include "tests/driver/screen_check.h"

using enum ELevelType;

namespace {

// 1/60 s is 16.67 ms; the extra 0.1 ms keeps rounding from failing a difference of exactly one
// frame.
constexpr double OneFrame = 1 / 60.0 + 1e-4;

// GoogleTest appends this to the test's name, so it has to be unique within a suite and may hold
// only letters, digits and underscores.
std::string NameOf(const testing::TestParamInfo<ELevelType>& kind) { return std::string(Enum::Name(kind.param)); }
int Hearts() { return SaveManager::Instance()->PlayerHearts(); }
int Mistakes() { return GameController::Instance()->currentMistakes; }

class BirdTest : public PuzzleTest {
protected:
    // Fills every open slot, the first with a block that doesn't belong there.
    NoteObject& PlaceWrongAnswer() {
        std::vector<NoteObject*> blocks = Pupil::LooseBlocks();
        NoteObject* wrong = nullptr;
        for (SnapController* slot : Pupil::Puzzle().SongSnapControllers()) {
            // Until a wrong block is chosen, a candidate must have the slot's length but not its
            // right note. From then on the length alone decides, so later slots may get right or
            // wrong notes.
            const auto found = std::ranges::find_if(blocks, [&](const NoteObject* block) {
                return block->NoteLengthMultiplier() == slot->LengthMultiplier() &&
                       (wrong || block->GetNote() != slot->GetCorrectNote(0));
            });
            // A slot that no block fits stays empty. If that happens before a wrong block is
            // chosen, the next slot gets the wrong one instead.
            if (found == blocks.end()) continue;
            if (!wrong) wrong = *found;
            // The iterator points into the list, so the block is placed first and erased
            // afterwards; erasing keeps it from being used for a second slot.
            pupil.PutInto(**found, *slot);
            blocks.erase(found);
        }
        return *NotNone(wrong);
    }

    // Overwrites the catalogue's record before the level starts, so that the puzzle is built from
    // these phrases. Both strings are lists separated by blanks, with one tail for each id, and -1
    // is an empty bar. The cast to a reference throws if the puzzle is no composition.
    void StartComposition(std::string melodyIds, std::string tails) {
        const LevelChoice level = pupil.FindPuzzle(Compose);
        PuzzleData* record = SongDataManager::Instance()->GetSongLevelPuzzles(level.pack, level.level).at(level.firstPuzzle);
        auto& phrases = dynamic_cast<PuzzleComposeData&>(*record);
        phrases.solutionIds = std::move(melodyIds);
        phrases.melodyTailLength = std::move(tails);
        pupil.StartLevel(level);
        pupil.Wait(1);
    }

    // False means that the bird has turned the answer down, for a gap as well as for a wrong
    // block.
    bool IsAnswerTaken() {
        pupil.SendBird();
        return pupil.WaitForVerdict();
    }
};

// The suites are separate types because each is instantiated with its own list of level types;
// only Compose is in both.
class BirdLandingTest : public BirdTest, public testing::WithParamInterface<ELevelType> {};
class BirdVerdictTest : public BirdTest, public testing::WithParamInterface<ELevelType> {};

}  // namespace

TEST(JumpCurveTest, ShallowEndsOfAJumpAreSteepened) {
    const JumpCurve::Shape shape;
    // 5 is raised by the factor 2.5 and 9.5 by 2, while 10 stays as it is. The result therefore
    // doesn't grow evenly: 9.5 ends up steeper than 10.
    for (const auto& [slope, steepened] : {std::pair{5.f, 12.5f}, {9.5f, 19.f}, {10.f, 10.f}})
        EXPECT_FLOAT_EQ(shape.Steepened(slope), steepened);

    JumpCurve curve({0, 0}, shape);
    curve.Add({.target = {2, 1}, .landingTime = 1, .height = 1.5f});
    // The height counts from the landing place and not from the start: 1 + 1.5 gives 2.5 halfway.
    EXPECT_EQ(curve.At(0.5f), (Vector2{1, 2.5f}));
    EXPECT_EQ(curve.At(1), (Vector2{2, 1}));
    // Rising 2.5 in half the time is a mean slope of 5, steepened to 12.5, so 0.001 after the
    // start the height is 0.0125. Falling 1.5 is a slope of 3, and with the same factor 7.5, which
    // leaves 1.0075 shortly before the end.
    EXPECT_NEAR(curve.At(0.001f).y, 0.0125f, 1e-4f);
    EXPECT_NEAR(curve.At(0.999f).y, 1.0075f, 1e-4f);
}

// A landing is a frame with which a fall ends.
TEST_P(BirdLandingTest, EachLandingFallsOnItsNoteAlsoAfterALateFrameAndAPause) {
    const LevelChoice level = pupil.FindPuzzle(GetParam());
    PuzzleData* record = SongDataManager::Instance()->GetSongLevelPuzzles(level.pack, level.level).at(level.firstPuzzle);
    // The cast gives null for the other level types, whose records stay unchanged.
    if (auto* phrases = dynamic_cast<PuzzleComposeData*>(record)) {
        // With a silence after the first phrase, and an empty bar.
        const std::vector<int> ids = PuzzleDataUtils::GetComposePuzzleSolutionMelodyID(*phrases);
        // Uses the first three phrases of the puzzle's own solution, read before they are
        // overwritten. The row has four entries, and so have the tails: 1/8 belongs to the first
        // phrase, 0 to the empty bar and the rest.
        phrases->solutionIds = Join(ids.at(0), " ", ids.at(1), " -1 ", ids.at(2));
        phrases->melodyTailLength = "1/8 0 0 0";
    }
    pupil.StartLevel(level);
    const size_t noteCount = pupil.ListenToCreature().size();
    pupil.PlaceAnswer();
    // Set after the creature has played and the blocks are placed, so that only sounds from the
    // bird's run are compared with its landings.
    const size_t mark = Pupil::SoundMark();
    pupil.SendBird();

    const Object& bird = BirdieController::Instance()->Owner();
    std::vector<double> landings;
    float height = bird.Position().y;
    bool isFalling = false;
    double timeBefore = 0;
    pupil.afterFrame = [&] {
        // Height and time keep their values during a pause; otherwise a bird that hangs still in
        // mid-fall would count as landed.
        if (Time::IsPaused()) return;
        // A drop of more than 0.04 since the last frame is a fall. The exchange stores the new
        // state and returns the old one, so an end shows one frame late: with heights 1, 0.5, 0
        // and 0.1 it is noticed at 0.1, and the time noted is that of the frame at 0.
        const bool wasFalling = std::exchange(isFalling, bird.Position().y < height - 0.04f);
        if (wasFalling && !isFalling) landings.push_back(timeBefore);
        height = bird.Position().y;
        timeBefore = Audio::Time();
    };
    pupil.Await("the track", [] { return PuzzleTrackController::Instance()->IsMainTrackPlaying(); });
    // The disturbances wait until the main track plays, so they hit the bird on its way: first one
    // late frame of 0.15 s, about nine normal ones, then a pause of 0.7 s.
    player.Stall(0.15);
    pupil.Wait(0.1f);
    ASSERT_TRUE(player.Tap("Pause Button"));
    player.Wait(0.7f);
    ASSERT_TRUE(player.Tap("Pause Button"));
    pupil.Await(
        "the last landing", [] { return Pupil::Puzzle().IsPuzzleSolved(); }, 60);
    // A landing is only recorded on the frame after it, so the last one needs a little more time
    // once the puzzle counts as solved.
    pupil.Frames(2);
    // The hook refers to local variables of this test, so it is taken off when the recording is
    // done.
    pupil.afterFrame = {};

    EXPECT_EQ(landings.size(), noteCount);
    const HeardTune heard = Pupil::HeardSince(mark);
    // A landing may match any sound since the mark. The count above is what catches missing or
    // additional landings.
    for (const double landing : landings) {
        const auto isItsNote = [&](const HeardSound& sound) { return std::abs(landing - sound.time) <= OneFrame; };
        EXPECT_TRUE(std::ranges::any_of(heard, isItsNote)) << "the landing at " << landing;
    }
}

INSTANTIATE_TEST_SUITE_P(Kinds, BirdLandingTest, testing::Values(Stairs, Melody, RiverMelody, Compose), NameOf);

TEST_P(BirdVerdictTest, AGapCostsNothingAndAWrongBlockAHeart) {
    pupil.StartPuzzle(GetParam());
    // Read once before both attempts, so each later check counts from the same number: unchanged
    // after the gap, one less after the wrong block, and no further loss after the right answer.
    const int hearts = Hearts();
    EXPECT_FALSE(IsAnswerTaken());
    EXPECT_EQ(Hearts(), hearts);
    EXPECT_EQ(Mistakes(), 0);

    const NoteObject& wrong = PlaceWrongAnswer();
    EXPECT_FALSE(IsAnswerTaken());
    EXPECT_EQ(Hearts(), hearts - 1);
    EXPECT_EQ(Mistakes(), 1);
    // After the verdict the block is out of its slot and the bird is back at the start, so the
    // next attempt goes on in the same puzzle.
    EXPECT_FALSE(wrong.SnappedTo());
    EXPECT_LT((BirdieController::Instance()->MyPosition().XY() - Pupil::Puzzle().StartPosition()).Length(), 0.1f);

    pupil.Wait(3);
    pupil.SolvePuzzle();
    EXPECT_EQ(Hearts(), hearts - 1);
}

TEST_P(BirdVerdictTest, ThePuzzleIsWonOnEveryShapeOfScreen) {
    const EWorldType worlds[] = {EWorldType::Pop, EWorldType::Classic, EWorldType::Rock};
    // Pairs each shape with a world of its own. The index isn't checked, so the worlds must be at
    // least as many as the shapes.
    for (int shape = 0; const auto [width, height] : ScreenShapes) {
        // The size is set before the restart, so the game comes up on the new screen.
        player.SetScreen(width, height);
        player.RestartGame();
        pupil.StartPuzzle(GetParam(), false, worlds[shape++]);
        pupil.Wait(1.5f);
        ExpectSoundScreen(player, Join("puzzle_", Enum::Name(GetParam())));
        pupil.SolvePuzzle();
        pupil.LeavePuzzle();
    }
}

INSTANTIATE_TEST_SUITE_P(Kinds, BirdVerdictTest, testing::Values(Interval, Chord, Compose), NameOf);

TEST_F(BirdTest, TheThirdMistakeTakesTheLastHeartAndAsksForOnePhraseAtATime) {
    pupil.StartPuzzle(Compose);
    SaveManager::Instance()->AddPlayerCoins(1000);
    // Leaves exactly three hearts, which the three mistakes below bring down to 0.
    SaveManager::Instance()->RemovePlayerHearts(Hearts() - 3);
    for (int mistake = 1; mistake <= 3; ++mistake) {
        // Checked before each mistake: the first two must not switch the mode on.
        EXPECT_FALSE(Pupil::Puzzle().IsOneByOneModeActivated());
        PlaceWrongAnswer();
        pupil.SendBird();
        pupil.Await("the verdict", [&] { return Mistakes() == mistake; });
        pupil.Wait(3);
    }
    EXPECT_EQ(Hearts(), 0);
    EXPECT_TRUE(LostHeartsPopUp::Instance()->IsShowing());
    pupil.WaitUntilReady();
    EXPECT_TRUE(Pupil::Puzzle().IsOneByOneModeActivated());

    // The first right phrase ends the help, and the gap behind it is no mistake.
    for (NoteObject* block : Pupil::LooseBlocks()) {
        // A loose block can still sit in a slot. With all of them taken out, the slots behind the
        // first phrase are real gaps.
        if (block->SnappedTo()) pupil.TakeOut(*block);
    }
    SolvePhraseByPhrase(pupil);
    EXPECT_FALSE(Pupil::Puzzle().IsOneByOneModeActivated());
    EXPECT_EQ(Mistakes(), 3);
}

TEST_F(BirdTest, PhraseByPhraseTheCreaturePlaysWhatItsSlotAsksForAlsoBehindAnEmptyBar) {
    // With empty bars at entries 0 and 3, a slot's place in the row differs from its count among
    // the phrases: 213 is entry 4, but phrase 2. 211 also occurs twice.
    StartComposition("-1 211 212 -1 213 211", "0 1/4 0 0 1/8 0");
    ASSERT_TRUE(player.Tap("One By One Button"));
    ASSERT_TRUE(Pupil::Puzzle().IsOneByOneModeActivated());
    SolvePhraseByPhrase(pupil);
    EXPECT_EQ(Mistakes(), 0);
}

// The track queues its notes ahead, and what is queued sounds on.
TEST_F(BirdTest, NoPhraseSoundsBeyondTheOneOnWhichItTurnsBack) {
    StartComposition("211 212 213 208", "0 0 0 0");
    // The wrong block goes into the first slot it can, so the bird turns back while later phrases
    // are still to come.
    PlaceWrongAnswer();
    ASSERT_TRUE(player.Tap("Tempo Button"));
    player.Wait(0.5f);
    player.Drag("Tempo Slider", 1);
    const size_t mark = Pupil::SoundMark();
    pupil.SendBird();
    pupil.Await("the turn", [] { return BirdieController::Instance()->IsSoloJumpCurveFinished(); });
    // The last sound has to lie within two frames, about 33.5 ms, of the turn; a queued note of a
    // later phrase would come after that.
    EXPECT_NEAR(Pupil::HeardSince(mark).back().time, Audio::Time(), 2 * OneFrame);
}

TEST_F(BirdTest, WithoutTheEndScenarioASolvedPuzzleEndsByItself) {
    const LevelChoice level = pupil.FindPuzzle(Interval);
    Tuner::Instance()->enablePuzzleEndScenario = false;
    Tuner::Instance()->enablePlayerMissions = false;  // their effect waits for a tap
    pupil.StartLevel(level);
    // The reference turns empty when the puzzle is destroyed, which is how the waits below notice
    // the end.
    const Ref<PuzzleBaseController> puzzle = &Pupil::Puzzle();
    pupil.PlaceAnswer();
    pupil.SendBird();
    pupil.Await("the victory", [&] { return puzzle->IsPuzzleSolved(); });
    // Still there after 3 s and gone within 5 more, so the puzzle must end between 3 and 8 s after
    // the victory.
    EXPECT_FALSE(pupil.WaitUntil([&] { return !puzzle; }, 3));
    EXPECT_TRUE(pupil.WaitUntil([&] { return !puzzle; }, 5));
}

TEST_F(BirdTest, ATapOnTheWaitingWinnerSendsItOffAtOnce) {
    const LevelChoice level = pupil.FindPuzzle(Chord);
    Tuner::Instance()->enablePuzzleEndScenario = false;
    pupil.StartLevel(level);
    pupil.PlaceAnswer();
    pupil.SendBird();
    pupil.Await("the victory", [] { return Pupil::Puzzle().IsPuzzleSolved(); });
    // Shorter than the 3 s for which a solved puzzle stays open in the test above, so it is the
    // tap that sends the bird off.
    pupil.Wait(1.2f);
    pupil.Tap(BirdieController::Instance()->Owner());
    pupil.Wait(0.5f);
    EXPECT_GT(BirdieController::Instance()->MyPosition().x, Pupil::Puzzle().EndPosition().x + 2);
}
