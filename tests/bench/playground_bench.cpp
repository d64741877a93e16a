/*
 * Measures frames of the playground scene in rounds of 360, each begun with a melody. One
 * benchmark compares the scene with and without 20,000 components that are switched off, the other
 * holds it against real time.
 */
#include "tests/bench/bench.h"
#include "tests/driver/player.h"
#include "tests/playground/hopping_bird.h"

namespace {
constexpr int FramesInARound = 360;  // about one melody

// Switched off, as most components are most of the time.
class Sleeper : public Component {
public:
    // It is off before its first update. The overrides give the engine three hooks to pass over,
    // and one that did run would switch it off again.
    Sleeper() { SetOn(false); }

protected:
    void OnStep() override { SetOn(false); }
    void OnFrame() override { SetOn(false); }
    void OnLateFrame() override { SetOn(false); }
};

void PlayARound(Player& player, HoppingBird& bird) {
    bird.PlayMelody();
    player.Frames(FramesInARound);
}

HoppingBird& Open(Player& player, int sleepers) {
    player.StartEngine();
    player.LoadScene("Playground");
    for (int index = 0; index < sleepers; ++index) Object::Create("Sleeper").AddComponent<Sleeper>();
    player.Frames(10);
    return player.Find<HoppingBird>("Bird");
}
}  // namespace
COMPONENT(Sleeper, Component)

BENCH(idle20000, 1.10) {
    Player player;
    HoppingBird* bird = nullptr;
    // The pointer is read when a round is played, so a scene has to be opened first. Each opening
    // looks the bird up anew.
    const auto play = [&] { PlayARound(player, *bird); };
    const auto openWith = [&](int sleepers) {
        bird = &Open(player, sleepers);
        play();  // making thousands of objects has emptied the processor's caches
    };
    const auto [with, without] = Compare({play, [&] { openWith(20'000); }}, {play, [&] { openWith(0); }});
    return {with / FramesInARound, without / FramesInARound};
}

BENCH(playgroundAgainstRealTime, 0.01) {
    Player player;
    HoppingBird& bird = Open(player, 0);
    return {SecondsPerCall([&] { PlayARound(player, bird); }) / FramesInARound, Time::FrameSeconds};
}
