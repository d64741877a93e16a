#include "engine/drawing/batch.h"
#include "engine/drawing/drawing.h"
#include "tests/bench/bench.h"
#include "tests/driver/band.h"
#include "tests/driver/concert_ways.h"

// On the widest screen: eight musicians with a note on every step, and a finger that runs over the open piano.
BENCH(concertFrame, 0.05) {
    constexpr int FramesForACall = 30;  // they hold four steps of the song
    Player player;
    player.SetScreen(2400, 1080);
    OpenConcert(player, Band::BusySong(4, 120));
    OpenKeyboard(player);
    player.Press({1200, 60});
    Batch batch;
    float angle = 0;
    const auto play = [&] {
        for (int frame = 0; frame < FramesForACall; ++frame) {
            angle += 0.03f;
            player.Move({1200 + std::sin(angle) * 1000, 60});
            Drawing::Build(batch);
        }
    };
    return {SecondsPerCall(play), FramesForACall / 60.0};
}
