/*
 * Checks motions, scalings, fades and rotations against values worked out for given frames. The
 * table of laws is run twice: once to compare each measure at its frames, once under a pause to
 * see which behaviours go on. Behaviours with more than one phase, with a parent or with calls
 * that interrupt each other have tests of their own. Random ones are held to a range that they
 * must stay in and also make use of. Frames last a sixtieth of a second, while physics is advanced
 * in steps.
 */
#include "engine/drawing/renderer.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/rect_transform.h"
#include "engine/physics/rigid_body.h"
#include "game/ui/behaviours/curve_timer.h"
#include "game/ui/behaviours/linear_transform.h"
#include "game/ui/behaviours/looping.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/ui/behaviours/swaying.h"
#include "game/ui/behaviours/tintable.h"
#include "tests/ui/behaviours/behaviour_test.h"

namespace {

float X(const Object& thing) { return thing.Position().x; }
float Y(const Object& thing) { return thing.Position().y; }
float Angle(const Object& thing) { return thing.Angle(); }
// Folds the angle into -180 to 180, so that 350 reads as -10 and a swing around zero stays in one
// range.
float Tilt(const Object& thing) { return std::remainder(thing.Angle(), 360.f); }
float Scale(const Object& thing) { return thing.LocalScale().x; }
float Width(const Object& thing) { return thing.Get<RectTransform>()->Width(); }
float Alpha(const Object& thing) { return Tintable::Of(thing).Alpha(); }
// Reads just the horizontal offset of the texture.
float Flow(const Object& thing) { return thing.Get<Renderer>()->material.offset.x; }
float Shown(const Object& thing) { return thing.Get<Renderer>()->IsOn(); }

// One row of the table: what to load, what to send, what to measure and what to expect. A curve
// given as a number is constant, so a scale from 1 to 2 with curve 1.5 is at 2.5 after one frame
// if it may overshoot and is held at 2 if not.
struct Law {
    const char *fields, *operation;  // sent before the first frame
    float (*measure)(const Object&);
    // Keyed by frames since the operation was sent, in rising order. Frame 615 of a pulse that
    // lasts 60 is 15 frames into its eleventh round, halfway up from 1 to 3, hence 2. A scroll of
    // 1 a frame would be at -5 after five frames, past its end at -4.5, so it is back at 0.
    std::map<int, float> afterFrames;
    // Leaving endsIdle false means that the end state is not checked. Leaving runsInPause false is
    // a claim, and the pause test holds the behaviour to it.
    bool endsIdle = false, runsInPause = false;
};

// clang-format off
const Law Laws[] = {
    {R"("SingleScale": {"scaleMax": [2, 2], "scaleDuration": 0.3, "isStartMinScale": true})", "ScaleUp", Scale, {{9, 1}, {18, 2}}, true, true},
    {R"("SingleScale": {"scaleMax": [2, 2], "scaleDuration": 0})", "ScaleUp", Scale, {{1, 2}}, true, true},
    {R"("SingleScale": {"scaleMax": [2, 2], "scaleCurve": 1.5})", "ScaleUp", Scale, {{1, 2}}, false, true},
    {R"("SingleScale": {"scaleMax": [2, 2], "scaleCurve": 1.5, "isOvershooting": true})", "ScaleUp", Scale, {{1, 2.5f}}, false, true},
    {R"("SingleScale": {"isPopUpScaler": true, "isDoublePopUpSpeed": true})", "ScaleDown", Scale, {{9, 0}}, true, true},
    {R"("RectTransform": {"size": [100, 50]}, "SingleScale": {"isCanvasScale": true, "scaleDuration": 1})", "ScaleDown", Width, {{15, 75}}, false, true},
    {R"("SingleScaleImage": {"scaleMax": [3, 3], "scaleDuration": 1})", "ScaleUp", Scale, {{30, 2}, {60, 3}}, true},
    {R"("Image": {}, "TransparentScale": {"isPopUpScaler": true, "isStartMinScale": true})", "ScaleUp", Alpha, {{9, 0.45f}, {18, 0.9f}}, true, true},
    {R"("WorldText": {}, "TransparentScale": {"isSingleCurve": false, "scaleDurationDown": 1})", "ScaleDown", Alpha, {{15, 0.75f}, {60, 0}}, true, true},
    {R"("CanvasGroup": {}, "TransparentScale": {"isAutoStart": true, "isLooping": true})", "", Alpha, {{30, 1}, {45, 0.5f}}, false, true},
    {R"("LinearTransform": {"endPoint": "/End"})", "MoveToEndPoint", Y, {{15, 10}, {30, 20}}, true},
    {R"("RectTransform": {}, "LinearTransformCanvas": {"endPointOffset": {"box": [9, 0], "widescreen": [60, 0]}})", "MoveToEndPoint", X, {{9, 30}, {18, 60}}, true},
    {R"("LinearTransformCanvas": {"endPointTransform": "/End", "isLooping": true})", "MoveToEndPoint", X, {{18, 10}, {27, 5}}},
    {R"("LoopingScale": {"isAutoStart": true, "scaleDuration": 1, "loopScaleEnd": [3, 3], "scaleCurve": "pulse"})", "", Scale, {{30, 3}, {60, 1}, {615, 2}}},
    {R"("scale": [2, 2], "LoopingScale": {"useObjectDefaultScale": true, "isScaleEndMultiplier": true, "scaleEndMultiplier": 2})", "ScaleWithLooping", Scale, {{21, 4}, {99, 4}}},
    {R"("position": [1, 0], "LoopingTransition": {"offset": [2, 0], "duration": 1, "transitionCurve": "pulse"})", "Activate", X, {{30, 3}, {120, 1}}},
    {R"("OffsetTransform": {"isAutoStart": true, "offset": [1, 0], "startDelay": 1})", "", X, {{60, 0}, {75, 0.5f}, {90, 1}}, true},
    {R"("OffsetTransform": {"isAutoStart": true, "offset": [1, 0], "isLooping": true})", "", X, {{30, 1}, {90, 3}}},
    {R"("LinearRotation": {"rotation": [0, 0, 30], "speed": 2, "isAutoStart": false})", "Activate", Angle, {{60, 60}}, false, true},
    {R"("ConstantRotate": {"rate": [0, 0, 90]})", "", Angle, {{30, 45}}, false, true},
    {R"("LinearScrolling": {"direction": [-1, 0], "speed": 60, "isLoopingX": true, "loopingEndPointOffset": [-4.5, 0]})", "", X, {{4, -4}, {5, 0}, {6, -1}}},
    {R"("ConstantTranslate": {"translation": [6, 0], "stopAtCertainPosition": true, "stopAtPosition": [3, 0.5]})", "", Y, {{10, 0}, {30, 0.5f}, {60, 0.5f}}},
    {R"("LerpTowardsTransform": {"target": "/End"})", "", X, {{1, 5}, {2, 7.5f}}, false, true},
    {R"("position": [-4, 3], "LookAtOnUpdate": {"lookAtTarget": "/Start"})", "", Angle, {{1, 90}}, false, true},
    {R"("scale": [2, 2], "ScaleOnEnable": {})", "", Scale, {{0, 0.72f}, {20, 2}}},
    {R"("SpriteRenderer": {}, "FadeInOut": {"lifetime": 2, "lifeTimeMin": 1, "destroyAfterFadeOut": false})", "", Alpha, {{31, 0.5f}, {100, 1}, {151, 0.5f}}},
    {R"("RectTransform": {"size": [100, 50]}, "LoopingScaleCanvas": {"useObjectDefaultScale": true, "loopScaleEnd": [200, 50], "scaleDuration": 1, "scaleCurve": "pulse"})", "ScaleWithLooping", Width, {{30, 200}, {60, 100}}},
    {R"("Image": {}, "ColorLerpOnEnable": {"startColor": "#ffffff00", "lerpFactor": 0.5})", "", Alpha, {{0, 0}, {3, 0.875f}, {20, 1}}, false, true},
    {R"("SpriteRenderer": {}, "SpriteColorFadeOnEnable": {"start": "#ffffff00", "lerpFactor": 0.5})", "", Alpha, {{0, 0.5f}, {2, 0.875f}, {5, 1}}, false, true},
    {R"("Quad": {}, "MoveTextureOffsetOnUpdate": {"rate": [-0.5, 0]})", "", Flow, {{30, 0.75f}, {150, 0.75f}}},
};
// clang-format on

}  // namespace

TEST_F(BehaviourTest, EachFollowsItsLawToTheFrame) {
    for (const Law& law : Laws) {
        SCOPED_TRACE(law.fields);
        Object& thing = Make(law.fields);
        thing.Send(law.operation);
        int frames = 0;
        for (const auto& [frame, value] : law.afterFrames) {
            // The keys count from the start, so just the difference is run: for 9 and 18 that is 9
            // frames twice. The exchange stores the new key while handing back the old.
            player.Frames(frame - std::exchange(frames, frame));
            EXPECT_NEAR(law.measure(thing), value, 0.02f) << "after " << frame;
        }
        if (law.endsIdle) {
            EXPECT_FALSE(thing.Get<TimedBehaviour>()->IsOn());
        }
    }
}

TEST_F(BehaviourTest, OnlySomeGoOnInAPause) {
    // Time stops before the objects are loaded, so none of them gets a normal frame first.
    Time::Pause();
    player.Frames();
    for (const Law& law : Laws) {
        Object& thing = Make(law.fields);
        thing.Send(law.operation);
        // Measured after the operation, so that a jump made by the call itself is not taken for
        // movement during the pause.
        const float before = law.measure(thing);
        player.Frames(3);
        EXPECT_EQ(law.measure(thing) != before, law.runsInPause) << law.fields;
    }
}

TEST_F(BehaviourTest, IdleOnesAreOffAfterTheirFirstFrame) {
    for (const char* name : {"SingleScale", "SingleScaleImage", "TransparentScale", "LinearTransform", "LinearLocalTransform",
                             "LinearTransformCanvas", "LoopingScale", "LoopingScaleCanvas", "LoopingTransition",
                             "OffsetTransform", "ColorShowHide", "CurveTimer", "BeatAnimationController",
                             "RotateToStraightAndHold", "PositionByGivenTransform", "InstantiateOnEnable"}) {
        const Object& thing = Make(Join("\"", name, "\": {}"));
        // Given no fields and nothing to do, these are expected to switch themselves off rather
        // than go on updating.
        player.Frames(2);
        EXPECT_FALSE(thing.Components().front()->IsOn()) << name;
    }
}

TEST_F(BehaviourTest, APopUpScalerOpensFromNothingAlsoWhenAskedWhileInactive) {
    auto& scaler = Make<SingleScale>(R"("active": false, "SingleScale": {"isPopUpScaler": true, "isStartMinScale": true})");
    // Asked while inactive, the scaler must remember the request but spend no time on it: 30
    // frames later it is still at 0.
    scaler.ScaleUp();
    player.Frames(30);
    EXPECT_EQ(Scale(scaler.Owner()), 0);

    scaler.Owner().SetActive(true);
    float largest = 0;
    // Opening takes 0.3 seconds, or 18 frames, with the halfway mark at frame 9.
    for (int frame = 1; frame <= 18; ++frame) {
        EXPECT_TRUE(scaler.IsScaling());
        player.Frames();
        EXPECT_EQ(scaler.IsPastHalfPointTime(), frame >= 9);
        largest = std::max(largest, Scale(scaler.Owner()));
    }
    EXPECT_FALSE(scaler.IsScaling());
    // The "back" curve shoots past the goal before it settles at exactly 1.
    EXPECT_GT(largest, 1.05f);
    EXPECT_FLOAT_EQ(Scale(scaler.Owner()), 1);

    // With false the scaler starts again without dropping to its smallest scale: it stays at 1,
    // but its time is back before the halfway mark.
    scaler.ScaleUp(false);
    EXPECT_FLOAT_EQ(Scale(scaler.Owner()), 1);
    EXPECT_FALSE(scaler.IsPastHalfPointTime());
}

TEST_F(BehaviourTest, AMoveThatCutsOneToTheStartShortKeepsItsCurve) {
    auto& mover = Make<LinearTransform>(R"("position": [0, 0, 7],
        "LinearTransform": {"duration": 1, "startPoint": "/Start", "endPoint": "/End", "transitionToStartCurve": 0.5})");
    // The curve is a constant 0.5, so this move sits halfway to the start, at x = -2, when it is
    // cut short.
    mover.MoveToStartPoint();
    player.Frames(10);
    mover.MoveToEndPoint();
    player.Frames(45);
    // Closeness goes by time, not place. The mover stands at the same spot after 45 and after 60
    // frames, but counts as close only at the second check.
    EXPECT_FALSE(mover.IsCloseToEndPoint());
    player.Frames(15);
    EXPECT_TRUE(mover.IsCloseToEndPoint());
    // The interrupting move keeps the constant 0.5 and ends halfway from (-2, 0) to (10, 20),
    // which is (4, 10). The depth of 7 is left alone.
    EXPECT_EQ(mover.Owner().Position(), Vector3(4, 10, 7));

    // No move is cut short this time, so the ordinary curve applies and the end is reached.
    mover.MoveToEndPoint();
    player.Frames(60);
    EXPECT_EQ(mover.Owner().Position(), Vector3(10, 20, 7));
}

TEST_F(BehaviourTest, AFlightWaitsFadesInFollowsItsEndAndFadesOut) {
    // The index 3 lies beyond the single end point, and the flight must still find that one. In
    // frames it waits 60, fades in for 30, flies for 60 and fades out for 30.
    Object& heart = Make(R"("Image": {}, "TransparentScale": {"isStartMinScale": true},
        "LinearTransformCanvas": {"isExactPositions": true, "startPointExact": "/Start", "endPointExact": ["/End"], "duration": 1,
                                  "exactPositionIndex": 3, "durationWait": 1, "imageTransparentScaler": "."})");
    heart.Send("MoveWithExactPosition");
    player.Frames(60);
    EXPECT_EQ(Alpha(heart), 0);
    player.Frames(30);
    EXPECT_EQ(Alpha(heart), 1);
    // Fading in happens on the spot; the flight begins afterwards.
    EXPECT_THAT(heart.Position(), IsAbout(-4, 0));

    // The end moves after loading and has to be followed to its new place.
    player.Find("End").SetPosition({6, 6});
    player.Frames(75);
    EXPECT_THAT(heart.Position(), IsAbout(6, 6));
    // Of the 75 frames 60 are the flight and 15 are half of the fade-out. The 17 below take it
    // past its end, where the object switches itself off.
    EXPECT_NEAR(Alpha(heart), 0.5f, 0.05f);
    player.Frames(17);
    EXPECT_FALSE(heart.IsActive());
}

TEST_F(BehaviourTest, AFollowerShowsItsParentsPhaseAndLeavesTheOtherAxisAlone) {
    Make(
        R"("LoopingTransition": {"isAutoStart": true, "isRandomStartPosition": true, "offset": [1, 0], "transitionCurve": "pulse"},
        "children": [{"name": "Shadow", "LoopingTransition":
            {"parentTransition": "/Thing", "offset": [1, 0], "transitionCurve": "pulse", "isAllDirections": false}}])");
    player.Frames(3);
    // Shifted along y, which the follower must not touch as isAllDirections is false.
    player.Find("Shadow").SetLocalPosition({0, 5});
    player.Frames(40);
    // Both have the offset 1, so equal x means equal phase, whatever random point the parent began
    // at.
    EXPECT_THAT(player.Find("Shadow").LocalPosition(), IsAbout(X(player.Find("Thing")), 5));
}

TEST_F(BehaviourTest, APieceTurnsUprightTheShortWayAndIsHeld) {
    // From 190 the short way leads up through 360, halfway at (190 + 360) / 2 = 275. From 170 it
    // leads down to 0, halfway at 85.
    for (const auto& [from, halfWay] : {std::pair{190.f, 275.f}, {170.f, 85.f}}) {
        auto& holder =
            Make<RotateToStraightAndHold>(R"("RigidBody": {"gravityScale": 0}, "RotateToStraightAndHold": {"duration": 0.2})");
        holder.Owner().SetLocalAngle(from);
        holder.Activate();
        // Five physics steps are half of the 0.2 seconds. The ten below run past the end, and the
        // piece must stay upright.
        player.Steps(5);
        EXPECT_NEAR(Angle(holder.Owner()), halfWay, 0.1f);
        player.Steps(10);
        EXPECT_EQ(Angle(holder.Owner()), 0);
        EXPECT_TRUE(holder.Get<RigidBody>()->freezeRotation);
        // The rotation stays frozen until this call gives it back to physics.
        holder.Deactivate();
        EXPECT_FALSE(holder.Get<RigidBody>()->freezeRotation);
    }
}

TEST_F(BehaviourTest, LivelyThingsUseTheirRoomAndStayInIt) {
    // SineSway swings around the origin, so its start at 50 must not show, while
    // WanderAroundPosition stays within 1 of where it was placed.
    const struct {
        const char* fields;
        float (*measure)(const Object&);
        float lowest, highest;
    } cases[] = {
        {R"("position": [50, 0], "SineSway": {"magnitude": [2, 0], "rate": [3, 0]})", X, -2, 2},
        {R"("position": [50, 0], "WanderAroundPosition": {"wanderMaxDistance": [1, 0, 0], "wanderMaxTime": 2})", X, 49, 51},
        {R"("rotation": 90, "RandomShake": {"animationCurve": "pulse"})", Angle, 80, 100},
        {R"("rotation": 12, "RandomPeriodicSlerp": {"minAngle": 10, "maxAngle": 20})", Angle, 10, 20},
        {R"("SineRotation": {"rotation": [0, 0, 1], "magnitude": [0, 0, 20], "rate": [0, 0, 3]})", Tilt, -20.01f, 20.01f},
        {R"("SpriteRenderer": {}, "RandomPhaser": {})", Shown, 0, 1},
        {R"("RandomPhaser": {"isHorizontalPhase": true, "leftSidePos": "/Start", "rightSidePos": "/End"})", X, -4, 10},
        {R"("SpriteRenderer": {}, "AnimationEyeBlinker": {"spriteClosed": "."})", Shown, 0, 1},
    };
    for (const auto& [fields, measure, lowest, highest] : cases) {
        const Object& thing = Make(fields);
        // 400 samples five frames apart cover 2000 frames, enough for slow or rare changes to turn
        // up.
        std::vector<float> seen;
        while (seen.size() < 400) player.Frames(5), seen.push_back(measure(thing));
        const auto [least, most] = std::ranges::minmax(seen);
        EXPECT_GE(least, lowest) << fields;
        EXPECT_LE(most, highest) << fields;
        // Guards against a behaviour that stays in range by standing still. For those that are
        // just shown or hidden it means that both were seen.
        EXPECT_GT(most - least, (highest - lowest) / 4) << fields;
    }
}

TEST_F(BehaviourTest, AMoveInsideAParentEndsOnItsPoint) {
    auto& move = Make<LinearLocalTransform>(R"("position": [1, 1, 5], "LinearLocalTransform": {})");
    // Keeping the local values puts the start at (1, 1) inside the parent; keeping the world place
    // would change the path.
    move.Owner().SetParent(&player.Find("End"), EKeep::LocalValues);
    move.Activate({3, -1}, 0.5f);
    player.Frames(15);
    // Halfway from (1, 1) to (3, -1) is (2, 0), which the parent at (10, 20) turns into (12, 20).
    // The depth drops from 5 to 0.
    EXPECT_EQ(move.Owner().Position(), Vector3(12, 20, 0));
    player.Frames(15);
    EXPECT_FALSE(move.IsOn());
    EXPECT_THAT(move.Owner().Position(), IsAbout(13, 19));
}

TEST_F(BehaviourTest, AHandBlendsFromItsParentToAFixedHeight) {
    auto& hand = Make<CurveTransformByOffset>(R"("CurveTransformByOffset": {"offsetY": 2, "enablePosY": true})");
    hand.Owner().SetParent(&player.Find("End"));
    hand.Activate();
    // The parent moves after the activation, which separates the height noted then from the one
    // followed now.
    player.Find("End").SetPosition({7, 10});
    // At 1 the hand keeps the parent's height from the activation plus the offset, 20 + 2 = 22. At
    // 0 it is at the parent's present 10, and at 0.5 halfway between, at 16. The x follows the
    // parent throughout.
    for (const auto& [delta, height] : {std::pair{1.f, 22}, {0.5f, 16}, {0, 10}}) {
        hand.SetDelta(delta);
        EXPECT_THAT(hand.Owner().Position(), IsAbout(7, height)) << delta;
    }
}
