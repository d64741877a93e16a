/*
 * Drives a small doll, a Body with a Lid, through the clips of an animation file and checks pose,
 * state and events frame by frame. Parameters set with SetBool choose the clip, the animator moves
 * the parts, and DollWatcher notes each event and then runs a reaction that the test may replace.
 * The frame counts rest on 60 game frames a second, so the 0.1 s cross-fade takes six.
 */
#include "engine/drawing/animation/animator.h"

#include "engine/drawing/sprite_renderer.h"
#include "tests/driver/engine_test.h"

enum class EDollEvent { Invalid, Turned, Landed, Stepped };
// Gives the enumerators their names as text, by which the clips' events refer to them.
ENUM(EDollEvent, Invalid, Turned, Landed, Stepped)

struct DollWatcher : Component {
    std::vector<EDollEvent> events;
    std::function<void(EDollEvent)> reaction = [](EDollEvent) {};

    void AlertObservers(EDollEvent event) {
        // Noted before the reaction runs, so the event stays on record even if the reaction throws
        // or destroys the doll.
        events.push_back(event);
        reaction(event);
    }
};
COMPONENT(DollWatcher, Component, AlertObservers)

namespace {
using enum EDollEvent;
using testing::ElementsAre;

class AnimatorTest : public EngineTest {
protected:
    void SetUp() override {
        // Keyed values build on the template's pose: y adds to the part's own y and scale
        // multiplies its own scale. "strike" takes its parts and length from "walk" and replaces
        // the fields it names, so its empty list removes the "Stepped" event.
        player.WriteContent("animations/doll.json", R"({ "fade": 0.1, "clips": {
            "idle": { "length": 2, "loop": true, "parts": { "Body/Lid": { "x": [[0, 0], [2, 2, "linear"]] } } },
            "flip": { "when": "Flip", "next": "idle", "events": [[0.5, "Turned"], [1, "Landed"]], "fade": 0, "parts": {
                "Body": { "angle": [[0, 0], [1, 360, "linear"]] },
                "Body/Lid": { "sprite": [[0.5, "puzzle/fx_glow"]], "alpha": [[0, 1], [1, 0, "linear"]] } } },
            "walk": { "when": ["Walk", "Stroll"], "length": 0.5, "loop": true, "events": [[0, "Stepped"]],
                "parts": { "Body": { "y": 1, "scale": 0.5 } } },
            "strike": { "like": "walk", "when": "Strike", "loop": false, "finish": true, "events": [] } } })");
        player.WriteContent("animations/blinker.json", R"({ "like": "doll", "blink": { "clip": "blink", "every": 0.2 }, "clips": {
            "blink": { "length": 0.1, "parts": { "Body/Lid": { "sprite": [[0, "puzzle/fx_ring"]] } } } } })");
        Load("doll");
    }

    void Load(std::string_view animation) {
        // The old doll has to go first, or the lookups by name below could find its parts instead
        // of the new ones.
        if (animator) animator->Owner().Destroy();
        player.LoadObjects(Join(R"([{ "name": "Doll", "DollWatcher": {}, "Animator": { "animation": ")", animation, R"(" },
            "children": [{ "name": "Body", "position": [3, 2], "scale": [2, 2],
                "children": [{ "name": "Lid", "SpriteRenderer": { "color": "#ff0000" } }] }] }])"),
                           animation);
        animator = &player.Find<Animator>("Doll");
        watcher = animator->Get<DollWatcher>();
        body = &player.Find("Body");
        lid = &player.Find<SpriteRenderer>("Lid");
    }

    // Turns null when the doll is destroyed, which the tests rely on. The plain pointers below do
    // not, so they must not be used after that until Load has set them again.
    Ref<Animator> animator;
    DollWatcher* watcher;
    Object* body;
    SpriteRenderer* lid;
};
}  // namespace

TEST_F(AnimatorTest, AClipKeysItsPartsRaisesItsEventsAndGivesAllBack) {
    animator->SetBool("Flip", true);
    // The first event lies at 0.5 s, which is frame 30, so after 29 frames nothing may have
    // happened yet.
    player.Frames(29);
    EXPECT_TRUE(watcher->events.empty());
    EXPECT_FALSE(lid->sprite);
    player.Frames();
    EXPECT_THAT(watcher->events, ElementsAre(Turned));
    EXPECT_NEAR(body->LocalAngle(), 180, 0.1);
    EXPECT_EQ(lid->sprite->name, "puzzle/fx_glow");
    EXPECT_NEAR(lid->color.a, 0.5, 1e-3);
    // The clip keys alpha alone, so the red of the template must remain.
    EXPECT_EQ(lid->color.g, 0);

    // Frame 62 is two frames into the fade to idle. Blending the angle as a number from 360 to 0
    // would show 240 degrees here.
    player.Frames(32);
    EXPECT_THAT(watcher->events, ElementsAre(Turned, Landed));
    EXPECT_EQ(animator->State(), "idle");
    EXPECT_NEAR(body->LocalRotation().DegreesTo({}), 0, 6) << "the cross-fade must not unwind the flip";
    player.Wait(0.2f);
    EXPECT_FALSE(lid->sprite);
    EXPECT_EQ(lid->color.a, 1);
}

TEST_F(AnimatorTest, CrossFadesFromThePoseOfTheTemplate) {
    player.Frames();
    animator->SetBool("Stroll", true);
    player.Frames(3);
    // Three of the six fade frames are done, so y is halfway from the template's 2 to the clip's 2
    // + 1.
    EXPECT_NEAR(body->LocalPosition().y, 2.5, 1e-3);
    body->SetLocalPosition({7, 0});  // x is keyed by no clip
    player.Frames(3);
    EXPECT_NEAR(Distance(body->LocalPosition(), {7, 3}), 0, 1e-3);
    EXPECT_NEAR(body->LocalScale().x, 1, 1e-3);
}

