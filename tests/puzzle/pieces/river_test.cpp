/*
 * Lays blocks into a river with a simulated finger and checks how they float, sink, settle and are
 * judged. A test starts a rhythm level, takes blocks from the bank, lays them near the steps of
 * the solution and may send the bird for a verdict; some set a block's position directly, to watch
 * the water without a finger. Where a certain melody or share of fixed blocks is needed, the
 * shared records are changed first and the level is started afterwards. SubmergedObjects lists the
 * swimmers from left to right, whatever the order of laying, and checks by index rely on that.
 */
#include "engine/drawing/camera.h"
#include "engine/drawing/sorting_group.h"
#include "engine/sound/sound_log.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/note_block_look.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/screen/content_get.h"
#include "game/puzzle/screen/puzzle_colliders.h"
#include "game/puzzle/types/river/interacts_with_water.h"
#include "game/puzzle/types/river/river_controller.h"
#include "game/puzzle/types/river/river_rhythm_playback.h"
#include "game/puzzle/types/river/water_physics.h"
#include "tests/driver/concert_ways.h"
#include "tests/driver/puzzle_test.h"
#include "tests/driver/screen_check.h"

namespace {
// The puzzle index counts from zero, as MelodyOf passes it to at(): 2 is the third record of the
// level.
const LevelChoice FourBeats{.pack = 2, .level = 1, .firstPuzzle = 2};  // none of them is placed
const LevelChoice WithRests{.pack = 2, .level = 2, .firstPuzzle = 2};  // and with pre-placed blocks

Vector2 PlaceOf(const NoteObject& block) { return block.Owner().Position().XY(); }
Vector2 StepAt(int index) { return Pupil::Puzzle().GetSolutionSnapTargetPosition(index).XY(); }

class RiverTest : public PuzzleTest {
protected:
    // From the bank.
    static NoteObject& BlockFor(int step, bool isRight = true) {
        // Compares the whole note group with the solution's entry for the step, so blocks with
        // equal groups are interchangeable and the first one is taken. Blocks under way in the
        // water are passed over, or a laid one would be picked up again. Throws when no block on
        // the bank qualifies.
        for (NoteObject* block : Pupil::LooseBlocks()) {
            const bool fits = block->noteGroup == Pupil::Puzzle().SolutionNotes().at(step);
            if (fits == isRight && !block->WaterInteraction()->IsSubmerged()) return *block;
        }
        throw std::runtime_error("no such block");
    }
    // Carries the block in three legs: straight up, across at that height, then down onto the
    // place. The second after the release gives it time to drop and come to rest before the caller
    // looks at it.
    NoteObject& Lay(NoteObject& block, Vector2 place) {
        pupil.Grab(block);
        const float height = PlaceOf(block).y + 2.5f;  // clear of the others, or it shoves one into the water
        for (const Vector2 point : {Vector2{PlaceOf(block).x, height}, Vector2{place.x, height}, place}) {
            pupil.Lead(point);
            pupil.Wait(0.5f);
        }
        pupil.LetGo();
        pupil.Wait(1);
        return block;
    }
    // Without the limits of the first levels.
    void StartAsWritten(const LevelChoice& choice) {
        pupil.LiftBeginnersLimits();
        pupil.StartLevel(choice);
    }
    static int MelodyOf(const LevelChoice& choice) {
        // The cast to a reference throws if the record is no rhythm puzzle, so a wrong choice
        // fails here and not later in a test.
        PuzzleData* record = SongDataManager::Instance()->GetSongLevelPuzzles(choice.pack, choice.level).at(choice.firstPuzzle);
        return dynamic_cast<PuzzleRhythmData&>(*record).GetMelodyId();
    }
    // Judges what lies in the river at this moment. False also stands for an answer that is right
    // so far but unfinished, which costs no mistake, so tests check currentMistakes besides.
    bool TryAnswer() {
        pupil.SendBird();
        return pupil.WaitForVerdict();
    }
};

TEST_F(RiverTest, ARightBlockStaysForGoodAndAWrongOneSinksAndComesBack) {
    StartAsWritten(FourBeats);
    EXPECT_FALSE(TryAnswer()) << "nothing swims";
    // Laid 0.3 beside the step on purpose: after the verdict the block must stand within 0.01 of
    // it, so it is the judging that draws it into place.
    NoteObject& right = Lay(BlockFor(0), StepAt(0) + Vector2{0.3f, 0});
    ASSERT_EQ(WaterPhysics::Instance()->SubmergedObjectCount(), 1);
    EXPECT_NEAR(PlaceOf(right).y, StepAt(0).y, 0.08f) << "it swims as high as the steps lie";
    EXPECT_FALSE(TryAnswer()) << "it is only the beginning";
    EXPECT_EQ(GameController::Instance()->currentMistakes, 0);
    EXPECT_TRUE(right.IsTouchInteractionDisabled() && right.look->IsPinned() && !right.IsNeutralColor());
    EXPECT_NEAR(PlaceOf(right).x, StepAt(0).x, 0.01f);

    NoteObject& wrong = Lay(BlockFor(1, false), StepAt(1));
    pupil.SendBird();
    // The sinking is awaited on its own, ahead of the verdict, so that the pictures are taken
    // while the block goes down.
    pupil.Await("its sinking", [&] { return wrong.WaterInteraction()->IsSinking(); });
    PictureStrip(player, "river_sinking").Film(6, 0.4f);
    EXPECT_FALSE(pupil.WaitForVerdict());
    pupil.Wait(3);
    EXPECT_EQ(GameController::Instance()->currentMistakes, 1);
    // The one that still swims is the right block; the wrong one must be back on the bank, left of
    // the start position and above it.
    EXPECT_EQ(WaterPhysics::Instance()->SubmergedObjectCount(), 1);
    EXPECT_LT(PlaceOf(wrong).x, Pupil::Puzzle().StartPosition().x);
    EXPECT_GT(PlaceOf(wrong).y, Pupil::Puzzle().StartPosition().y);
    EXPECT_EQ(wrong.Get<SortingGroup>()->layer, SortingLayer::Named("Middleground_05"));
    pupil.SolvePuzzle();
}

TEST_F(RiverTest, LaidFromTheLeftRightBlocksCostNoHeartThoughOthersStandBeyondTheGap) {
    player.GoToHub();
    // The melody is changed in the shared catalogue, so this has to happen before the level is
    // built from it. Notes and length multipliers go together, one multiplier for each of the six
    // notes.
    MelodyData& melody = *SongDataManager::Instance()->GetMelodyWithID(MelodyOf(WithRests));
    melody.Notes() = NoteManager::GetNoteGroups("C1 D1 E1 E1 E1 E1");
    melody.LengthMultiplier().assign(6, 1);
    // 17 percent of 6 notes is 1.02, hence one fixed block.
    TunerPuzzles::Instance()->rhythmFixedNotes.values.fill({17, 17});  // percent: one of the six
    const auto standing = [] { return WaterPhysics::Instance()->SubmergedObjects().at(0)->Get<NoteObject>()->GetNote(); };
    // Starts the level again until the fixed block is an E1. The melody has E1 at steps 2 to 5, so
    // the block then stands beyond a gap and not at the very beginning.
    do StartAsWritten(WithRests);
    while (standing() != Note::E1);
    for (int step = 0; step < 6; ++step) {
        // Skips the step that the fixed block fills. With that block at step 3, it is the
        // rightmost swimmer while steps 0 to 2 are laid, so back() finds it at round 3 and the
        // round is left out. From round 4 on, blocks are laid again to its right.
        if (Pupil::Puzzle().Get<RiverController>()->SettledStep(*WaterPhysics::Instance()->SubmergedObjects().back()) == step)
            continue;
        Lay(BlockFor(step), StepAt(step));
        EXPECT_EQ(TryAnswer(), step == 5) << step;
    }
    EXPECT_EQ(GameController::Instance()->currentMistakes, 0);
}

// A child finds the last beat before the ones in the middle.
TEST_F(RiverTest, TheAnswerEndsAtOpenWaterWhateverLiesBeyondIt) {
    player.GoToHub();
    MelodyData& melody = *SongDataManager::Instance()->GetMelodyWithID(MelodyOf(WithRests));
    melody.Notes() = NoteManager::GetNoteGroups("C1 D1 E1 F1");
    melody.LengthMultiplier().assign(4, 1);
    TunerPuzzles::Instance()->rhythmFixedNotes.values.fill({0, 0});
    // Judging runs from the first step to the first gap. With {0, 0}, {3, 3} it ends after step 0,
    // so what lies at step 3 costs nothing, right or wrong. With {0, 0}, {2, 1} there is no gap
    // before the wrong block, which makes one mistake. The last row is the exception to learn
    // from: a lone block that fits neither the first step nor its own place counts as a mistake
    // although the steps before it are open.
    const struct {
        const char* what;
        std::vector<std::pair<int, int>> laid;  // the block of that step, at the place of that one
        int mistakes;
    } cases[] = {{"a right one behind it", {{0, 0}, {3, 3}}, 0},    {"a wrong one behind it", {{0, 0}, {2, 3}}, 0},
                 {"a wrong one before it", {{1, 0}, {3, 3}}, 1},    {"a wrong one and no gap", {{0, 0}, {2, 1}}, 1},
                 {"the first steps are open", {{2, 2}, {3, 3}}, 0}, {"wrong for the first step and where it lies", {{1, 2}}, 1}};
    for (const auto& [what, laid, mistakes] : cases) {
        // A new start for each row, so that blocks and mistakes of the row before don't carry
        // over.
        StartAsWritten(WithRests);
        for (const auto [block, place] : laid) Lay(BlockFor(block), StepAt(place));
        EXPECT_FALSE(TryAnswer()) << what;
        pupil.Wait(1);
        EXPECT_EQ(GameController::Instance()->currentMistakes, mistakes) << what;
    }
}

TEST_F(RiverTest, ABlockFallsIntoTheRiverWhereAQuickFingerLetsItGo) {
    constexpr float Tablet = 96, Phone = 234;
    const struct {
        float dpi, height;
        int frames;
        // The grip is added to both ends of the swipe, so it cancels out: held 0.4 right of its
        // middle, the block is let go with the finger 0.4 right of the place and its middle on it.
        Vector2 grip;  // from its middle
    } cases[] = {{Phone, 0, 20, {}}, {Phone, 1.5f, 4, {}}, {Phone, 3, 10, {}}, {Tablet, 1.5f, 10, {0.4f, 0}}};
    for (const auto& [dpi, height, frames, grip] : cases) {
        player.SetScreen(960, 540, dpi);
        StartAsWritten(FourBeats);
        const NoteObject& block = *Pupil::LooseBlocks().at(0);
        const Vector2 place = StepAt(1) + Vector2{0, height};
        const Camera& view = *Camera::Main();
        // Fewer frames for the same way mean a faster finger; the 4-frame case is the quickest.
        // The block must still come down at the x of the release and not be left behind or thrown
        // past it.
        player.Swipe(view.WorldToScreen(PlaceOf(block) + grip), view.WorldToScreen(place + grip), frames);
        pupil.Wait(2);
        EXPECT_TRUE(block.WaterInteraction()->IsSubmerged()) << frames;
        EXPECT_NEAR(PlaceOf(block).x, place.x, 0.05f) << frames;
    }
}

TEST_F(RiverTest, ABlockThatIsLetGoOnTwoOthersSlidesInBetweenThem) {
    StartAsWritten(FourBeats);
    // Both neighbours are laid 0.3 towards the middle, which makes the gap between them 0.6
    // narrower than the steps allow for. The third block has to push them apart to get in.
    const NoteObject& left = Lay(*Pupil::LooseBlocks().at(0), StepAt(0) + Vector2{0.3f, 0});
    const NoteObject& right = Lay(*Pupil::LooseBlocks().at(1), StepAt(2) - Vector2{0.3f, 0});
    NoteObject& middle = Lay(*Pupil::LooseBlocks().at(2), StepAt(1) + Vector2{0, 1.2f});
    pupil.Wait(1);
    // The middle block was laid last but is expected second, as the list follows the place in the
    // river and not the time of laying.
    EXPECT_THAT(WaterPhysics::Instance()->SubmergedObjects(),
                testing::ElementsAre(&left.Owner(), &middle.Owner(), &right.Owner()));
    EXPECT_NEAR(PlaceOf(middle).y, StepAt(1).y, 0.1f);
}

TEST_F(RiverTest, ABlockThatIsLetGoHalfOnTheBankSlipsIntoTheRiver) {
    StartAsWritten(FourBeats);
    // The sign of outwards moves the point along x: 0.1 to the right of the start bank's corner
    // and 0.1 to the left of the end bank's, so both blocks hang over the water by a little more
    // than half.
    const auto edge = [](const Vector3 corner, float outwards) { return corner.XY() + Vector2{outwards, 1}; };
    const PuzzleColliders& ground = *PuzzleColliders::Instance();
    Lay(*Pupil::LooseBlocks().at(0), edge(ground.puzzleStartGround->Position(), 0.1f));
    Lay(*Pupil::LooseBlocks().at(1), edge(ground.puzzleEndGround->Position(), -0.1f));
    pupil.Wait(0.5f);
    const std::vector<Object*> swimming = WaterPhysics::Instance()->SubmergedObjects();
    ASSERT_EQ(swimming.size(), 2u);
    EXPECT_NEAR(swimming.at(0)->Position().x, StepAt(0).x, 0.3f) << "the place beside the bank is meant";
    EXPECT_NEAR(swimming.at(1)->Position().x, StepAt(3).x, 0.3f);
}

TEST_F(RiverTest, AFingerThatAimsStraightAtTheFirstPlaceDrawsTheBlockOffTheBank) {
    StartAsWritten(FourBeats);
    const Vector2 edge = PuzzleColliders::Instance()->puzzleStartGround->Position().XY();
    NoteObject& block = *Pupil::LooseBlocks().at(0);
    pupil.Grab(block);
    // From one unit left of the corner and one above it, the finger goes to 0.3 right and 2 below.
    // The straight line between them cuts through the bank, and the block must get round the
    // corner instead of catching on it.
    pupil.Lead(edge + Vector2{-1, 1});
    pupil.Lead(edge + Vector2{0.3f, -2});
    pupil.Wait(1);
    EXPECT_LT(PlaceOf(block).y, edge.y);
}

TEST_F(RiverTest, ABlockThatIsTooWideForItsGapComesUpAndMovesNoSettledOne) {
    StartAsWritten(WithRests);
    Object& settled = *WaterPhysics::Instance()->SubmergedObjects().at(1);
    const Vector2 place = settled.Position().XY();
    NoteObject& block = *Pupil::LooseBlocks().at(0);
    // Set almost on top of the settled block, 0.44 to its side and without a finger, so the water
    // alone has to sort the two out: the newcomer rises and the settled one keeps its x.
    block.Owner().SetPosition(place + Vector2{0.44f, 0});
    pupil.Wait(2);
    EXPECT_NEAR(settled.Position().x, place.x, 0.01f);
    EXPECT_GT(PlaceOf(block).y, place.y + 0.7f);
}

TEST_F(RiverTest, AFingerPushesNoSettledBlockUnderWaterNorThrowsItAnotherOut) {
    StartAsWritten(WithRests);
    const Object& settled = *WaterPhysics::Instance()->SubmergedObjects().at(1);
    const Vector2 place = settled.Position().XY();
    NoteObject& block = *Pupil::LooseBlocks().at(0);
    pupil.Grab(block);
    pupil.Lead(place + Vector2{0, 2});
    pupil.Wait(0.5f);
    // The finger aims half a unit below the settled block's middle and stays there for a second,
    // pressing the held block down on it.
    pupil.Lead(place - Vector2{0, 0.5f});
    pupil.Wait(1);
    EXPECT_NEAR(settled.Position().y, place.y, 0.06f);
    float highest = PlaceOf(block).y;
    // Follows the peak frame by frame, since a block that is thrown up and falls back within the
    // second would look harmless at the end.
    pupil.afterFrame = [&] { highest = std::max(highest, PlaceOf(block).y); };
    pupil.LetGo();
    pupil.Wait(1);
    EXPECT_LT(highest, place.y + 1.1f);
}

TEST_F(RiverTest, ABlockThatWasPushedUnderASettledOneComesOutAgain) {
    StartAsWritten(WithRests);
    const Vector2 place = WaterPhysics::Instance()->SubmergedObjects().at(1)->Position().XY();
    NoteObject& block = *Pupil::LooseBlocks().at(0);
    // Starts 1.2 straight below the settled block, which bars the direct way up. Four seconds must
    // be enough to come out from under it.
    block.Owner().SetPosition(place - Vector2{0, 1.2f});
    pupil.Wait(4);
    EXPECT_GT(PlaceOf(block).y, place.y - 0.2f);
}

TEST_F(RiverTest, WhatHoldsABlockDownDoesNotHoldItAgainstAFingerThatPullsItUp) {
    StartAsWritten(WithRests);
    NoteObject& block = *Pupil::LooseBlocks().at(0);
    const Vector2 pinned = WaterPhysics::Instance()->SubmergedObjects().at(1)->Position().XY();
    block.Owner().SetPosition(pinned - Vector2{0, 1});
    // Grabbed at once, with no wait after it is set under the pinned block, so that it can't float
    // free by itself first.
    pupil.Grab(block);
    pupil.Lead(pinned + Vector2{0, 2});
    pupil.Wait(1);
    EXPECT_GT(PlaceOf(block).y, pinned.y + 1);
}

struct RiverSetting {
    size_t shape = 0;
    bool hasSlots = false, isPinned = false;
};
class RiverSettingTest : public RiverTest, public testing::WithParamInterface<RiverSetting> {};

TEST_P(RiverSettingTest, NoBlockIsLostAtTheEdgesAndItCanBeSolved) {
    const auto [width, height] = ScreenShapes[GetParam().shape];
    player.SetScreen(width, height);
    player.GoToHub();
    // Both switches are set between the hub and the start of the level, so that the river is built
    // with them.
    Tuner::Instance()->isRiverPuzzleDefaultSongNoteSlots = GetParam().hasSlots;
    TunerPuzzles::Instance()->isRiverPuzzleFixedUnmovableBlock = GetParam().isPinned;
    StartAsWritten(WithRests);
    player.Wait(0.5f);  // the keyboard's button slides in
    ExpectSoundScreen(player, Join("river", GetParam().hasSlots ? "_with_slots" : ""));
    for (const float side : {-30.f, 30.f}) {
        NoteObject& block = *Pupil::LooseBlocks().at(0);
        // 30 units to either side is meant to lie far beyond the screen; wherever the block is let
        // go, it must end where a finger can reach it.
        pupil.Carry(block, {side, StepAt(0).y + 2});
        pupil.Wait(2);
        EXPECT_TRUE(player.CanTouch(block.Owner())) << side;
    }
    pupil.SolvePuzzle();
}
// The four settings go through the four combinations of slots and pinning, spread over three
// screen shapes.
INSTANTIATE_TEST_SUITE_P(, RiverSettingTest,
                         testing::Values(RiverSetting{}, RiverSetting{.shape = 1, .hasSlots = true},
                                         RiverSetting{.shape = 2, .isPinned = true},
                                         RiverSetting{.shape = 2, .hasSlots = true, .isPinned = true}));

TEST_F(RiverTest, OnAPhoneSmallBlocksAreSeenFromNearerAndItCanBeSolved) {
    std::vector<float> sizes;
    // The engine is stopped before each change of screen, so both sizes come from a fresh start.
    // The phone comes second and is the one that is solved.
    for (const float dpi : {96.f, 319.f}) {
        player.StopEngine();
        player.SetScreen(1600, 720, dpi);
        StartAsWritten({.pack = 2, .level = 3, .firstPuzzle = 2});  // with eighths
        sizes.push_back(Camera::Main()->Size());
    }
    EXPECT_LT(sizes[1], sizes[0] * 0.8f);
    pupil.SolvePuzzle();
}

TEST_F(RiverTest, OnAPhoneAWrongBlockComesBackUnderNoButton) {
    player.SetScreen(1600, 720, 319);
    player.GoToHub();
    MelodyData& melody = *SongDataManager::Instance()->GetMelodyWithID(MelodyOf(WithRests));
    melody.Notes() = NoteManager::GetNoteGroups("D1 C1 C1 C1");  // two and two wait on each other
    melody.LengthMultiplier().assign(4, 0.5f);
    TunerPuzzles::Instance()->rhythmFixedNotes.values.fill({0, 0});
    StartAsWritten(WithRests);
    std::vector<NoteObject*> blocks = Pupil::LooseBlocks();
    std::erase_if(blocks, [](const NoteObject* block) { return block->GetNote() != Note::C1; });
    // Step 0 wants D1, so a C1 there is wrong and gets sent back. Of the three C1 blocks the one
    // farthest to the right is taken.
    Lay(*std::ranges::max(blocks, {}, [](const NoteObject* block) { return PlaceOf(*block).x; }), StepAt(0));
    EXPECT_FALSE(TryAnswer());
    pupil.Wait(3);
    for (const NoteObject* block : Pupil::LooseBlocks()) EXPECT_TRUE(player.CanTouch(block->Owner()));
}

TEST_F(RiverTest, InANarrowerWindowTheBlocksCanBeReached) {
    player.SetScreen(1600, 720);
    pupil.StartPuzzle(ELevelType::RiverBasic);
    OpenKeyboard(player);
    // The width shrinks from 1600 to 960 pixels at the same height while the puzzle is running and
    // the keyboard is open, so the layout has to adapt without a new start.
    player.SetScreen(960, 720);
    player.Wait(1);
    Tap("Close Keyboard Button", 1.2f);
    pupil.SolvePuzzle();
}

TEST_F(RiverTest, ASpreadingRiverSharesItsWidthOut) {
    StartAsWritten(FourBeats);
    Tuner::Instance()->isPuzzleRiverGravityEffect = true;
    NoteObject& block = BlockFor(0);
    block.Owner().SetPosition(StepAt(0));
    player.Steps(3);
    EXPECT_FALSE(block.WaterInteraction()->IsReady());
    player.Steps(25);
    EXPECT_TRUE(block.WaterInteraction()->IsReady());
    // The scale runs from 0 at step 0 to 1 at the middle of the four steps. With steps at 0, 1, 2
    // and 3 the middle is 1.5, so 0.72 puts a lone block at about 1.08, pulled inwards from where
    // it was set.
    EXPECT_NEAR(InverseLerp(StepAt(0).x, (StepAt(1).x + StepAt(2).x) / 2, PlaceOf(block).x), 0.72f, 0.03f);
}

TEST_F(RiverTest, APhrasesPieceShowsOnlyAtTheVictoryAndFliesIntoTheCorner) {
    StartAsWritten({.pack = 2, .level = 6});
    EXPECT_FALSE(Object::FindFirst<ContentGetPuzzlePiece>());
    pupil.PlaceAnswer();
    pupil.SendBird();
    pupil.Await("the piece", [] { return Object::FindFirst<ContentGetPuzzlePiece>() != nullptr; });
    const ContentGetPuzzlePiece& piece = *Object::FindFirst<ContentGetPuzzlePiece>();
    PictureStrip(player, "earned_piece").Film(6, 0.37f);
    EXPECT_TRUE(piece.IsFinished());
    EXPECT_LT(Distance(piece.Owner().Position().XY(), player.Find("Earned Corner").Position().XY()), 0.5f);
}

TEST_F(RiverTest, ALongRhythmOfBareBeatsIsPlayedToo) {
    player.GoToHub();
    auto& record = dynamic_cast<PuzzleRhythmData&>(*SongDataManager::Instance()->GetSongLevelPuzzles(2, 1).at(2));
    record.melodyId = "", record.isMelody = "False", record.notesCount = "16";
    // Init has to follow the new texts and come before the start, or the level wouldn't be built
    // with the 16 notes. The record is the one that FourBeats points to.
    record.Init();
    LevelChoice choice = FourBeats;
    choice.difficulty = ESongDifficulty::Hard;
    StartAsWritten(choice);
    ASSERT_EQ(GameController::Instance()->currentLevelType, ELevelType::RiverBasic);
    EXPECT_EQ(Pupil::Puzzle().NoteObjects().size(), 16u);
    player.Picture("river_long");
    pupil.SolvePuzzle();
}

TEST_F(RiverTest, APlaybackStoneThatIsTappedTwicePlaysOnce) {
    player.GoToHub();
    player.LoadObjects(
        R"([{"name":"Stone", "AudioSource":{}, "children":[{"name":"Sheet", "SpriteRenderer":{"sprite":"puzzle/pin"}}],
        "RiverRhythmPlayback":{"solution":[0,0,0], "samples":["sounds/soundUnlock"]}}])");
    const size_t before = SoundLog::All().size();
    // Both touches come with no frame between them. The solution has three entries, so one
    // playback makes 3 sounds, and a second one running beside it would make 6.
    for (int tap = 0; tap < 2; ++tap) player.Find<RiverRhythmPlayback>("Stone").OnColliderTouchUp(nullptr);
    player.Wait(3);
    EXPECT_EQ(SoundLog::All().size() - before, 3u);
    EXPECT_EQ(player.Find("Stone").LocalScale().x, 1);
}
}  // namespace
