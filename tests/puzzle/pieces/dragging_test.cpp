/*
 * Plays puzzles with simulated fingers and checks where the note blocks end up, what is heard and
 * who holds them. A test starts a level, looks up a slot and a loose block that fits or doesn't
 * fit it, and moves that block through pupil, or through player where pixels, frames or several
 * fingers matter. Waits stand between the steps because snapping, flying back, shuffling and
 * verdicts take game time.
 */
#include "engine/drawing/camera.h"
#include "engine/physics/physics.h"
#include "engine/sound/audio.h"
#include "game/core/context/layer_utils.h"
#include "game/core/context/tuner.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/melody_object.h"
#include "game/puzzle/pieces/note_block_look.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/pieces/unstable_chord_controller.h"
#include "tests/driver/builder_test.h"

namespace {
using EShuffle = PuzzleNoteShuffleManager::EState;

Vector2 PlaceOf(const Component& thing) { return thing.Owner().Position().XY(); }
Vector2 PixelAt(Vector2 place) { return Camera::Main()->WorldToScreen(place); }
bool IsHeld(const NoteObject& block) { return !block.GetGrabbable()->IsFree(); }

// Fingers on the blocks of a real puzzle.
class DraggingTest : public PuzzleTest {
protected:
    // A melody on Hard has several open slots.
    void Start(ELevelType kind = ELevelType::Melody, ESongMode mode = ESongMode::Default) {
        LevelChoice choice = pupil.FindPuzzle(kind, false, EWorldType::Pop);
        choice.mode = mode;
        choice.difficulty = ESongDifficulty::Hard;
        pupil.StartLevel(choice);
        pupil.Wait(1);
    }
    static SnapController& Slot(size_t index) { return *Pupil::Puzzle().SongSnapControllers().at(index); }
    // Finds the first loose block outside a slot whose notes equal the slot's or, with isRight
    // false, the first whose notes differ. Snapped blocks are passed over, so a placed one isn't
    // handed out again. Throws when none is left.
    static NoteObject& BlockFor(const SnapController& slot, bool isRight = true, const NoteObject* taken = nullptr) {
        for (NoteObject* block : Pupil::LooseBlocks()) {
            const bool isFree = !block->SnappedTo() && block != taken;
            if (isFree && (block->noteGroup.notes == slot.CorrectNotes()) == isRight) return *block;
        }
        throw std::runtime_error("no such block");
    }
    void AwaitShuffle(EShuffle state) {
        pupil.Await("the shuffle", [=] { return PuzzleNoteShuffleManager::Instance()->State() == state; });
    }
};

TEST_F(DraggingTest, ATouchSoundsInItsFrameAndASlippingTapMovesNothing) {
    Start();
    SnapController& slot = Slot(0);
    NoteObject& block = BlockFor(slot);
    pupil.PutInto(block, slot);
    pupil.Wait(0.5f);
    EXPECT_EQ(PlaceOf(block), PlaceOf(slot)) << "locked exactly";
    // The finger slips on both axes, so 0.45 means about 0.64 units from the slot's middle, and
    // the block must still return.
    for (const float slip : {0.f, 0.2f, 0.45f}) {
        const size_t mark = Pupil::SoundMark();
        player.Press(PixelAt(PlaceOf(block)));
        // Counted before a further wait, so the sound has to come with the press itself. The same
        // count after the lift shows that settling back adds no second one.
        EXPECT_EQ(Pupil::HeardSince(mark).size(), 1u);
        player.Move(PixelAt(PlaceOf(slot) + Vector2{slip, slip}), 0, 6);
        player.Lift();
        pupil.Wait(0.6f);
        EXPECT_TRUE(slot.IsCorrectNote()) << slip;
        EXPECT_LT(Distance(PlaceOf(block), PlaceOf(slot)), 0.01f) << slip;
        EXPECT_EQ(Pupil::HeardSince(mark).size(), 1u) << slip;
    }
    pupil.TakeOut(block);
    EXPECT_TRUE(slot.IsGridSlotEmpty());
    EXPECT_FALSE(block.SnappedTo());
}

TEST_F(DraggingTest, TwoFingersFillTwoSlotsAndAThirdDoesNotKnockABlockOutOfTheFirst) {
    Start();
    // Neither block is snapped yet at the second lookup, so without &first two slots with equal
    // notes would get the same block for both fingers.
    NoteObject &first = BlockFor(Slot(0)), &second = BlockFor(Slot(1), true, &first);
    pupil.Grab(first, 0);
    pupil.Grab(second, 1);
    // Finger 2 comes down on the block that finger 0 holds. Its lift must not free that block, and
    // the count stays 2.
    player.Press(PixelAt(PlaceOf(first)), 2);
    player.Lift(2);
    EXPECT_TRUE(IsHeld(first));
    EXPECT_EQ(Grabbable::PlayerGrabCount(), 2);

    player.MoveTogether({{0, PixelAt(PlaceOf(Slot(0)) + Vector2{0, 1.2f})}, {1, PixelAt(PlaceOf(Slot(1)) + Vector2{0, 2.6f})}},
                        50);
    player.MoveTogether({{0, PixelAt(PlaceOf(Slot(0)))}, {1, PixelAt(PlaceOf(Slot(1)))}}, 40);
    player.Frames(90);
    player.Lift(0);
    player.Lift(1);
    pupil.Wait(0.5f);
    EXPECT_TRUE(Slot(0).IsCorrectNote() && Slot(1).IsCorrectNote());
    EXPECT_EQ(Grabbable::PlayerGrabCount(), 0);
}

// The second of two equal notes stands already, and the first comes from its side, as a child draws it.
TEST_F(BuilderTest, ABlockThatIsDrawnAlongItsRowPassesTheSettledOnes) {
    StartMelody({"C4 E4 E4 G4", "1/4 1/4 1/4 1/4"});
    NoteObject& second = BlockFor(Slot(2));
    pupil.PutInto(second, Slot(2));
    pupil.Wait(1);
    NoteObject& first = BlockFor(Slot(1));
    pupil.Grab(first);
    // The way leads to the upper right of slot 2, down to the row, then left across the occupied
    // slot 2 to slot 1.
    for (const Vector2 point : {PlaceOf(Slot(2)) + Vector2{2, 3}, PlaceOf(Slot(2)) + Vector2{2, 0}, PlaceOf(Slot(1))}) {
        pupil.Lead(point);
        pupil.Wait(0.7f);
    }
    EXPECT_EQ(PlaceOf(second), PlaceOf(Slot(2)));
    pupil.LetGo();
    pupil.Wait(1);
    EXPECT_EQ(Slot(1).CurrentNoteObject(), &first);
}

// There it would keep out the right one.
TEST_F(BuilderTest, ABlockThatIsTooWideForItsSlotFliesBackUp) {
    StartMelody({"C4 E4 G4 E4", "1/8 1/4 1/8 1/4"});
    NoteObject& block = BlockFor(Slot(1));
    pupil.Grab(block);
    pupil.Lead(PlaceOf(Slot(0)));
    pupil.Wait(0.5f);
    pupil.LetGo();
    pupil.Wait(4);
    EXPECT_FALSE(block.SnappedTo());
    EXPECT_GT(PlaceOf(block).y, Puzzle().HighestNoteBlockPos().y + 0.5f);
}

TEST_F(DraggingTest, OnAPhoneABlockRidesAboveTheFingerAndASlotTakesItFromUnderEither) {
    player.SetScreen(1600, 720, 319);
    Start();
    NoteObject& block = BlockFor(Slot(0));
    // In the first round the finger points at the slot and the block hangs above it. In the second
    // the finger goes lower by the measured offset: with the block 1.5 above, it stops 1.5 under
    // the slot, so that the block itself lies over it.
    for (const bool isAimedWithBlock : {false, true}) {
        pupil.Grab(block);
        pupil.Lead(PlaceOf(Slot(0)));
        pupil.Wait(2);
        const Vector2 above = PlaceOf(block) - PlaceOf(Slot(0));
        EXPECT_NEAR(above.x, 0, 0.1f);
        EXPECT_GT(above.y, 1);
        if (isAimedWithBlock) pupil.Lead(PlaceOf(Slot(0)) - above);
        pupil.Wait(1);
        pupil.LetGo();
        pupil.Wait(1);
        EXPECT_EQ(Slot(0).CurrentNoteObject(), &block) << isAimedWithBlock;
        pupil.TakeOut(block);
    }
    pupil.SolvePuzzle();
}

TEST_F(DraggingTest, ASlotTakesWhatIsLetGoMostlyOverItAndNothingThatDriftsBy) {
    Start();
    SnapController &left = Slot(0), &right = Slot(1);
    // The slots now lie 1.14 apart. A release 0.4 left of the right one is 0.74 from the left one,
    // so the right slot is nearer and must win.
    right.Owner().SetPositionXY(PlaceOf(left) + Vector2{1.14f, 0});
    for (Object* fixed : Pupil::Puzzle().FixedNoteTransforms()) fixed->SetActive(false);
    NoteObject& block = BlockFor(left);
    // Put here with no finger on it, the block counts as drifting by, and five steps over the slot
    // must not snap it.
    block.Owner().SetPosition(PlaceOf(left));
    player.Steps(5);
    EXPECT_TRUE(left.IsGridSlotEmpty());

    pupil.Touch(block);  // whose time for snapping must not run out during the drag that follows
    pupil.Carry(block, PlaceOf(right) - Vector2{0.4f, 0});
    pupil.Wait(0.5f);
    EXPECT_EQ(right.currentlySnapped.Get(), &block.Owner());
    EXPECT_TRUE(left.IsGridSlotEmpty());
}

TEST_F(DraggingTest, ABlockStaysWhereItIsLeftUnlessThatIsUnderAButtonOrOnTheBird) {
    Start();
    const Vector2 open = Pupil::Puzzle().HighestNoteBlockPos() + Vector2{0, 1.5f};
    // Of the three places just the first is open. There the float target must stay within 0.6 of
    // the drop; at the button and the bird it must lie at least that far away, so both sides of
    // the comparison are false.
    for (const Vector2 place :
         {open, player.Find("Pause Button").Position().XY(), Pupil::Puzzle().StartPosition() + Vector2{0, 0.7f}}) {
        NoteObject& block = *Pupil::LooseBlocks().back();
        pupil.Carry(block, place);
        pupil.Wait(4);
        EXPECT_EQ(Distance(block.Get<FloatingBirdBehaviour>()->freeFloatTarget, place) < 0.6f, place == open) << place.x;
    }
}

TEST_F(DraggingTest, ABlockThatIsHeldThroughAJumpIsJudgedInItsSlot) {
    Start();
    NoteObject& block = BlockFor(Slot(0));
    pupil.PutInto(block, Slot(0));
    pupil.Grab(block, 1);
    pupil.Lead(PlaceOf(block) + Vector2{0, 0.4f}, 1);
    pupil.SendBird();
    EXPECT_FALSE(pupil.WaitForVerdict());
    // Finger 1 has been down since before the verdict and now pulls far away. The judged block has
    // to stay in its slot, and the late lift must leave the grab count at 0.
    pupil.Lead(PlaceOf(block) + Vector2{1, 3}, 1);
    pupil.LetGo(1);
    pupil.Wait(0.5f);
    EXPECT_TRUE(block.IsFixed() && block.look->IsPinned() && !IsHeld(block));
    EXPECT_LT(Distance(PlaceOf(block), PlaceOf(Slot(0))), 0.01f);
    EXPECT_EQ(Grabbable::PlayerGrabCount(), 0);
    pupil.SolvePuzzle();
}

TEST_F(DraggingTest, TheExtremeShuffleTakesABlockFromTheFingerButNoneFromASlot) {
    Start(ELevelType::Melody, ESongMode::Extreme);
    NoteObject& placed = BlockFor(Slot(0));
    pupil.PutInto(placed, Slot(0));
    AwaitShuffle(EShuffle::GettingReady);
    NoteObject& held = BlockFor(Slot(1));
    // Taken up while the shuffle is getting ready and let go after the check below, so it is the
    // shuffle that frees the block.
    pupil.Grab(held);
    {
        PictureStrip strip(player, "shuffle");
        AwaitShuffle(EShuffle::GatherTogether);
        EXPECT_FALSE(IsHeld(held));
        strip.Film(9, 0.35f);
    }
    pupil.LetGo();
    pupil.Wait(1.5f);
    EXPECT_EQ(placed.SnappedTo(), &Slot(0).Owner());
    EXPECT_TRUE(Slot(1).IsGridSlotEmpty());
    for (const NoteObject* block : Pupil::LooseBlocks()) {
        EXPECT_EQ(block->Owner().Parent(), &Pupil::Puzzle().Owner());
        EXPECT_EQ(block->Owner().PhysicsLayer(), LayerUtils::Ids().note);
        EXPECT_TRUE(block->Get<BoxCollider>()->IsOn());
        if (block == &placed) continue;
        EXPECT_LT(Distance(PlaceOf(*block), block->Get<FloatingBirdBehaviour>()->freeFloatTarget), 1.5f) << "they don't jam";
    }
    pupil.SolvePuzzle();
}

TEST_F(DraggingTest, AWrongBlockFallsOrWobblesAndFloatsAgain) {
    Start();
    for (const bool isUnstable : {false, true}) {
        // The two rounds differ in this switch: off, the wrong block just falls; on, its
        // UnstableChordController is active while it is dizzy. Either way the slot is empty before
        // the verdict is awaited.
        Tuner::Instance()->isMelodyWrongNoteDistortedEffect = isUnstable;
        NoteObject& block = BlockFor(Slot(0), false);
        pupil.PutInto(block, Slot(0));
        pupil.SendBird();
        pupil.Await("its fall", [&] { return block.look->Mood() == EBlockMood::Dizzy; });
        EXPECT_EQ(block.Get<UnstableChordController>()->IsActive(), isUnstable);
        EXPECT_TRUE(Slot(0).IsGridSlotEmpty());
        EXPECT_FALSE(pupil.WaitForVerdict());
        pupil.Wait(5);
        EXPECT_NE(block.look->Mood(), EBlockMood::Dizzy);
        EXPECT_LT(Distance(PlaceOf(block), block.Get<FloatingBirdBehaviour>()->freeFloatTarget), 1.5f);
        EXPECT_GT(PlaceOf(block).y, Pupil::Puzzle().HighestNoteBlockPos().y);
    }
}

TEST_F(DraggingTest, ATapStartsAPhraseAndTheNextStopsItWithNothingLeftToSound) {
    player.SetScreen(1600, 720, 319);
    Start(ELevelType::Compose);
    auto& phrase = *Pupil::LooseBlocks().at(0)->Get<MelodyObject>();
    size_t mark = Pupil::SoundMark();
    pupil.Tap(phrase.Owner());
    pupil.Await("its end", [&] { return !phrase.IsPlaying(); });
    // Entries whose flag is false are not expected to sound: 5 flags with 1 false mean 4 sounds.
    const size_t noteCount = std::ranges::count(phrase.ListValidNotes(), true);
    EXPECT_EQ(Pupil::HeardSince(mark).size(), noteCount);

    mark = Pupil::SoundMark();
    const Vector2 finger = PixelAt(PlaceOf(phrase));
    // At 319 dots per inch, 32 pixels are 32 / 319 of an inch, about 2.55 mm. Such a short slip
    // still has to count as a tap.
    player.Swipe(finger, finger + Vector2{32, 0}, 6);  // two and a half millimetres
    EXPECT_TRUE(phrase.IsPlaying());
    pupil.Wait(phrase.MelodyDuration() / 3);
    pupil.Tap(phrase.Owner());
    const double stop = Audio::Time();
    EXPECT_FALSE(phrase.IsPlaying());
    pupil.Wait(3);
    // The three seconds before this give a leftover note time to show up in the log.
    EXPECT_LT(Pupil::HeardSince(mark).back().time, stop + 0.06);
}

// It is handed over half a second ahead.
TEST_F(DraggingTest, APauseBeforeAPhrasesLastNoteOnlyPutsThatOff) {
    Start(ELevelType::Compose);
    auto& phrase = *Pupil::LooseBlocks().at(0)->Get<MelodyObject>();
    const size_t mark = Pupil::SoundMark();
    pupil.Tap(phrase.Owner());
    const size_t noteCount = std::ranges::count(phrase.ListValidNotes(), true);
    // The log counts the last note when it is handed over, before it sounds. With half a second's
    // lead, the 0.2 s wait leaves about 0.3 s, so the pause falls in between.
    pupil.Await("its last note", [&] { return Pupil::HeardSince(mark).size() == noteCount; });
    pupil.Wait(0.2f);
    player.Tap("Pause Button");
    player.Wait(2);
    const double resumed = Audio::Time();
    player.Tap("Pause Button");
    player.Wait(1);
    EXPECT_GT(Pupil::HeardSince(mark).back().time, resumed);
}
}  // namespace
