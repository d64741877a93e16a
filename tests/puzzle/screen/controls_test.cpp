/*
 * Plays with what the pupil uses around a puzzle: tempo slider, zoom buttons, view dragging,
 * several fingers at once, and the ways to leave a solved puzzle. The tests send touches by finger
 * number and then compare the camera's place or size, the tempo or the grabbed blocks with what
 * they were before. Many zoom in first, because a view that already fills its bounds has no room
 * to move. The last two tests ask the screen directly, for the places of its buttons and for the
 * pictures of phrases.
 */
#include "engine/device/screen.h"
#include "engine/interface/slider.h"
#include "game/core/context/tuner.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_swipe.h"
#include "game/puzzle/screen/puzzle_camera_zoom.h"
#include "game/puzzle/screen/puzzle_controls.h"
#include "game/puzzle/screen/puzzle_tempo_slider.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"
#include "tests/driver/screen_check.h"
#include "tests/puzzle/screen/screen_test.h"

using namespace testing;

namespace {
class PuzzleControlsTest : public PuzzleScreenTest {
protected:
    static float ViewX() { return View().Owner().Position().x; }
    static const Rect& Bounds() { return PuzzleCameraHandler::Instance()->GetPuzzleCameraSwipe().Bounds(); }
    bool IsHintShown() const { return player.Find<Text>("Zoom Hint/Message").IsOn(); }

    // Low in the water, where no block floats.
    void SwipeWater(float from, float to, int frames = 10) {
        // Both ends are shares of the screen width. The same way in fewer frames makes a faster
        // finger.
        const Vector2 screen(Screen::Width(), Screen::Height());
        player.Swipe({screen.x * from, screen.y * 0.02f}, {screen.x * to, screen.y * 0.02f}, frames);
    }
};
}  // namespace

TEST_F(PuzzleControlsTest, TheTempoSliderChangesWhatIsHeardUntilTheNextPuzzle) {
    pupil.StartPuzzle(ELevelType::Melody);
    const int songTempo = Game().currentPuzzleTempo;
    const auto secondsOfTune = [this] {
        const HeardTune tune = pupil.ListenToCreature();
        // Measured from the first heard note to the last, so a wait before the tune begins does
        // not count.
        return tune.back().time - tune.front().time;
    };
    const double asWritten = secondsOfTune();
    Tap("Tempo Button");
    player.Drag("Tempo Slider", 0);
    EXPECT_EQ(TextOf("Tempo Slider/Track/Knob/Value"), "60");
    // The length grows as the tempo falls: a tune of 4 seconds at tempo 90 takes 4 * 90 / 60 = 6
    // seconds at 60.
    EXPECT_NEAR(secondsOfTune(), asWritten * songTempo / 60, 0.001);

    pupil.PlaceAnswer();
    pupil.SendBird();
    EXPECT_FALSE(player.CanTouch("Tempo Button") && player.Find("Tempo Bar").IsActive());
    // Sets the slider by code, since it is out of reach of a finger here. Even so the tempo has to
    // stay at 60 until the jump is over.
    player.Find<Slider>("Tempo Slider").SetValue(150);
    player.Frames(5);
    EXPECT_EQ(Game().currentPuzzleTempo, 60) << "not under the jumping bird";
    ASSERT_TRUE(pupil.WaitForVerdict());
    pupil.LeavePuzzle();
    pupil.WaitUntilReady();
    // The game's tempo and the slider's own must both return to the song's, or the next puzzle
    // would show one and play the other.
    EXPECT_EQ(Game().currentPuzzleTempo, songTempo);
    EXPECT_EQ(PuzzleTempoSlider::Instance()->Tempo(), songTempo);
}

