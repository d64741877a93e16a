/*
 * Feeds fingers, mouse, wheel and keys to the running game and checks what becomes of them: a tap
 * on a thing, a drag or glide of the camera, a zoom, a swipe or a key. Most tests share a fixture
 * that puts the camera in the middle of its area, with a tappable thing right under the middle of
 * the screen. They compare the camera's way from that start and the thing's counters with what the
 * finger did.
 */
#include "engine/drawing/camera.h"
#include "engine/physics/collider.h"
#include "game/core/camera/camera_swipe.h"
#include "game/core/camera/camera_zoom.h"
#include "game/core/input/keyboard_input_controller.h"
#include "game/core/input/swipe_recognition.h"
#include "game/core/input/touch_input.h"
#include "game/core/input/world_input.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "tests/driver/game_test.h"

using namespace testing;

struct TappedThing : Component {
    int presses = 0, taps = 0, drops = 0;

    void OnColliderTouchDown(Object* touch) { ++presses, touch->Get<PuzzleScreenTouch>()->heldObject = &Owner(); }
    void OnColliderTouchUp(Object*) { ++taps; }
    void Drop() { ++drops; }
};
COMPONENT(TappedThing, Component, OnColliderTouchDown, OnColliderTouchUp, Drop)

namespace {
constexpr Vector2 Middle{960, 540};  // of the screen, where a unit is 100 pixels until somebody zooms

// With a camera that roams and zooms, in the middle of its area, with a thing to tap in front of all others.
class RoamingTouchTest : public GameTest {
protected:
    void SetUp() override {
        player.GoTo(ESceneType::EmptyScene);
        player.LoadObjects(
            R"([{"template": "input/map_camera"}, {"template": "input/world_input"}, {"template": "scene_exit"}])");
        player.Frames();
        start = Swipe().Bounds().Center();
        View().Owner().SetPositionXY(start);
        thing = &Object::Create("Thing").AddComponent<TappedThing>();
        thing->Owner().SetLayer(Layer::Named("Button"));
        // Two units are 200 pixels at the starting zoom, so a finger within 100 pixels of the
        // middle on both axes hits it.
        thing->Owner().AddComponent<BoxCollider>().size = {2, 2};
        thing->Owner().SetPosition({start, -100});
    }

    static Camera& View() { return *Object::FindFirst<CameraSwipe>()->Get<Camera>(); }
    static CameraSwipe& Swipe() { return *View().Get<CameraSwipe>(); }
    static CameraZoom& Zoom() { return *View().Get<CameraZoom>(); }
    static WorldInput& World() { return *Object::FindFirst<WorldInput>(EFind::AlsoInactive); }
    Vector2 Moved() const { return View().Owner().Position().XY() - start; }

    // How far the view reaches past the bounds on its worst side, in units; 0 while it lies
    // inside. With bounds from x = 0 and a view from x = -0.5, low.x is 0.5.
    static float Overshoot() {
        const Rect seen = View().View(), bounds = Swipe().Bounds();
        const Vector2 low = bounds.min - seen.min, high = seen.max - bounds.max;
        return std::max({0.f, low.x, low.y, high.x, high.y});
    }

    Vector2 start;
    TappedThing* thing = nullptr;
};
}  // namespace

TEST_F(RoamingTouchTest, OnlyAFingerThatStaysIsATap) {
    player.TapAt(Middle);
    EXPECT_EQ(thing->taps, 1);
    player.Swipe(Middle, Middle + Vector2{8, 6}, 2);  // a child's tap wobbles
    EXPECT_EQ(thing->taps, 2);

    player.Press(Middle);
    player.Move(Middle + Vector2{300, 0}, 0, 10);
    player.Wait(1);  // the thing is under the finger again
    player.Lift();
    EXPECT_EQ(thing->taps, 2);
    EXPECT_EQ(thing->presses, 3);
    EXPECT_EQ(thing->drops, 3);
}

TEST_F(RoamingTouchTest, ATapMayWobbleByAQuarterOfAUnitAndOnAPhoneByThreeMillimetres) {
    // Without the camera's swipe the thing stays under the middle, so each way is measured from
    // the same place.
    Swipe().UnsubscribeTouchEvents();
    constexpr float Phone = 401;  // dots per inch at 5.5 inches
    // The limit lies between the two ways of each pair: 0.25 units are 25 pixels, and 3
    // millimetres at 401 dots per inch are 3 / 25.4 * 401, about 47.
    for (const auto& [dpi, way, isTap] : {std::tuple(96.f, 22, true), {96.f, 28, false}, {Phone, 44, true}, {Phone, 52, false}}) {
        player.SetScreen(1920, 1080, dpi);
        thing->taps = 0;
        player.Swipe(Middle, Middle + Vector2{0, static_cast<float>(way)}, 3);
        EXPECT_EQ(thing->taps, isTap) << way << " pixels at " << dpi;
    }
}

