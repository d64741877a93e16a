/*
 * Plays puzzles through the pupil to check how rows of level data become steps, slots and free
 * blocks, and how an answer is heard and judged. StartScale and StartMelody build a puzzle that is
 * ready to play, while after EnterMelody a test can still change settings before WaitUntilReady.
 * Steps() gives the staircase as text with the open slots in brackets, and Slot(n) counts those
 * open slots alone. An answer is then placed, the bird sent and the verdict awaited; the last test
 * works on FloatTargets without any puzzle.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "engine/interface/rect_transform.h"
#include "game/core/save/save_manager.h"
#include "game/puzzle/engine/builder/float_targets.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"
#include "game/tutorials/hint_hand.h"
#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"
#include "tests/driver/builder_test.h"
#include "tests/driver/engine_test.h"
#include "tests/driver/hint_flags.h"
#include "tests/driver/imitator.h"
#include "tests/driver/pupil.h"

using namespace testing;

namespace {
int JokerCount() { return std::ranges::count_if(Pupil::LooseBlocks(), &NoteObject::IsJokerNote); }
}  // namespace

TEST_F(BuilderTest, ARowBecomesItsStaircase) {
    // Each case is a row, its staircase and its number of blocks; fields left out keep the
    // defaults of ScaleRow. Slots "1 3 5" make three blocks and the default decoy a fourth. Ten
    // steps are cut to the eight from C4 to C5. Four missing of three steps leave one step given,
    // yet still make four blocks. Slot 7 of a single step opens that step.
    const std::tuple<ScaleRow, const char*, int> cases[] = {
        {{.slots = "1 3 5"}, "(C4) D4 (E4) F4 (G4)", 4},
        {{.type = "missingLast", .direction = "descending", .missing = "1"}, "G4 F4 E4 D4 (C4)", 2},
        {{.type = "missingLast", .steps = "10", .missing = "1", .decoys = "0"}, "C4 D4 E4 F4 G4 A4 B4 (C5)", 1},
        {{.type = "missingInBetween", .steps = "3", .missing = "4", .decoys = "0"}, "(C4) (D4) E4", 4},
        {{.steps = "1", .missing = "1", .slots = "7", .decoys = "0"}, "(C4)", 1}};
    for (const auto& [row, steps, blockCount] : cases) {
        StartScale(row);
        EXPECT_EQ(Steps(), steps);
        EXPECT_THAT(Puzzle().NoteObjects(), SizeIs(blockCount)) << steps;
        pupil.PlaceAnswer();
        pupil.SendBird();
        EXPECT_TRUE(pupil.WaitForVerdict()) << steps;
    }
}

TEST_F(BuilderTest, AMelodyHasABlockForEachSlotAndDecoysOfTheirLengths) {
    EnterMelody({"Z G4-E4 C4 C4 Z C4 C4", "1/8 1/4 1/8 1/8 1/4 1/8 1/8", "2"});
    // Has to be set before the puzzle is built, hence between entering and waiting.
    TunerPuzzles::Instance()->melodyFixedNotes.values.fill({50, 50});  // of five notes two, as halves go to the even
    pupil.WaitUntilReady();
    // Which two notes are given is left to chance, but rests are not counted among them and carry
    // no brackets. A chord is named from its lowest note up, however the row wrote it.
    EXPECT_THAT(Steps(), AnyOf("Z (E4-G4) C4 C4 Z (C4) (C4)", "Z E4-G4 C4 (C4) Z (C4) (C4)"));
    // Three open slots and two decoys.
    EXPECT_THAT(Puzzle().NoteObjects(), SizeIs(5));
    EXPECT_EQ(JokerCount(), 1);

    // A quarter is one slot wide and an eighth half a slot. The first eighth therefore has its
    // middle at 0.25, the quarter after it covers 0.5 to 1.5 with its middle at 1, and the next
    // eighth stands at 1.75. Rows count up from C4; the leading rest stands at the height of the
    // E4 that follows it.
    const float middles[] = {0.25f, 1, 1.75f, 2.25f, 3, 3.75f, 4.25f}, rows[] = {2, 2, 0, 0, 0, 0, 0};
    const GridManager& grid = *GridManager::Instance();
    for (int index = 0; index < 7; ++index) {
        const Vector3 place = Puzzle().GetSolutionSnapTargetPosition(index);
        EXPECT_NEAR(place.x, middles[index] * grid.slotSize, 0.02f) << index;
        EXPECT_NEAR(place.y - grid.GetPuzzleGridNotePositionY(Note::C4), rows[index] * grid.PuzzleSlotSizeVertical(), 0.02f)
            << index;
    }
    pupil.SolvePuzzle();
}

TEST_F(BuilderTest, WhereALevelMayHaveTwoFreeBlocksNoKindOfPuzzleHasMoreAndTheyDiffer) {
    player.GoToHub();
    TunerPuzzles::Instance()->freeBlocksInEasyLevels.assign(6, 2);
    using enum ELevelType;
    for (const ELevelType kind : {Stairs, Melody, RiverBasic, RiverMelody, Interval, Chord, Compose}) {
        const LevelChoice puzzle = pupil.FindPuzzle(kind);
        pupil.StartLevel(puzzle);
        const std::vector<NoteObject*> blocks = Pupil::LooseBlocks();
        // The first puzzle of a level has a single free block even where the setting says 2.
        ASSERT_THAT(blocks, SizeIs(puzzle.firstPuzzle == 0 ? 1 : 2)) << Enum::Name(kind);
        // With one block front and back are the same object, so the comparison of notes matters
        // for two alone.
        EXPECT_TRUE(blocks.front() == blocks.back() || blocks.front()->noteGroup != blocks.back()->noteGroup) << Enum::Name(kind);
    }
}

TEST_F(BuilderTest, TheExtremeModeAddsTwoDecoysAndASingleOneIsNoJoker) {
    StartMelody({"C4 D4 E4", "1/4 1/4 1/4", "1"});
    EXPECT_THAT(Puzzle().NoteObjects(), SizeIs(4));
    EXPECT_EQ(JokerCount(), 0);
    // Three notes, the row's one decoy and two more from the mode make 6, and now one of the
    // decoys is a joker.
    StartMelody({"C4 D4 E4", "1/4 1/4 1/4", "1"}, {.mode = ESongMode::Extreme, .isOnPillars = false});
    EXPECT_THAT(Puzzle().NoteObjects(), SizeIs(6));
    EXPECT_EQ(JokerCount(), 1);
}

TEST_F(BuilderTest, WhatIsHeardIsWhatIsJudged) {
    const auto hearts = [] { return SaveManager::Instance()->PlayerHearts(); };
    // Sends the bird and returns the notes heard on its way. The mark comes after the sending, and
    // the tune is taken before the verdict is awaited, so sounds from before and after the flight
    // stay out.
    const auto answer = [&] {
        pupil.SendBird();
        const size_t mark = Pupil::SoundMark();
        // The flight ends in one of two ways: the puzzle is solved, or the bird is back and ready.
        pupil.Await("the last landing", [] { return Puzzle().IsPuzzleSolved() || BirdieController::Instance()->IsReady(); });
        HeardTune heard = Pupil::HeardSince(mark);
        pupil.WaitForVerdict();
        return Names(heard);
    };
    StartScale({});  // C4 (D4) (E4) F4 (G4)
    const int before = hearts();

    // A wrong block beyond a gap is neither heard nor counted.
    pupil.PutInto(BlockFor(Slot(0)), Slot(0));
    // Slot(0) is D4, Slot(1) E4 and Slot(2) G4. The block of E4 lies in the last slot while the
    // middle one is empty, so the bird turns back after D4.
    pupil.PutInto(BlockFor(Slot(1)), Slot(2));
    EXPECT_EQ(answer(), "C4 D4");
    EXPECT_TRUE(Slot(0).NoteAnswerConfirmed());
    EXPECT_EQ(hearts(), before);

    // The first wrong one is the last that is heard, and leaves its slot.
    pupil.PutInto(BlockFor(Slot(2)), Slot(1));
    EXPECT_THAT(answer(), StartsWith("C4 D4 G4"));
    EXPECT_TRUE(Slot(1).IsGridSlotEmpty());
    // The block in the last slot is wrong too, but the bird did not get that far, so it stays.
    EXPECT_FALSE(Slot(2).IsGridSlotEmpty());
    EXPECT_EQ(hearts(), before - 1);

    // A joker is wrong whatever note it hides.
    ASSERT_EQ(JokerCount(), 1);
    const std::vector<NoteObject*> loose = Pupil::LooseBlocks();
    NoteObject& joker = **std::ranges::find_if(loose, &NoteObject::IsJokerNote);
    // Gives the joker the very note its slot asks for, so nothing but being a joker can make it
    // wrong.
    joker.SetNote(Note::E4);
    pupil.PutInto(joker, Slot(1));
    EXPECT_EQ(answer(), "C4 D4");
    EXPECT_EQ(hearts(), before - 2);

    pupil.Wait(2);
    pupil.PlaceAnswer();
    EXPECT_EQ(answer(), "C4 D4 E4 F4 G4");
    EXPECT_TRUE(Puzzle().IsPuzzleSolved());
}

TEST_F(BuilderTest, AWrongPillarStaysWhereItIsAndCostsAHeart) {
    StartMelody({"G4 Z C4-E4 A4", "1/4 1/4 1/4 1/8"}, {.isOnPillars = true});
    ASSERT_EQ(Steps(), "(G4) Z (C4-E4) (A4)");
    const int hearts = SaveManager::Instance()->PlayerHearts();
    const Vector3 place = Puzzle().GetSolutionSnapTargetPosition(0);
    // No pillar is turned first: the test counts on them not standing at the right notes from the
    // start.
    pupil.SendBird();
    EXPECT_FALSE(pupil.WaitForVerdict());
    EXPECT_EQ(SaveManager::Instance()->PlayerHearts(), hearts - 1);
    // Compares places to show that the step did not move when its note was judged wrong.
    EXPECT_LT(Distance(Puzzle().GetSolutionSnapTargetPosition(0).XY(), place.XY()), 0.02f);
    pupil.SolvePuzzle();
}

// Its note was changed under way: whatever the reason, it is not the child's mistake.
TEST_F(BuilderTest, AGivenBlockThatIsWrongCostsNoHeartAndForcesNoHelp) {
    StartScale({});
    Puzzle().FixedNoteTransforms().at(0)->Get<NoteObject>()->SetNote(Note::B4);
    const int hearts = Save().PlayerHearts();
    // One try more than the mistakes that would force the help, so it would be on by the end if
    // they counted.
    for (int tries = 0; tries <= TunerPuzzles::Instance()->mistakesToForceOneByOne; ++tries) {
        pupil.SendBird();
        EXPECT_FALSE(pupil.WaitForVerdict());
    }
    EXPECT_EQ(Save().PlayerHearts(), hearts);
    EXPECT_FALSE(Puzzle().IsOneByOneModeActivated());
}

TEST_F(BuilderTest, TheHandTakesTheTopmostOfEqualBlocks) {
    player.GoToHub();
    SetHintsDue(true);
    EnterMelody({"E4 E4 E4", "1/4 1/4 1/4"});
    // Leaves a single hint in the group, so that no other can claim the hand.
    PuzzleTutorialManager::Instance()->tutorialGroupMelody = {EPuzzleTutorialType::SolveMelody};
    pupil.WaitUntilReady();
    const std::vector<NoteObject*> blocks = Pupil::LooseBlocks();
    // Holds the blocks in place in each frame, since they would float away. The topmost is the
    // second, which neither the first nor the last place in the list would lead to.
    pupil.afterFrame = [&] {
        for (size_t index = 0; index < 3; ++index) {
            const float height = std::array{1.2f, 3.2f, 2.2f}[index];
            blocks[index]->Owner().SetPositionXY(Slot(static_cast<int>(index)).Owner().Position().XY() + Vector2{0, height});
        }
    };
    const auto isPressed = [] { return std::ranges::any_of(Imitator::SeenHands(), &HintHand::IsPressed); };
    pupil.Await("the hand", isPressed);
    EXPECT_LT(Distance(Imitator::SeenHands().at(0)->Owner().Position().XY(), blocks[1]->Owner().Position().XY()), 0.8f);
}

TEST_F(BuilderTest, HintsAreNumberedAndPointAtWhatBelongsTogether) {
    using enum EPuzzleTutorialType;
    player.GoToHub();
    SetHintsDue(true);
    EnterMelody({"C4 D4 E4", "1/4 1/8 1/4", "2"});
    PuzzleTutorialManager::Instance()->tutorialGroupMelody = {Dictation, NoteDragInventory, NoteDragSnap};
    pupil.WaitUntilReady();
    pupil.PutInto(BlockFor(Slot(0)), Slot(0));
    // Makes the drag hints again after the first slot was filled, so they have to point at the
    // next open slot, D4.
    Puzzle().InitNoteDragTutorials();

    // Hints that are not yet shown are inactive and would be missed by a plain search.
    auto made = Puzzle().Owner().GetAllInChildren<PuzzleTutorialController>(EFind::AlsoInactive);
    std::erase_if(made, [](const PuzzleTutorialController* hint) { return hint->tutorialType == OnyByOneMode; });
    // Three types were asked for, and two hints are left besides the one of the one-by-one mode.
    ASSERT_THAT(made, SizeIs(2));
    EXPECT_EQ(made[0]->Targets().creature, &Puzzle().Creature()->Owner());
    EXPECT_EQ(made[1]->orderId, 1);
    EXPECT_EQ(made[1]->Targets().slot, &Slot(1).Owner());
    EXPECT_EQ(made[1]->Targets().block->Get<NoteObject>()->GetNote(), Note::D4);
}

TEST_F(BuilderTest, FreeBlocksLeaveAWrittenHintReadableUntilThePuzzleIsSolved) {
    player.SetScreen(1024, 768);
    for (const int first : {0, 2, 4}) {
        pupil.StartLevel({.pack = SongData::TutorialSongId, .firstPuzzle = first});
        player.Wait(2);
        const Rect hint = player.Find("Left Hint").Get<RectTransform>()->WorldRect();
        const float half = GridManager::Instance()->slotSize / 2;
        // A block may float wholly below the hint or wholly to its right; half a slot is added
        // because positions are middles.
        for (const NoteObject* block : Pupil::LooseBlocks()) {
            const Vector2 place = block->Owner().Position().XY();
            EXPECT_TRUE(place.y + half < hint.min.y || place.x - half > hint.max.x) << first;
        }
        EXPECT_TRUE(player.Find("Left Hint").IsActiveInTree());
        pupil.SolvePuzzle();
        EXPECT_FALSE(player.Find("Left Hint").IsActiveInTree());
    }
}

TEST_F(EngineTest, FreeBlocksSpreadOverColumnsOfTheirOwn) {
    FloatTargets targets;
    // Four columns over a width of 8 have their middles at 1, 3, 5 and 7, so order 1 is 3. While 3
    // is taken, the same order has to give another one, and releasing it makes it available again.
    targets.SpreadEvenly({{0, 0}, {8, 1}}, 4);
    EXPECT_EQ(targets.TakeByOrder(1), 3);
    EXPECT_THAT(targets.TakeByOrder(1), AllOf(Ne(3), Ge(1), Le(7)));
    targets.Release(3);
    EXPECT_EQ(targets.TakeByOrder(1), 3);
    // Order 2 would be 5, which the condition rules out.
    EXPECT_NE(targets.TakeByOrder(2, [](float x) { return x == 5; }), 5);

    // Spreading by step puts columns on both edges: 0, 1 and 2 over a width of 2.
    targets.SpreadByStep({{0, 0}, {2, 1}}, 3, 1);
    EXPECT_THAT(targets.Columns(), ElementsAre(0, 1, 2));
}