TEST_F(AnimatorTest, ParametersPersistAndTheSameValueRestartsNothing) {
    animator->SetBool("Walk", true);
    player.Frames(15);
    // Off and on again between two frames must not restart the clip; if it did, the share below
    // would come out lower.
    animator->SetBool("Walk", false);
    animator->SetBool("Walk", true);
    animator->Owner().SetActive(false);
    player.Frames(5);
    animator->Owner().SetActive(true);
    Time::Pause();
    player.Frames(5);
    Time::Resume();
    animator->speed = 3;
    player.Frames(2);
    // The 15 frames before, plus 2 at triple speed, make 21 of the clip's 30. The frames spent
    // inactive or paused do not count.
    EXPECT_NEAR(animator->StateShare(), 0.7, 1e-3);
    player.Frames(23);
    // 23 more frames at triple speed reach frame 90, so the event at the clip's start has come at
    // 0, 30, 60 and 90.
    EXPECT_THAT(watcher->events, ElementsAre(Stepped, Stepped, Stepped, Stepped));
}

TEST_F(AnimatorTest, DancersStayOnTheBeatThoughTheirClipEndsBetweenTwoFrames) {
    animator->SetBool("Walk", true);
    animator->speed = 0.7f;
    // 615 frames at speed 0.7 are 430.5 clip frames, or 14.35 rounds of 30. Losing the remainder
    // at each round's end would add up to a visible drift.
    player.Frames(615);  // 14.35 rounds
    EXPECT_NEAR(animator->StateShare(), 0.35, 1e-3);
}

TEST_F(AnimatorTest, AFlipThatItsOwnEventEndsCanBeAskedForInTheVeryNextFrame) {
    // Landed switches the parameter off from within the event, at the very end of the clip. The
    // second pass asks again at once and must get a whole new flip.
    watcher->reaction = [this](EDollEvent event) { animator->SetBool("Flip", event != Landed); };
    for (int flip = 0; flip < 2; ++flip) {
        animator->SetBool("Flip", true);
        ASSERT_TRUE(player.WaitUntil([this] { return !animator->GetBool("Flip"); }, 1.1f));
    }
}

TEST_F(AnimatorTest, AClipThatMustFinishOutlastsItsParameter) {
    animator->SetBool("Strike", true);
    player.Frames(2);
    animator->SetBool("Strike", false);
    // About 0.43 s in, the clip of 0.5 s still runs although its parameter is off; 0.1 s later it
    // is over.
    player.Wait(0.4f);
    EXPECT_EQ(animator->State(), "strike");
    player.Wait(0.1f);
    EXPECT_EQ(animator->State(), "idle");
}

TEST_F(AnimatorTest, AStateStartsAtAShareAndUnknownNamesAreIgnored) {
    // A quarter of idle's 2 s is 0.5 s, where the linear key puts x at 0.5. Speed 0 holds it there
    // for the frame that applies the pose.
    animator->Play(animator->State(), 0.25f);
    animator->speed = 0;
    animator->SetBool("Fly", true);
    animator->Play("fly");
    player.Frames();
    EXPECT_NEAR(lid->Owner().LocalPosition().x, 0.5, 1e-3);
    EXPECT_EQ(animator->ClipLength("flip"), 1);
    EXPECT_TRUE(player.HasLogged("no parameter \"Fly\""));
}

TEST_F(AnimatorTest, BlinksOverAnyClipButNotOverLidsThatTheClipHasChanged) {
    Load("blinker");
    const auto isBlinking = [this] { return lid->sprite && lid->sprite->name == "puzzle/fx_ring"; };
    animator->SetBool("Walk", true);
    EXPECT_TRUE(player.WaitUntil(isBlinking, 0.3f));
    EXPECT_TRUE(player.WaitUntil([this] { return !lid->sprite; }, 0.15f));
    // Begins where flip sets the lid's own sprite. The 0.45 s stay inside the clip's second half
    // and span two blink intervals, so a blink would have had its chance.
    animator->Play("flip", 0.5f);
    EXPECT_FALSE(player.WaitUntil(isBlinking, 0.45f));
}

TEST_F(AnimatorTest, AnEventMayDestroyTheCharacter) {
    // The doll goes away while its own animator is still raising the event.
    watcher->reaction = [this](EDollEvent) { animator->Owner().Destroy(); };
    animator->SetBool("Flip", true);
    player.Wait(2);
    EXPECT_FALSE(animator);
}

TEST_F(AnimatorTest, AListenerThatThrowsDoesNotStopTheCharacter) {
    watcher->reaction = [](EDollEvent) { throw std::runtime_error("clumsy"); };
    animator->SetBool("Flip", true);
    player.Wait(1.5f);
    EXPECT_EQ(animator->State(), "idle");
    // Both events of the flip throw, yet one fault is expected, and the clip still runs on to
    // idle.
    EXPECT_THAT(player.TakeFaults(), ElementsAre(testing::EndsWith("DollWatcher failed: clumsy")));
}

TEST_F(AnimatorTest, AMissingPartOrClipIsAFaultThatNamesIt) {
    player.WriteContent("animations/bad.json", R"({ "clips": { "idle": { "next": "nap", "parts": { "Tail": { "x": 1 } } } } })");
    Load("bad");
    EXPECT_THAT(player.TakeFaults(), ElementsAre(testing::HasSubstr("nap"), testing::HasSubstr("Tail")));
}
