/*
 * Checks on many screen shapes that the bird, the creature, the steps and the free blocks can be
 * seen and do not lie under a button, and that the camera moves closer and back at the right
 * moments. FramingTest sets the screen from its parameter before a puzzle is built, and its
 * helpers compare world rectangles with the camera's view and the buttons of the puzzle HUD. The
 * tests for small phones set their screen themselves and compare views taken before and after an
 * action. The suites at the end decide which screens the parameterised tests run on.
 */
#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/interface/button.h"
#include "engine/interface/rect_transform.h"
#include "engine/interface/text.h"
#include "engine/physics/collider.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/screen/puzzle_info_bubble_manager.h"
#include "game/puzzle/screen/puzzle_speech_bubble.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"
#include "game/ui/behaviours/params.h"
#include "tests/driver/builder_test.h"
#include "tests/driver/screen_check.h"

namespace {
constexpr std::pair SmallPhone{1600, 720}, OlderPhone{1280, 720}, LargePhone{1560, 720};
constexpr float SmallPhoneDpi = 319, LargePhoneDpi = 273;

// Screens other than the three phones count as 96 dpi. The density matters because it turns the
// same number of pixels into different millimetres.
float DpiOf(std::pair<int, int> screen) {
    if (screen == LargePhone) return LargePhoneDpi;
    return screen == SmallPhone || screen == OlderPhone ? SmallPhoneDpi : 96;
}

class FramingTest : public BuilderTest, public testing::WithParamInterface<std::pair<int, int>> {
protected:
    // Takes the place of any SetUp in BuilderTest, as it does not call it. The screen has to be
    // set first, since the puzzle is laid out for it.
    void SetUp() override { player.SetScreen(GetParam().first, GetParam().second, DpiOf(GetParam())); }

    void ExpectFreelySeen(Rect area, std::string_view what) {
        // Two opposite corners are enough, as both rectangles are upright.
        const Rect view = Camera::Main()->View();
        EXPECT_TRUE(view.Contains(area.min) && view.Contains(area.max)) << what << " leaves the screen";
        ExpectUncovered(area, what);
    }

    void ExpectUncovered(Rect area, std::string_view what) {
        for (const Button* button : player.Find("Puzzle HUD").GetAllInChildren<Button>()) {
            // A button that cannot be touched at the moment covers nothing that matters.
            if (!player.CanTouch(button->Owner())) continue;
            // Just the middle 80 percent of a button count, so an area may touch its rim: of a
            // button 1 wide, 0.1 is allowed on each side.
            const Rect square = RectTransform::WorldRectOf(button->Owner());
            EXPECT_FALSE(Rect::Around(square.Center(), square.Size() * 0.8f).Overlaps(area))
                << what << " lies under " << button->Owner().Name();
        }
    }

    void ExpectWholePuzzle(std::string_view picture) {
        SCOPED_TRACE(picture);
        // Gives the free blocks time to float to their places before anything is measured.
        pupil.Wait(5);
        player.Tap("Pause Button"), player.Tap("Pause Button");
        pupil.Wait(1);  // the play button has chosen its place anew
        // The bird stands on its start position: 1.8 high with the middle 0.9 above it, the area
        // begins at its feet.
        const Rect bird = Rect::Around(Puzzle().StartPosition() + Vector2{0, 0.9f}, {1.4f, 1.8f});
        if (Screen::IsPhone()) {
            ExpectUncovered(bird, "the bird");  // it may wait outside the view
        } else {
            ExpectFreelySeen(bird, "the bird");
        }
        ExpectFreelySeen(Puzzle().Creature()->Owner().GetInChildren<Collider>()->Bounds(), "the creature");
        for (const Ref<Object>& step : Puzzle().SongNoteStepObjects())
            ExpectFreelySeen(Rect::Around(step->Position().XY(), {0.3f, 0.9f}), step->Name());
        for (const Ref<Object>& block : Puzzle().NoteObjects()) {
            const Vector2 place = block->Position().XY();
            // A rectangle without size, so the middle of the block must be free while its edges
            // may go under a button.
            ExpectFreelySeen({place, place}, block->Name());
            EXPECT_FALSE(bird.Contains(place)) << block->Name() << " hides the bird";
            // Blocks may float at most 1 below the highest note block; lower down they would get
            // between the steps.
            EXPECT_GT(place.y, Puzzle().HighestNoteBlockPos().y - 1) << block->Name() << " is caught under the steps";
        }
        ExpectSoundScreen(player, picture);
    }
};

// The same fixture under a second name, so that its tests can be given all three phones while
// those of FramingTest run on the small one alone.
class EachPhoneFramingTest : public FramingTest {};
}  // namespace