TEST_F(PuzzleControlsTest, AZoomButtonExplainsATapAndZoomsWhileItIsHeldWithinItsLimits) {
    pupil.StartPuzzle(ELevelType::Stairs);
    // A smaller size means a closer view, so this is the nearest that zooming in may come.
    TunerPuzzles::Instance()->cameraMinZoomSizeBlocks_4 = 2.5f;
    const float size = View().Size();
    Tap("Zoom In Button");
    EXPECT_TRUE(IsHintShown());
    ExpectSoundAtEveryShape(player, "puzzle_zoom_hint");
    HoldButton("Zoom Out Button", 0.5f);
    EXPECT_FALSE(IsHintShown());
    // The puzzle opens at its widest, so half a second of zooming out changes nothing, while the
    // hint goes away.
    EXPECT_EQ(View().Size(), size);

    HoldButton("Zoom In Button", 0.5f);
    // The first 0.09 seconds of a hold do not zoom, then the size shrinks by 1.8 a second: 1.8 *
    // 0.41 is about 0.74. The tolerance of 0.07 stands for roughly 0.04 seconds of zooming.
    EXPECT_NEAR(View().Size(), size - 1.8f * (0.5f - 0.09f), 0.07f);
    HoldButton("Zoom In Button", 3);
    // Three seconds would take off more than 5 units, so the exact match shows that the size is
    // held at the limit.
    EXPECT_EQ(View().Size(), 2.5f);
    // The answer must still be within reach of the pupil when the view is at its closest.
    pupil.SolvePuzzle();
}

TEST_F(PuzzleControlsTest, AFreeFingerDragsTheViewWhichGlidesUpToItsBounds) {
    pupil.StartPuzzle(ELevelType::Stairs);
    TunerPuzzles::Instance()->cameraMinZoomSizeBlocks_4 = 2.5f;
    HoldButton("Zoom In Button", 3);
    float before = ViewX();
    player.Swipe(player.PixelOf("Hearts"), player.PixelOf("Hearts") - Vector2{300, 0});
    EXPECT_EQ(ViewX(), before) << "it began on the HUD";

    // A short, quick flick to the left. The finger is already up when ViewX is read, so the
    // further movement in the next five frames is the glide.
    SwipeWater(0.5f, 0.45f, 3);
    before = ViewX();
    player.Frames(5);
    EXPECT_GT(ViewX(), before);
    // A finger that goes right pulls the view left. Each swipe is checked for going too far, and
    // after the fourth the view has to lie at the edge itself, up to rounding.
    for (int swipe = 0; swipe < 4; ++swipe) {
        SwipeWater(0.3f, 0.7f);
        EXPECT_GE(View().View().min.x, Bounds().min.x - 0.001f);
    }
    EXPECT_NEAR(View().View().min.x, Bounds().min.x, 0.001f);
}

TEST_F(PuzzleControlsTest, AFingerThatTapsTheCreatureDuringAZoomLeavesTheViewToBeDragged) {
    pupil.StartPuzzle(ELevelType::Stairs);
    // Finger 0 keeps the zoom button down while finger 1 taps the creature. Neither may leave a
    // trace that blocks the later drag.
    player.Press(player.PixelOf("Zoom In Button"));
    player.Wait(0.3f);
    const PuzzleCreature& creature = *Pupil::Puzzle().Creature();
    player.Press(View().WorldToScreen(creature.GetPosition() + Vector3(0, 0.5f)), 1);
    EXPECT_TRUE(creature.IsPlayingDictation());
    player.Lift(1), player.Lift();
    const float before = ViewX();
    SwipeWater(0.3f, 0.7f);
    EXPECT_NE(ViewX(), before);
}