TEST_F(RoamingTouchTest, BoundsOfTheCamerasMiddleCountFromTheWidestView) {
    View().SetSize(4);
    Zoom().orthoSizeMax = 9;
    Swipe().SetScreenBounds(0, 10, -1, 1);
    // At size 9 on a 16:9 screen the view reaches 9 units up and 16 sideways from its middle, so x
    // from 0 to 10 becomes -16 to 26, and y from -1 to 1 becomes -10 to 10. The present size of 4
    // must not count.
    EXPECT_LT(Distance(Swipe().Bounds().min, Vector2{-16, -10}) + Distance(Swipe().Bounds().max, Vector2{26, 10}), 1e-4);
}

TEST_F(RoamingTouchTest, ARestingFingerHoldsTheWorldWhereItTookIt) {
    player.Press(Middle);
    player.Wait(3);
    EXPECT_EQ(Moved(), Vector2());

    player.Move(Middle - Vector2{300, 0}, 0, 10);
    // The finger rests before it lifts, so no speed is left to glide with.
    player.Wait(3);
    EXPECT_NEAR(Moved().x, 3, 0.01);
    EXPECT_EQ(World().ActiveTouchCount(), 1);
    player.Lift();
    player.Wait(1);
    EXPECT_NEAR(Moved().x, 3, 0.01) << "no glide";
}

TEST_F(RoamingTouchTest, AFlickGlidesOnAndDiesAway) {
    player.Swipe(Middle, Middle - Vector2{100, 0}, 5);
    const float released = Moved().x;
    player.Frames();
    const float firstStep = Moved().x - released;
    player.Frames();
    // Each step of the glide is 0.92 of the one before: after 0.1 units come 0.092.
    EXPECT_NEAR(Moved().x - released - firstStep, firstStep * 0.92f, 1e-4);

    player.Wait(2);
    const Vector2 rest = Moved();
    EXPECT_GT(rest.x, 1.5);
    player.Wait(1);
    // Exactly equal: the glide has to end, not just become too slow to notice.
    EXPECT_EQ(Moved(), rest);
}

TEST_F(RoamingTouchTest, TheCameraGivesALittleAtItsEndsAndComesBack) {
    for (const Vector2 pull : {Vector2{700, 300}, Vector2{-700, -300}}) {
        SCOPED_TRACE(pull.x > 0 ? "left end" : "right end");
        // One flick drags up to 7 units, so these cross the whole area from wherever the camera
        // stands: a width of 20 takes 3.
        for (int flick = 0; flick < Swipe().Bounds().Width() / 7; ++flick) player.Swipe(Middle - pull / 2, Middle + pull / 2);
        player.Press(Middle - pull / 2);
        player.Move(Middle + pull / 2, 0, 10);
        float overshoot = Overshoot();
        EXPECT_THAT(overshoot, AllOf(Gt(0.1), Le(Swipe().overshootMax + 1e-4)));

        player.Lift();
        for (int frame = 0; frame < 30; ++frame, player.Frames()) {
            // Stores the new overshoot and hands back that of the frame before, so the way back
            // may pause but not swing out again.
            const float before = std::exchange(overshoot, Overshoot());
            ASSERT_LE(overshoot, before + 1e-5) << "frame " << frame;
        }
        const Rect seen = View().View(), bounds = Swipe().Bounds();
        EXPECT_NEAR(pull.x > 0 ? seen.min.x - bounds.min.x : seen.max.x - bounds.max.x, 0, 1e-4);
    }
}