TEST_P(FramingTest, StepsBirdCreatureAndFreeBlocksAreSeenAndUnderNoButton) {
    StartScale({.steps = "8", .decoys = "3"});
    ExpectWholePuzzle("puzzle_scale");
    StartScale({.direction = "descending", .steps = "8", .decoys = "3"}, {.isOnPillars = true});
    ExpectWholePuzzle("puzzle_scale_pillars");
    StartMelody({"C5 C4 Z E4 F4 G4 E4 C4", "1/4 1/4 1/4 1/8 1/8 1/4 1/4 1/4", "2"});
    ExpectWholePuzzle("puzzle_melody");
    // The notes range from C3 to G6, which makes the view as tall as it gets in these tests.
    StartMelody({"C3 C6 Z E6 F3 G6", "1/4 1/4 1/4 1/8 1/8 1/4", "4"});
    ExpectWholePuzzle("puzzle_melody_tall");
}

TEST_P(EachPhoneFramingTest, BlocksAndTheMolesWordsLeaveTheNameOfTheIntervalFree) {
    pupil.StartPuzzle(ELevelType::Interval);
    const Text& name = *player.Find("Puzzle Info").Get<Text>();
    // The lower edge of the text as drawn, brought from the text's own space into the world's.
    const float lowest = name.Owner().ToWorld(name.Layout().Bounds().min).y;
    int framesHidden = 0;
    pupil.Wait(3);
    // Adds one for each block whose upper edge is above that line, in each frame. Two blocks in
    // one frame count twice, and the limit of 30 forgives a block that just drifts through.
    pupil.afterFrame = [&] {
        for (const NoteObject* block : Pupil::LooseBlocks())
            framesHidden += block->Owner().Position().y + GridManager::Instance()->slotSize / 2 > lowest;
    };
    pupil.Wait(10);
    EXPECT_LT(framesHidden, 30);

    const PuzzleCreature& mole = *Puzzle().Creature();
    const PuzzleSpeechBubble* bubble = PuzzleInfoBubbleManager::Instance()->ShowSpeechBubbleNPC(
        "Two notes make an interval.\nYou found the jump!", mole.parentBubbleTop, mole.parentBubbleBottom);
    pupil.Wait(1);
    // The whole bubble has to stay below the name, so its upper edge is compared.
    EXPECT_LT(bubble->speechBubble->WorldRect().max.y, lowest);
}

TEST_P(EachPhoneFramingTest, TheMusicianBesideAFlatPuzzleStandsUnderNoButton) {
    const LevelChoice riverOfEighths{.pack = 2, .level = 6}, phrases = pupil.FindPuzzle(ELevelType::Compose);
    for (const LevelChoice& choice : {riverOfEighths, phrases}) {
        pupil.StartLevel(choice);
        pupil.Wait(3);
        for (const SpriteRenderer* part : Puzzle().Creature()->Owner().GetAllInChildren<SpriteRenderer>()) {
            const Rect around = part->Bounds();
            // Parts that are off or mostly transparent are passed over. The rest are cut to 70
            // percent around their middle, which leaves out the corners of the pictures.
            if (part->IsOn() && part->color.a > 0.5f)
                ExpectFreelySeen(Rect::Around(around.Center(), around.Size() * 0.7f), part->Owner().Name());
        }
    }
}

