/*
 * Drives musicians, particles, collision effects and spawners frame by frame and compares what
 * they show or create with exact counts. BeatTest adds an animator whose clips have distinct first
 * letters, so that a run of moves can be checked as a short string. The other tests build their
 * object with Make, let a known time pass and look at the children, positions or effects that
 * result. Timings rest on 60 frames a second.
 */
#include "engine/drawing/animation/animator.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/sound/audio.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/puzzle/screen/instantiate_on_victory.h"
#include "game/ui/behaviours/beat_animation.h"
#include "game/ui/behaviours/particles.h"
#include "game/ui/behaviours/spawners.h"
#include "tests/ui/behaviours/behaviour_test.h"

namespace {

// Effects that are switched off are left out, so the list holds just those on show.
std::vector<float> ScalesOfShownEffects() {
    std::vector<float> scales;
    for (const Object* effect : CachePuzzleEffects::Instance()->Owner().Children()) {
        if (effect->IsActive()) scales.push_back(effect->LocalScale().x);
    }
    return scales;
}

class BeatTest : public BehaviourTest {
protected:
    void SetUp() override {
        BehaviourTest::SetUp();
        // The animation has to be written before Make loads the object that names it.
        player.WriteContent("animations/drummer.json", R"({"clips": {"rest": {"when": "isRest"}, "1": {"when": "isPlay_1"},
            "2": {"when": "isPlay_2"}, "a": {"when": "Low"}, "b": {"when": "High"}}})");
        beat = &Make<BeatAnimationController>(R"("Animator": {"animation": "drummer"}, "BeatAnimationController":
            {"parentEffectDrumKick": ".", "isSupportAnimationInterval": true, "animationParamInterval": ["Low", "High"]})");
        player.Frames();
    }

    // The clips that begin in that time, a letter each.
    std::string Watch(int frames) {
        const Animator& animator = *beat->Get<Animator>();
        std::string moves;
        for (AnimationId state = animator.State(); frames-- > 0; state = animator.State()) {
            player.Frames();
            if (animator.State() != state) moves += animator.State().name.front();
        }
        return moves;
    }

    void Schedule(int column, int row = 5, int amount = 1) {
        // Columns sound a tenth of a second apart, which is 6 frames: column 5 is due at frame 30.
        // The 2 is the speed that the animator is expected to take on.
        beat->SchedulePlay(column, row, Audio::Time() + column * 0.1, 2, amount);
    }

    BeatAnimationController* beat = nullptr;
};

}  // namespace

TEST_F(BeatTest, AMusicianMovesOnceAColumnWhenItSounds) {
    // This note comes before SetPlay and must be dropped; otherwise a move would show at frame 6.
    Schedule(1);
    beat->SetPlay();
    // Three rows of one column still make a single move.
    for (const int row : {3, 5, 7}) Schedule(5, row, 3);
    EXPECT_EQ(Watch(29), "");
    EXPECT_EQ(Watch(1), "1");
    EXPECT_EQ(beat->Get<Animator>()->speed, 2);
    EXPECT_EQ(Watch(30), "");

    // Eleven columns are scheduled but ten moves are expected. They go on from the "1" above, so
    // the first is a "2".
    for (int column = 1; column <= 11; ++column) Schedule(column);
    EXPECT_EQ(Watch(90), "2121212121");
    // Two notes at once pick the interval clips, which take turns in the same way.
    for (int column = 1; column <= 3; ++column) Schedule(column, 5, 2);
    EXPECT_EQ(Watch(30), "aba");

    // Going to rest discards the pending note, so "r" is the only change, and the speed returns to
    // 1.
    Schedule(1);
    beat->SetRest();
    EXPECT_EQ(Watch(30), "r");
    EXPECT_EQ(beat->Get<Animator>()->speed, 1);
}

TEST_F(BeatTest, AKickShowsItsEffectBesideOneMove) {
    beat->SetInstrument("Drum_Pop");
    beat->SetPlay();
    // Three low rows in one column make one move and one kick effect. The speed becomes 3 here,
    // although 2 was passed.
    for (const int row : {0, 1, 2}) Schedule(1, row);
    EXPECT_EQ(Watch(15), "1");
    EXPECT_EQ(CachePuzzleEffects::Instance()->ShownCount(EffectType::InstrumentDrumPopKick), 1);
    EXPECT_EQ(beat->Get<Animator>()->speed, 3);
}

