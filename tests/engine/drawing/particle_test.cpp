/*
 * Checks the life of particle effects: when they count as playing, how many particles they hold,
 * where these fly and how they end. Load creates an effect that does not start by itself, so each
 * test's own Play or Restart sets time zero. Positions are judged by the middle of the effect's
 * bounds.
 */
#include "engine/drawing/drawing.h"
#include "engine/drawing/particles/particle_system.h"
#include "tests/driver/engine_test.h"

namespace {
class ParticleTest : public EngineTest {
protected:
    ParticleSystem& Load(std::string_view fields, std::string_view children = "") {
        player.LoadObjects(Join(R"([{ "name": "Effect", "ParticleSystem": { "playsWhenEnabled": false, )", fields,
                                R"( }, "children": [)", children, "] }]"));
        return player.Find<ParticleSystem>("Effect");
    }
};
}  // namespace

TEST_F(ParticleTest, PlaysFromTheCallUntilTheLastParticleOfItsChildrenIsGone) {
    ParticleSystem& effect = Load(R"("duration": 0.5, "bursts": [[0, 3], [0.5, 2]], "life": 1)",
                                  R"({ "ParticleSystem": { "playsWhenEnabled": false, "bursts": [[0, 1]], "life": 2 } })");
    EXPECT_TRUE(effect.IsStopped());
    effect.Play();
    EXPECT_TRUE(effect.IsPlaying());
    player.Wait(0.6f);
    // Both bursts count, the second although it falls on the very end of the duration: 3 + 2 = 5.
    EXPECT_EQ(effect.Count(), 5);

    Time::Pause();
    player.Wait(5);
    Time::Resume();
    // The pause adds nothing, so this is 1.9 s in. The effect's own particles ended by 1.5 s, but
    // the child's lives until 2 and keeps the whole effect playing.
    player.Wait(1.3f);
    EXPECT_EQ(effect.Count(), 0);
    EXPECT_TRUE(effect.IsPlaying());
    player.Wait(0.2f);
    EXPECT_TRUE(effect.IsStopped());
}

TEST_F(ParticleTest, StopLetsTheLivingEndAndEveryOtherWayOutClears) {
    ParticleSystem& effect = Load(R"("isLooping": true, "duration": 0.25, "rate": 30, "life": 1)");
    effect.Play();
    player.Wait(3);
    // 30 a second living 1 s each level off at 30; half a second after Stop the older half is
    // gone.
    EXPECT_NEAR(effect.Count(), 30, 1);
    effect.Stop();
    player.Wait(0.5f);
    EXPECT_NEAR(effect.Count(), 15, 1);

    effect.Restart();
    player.Frames();
    // Restart cleared the 15 or so that were left, so the count begins again at one.
    EXPECT_EQ(effect.Count(), 1);
    effect.Owner().SetActive(false);
    EXPECT_TRUE(effect.IsStopped());

    effect.Play();  // as a pool may, before it shows the effect
    player.Frames();
    effect.Owner().SetActive(true);
    player.Frames();
    // Showing the object must neither clear nor double what Play began while it was hidden.
    EXPECT_EQ(effect.Count(), 1);
    effect.StopAndClear();
    EXPECT_TRUE(effect.IsStopped());
}

TEST_F(ParticleTest, FliesInTheUnitsOfItsObjectAndFollowsItOnlyWhenLocal) {
    ParticleSystem& effect = Load(R"("bursts": [[0, 1]], "life": 5, "direction": 0, "spread": 0, "speed": 1, "gravity": 2)");
    effect.Owner().SetLocalScale({2, 2});
    for (const bool isLocal : {false, true}) {
        effect.isLocal = isLocal;
        effect.Owner().SetPosition({});
        effect.Restart();
        player.Frames();
        effect.Owner().SetPosition({10, 0});
        player.Wait(1);
        // Scale 2 doubles both values: speed 1 carries it 2 units in a second, and gravity 4 drops
        // it by 4 / 2 = 2. The object moves to x = 10 after the birth, which adds 10 to the
        // particle when it is local and nothing otherwise.
        EXPECT_NEAR(Distance(effect.Bounds().Center(), {isLocal ? 12.f : 2.f, -2}), 0, 0.05);
    }
}

TEST_F(ParticleTest, EndsAtItsGoalHoweverItBegan) {
    ParticleSystem& effect = Load(R"("bursts": [[0, 20]], "life": 1, "speed": [7, 10])");
    Object& goal = Object::Create("Goal");
    effect.goal = &goal;
    for (const Vector2 place : {Vector2{3, 8}, {-40, 0}}) {
        goal.SetPosition(place);
        effect.Restart();
        // Looks just before the life of 1 s is over, when the particles are still there and must
        // have gathered at the goal despite their different speeds.
        player.Wait(0.98f);
        ASSERT_EQ(effect.Count(), 20);
        EXPECT_LT(Distance(effect.Bounds().Center(), place), 0.7f);
        EXPECT_LT(effect.Bounds().Width(), 2);
    }
}

TEST_F(ParticleTest, TheShippedEffectsAreSeenAndEnd) {
    player.LoadObjects(R"([{ "name": "Camera", "Camera": { "background": "#2f8fa3" } }])");
    // Staggered starts show several ages in one picture: the sparkles are 0.65, 0.4 and 0.15 s old
    // when it is taken.
    for (const float x : {-8, -5, -2}) {
        Instantiate("effects/sparkle", {.position = Vector3(x, 3)});
        if (x != -5) Instantiate("effects/confetti", {.position = Vector3(-x - 3, -4)});
        player.Wait(x == -2 ? 0.15f : 0.25f);
    }
    player.Picture("effects");
    EXPECT_GT(Drawing::Capture().At(760, 840).r, 0.7) << "the newest sparkle glows";

    player.Wait(3.2f);
    // An effect that loops, or lives longer than this wait, would fail here.
    for (const ParticleSystem* system : Object::FindAll<ParticleSystem>()) EXPECT_TRUE(system->IsStopped());
}