TEST_P(EachPhoneFramingTest, ALongMelodyBeginsWithNeitherAStepNorTheBirdUnderAButton) {
    std::string lengths = "1/4";
    // Sixteen lengths for sixteen notes and rests; the first is set beforehand so that the text
    // does not begin with a space.
    for (int step = 1; step < 16; ++step) lengths += " 1/4";
    for (const char* notes : {"E4 Z C4 Z E4 Z C4 Z E4 Z E4 Z E4 Z C4 Z", "B4 Z F4 Z G4 Z D4 Z E4 Z B3 Z F4 Z G4 Z"}) {
        StartMelody({notes, lengths});
        pupil.Wait(2);
        // Asks just that no button lies above, because the end of so long a melody may be outside
        // the view.
        for (const Ref<Object>& step : Puzzle().SongNoteStepObjects())
            ExpectUncovered(Rect::Around(step->Position().XY(), {0.3f, 0.9f}), step->Name());
        ExpectUncovered(Rect::Around(Puzzle().StartPosition() + Vector2{0, 0.9f}, {1.4f, 1.8f}), "the bird");
    }
}

TEST_P(FramingTest, ABlockLeftAtTheRimComesBackIntoReach) {
    StartMelody({"C4 E4 G4", "1/8 1/8 1/4"});
    // Shares of the screen: one point close to the upper edge and one close to the left edge.
    for (const Vector2 rim : {Vector2{0.35f, 0.99f}, {0.005f, 0.7f}}) {
        NoteObject& block = BlockFor(Slot(0));
        pupil.Grab(block);
        pupil.Lead(Camera::Main()->ViewportToWorld(rim));
        // The view may have moved while the block was led there, so the finger is set on the rim
        // in pixels once more.
        player.Move(rim * Screen::Size());
        pupil.Wait(1);
        pupil.LetGo();
        pupil.Wait(5);
        ExpectFreelySeen(Rect::Around(block.Owner().Position().XY(), {0.8f, 0.8f}), "the block");
    }
}

TEST_P(FramingTest, ALongMelodyIsShownWholeThenFromItsBeginningAndFollowsTheBird) {
    std::string notes, lengths;
    // Four bars of four give 16 steps. Each bar begins with a space, and substr(1) below removes
    // the first.
    for (int bar = 0; bar < 4; ++bar) notes += " E4 Z G4 Z", lengths += " 1/4 1/4 1/4 1/4";
    EnterMelody({notes.substr(1), lengths.substr(1)});
    // Stops as soon as the blocks are there, while the whole melody is still shown. The controller
    // is asked for first, because there is none until the puzzle scene has loaded.
    pupil.Await("the blocks", [] { return PuzzleBaseController::Instance() && Puzzle().IsPuzzleNotesReady(); });
    const Rect whole = Camera::Main()->View();
    EXPECT_TRUE(whole.Contains(Puzzle().StartPosition()) && whole.Contains(Puzzle().Creature()->GetPosition().XY()));

    pupil.WaitUntilReady();
    EXPECT_LT(Camera::Main()->View().Width(), whole.Width());
    // The view becomes narrower but keeps its left edge, so the melody is seen from its beginning.
    EXPECT_NEAR(Camera::Main()->View().min.x, whole.min.x, 0.05f);
    pupil.PlaceAnswer();
    pupil.SendBird();
    // The camera gets a second to reach the bird before frames out of sight are counted.
    pupil.Wait(1);
    int framesOutOfSight = 0;
    pupil.afterFrame = [&] {
        framesOutOfSight += !Camera::Main()->View().Contains(BirdieController::Instance()->MyPosition().XY());
    };
    EXPECT_TRUE(pupil.WaitForVerdict());
    EXPECT_EQ(framesOutOfSight, 0);

    // The count is over, so its callback is removed before the view is moved by hand.
    pupil.afterFrame = {};
    pupil.Wait(3);
    Tap("Pause Button"), Tap("Pause Button");
    const float x = Camera::Main()->Owner().Position().x;
    const Vector2 low = Screen::Size() * Vector2{0.3f, 0.02f};  // where no block floats
    // A swipe to the right, from 0.3 to 0.7 of the width, pulls the scene along, so the camera
    // itself moves left.
    player.Swipe(low, low + Vector2{Screen::Width() * 0.4f, 0});
    EXPECT_LT(Camera::Main()->Owner().Position().x, x) << "a solved puzzle can be looked over, also after a pause";
}