TEST_F(BehaviourTest, WhoHasTwoFreeHandsStrikesWithBothForTwoNotes) {
    for (const char* name : {"misc_marimba", "piano_upright", "synth_lead_1", "synth_bass_1", "drum_djembe", "drum_machine_1",
                             "drum_pop", "drum_timpani"}) {
        auto& beat = Make<BeatAnimationController>(Join(R"("template": "musicians/)", name, "\""));
        player.Frames();
        const Object &left = *beat.Owner().Child("Arms/Left Arm"), &right = *beat.Owner().Child("Arms/Right Arm");
        const float restLeft = left.LocalAngle(), restRight = right.LocalAngle();
        beat.SetPlay();
        for (const int column : {0, 1}) {
            // The time 0 stands for a note that is already due, so the arms are in mid-stroke
            // after four frames.
            beat.SchedulePlay(column, 3, 0, 2, 2);
            player.Frames(4);
            const float leftTurn = std::remainder(left.LocalAngle() - restLeft, 360.f);
            const float rightTurn = std::remainder(right.LocalAngle() - restRight, 360.f);
            // Opposite signs make the product negative, and the limit asks for a real swing: 8 and
            // -8 degrees give -64 and pass, 7 and -7 give -49 and fail.
            EXPECT_LT(leftTurn * rightTurn, -60) << name << ": for one note both arms swing to the same side";
            // Lets the arms return, so that the next column is again measured from rest.
            player.Frames(30);
        }
    }
}

TEST_F(BehaviourTest, AGroupIsRescaledFromItsOwnValuesAndDecaysFromItsLastPlay) {
    auto& group =
        Make<ParticleGroup>(R"("ParticleGroup": {"particles": ["/Thing/Sparks"], "particleCameraSize": ["/Thing/Sparks"]},
        "children": [{"name": "Sparks", "ParticleSystem": {"duration": 2, "size": [1, 3], "speed": 5}, "ParticleDecay": {},
                      "ParticleCameraSize": {"isCameraSizeDefault": true, "particleSize": true}}])");
    group.RefreshCameraSize(36);
    // The second size must start from the original values. It doubles [1, 3] to [2, 6], whatever
    // the first call made of them, while the speed stays at 5 because just particleSize is set.
    group.RefreshCameraSize(24);
    EXPECT_EQ(group.particles[0]->size, RandomRange<float>(2, 6));
    EXPECT_EQ(group.particles[0]->speed, RandomRange<float>(5));

    player.Frames(60);
    // The duration of 2 is 120 frames from this call. Counted from loading, the group would go off
    // 60 frames after it, well before the check at 119.
    group.Play({1, 2});
    player.Frames(119);
    EXPECT_TRUE(group.Owner().IsActive());
    player.Frames(2);
    EXPECT_FALSE(group.Owner().IsActive());
}

