// Intervals with the mole, and chords with the snake.
#include <algorithm>

#include "engine/physics/collider.h"
#include "game/core/context/game_controller.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/chord/snakebro_controller.h"
#include "game/puzzle/types/chord/snakebro_grabbable_head_controller.h"
#include "game/puzzle/types/chord/snakebro_spring_controller.h"
#include "game/puzzle/types/interval/interval_controller.h"
#include "tests/driver/pupil.h"
#include "tests/driver/puzzle_test.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class HarmonyTest : public PuzzleTest {
protected:
    static SnakebroController& Snake() { return *SnakebroController::Instance(); }

    // Drags the head up, or down if the way is negative, and returns only what sounds after it is
    // let go: the mark is set when the pull has already lasted half a second. The middle is read
    // before the hold, while the head is at rest.
    HeardTune PullSnake(float way) {
        const Vector2 middle = Snake().Head().GetCollider()->Bounds().Center();
        pupil.Hold(Snake().Head().Owner());
        pupil.Lead(middle + Vector2{0, way});
        pupil.Wait(0.5f);
        const size_t mark = Pupil::SoundMark();
        pupil.LetGo();
        pupil.Wait(1.5f);
        return Pupil::HeardSince(mark);
    }

    // The first chord, with just these notes pinned.
    void StartChord(std::string fixedNotes) {
        const LevelChoice level = pupil.FindPuzzle(ELevelType::Chord);
        // The cast is unchecked and relies on the search for a chord level. The record has to be
        // changed before the level starts, as the puzzle is built from it.
        auto& record = static_cast<PuzzleChordData&>(
            *SongDataManager::Instance()->GetSongLevelPuzzles(level.pack, level.level).at(level.firstPuzzle));
        record.isRandomFixedNotes = "False";
        // These numbers count from 1: "1 3" pins the root and the fifth, which sits in the slot
        // with index 2.
        record.fixedNotes = std::move(fixedNotes);
        pupil.StartLevel(level);
    }

    // Counts from 0: root, third, fifth. The note must be among the loose blocks, since the result
    // of the search is dereferenced unchecked.
    static NoteObject& BlockOf(int chordNote) {
        const std::vector<NoteObject*> blocks = Pupil::LooseBlocks();
        return **std::ranges::find(blocks, Pupil::Puzzle().SolutionNotes().at(0).notes.at(chordNote), &NoteObject::GetNote);
    }
};

}  // namespace

TEST_F(HarmonyTest, TheMoleRingsWhileTheSceneOpensAndThenOnlyWhenTapped) {
    const LevelChoice level = pupil.FindPuzzle(ELevelType::Interval);
    pupil.StartLevel(level);
    const HeardTune opening = Pupil::HeardSince(0);
    size_t mark = Pupil::SoundMark();
    pupil.Wait(2);
    EXPECT_THAT(Pupil::HeardSince(mark), IsEmpty());

    HeardTune taps;
    for (int tap = 0; tap < 8; ++tap) taps.push_back(pupil.ListenToCreature().at(0));
    const HeardSound both = taps[0];
    ASSERT_THAT(both.notes, SizeIs(2));
    // Five taps ring both notes together, the sixth and seventh one note each, and the eighth both
    // again. The taps lie at different times, so equality has to rest on the notes alone.
    EXPECT_THAT(taps, ElementsAre(both, both, both, both, both, HeardSound{{both.notes[0]}}, HeardSound{{both.notes[1]}}, both));
    EXPECT_GE(std::ranges::count(opening, both), 2);
}

TEST_F(HarmonyTest, ABlockThatIsFlungUnderThePinnedOneLeavesItsSlot) {
    pupil.LiftBeginnersLimits();
    pupil.StartPuzzle(ELevelType::Interval);
    SnapController& slot = *Pupil::Puzzle().SongSnapControllers().at(0);
    const Object& pinned = *Pupil::Puzzle().FixedNoteTransforms().at(0);
    // A copy, to tell later whether the pinned note has been pushed away.
    const Vector3 place = pinned.Position();
    NoteObject& block = *Pupil::LooseBlocks().at(0);
    pupil.PutInto(block, slot);
    pupil.Wait(0.5f);
    // Moves the block without a finger, 0.7 below the pinned note, while its slot still holds it.
    block.Owner().SetPosition(place - Vector3{0, 0.7f});
    pupil.Wait(3);
    EXPECT_TRUE(slot.IsGridSlotEmpty());
    EXPECT_LT((pinned.Position() - place).Length(), 0.05f);
    // It started below the pinned note, so it has got past without shifting that by 0.05 or more.
    EXPECT_GT(block.Owner().Position().y, place.y);
}

