#include "engine/drawing/batch.h"
#include "engine/drawing/drawing.h"
#include "game/ui/common_assets_manager.h"
#include "tests/bench/bench.h"
#include "tests/driver/player.h"

// Frames of the hub with all shared canvases loaded and hidden, against the same hub once they are destroyed. A frame is
// all that the game does up to the finished triangles: painting them is the same work for both, and would hide the rest.
// One run of the game can't get its canvases back, so the two take turns run by run.
BENCH(hubHiddenCanvases, 1.10) {
    constexpr int Runs = 5, FramesForACall = 6;  // six frames hold five physics steps
    std::vector<Comparison> runs;
    for (int run = 0; run < Runs; ++run) {
        Player player;
        player.GoToHub();
        player.Wait(2);
        Batch batch;
        const auto secondsPerFrame = [&] {
            const auto frames = [&] {
                for (int frame = 0; frame < FramesForACall; ++frame) {
                    player.Frames();
                    Drawing::Build(batch);
                }
            };
            return SecondsPerCall(frames) / FramesForACall;
        };
        const double withCanvases = secondsPerFrame();
        CommonAssetsManager::Instance()->Owner().DestroyChildren();
        runs.push_back({withCanvases, secondsPerFrame()});
    }
    return MiddleOf(std::move(runs));
}