TEST_F(BehaviourTest, AHitShowsDustByItsSpeedAndDestroysOnlyWhatIsTagged) {
    // Speed sets the size of the dust, the layer decides whether there is dust, and the tag
    // decides whether the ball is destroyed. The first and last cases share the speed 3 but differ
    // in layer.
    const struct {
        const char *layer, *tag;
        int speed;
        std::vector<float> scales;
        bool survives;
    } cases[] = {{"Note", "", 3, {0.3f}, true}, {"Note", "Seed", 20, {0.577f}, false}, {"Player", "Bird", 3, {}, true}};
    for (const auto& [layer, tag, speed, scales, survives] : cases) {
        // Effects live outside the loaded scene, so those of the case before would be counted
        // again.
        CachePuzzleEffects::Instance()->Clear();
        Make(Join(
            R"("layer": "Collider", "BoxCollider": {}, "CollisionEffect": {}, "DestroyObjectOnCollisionEnter": {"tags": "Nut Seed"},
            "children": [{"name": "Ball", "position": [0, 2], "layer": ")",
            layer, R"(", "tag": ")", tag, R"(", "CircleCollider": {}, "RigidBody": {"gravityScale": 0, "velocity": [0, )", -speed,
            "]}}]"));
        // Faster balls get less time: at speed 3 the wait is 0.43 and the ball could cover 1.3
        // units, at speed 20 it is 0.15 and 3 units.
        player.Wait(0.1f + 1.0f / speed);
        EXPECT_THAT(ScalesOfShownEffects(), testing::Pointwise(testing::FloatNear(0.01f), scales)) << layer << speed;
        EXPECT_EQ(Object::Find("Ball") != nullptr, survives) << tag;
    }
}

TEST_F(BehaviourTest, SpawnersKeepTheirNumbers) {
    player.WriteContent("templates/leaf.json", R"({"name": "Leaf"})");
    Object& tree = Make(
        R"("InstantiateAtRandomIntervals": {"objectTemplate": "leaf", "minInterval": 1, "maxInterval": 1, "maxObjects": 2})");
    // One leaf a second would make five by now, but the limit holds it at two. Once the children
    // are gone, spawning has to resume.
    player.Wait(5.5f);
    EXPECT_EQ(tree.Children().size(), 2u);
    tree.DestroyChildren();
    player.Wait(1);
    EXPECT_EQ(tree.Children().size(), 1u);

    Object& heap = Make(R"("position": [1, 0], "LimitNumberOfChildren": {}, "InstantiateOnEnable":
        {"objectTemplateList": ["leaf"], "numberOfObjectsMin": 13, "numberOfObjectsMax": 14, "offset": [0, 2]})");
    heap.Get<InstantiateOnEnable>()->SetOn(true);
    // Of the range 13 to 14 the upper end is excluded, so the count is exact.
    ASSERT_EQ(heap.Children().size(), 13u);
    EXPECT_THAT(heap.Children()[0]->Position(), IsAbout(1, 2));
    // These are Refs because the leaves may be destroyed; a Ref then turns false where a plain
    // pointer would dangle.
    const Ref<Object> third = heap.Children()[2], fourth = heap.Children()[3];
    player.Wait(1.5f);
    // Ten of the 13 leaves stay. The one at index 3 must be gone by now while the one at index 2
    // still stands, so the surplus does not simply go from the front.
    EXPECT_TRUE(third && !fourth);
    player.Wait(5);
    EXPECT_EQ(heap.Children().size(), 10u);
}

TEST_F(BehaviourTest, ARewardComesAfterItsDelayUnlessTheBirdHasLeft) {
    player.WriteContent("templates/reward.json", R"({"name": "Reward"})");
    auto& victory = Make<InstantiateOnVictory>(
        R"("AudioSource": {}, "InstantiateOnVictory": {"objectTemplate": "reward", "position": [1, 1], "delay": 1},
        "children": [{"name": "Camera", "position": [5, 0, -10], "Camera": {}, "PuzzleCameraSwipe": {}, "PuzzleCameraZoom": {},
                      "PuzzleCameraHandler": {}}])");
    victory.Activate();
    player.Wait(0.5f);
    // Leaving after half of the delay has to cancel the reward, not just postpone it.
    victory.Deactivate();
    player.Wait(2);
    EXPECT_FALSE(Object::Find("Reward"));

    victory.Activate();
    player.Wait(1.1f);
    // The place is relative to the camera: (5, 0) and (1, 1) make (6, 1). The camera's depth of
    // -10 is not taken over.
    EXPECT_EQ(player.Find("Reward").Position(), Vector3(6, 1, 0));
    victory.Deactivate();
    EXPECT_FALSE(Object::Find("Reward"));
}

TEST_F(BehaviourTest, ATapLeavesAnEffectThatSwitchesItselfOffAndCanBePlayedAgain) {
    player.WriteContent("templates/puff.json", R"({"name": "Puff", "ParticleSystem": {"bursts": [[0, 3]], "life": 0.5},
        "ParticleDisableAfterPlay": {}, "ParticlePlay": {"myParticle": "."}})");
    Object& thing = Make(R"("position": [2, 3], "ParticleOnClick": {"particlePrefab": "puff"})");
    thing.Send("OnColliderTouchUp", &thing);
    Object& puff = player.Find("Puff");
    EXPECT_THAT(puff.Position(), IsAbout(2, 3));
    // The second round shows that the effect can be used again after it has switched itself off.
    for (int round = 0; round < 2; ++round) {
        player.Frames(5);
        EXPECT_EQ(puff.Get<ParticleSystem>()->Count(), 3);
        EXPECT_TRUE(player.WaitUntil([&] { return !puff.IsActive(); }, 8));
        puff.SetActive(true);
        puff.Send("PlayParticle");
    }
}

TEST_F(BehaviourTest, ABodyTurnsRoundAndBackWithItsTilt) {
    auto& body = Make<BodyAnimationController>(R"("rotation": 30, "BodyAnimationController": {})");
    body.FaceLeft();
    // A repeated call must not turn the body back.
    body.FaceLeft();
    // At 30 degrees the point (2, 0) lies at (1.732, 1). Facing left mirrors just x, so the tilt
    // is mirrored with the body; flipping the object alone would give (-1.732, -1).
    EXPECT_THAT(body.Owner().ToWorld({2, 0}), IsAbout(-1.732f, 1));
    body.FaceRight();
    EXPECT_THAT(body.Owner().ToWorld({2, 0}), IsAbout(1.732f, 1));
}