TEST_P(FramingTest, TheBirdOfAFallingMelodyWaitsUnderNoButton) {
    StartMelody({"C5 Z G4 F4 E4 C4", "1/4 1/8 1/8 1/8 1/8 1/8"});
    pupil.Wait(2);
    ExpectUncovered(Rect::Around(Puzzle().StartPosition() + Vector2{0, 0.9f}, {1.4f, 1.8f}), "the bird");
}

TEST_F(BuilderTest, OnASmallPhoneTheViewClosesInOnWhatFingersMoveWhileTheBirdWaits) {
    player.SetScreen(SmallPhone.first, SmallPhone.second, SmallPhoneDpi);
    const auto view = [] { return Camera::Main()->View(); };
    const auto seesBird = [&] { return view().Contains(BirdieController::Instance()->MyPosition().XY()); };
    StartMelody({"C4 D4 E4 D4 C4 D4 E4 D4", "1/8 1/8 1/4 1/4 1/4 1/4 1/4 1/4"});
    // Taken right after the start, before the camera has had time to close in.
    const Rect whole = view();
    pupil.Wait(2);
    const Rect atWork = view();
    EXPECT_LT(atWork.Height(), 0.9f * whole.Height());
    EXPECT_TRUE(view().Contains(Puzzle().Creature()->GetPosition().XY())) << "it plays the melody again";

    // The first two blocks, C4 and D4, change places, which makes the answer surely wrong.
    NoteObject &first = BlockFor(Slot(0)), &second = BlockFor(Slot(1));
    pupil.PutInto(first, Slot(1));
    pupil.PutInto(second, Slot(0));
    player.Tap("Play Button");
    pupil.Wait(1);
    EXPECT_TRUE(seesBird());
    EXPECT_FALSE(pupil.WaitForVerdict());
    pupil.Wait(3);
    // After the failed flight the camera returns to exactly the view it had before, not just to a
    // similar one.
    EXPECT_EQ(view(), atWork);

    // Held down and let go later, to show that the whole view remains after the finger has left
    // the button.
    player.Press(player.PixelOf("Zoom Out Button"), 1);
    pupil.Wait(2);
    player.Lift(1);
    pupil.Wait(2);
    EXPECT_NEAR(view().Height(), whole.Height(), 0.01f) << "who looks at the whole puzzle is left in peace";
    pupil.SolvePuzzle();
}

TEST_F(BuilderTest, OnASmallPhoneTheRiversButtonLeadsToLargerBlocksAndBack) {
    player.SetScreen(SmallPhone.first, SmallPhone.second, SmallPhoneDpi);
    pupil.StartPuzzle(ELevelType::RiverMelody);
    pupil.Wait(2);
    const Rect whole = Camera::Main()->View();
    EXPECT_TRUE(whole.Contains(Puzzle().Creature()->GetPosition().XY())) << "it plays the rhythm again";
    player.Tap("River Zoom Button");
    pupil.Wait(1);
    EXPECT_LT(Camera::Main()->View().Height(), 0.9f * whole.Height());
    for (const NoteObject* block : Pupil::LooseBlocks())
        EXPECT_TRUE(Camera::Main()->View().Contains(block->Owner().Position().XY())) << block->Owner().Name();
    player.Tap("River Zoom Button");
    pupil.Wait(1);
    // The second tap has to restore the first view exactly, so small shifts must not add up.
    EXPECT_EQ(Camera::Main()->View(), whole);
}