TEST_F(PuzzleControlsTest, TheRiverHasAToggleThatAlsoWorksInAHurry) {
    pupil.StartPuzzle(ELevelType::RiverMelody);
    EXPECT_FALSE(player.Find("Zoom In Button").IsActiveInTree());
    const Rect wide = View().View();
    Tap("River Zoom Button");
    const Rect close = View().View();
    EXPECT_EQ(View().Size(), Tuner::Instance()->puzzleZoomRiverValue);
    // An even number of taps leaves the toggle where it was: the view was close, so after four it
    // has to be close again, even though the taps do not wait for it to settle. The single tap
    // after that leads back to the wide view.
    for (int tap = 0; tap < 4; ++tap) player.Tap("River Zoom Button");
    player.Wait(1);
    EXPECT_LT(Distance(View().View().min, close.min), 0.01f);
    Tap("River Zoom Button");
    player.Wait(0.1f);
    // Both corners are compared, because a view with one corner right could still have the wrong
    // size.
    EXPECT_LT(Distance(View().View().min, wide.min) + Distance(View().View().max, wide.max), 0.01f);
}

TEST_F(PuzzleControlsTest, TwoFingersHoldTwoBlocksAndAPauseTakesBoth) {
    pupil.LiftBeginnersLimits();
    pupil.StartPuzzle(ELevelType::Stairs);
    const std::vector<NoteObject*> blocks = Pupil::LooseBlocks();
    ASSERT_GE(blocks.size(), 2u);
    const float x = ViewX();
    pupil.Grab(*blocks[0], 0);
    pupil.Grab(*blocks[1], 1);
    const Vector2 left = View().ViewportToWorld({0.3f, 0.8f}), right = View().ViewportToWorld({0.7f, 0.8f});
    // Each block is led to the side on which it already lies, so that the two do not have to
    // cross.
    const bool isFirstLeft = blocks[0]->Owner().Position().x < blocks[1]->Owner().Position().x;
    pupil.Lead(isFirstLeft ? left : right, 0);
    pupil.Lead(isFirstLeft ? right : left, 1);
    player.Wait(0.5f);
    // The flag serves as an index: if the first block is the left one, !isFirstLeft is 0 and picks
    // blocks[0]; otherwise it is 1 and picks blocks[1].
    EXPECT_LT(Distance(blocks[!isFirstLeft]->Owner().Position().XY(), left), 0.7f);
    EXPECT_LT(Distance(blocks[isFirstLeft]->Owner().Position().XY(), right), 0.7f);
    EXPECT_EQ(ViewX(), x);

    // A third finger opens the menu while fingers 0 and 1 are still down. The blocks must come
    // free at once, and lifting those fingers afterwards must not upset the count of grabs.
    player.Press(player.PixelOf("Pause Button"), 2), player.Lift(2);
    EXPECT_TRUE(blocks[0]->GetGrabbable()->IsFree() && blocks[1]->GetGrabbable()->IsFree());
    pupil.LetGo(0), pupil.LetGo(1);
    Tap("Pause Button");
    EXPECT_EQ(Grabbable::PlayerGrabCount(), 0);
    pupil.SolvePuzzle();
}

TEST_F(PuzzleControlsTest, UnderAHeldBlockTheViewStandsStillAlsoWhenAnotherFingerHasGone) {
    pupil.LiftBeginnersLimits();
    pupil.StartPuzzle(ELevelType::Stairs);
    HoldButton("Zoom In Button", 1);
    // Returns how far the view moves while finger 2 swipes over 40 percent of the width, low on
    // the screen.
    const auto wayOfThirdFinger = [this] {
        const float x = ViewX();
        const Vector2 low{Screen::Width() * 0.3f, Screen::Height() * 0.02f};
        player.Press(low, 2);
        player.Move(low + Vector2{Screen::Width() * 0.4f, 0}, 2, 10);
        player.Lift(2);
        return std::abs(ViewX() - x);
    };
    const std::vector<NoteObject*> blocks = Pupil::LooseBlocks();
    pupil.Grab(*blocks.at(1), 0);
    // Finger 1 first touches the very block that finger 0 holds, then a loose one. Lifting it must
    // not end the hold of finger 0, so the view has to stay exactly where it is.
    for (const NoteObject* touched : {blocks[1], blocks[0]}) {
        player.Press(View().WorldToScreen(touched->Owner().Position()), 1), player.Lift(1);
        EXPECT_EQ(wayOfThirdFinger(), 0);
    }
    pupil.LetGo(0);
    // Proves that the zeros above came from the held block: the same swipe moves the view once the
    // block is let go.
    EXPECT_GT(wayOfThirdFinger(), 0.1f);
}