TEST_F(HarmonyTest, DecoysThatTheInstrumentLacksComeFromBelowButNeverAsTheLowerNote) {
    player.GoToHub();
    NoteManager::Instance()->SetCurrentScaleKey(ScaleType::Major, Note::C1);
    NoteManager::Instance()->UpdateCurrentScaleNotes();
    GameController::Instance()->currentPuzzleInstrument = "Misc_Marimba";
    // The upper note comes first, then its neighbours upwards in the C major scale set above.
    EXPECT_THAT(IntervalController::ChooseFloatingNotes(Note::C4, Note::E4, 3), ElementsAre(Note::E4, Note::F4, Note::G4));

    const InstrumentManager& instruments = *InstrumentManager::Instance();
    const int top = instruments.GetNoteCount("Misc_Marimba") - 1;
    const auto below = [&](int steps) { return instruments.GetNote("Misc_Marimba", top - steps); };
    // Nothing lies above the instrument's highest note, so the choice goes downwards. Of the notes
    // 0, 2, 4 and 6 steps below the top, the one at 4 is the interval's lower note and is left
    // out, so three come back although four were asked for.
    EXPECT_THAT(IntervalController::ChooseFloatingNotes(below(4), below(0), 4), ElementsAre(below(0), below(2), below(6)));
}

TEST_F(HarmonyTest, ThePulledSnakePlaysItsSlotsAndSpringsBack) {
    StartChord("1 3");
    // A pull of 0.1 is too short to make a sound.
    EXPECT_THAT(PullSnake(-0.1f), IsEmpty());
    // Down or up, one release gives one sound with the two pinned notes; the open slot between
    // them adds nothing.
    for (const float way : {-1.5f, 0.6f}) {
        const HeardTune heard = PullSnake(way);
        ASSERT_THAT(heard, SizeIs(1));
        EXPECT_THAT(heard[0].notes, SizeIs(2));
    }
    // After the pulls the spring has its length at rest again, and the fifth sits in its slot
    // without being stretched.
    EXPECT_NEAR(Snake().Spring().Owner().LocalScale().y, 1.8f, 0.02f);
    const Object& fifth = *Snake().snaps.at(2)->currentlySnapped;
    EXPECT_LT((fifth.Position().XY() - Snake().snaps.at(2)->Owner().Position().XY()).Length(), 0.1f);
    EXPECT_FLOAT_EQ(fifth.LocalScale().y, 1);
}

TEST_F(HarmonyTest, OfAChordInTheWrongOrderTheRightNoteStaysAndTheOthersComeBack) {
    StartChord("");
    NoteObject &root = BlockOf(0), &third = BlockOf(1), &fifth = BlockOf(2);
    // Root and third are swapped, and only the fifth is where it belongs.
    pupil.PutInto(third, *Snake().snaps.at(0));
    pupil.PutInto(root, *Snake().snaps.at(1));
    pupil.PutInto(fifth, *Snake().snaps.at(2));
    pupil.SendBird();
    // The root's block is switched off for a while when the chord breaks, and is expected back
    // among the loose blocks below.
    pupil.Await("the unstable chord", [&] { return !root.Owner().IsActive(); });
    EXPECT_FALSE(pupil.WaitForVerdict());
    pupil.Wait(1);

    EXPECT_TRUE(fifth.IsFixed());
    EXPECT_THAT(Snake().GetSnappedNoteObjects(), ElementsAre(&fifth.Owner()));
    // A superset, because the loose blocks may include others than these two.
    EXPECT_THAT(Pupil::LooseBlocks(), testing::IsSupersetOf({&root, &third}));
    pupil.SolvePuzzle();
}