TEST_F(RoamingTouchTest, TwoFingersZoomAThirdStopsThatAndNoneMakesTheCameraJump) {
    player.Press(Middle - Vector2{50, 0}, 0);
    player.Press(Middle + Vector2{50, 0}, 1);
    player.MoveTogether({{0, Middle - Vector2{250, 0}}, {1, Middle + Vector2{250, 0}}}, 20);
    player.Wait(0.5);
    const float pinched = View().Size();
    // The fingers go from 100 to 500 pixels apart, and those 400 make the view smaller. 5.4 is the
    // starting size, half of 1080 pixels at 100 to a unit.
    EXPECT_NEAR(pinched, 5.4 - 400 * Zoom().orthoZoomSpeed * 0.005 * 96, 1e-3);
    EXPECT_LT(Moved().Length(), 0.01) << "around their middle";

    player.Press(Middle + Vector2{0, 300}, 2);
    player.Wait(0.5);
    EXPECT_LT(Moved().Length(), 0.01);
    EXPECT_EQ(World().FindTouch(1)->touchType, EWorldTouchType::Zoom);
    EXPECT_EQ(World().FindTouch(2)->touchType, EWorldTouchType::Normal);

    player.MoveTogether({{0, Middle - Vector2{550, 0}}, {1, Middle + Vector2{250, 0}}, {2, Middle + Vector2{-300, 300}}}, 20);
    player.Wait(1);
    EXPECT_EQ(View().Size(), pinched);
    // The three fingers move by -300, 0 and -300 pixels, -200 on average, and the camera follows
    // that average. Fingers 0 and 1 part from 500 to 800 pixels meanwhile, which no longer zooms.
    EXPECT_NEAR(Moved().x, CameraUtils::GetWorldSpaceUnits(pinched, 200, 1080), 0.01);

    const Vector2 dragged = Moved();
    for (const int finger : {0, 2, 1}) {
        // The pinch counts as going on until the last finger is up, though the first to leave is
        // one of its two.
        EXPECT_TRUE(Zoom().IsPinchZooming());
        player.Lift(finger);
        player.Wait(0.5);
        EXPECT_EQ(View().Size(), pinched);
        EXPECT_LT((Moved() - dragged).Length(), 0.01);
    }
    EXPECT_FALSE(Zoom().IsPinchZooming());
    EXPECT_EQ(thing->taps, 0);
}

TEST_F(RoamingTouchTest, ATapBesideARestingThumbCountsButAPinchDoesNot) {
    // The counter isn't reset between the rounds: the first adds a tap, and the second, with the
    // thumb moving 40 pixels, must add none.
    for (const float thumbMoves : {2, 40}) {
        player.Press(Middle + Vector2{500, 0}, 0);
        player.Press(Middle, 1);
        player.Move(Middle + Vector2{500 + thumbMoves, 0}, 0, 10);
        player.Lift(1);
        player.Lift(0);
        EXPECT_EQ(thing->taps, 1);
    }
}

TEST_F(RoamingTouchTest, MouseAndWheelDoTheSameWithinTheLimits) {
    InputFeed::MouseButton(true, Middle);
    player.Frames();
    InputFeed::MouseMove(Middle + Vector2{200, 0});
    player.Wait(1);
    InputFeed::MouseButton(false, Middle + Vector2{200, 0});
    player.Frames();
    EXPECT_NEAR(Moved().x, -2, 0.01);

    player.TurnWheel(player.PixelOf("Exit Button"), 1);
    EXPECT_EQ(View().Size(), 5.4f);
    player.TurnWheel(Middle, 100);
    EXPECT_EQ(View().Size(), Zoom().orthoSizeMin);
    // Takes the narrow view towards an end of the area, so that widening it can push it over the
    // bounds, where it has to stay within the allowed overshoot and then come back.
    player.Swipe(Middle, Middle + Vector2{0, 400});
    player.TurnWheel(Middle, -100);
    EXPECT_LE(Overshoot(), Swipe().overshootMax + 1e-4);
    player.Wait(1);
    EXPECT_EQ(View().Size(), Zoom().orthoSizeMax);
    EXPECT_LT(Overshoot(), 1e-4);
}

TEST_F(RoamingTouchTest, AFingerThatBeganOnAButtonNeitherDragsNorPinchesNorTaps) {
    // The first finger starts on the button and ends over the thing, so neither of them may
    // answer: no tap and no change of scene.
    player.Press(player.PixelOf("Exit Button"), 0);
    player.Press({1500, 540}, 1);
    player.Move(Middle, 0, 20);
    player.Lift(0);
    player.Lift(1);
    player.Wait(1);
    EXPECT_EQ(Moved(), Vector2());
    EXPECT_EQ(View().Size(), 5.4f);
    EXPECT_EQ(thing->presses + thing->taps, 0);
    EXPECT_TRUE(SceneLauncher::CurrentSceneType() == ESceneType::EmptyScene);
}