TEST_F(PuzzleControlsTest, ASolvedPuzzleIsLeftByASwipeToTheRightOrByItsButton) {
    pupil.StartLevel({});
    pupil.SolvePuzzle();
    player.Wait(2);
    // Size is half the height of the view. At 1080 pixels and size 5 a unit is 108 pixels, and the
    // right swipe of 0.6 units below is about 65.
    const float pixelsPerUnit = Screen::Height() / (2 * View().Size());
    // One swipe goes the wrong way and one the right way but not far enough; after both the pupil
    // must still be in the end scene.
    for (const float way : {-1.f, 0.6f}) {
        const Vector2 bird = pupil.Reach(BirdieController::Instance()->Owner());
        player.Swipe(bird, bird + Vector2{way * pixelsPerUnit, 0});
        EXPECT_TRUE(Pupil::Puzzle().IsPuzzleEndScenario()) << way;
        player.Wait(1);
    }
    pupil.LeavePuzzle();

    pupil.SolvePuzzle();
    // A Ref turns empty when its object is gone, which a plain pointer would not show. That is how
    // the test sees that the solved puzzle was cleared away.
    const ::Ref<PuzzleBaseController> solved = &Pupil::Puzzle();
    EXPECT_FALSE(player.Find("Hearts").IsActive());
    Tap("Continue Button");
    EXPECT_TRUE(player.WaitUntil([&] { return !solved; }));
    pupil.WaitUntilReady();
    EXPECT_TRUE(player.Find("Hearts").IsActive());
}

TEST_F(PuzzleControlsTest, ThePlacesOfTheButtonsAreKnownAlsoWhileTheyAreAway) {
    pupil.StartLevel({});
    pupil.Wait(1);  // they slide in
    const Rect view = Camera::Main()->View(), button = RectTransform::WorldRectOf(player.Find("Keyboard Button"));
    // Places are measured from the lower left corner in view heights: in a view 10 units high, a
    // centre of (1.5, 0.4) lies 15 units to the right and 4 up.
    const auto place = [&] { return view.min + PuzzleControls::Places().keyboard.Center() * view.Height(); };
    EXPECT_LT(Distance(place(), button.Center()), 0.01f);
    PuzzleControls::HideKeyboardButton(true);
    // The button itself has to move away by more than a unit, while the place that is asked for
    // remains the one it had when shown.
    EXPECT_GT(Distance(RectTransform::WorldRectOf(player.Find("Keyboard Button")).Center(), button.Center()), 1);
    EXPECT_LT(Distance(place(), button.Center()), 0.01f);
}

TEST_F(PuzzleControlsTest, NoPictureOfAPhraseComesTwiceBeforeAllWereDrawn) {
    pupil.StartLevel({});
    // The numbers drawn are one less than those listed: 3 gives 2 and 7 gives 6, while 0 gives no
    // picture.
    PuzzleScreen().spritePhraseBlock = {{{Game().currentWorldType}, {0, 3, 7}}};
    PuzzleScreen().ResetValidPhraseBlockPool();
    // The second round shows that an emptied pool fills up again and that both pictures come once
    // more before either repeats.
    for (int round = 0; round < 2; ++round) {
        EXPECT_THAT((std::vector{PuzzleScreen().GetValidPhraseBlockSprite(), PuzzleScreen().GetValidPhraseBlockSprite()}),
                    UnorderedElementsAre(2, 6));
    }
    // Without an entry for this world the draw falls back to a number from 0 to 14.
    PuzzleScreen().spritePhraseBlock.clear();
    PuzzleScreen().ResetValidPhraseBlockPool();
    EXPECT_THAT(PuzzleScreen().GetValidPhraseBlockSprite(), AllOf(Ge(0), Lt(15)));
}