TEST_F(BuilderTest, OnASmallPhoneTheViewClosesInOnTheSlotsWhileABlockIsCarried) {
    player.SetScreen(SmallPhone.first, SmallPhone.second, SmallPhoneDpi);
    StartMelody({"C4 E4 G4 E4 C4 D4 E4 D4 C4", "1/8 1/8 1/4 1/4 1/4 1/4 1/4 1/4 1/4"});
    const auto view = [] { return Camera::Main()->View(); };
    // Width in millimetres of the slot of an eighth, which is half a slot wide. The screen's
    // height in millimetres divided by the view's height gives the scale: 720 pixels at 319 dpi
    // are about 57 mm.
    const auto narrowestSlot = [&] {
        const float height = static_cast<float>(Screen::Height()) / Screen::PixelsPerMillimetre();
        return GridManager::Instance()->slotSize / 2 * height / view().Height();
    };
    pupil.Wait(2);
    const Rect whole = view();
    EXPECT_GT(narrowestSlot(), 4);
    NoteObject& block = BlockFor(Slot(0));
    pupil.Touch(block);
    EXPECT_EQ(view(), whole) << "it was a tap";

    pupil.Grab(block);
    pupil.Lead(Slot(0).Owner().Position().XY());
    pupil.Wait(1);
    // Carrying a block brings the slots from just over 4 mm to more than 5.5 mm.
    EXPECT_GT(narrowestSlot(), 5.5f);
    for (const Ref<SnapController>& slot : Puzzle().SongSnapControllers())
        EXPECT_TRUE(view().Contains(slot->Owner().Position().XY())) << slot->Owner().Name();
    const Rect close = view();
    pupil.LetGo();
    // Too short a break for the camera to go back: the next block is taken after 0.1 seconds, and
    // the view must not have moved in between.
    pupil.Wait(0.1f);
    pupil.Grab(BlockFor(Slot(1)));
    pupil.Wait(0.5f);
    EXPECT_EQ(view(), close) << "the next block was taken at once";
    // A second finger presses the bird while the first still holds the block.
    player.Press(player.PixelOf(BirdieController::Instance()->Owner()) + Vector2{0, 40}, 1);
    EXPECT_FALSE(BirdieController::Instance()->IsReady()) << "it has no answer yet, and shakes its head";
    player.Lift(1);
    pupil.Wait(3);
    pupil.LetGo();
    pupil.Wait(1);
    // Once no block has been held for a second the whole view is back; both corners are compared,
    // so position and size are covered.
    EXPECT_LT(Distance(view().min, whole.min) + Distance(view().max, whole.max), 0.01f);

    pupil.Grab(block);
    pupil.Lead(Slot(2).Owner().Position().XY());
    pupil.Wait(0.5f);
    // Opens the keyboard in the middle of carrying. The view then has to grow beyond the whole
    // puzzle, and letting the block go must not take it back.
    player.Press(player.PixelOf("Keyboard Button"), 1);
    player.Lift(1);
    pupil.Wait(1);
    const Rect overKeys = view();
    EXPECT_GT(overKeys.Height(), whole.Height());
    pupil.LetGo();
    pupil.Wait(1);
    EXPECT_EQ(view(), overKeys);
    player.Tap("Close Keyboard Button");
    pupil.Wait(1);
    pupil.SolvePuzzle();
}

// Names each case after its width, so two shapes of the same width would clash.
INSTANTIATE_TEST_SUITE_P(Shapes, FramingTest, testing::ValuesIn(ScreenShapes),
                         [](const auto& shape) { return std::to_string(shape.param.first); });
INSTANTIATE_TEST_SUITE_P(Shapes, EachPhoneFramingTest, testing::ValuesIn(ScreenShapes));
INSTANTIATE_TEST_SUITE_P(Phone, FramingTest, testing::Values(SmallPhone));
INSTANTIATE_TEST_SUITE_P(Phone, EachPhoneFramingTest, testing::Values(SmallPhone, OlderPhone, LargePhone));