TEST_F(RoamingTouchTest, AnInterruptedFingerIsNoTapAndLeavesNothingRunning) {
    struct Interruption {
        const char* name;
        std::function<void()> begin, end;
    };
    // Returns the action instead of running it, with isOpen copied into it, since begin and end
    // are called later.
    const auto popUp = [](bool isOpen) { return [=] { GUIController::Instance()->EnableInputController(!isOpen); }; };
    const Interruption interruptions[] = {
        {"background", [&] { player.Pause(); }, [&] { player.Resume(); }},
        {"pop-up", popUp(true), popUp(false)},
        {"paused input", [] { World().Pause(); }, [] { World().Continue(); }},
        {"locked controls", [] { TouchInput::Instance()->SetOn(false); }, [] { TouchInput::Instance()->SetOn(true); }},
    };
    for (const auto& [name, begin, end] : interruptions) {
        // 0 pixels are still a tap; 60 are 0.6 units, past the quarter unit that a tap may wobble.
        for (const float pixels : {0, 60}) {
            SCOPED_TRACE(Join(name, pixels ? " in a drag" : " in a tap"));
            View().Owner().SetPositionXY(start);
            thing->drops = thing->taps = 0;
            player.Press(Middle);
            player.Move(Middle + Vector2{pixels, 0}, 0, 3);
            begin();
            player.Frames(2);
            end();
            player.Wait(2);
            // If a glide or a drag were still running, the camera would move on in the next half
            // second.
            const Vector2 rest = Moved();
            player.Wait(0.5);
            EXPECT_EQ(Moved(), rest);
            EXPECT_LT(rest.Length(), 2);
            player.Lift();
            EXPECT_EQ(thing->taps, 0);
            EXPECT_EQ(thing->drops, 1);

            // A drag may have shifted the view, so the thing's pixel is looked up again. This tap
            // shows that input works after the interruption.
            player.TapAt(player.PixelOf("Thing"));
            EXPECT_EQ(thing->taps, 1);
            EXPECT_EQ(Moved(), rest);
        }
    }
}

TEST_F(RoamingTouchTest, AnAutomaticZoomReachesItsTargetWhateverTheFingerDid) {
    player.Swipe(Middle, Middle + Vector2{300, 0}, 3);
    // The swipe before and the wheel after must not disturb the automatic zoom: halfway through,
    // the size should be near 4.7, between 5.4 and 4, and at the end both size and place are those
    // asked for.
    Zoom().SetAutoZoom({.target = start + Vector2{2, 1}, .size = 4, .duration = 0.5f, .enableInputAfterDone = true});
    player.TurnWheel(Middle, 5);
    player.Wait(0.25);
    EXPECT_THAT(View().Size(), AllOf(Gt(4.2), Lt(5.2)));
    player.Wait(1);
    EXPECT_FLOAT_EQ(View().Size(), 4);
    EXPECT_LT((Moved() - Vector2{2, 1}).Length(), 1e-4);
    EXPECT_TRUE(Zoom().IsZoomEnabled());
}

TEST_F(CoreTest, AFingerKeepsTheFirstDirectionInWhichItWentHalfAnInch) {
    player.SetScreen(1920, 1080, 320);
    const SwipeRecognition& swipes = *SwipeRecognition::Instance();
    for (const int finger : {0, 1, 2}) player.Press({100, 100}, finger);
    // Half an inch is 160 pixels here. Finger 0 went 159, too little; finger 1 went 120 both ways,
    // about 170 in all, and counts as right; finger 2 went 160 up.
    player.MoveTogether({{0, {259, 100}}, {1, {220, 220}}, {2, {100, 260}}});
    EXPECT_EQ(swipes.GetSwipeRight(), 1) << "the diagonal";
    // One pixel more makes finger 0 count, while finger 2 stays an upward swipe however far it now
    // goes sideways.
    player.MoveTogether({{0, {260, 100}}, {2, {900, 260}}});
    EXPECT_EQ(swipes.GetSwipeRight(), 2);
    EXPECT_EQ(swipes.GetSwipeUp(), 1);
    player.Lift(0);
    EXPECT_EQ(swipes.GetSwipeRight(), 1);
}

TEST_F(CoreTest, OneKeyCountsAndOnlyForAFrame) {
    const auto& keys = Object::Create("Pop-up").AddComponent<KeyboardInputController>();
    // Of keys pressed together one wins: Return over Space, and Space over Escape.
    const std::pair<std::vector<EKey>, EKeyboardInput> cases[] = {{{EKey::Space, EKey::KeypadEnter}, EKeyboardInput::Return},
                                                                  {{EKey::Escape, EKey::Space}, EKeyboardInput::Space},
                                                                  {{EKey::Escape}, EKeyboardInput::Escape}};
    for (const auto& [pressed, expected] : cases) {
        for (const EKey key : pressed) InputFeed::Key(key, true);
        player.Frames();
        EXPECT_EQ(keys.CurrentInput(), expected);
        for (const EKey key : pressed) InputFeed::Key(key, false);
        player.Frames();
        EXPECT_EQ(keys.CurrentInput(), EKeyboardInput::Invalid);
    }
}
