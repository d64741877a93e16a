/*
 * Plays levels the way a careless child would: killed midway, paused, with wrong blocks, slipping
 * taps and blocks held too long. The tests steer the pupil either directly or through its
 * afterFrame hook, which can look at the game, pause it or break off while PlayLevel is running.
 * Afterwards they compare hearts, stars, coins and the puzzle to go on with against the save and
 * the controllers.
 */
#include "game/core/context/game_controller.h"
#include "game/core/util/presence.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "tests/driver/level_exam.h"
#include "tests/driver/puzzle_test.h"

namespace {
constexpr LevelChoice FourKinds{.pack = 2, .level = 1, .isOnPillars = false};  // scale, melody, river, interval

// Thrown out of the afterFrame hook to leave PlayLevel from within. It carries no data, as
// catching it already says that the moment has come.
struct Interrupted {};

class ClumsyPupilTest : public PuzzleTest {
protected:
    // The hook may ask at a time when no bird or puzzle exists, hence the test of Instance()
    // first, here and in IsCelebrating.
    static bool IsJumping() { return BirdieBaseController::Instance() && BirdieBaseController::Instance()->IsJumpingOnBlocks(); }
    static bool IsCelebrating() { return PuzzleBaseController::Instance() && Pupil::Puzzle().IsPuzzleEndScenario(); }
    static bool IsIn(int puzzle) { return GameController::Instance()->currentPuzzleNumber == puzzle; }

    // False where the level ended first.
    bool PlayUntil(const std::function<bool()>& isTheMoment) {
        pupil.afterFrame = [&] {
            if (isTheMoment()) throw Interrupted();
        };
        bool hasCome = false;
        try {
            pupil.PlayLevel();
        } catch (const Interrupted&) {
            hasCome = true;
        }
        // The hook refers to isTheMoment, which ends with this call, so it must not stay
        // installed.
        pupil.afterFrame = {};
        return hasCome;
    }
    // Skips empty entries and confirmed slots. At least one slot must still be open, since the
    // result of the search is dereferenced unchecked.
    static SnapController& FirstOpenSlot() {
        const auto& slots = Pupil::Puzzle().SongSnapControllers();
        return **std::ranges::find_if(slots, [](const auto& slot) { return slot && !slot->NoteAnswerConfirmed(); });
    }
};

TEST_F(ClumsyPupilTest, AfterAKillTheLevelGoesOnAtItsFirstUnsolvedPuzzleAndPaysOnce) {
    const struct {
        const char* what;
        bool (*isTheMoment)();
        // Puzzles count from 0. A kill during play or the jump repeats the puzzle, while the frame
        // of the victory already counts it as solved, so the level goes on at 1. Once the reward
        // is saved the level is complete and starts again at 0.
        int goesOnAt;
    } kills[]{
        {"a block in the hand", [] { return Grabbable::PlayerGrabCount() > 0; }, 0},
        {"in the jump", IsJumping, 0},
        {"in the frame of the victory", IsCelebrating, 1},
        {"between two puzzles", [] { return IsIn(2); }, 2},
        {"in the last jump", [] { return IsIn(3) && Pupil::Puzzle().IsPuzzleSolved(); }, 3},
        {"in the frame of the reward", [] { return Save().GetLevelStars(1) > 0; }, 0},
    };
    pupil.EnterLevel(FourKinds);
    const int coins = CoinsWithoutLevelUps();
    // The rows build on each other: the save outlives StartEngine, so every kill has to happen at
    // a later point of the level than the progress saved before it. The coins are counted once
    // before the loop, which would also reveal a payment made too early or twice.
    for (const auto& [what, isTheMoment, goesOnAt] : kills) {
        SCOPED_TRACE(what);
        ASSERT_TRUE(PlayUntil(isTheMoment));
        // Read before the restart, so that the checks below show whether the reward of that very
        // frame outlived the kill.
        const bool isPaid = Save().GetLevelStars(1) > 0;
        player.StartEngine();
        pupil.EnterLevel(FourKinds);
        EXPECT_EQ(PuzzleController::Instance()->CurrentPuzzle(), goesOnAt);
        EXPECT_EQ(CoinsWithoutLevelUps() - coins, isPaid ? 3 * CoinsForAStar() : 0);
        EXPECT_EQ(Save().PlayerStars(), isPaid ? 3 : 0);
    }
}

class PausingPupilTest : public ClumsyPupilTest, public testing::WithParamInterface<LevelChoice> {};

// The pupil plays on undisturbed, as a child would who doesn't mind: what it held is lost, and it tries again.
TEST_P(PausingPupilTest, APauseAtAnyMomentCostsNothing) {
    pupil.EnterLevel(GetParam());
    const int coins = CoinsWithoutLevelUps();
    int frames = 0, pauses = 0;
    pupil.afterFrame = [&] {
        // Tries a pause at frames 173, 346, 519 and so on, which fall on different moments of
        // play. Frames outside the level are counted too but cause no pause.
        if (++frames % 173 != 0 || !Pupil::IsInLevel()) return;
        const auto bird = BirdieController::Instance();
        if (IsPuzzleKind(ELevelType::Compose) && bird && bird->IsReady()) return;  // it tells phrases by their timing
        player.Pause();
        player.Resume();
        player.Wait(0.7f);
        // Where the interruption opened no pause menu there is nothing to close, and it doesn't
        // count as a pause. Otherwise a tap on the pause button closes the menu again.
        if (!IsAnyOpen<PuzzlePauseMenuController>()) return;
        ++pauses;
        EXPECT_TRUE(player.Tap("Pause Button"));
    };
    pupil.PlayLevel();
    // Without this the test would also pass if hardly a pause had taken place.
    EXPECT_GT(pauses, 5);
    EXPECT_EQ(CoinsWithoutLevelUps() - coins, 3 * CoinsForAStar());
}
INSTANTIATE_TEST_SUITE_P(Levels, PausingPupilTest,
                         testing::Values(FourKinds, LevelChoice{.level = 6, .firstPuzzle = 2},
                                         LevelChoice{.pack = 6, .level = 3, .firstPuzzle = 2, .isOnPillars = true}));

TEST_F(ClumsyPupilTest, WrongBlocksCostHeartsAndStarsButNotTheLevel) {
    LevelChoice lastMelody{.pack = 2, .level = 2, .mode = ESongMode::Extreme, .firstPuzzle = 3, .isOnPillars = false};
    pupil.StartLevel(lastMelody);
    Save().AddPlayerCoins(1000);
    for (int mistake = 1; mistake <= 4; ++mistake) {
        SnapController& slot = FirstOpenSlot();
        const auto blocks = Pupil::LooseBlocks();
        const auto wrong = std::ranges::find_if(blocks, [&](NoteObject* block) {
            // The block has the slot's length but another note, so the pitch alone makes the
            // answer wrong.
            return block->GetNote() != slot.GetCorrectNote(0) && block->NoteLengthMultiplier() == slot.LengthMultiplier();
        });
        ASSERT_NE(wrong, blocks.end());
        pupil.PutInto(**wrong, slot);
        pupil.SendBird();
        ASSERT_FALSE(pupil.WaitForVerdict());
        EXPECT_EQ(GameController::Instance()->currentMistakes, mistake);
    }
    // Counted after the mistakes and the gift of coins above, so the difference below holds just
    // what finishing the level pays: one star after four mistakes.
    const int coins = CoinsWithoutLevelUps();
    pupil.PlayLevel();
    EXPECT_EQ(Save().GetLevelStars(2), 1);
    EXPECT_EQ(Save().GetPuzzleState(2, 2, 3), LevelState::completed);
    EXPECT_EQ(CoinsWithoutLevelUps() - coins, CoinsForAStar());
}

TEST_F(ClumsyPupilTest, SlippingTapsAndBlocksHeldThroughAJumpOrAShuffleDoNoHarm) {
    using enum PuzzleNoteShuffleManager::EState;
    for (const ELevelType kind : {ELevelType::Melody, ELevelType::RiverMelody, ELevelType::Chord}) {
        SCOPED_TRACE(Enum::Name(kind));
        LevelChoice choice = pupil.FindPuzzle(kind);
        choice.mode = ESongMode::Extreme;
        pupil.StartLevel(choice);
        // A tap that slips: the block is held, dragged a little to the side and dropped away from
        // any aim.
        for (NoteObject* block : Pupil::LooseBlocks()) {
            pupil.Hold(block->Owner());
            pupil.Lead(block->Owner().Position().XY() + Vector2{0.2f, 0.2f});
            pupil.LetGo();
        }

        pupil.Grab(*Pupil::LooseBlocks().front(), 1);
        // A puzzle that doesn't reach SpinAround within 15 seconds goes on without the wait.
        // Otherwise the block stays in the hand for two more seconds of the shuffle.
        if (pupil.WaitUntil([] { return PuzzleNoteShuffleManager::Instance()->State() == SpinAround; }, 15)) pupil.Wait(2);
        pupil.LetGo(1);

        // This block is held from before the bird sets off until after its verdict, which must be
        // negative as the puzzle isn't solved yet. Afterwards no grab may be left over, and the
        // puzzle must still be solvable.
        pupil.Grab(*Pupil::LooseBlocks().back(), 1);
        pupil.SendBird();
        ASSERT_FALSE(pupil.WaitForVerdict());
        pupil.LetGo(1);
        EXPECT_EQ(Grabbable::PlayerGrabCount(), 0);
        pupil.SolvePuzzle();
    }
}
}  // namespace
