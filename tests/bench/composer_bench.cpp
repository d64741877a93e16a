#include "engine/drawing/batch.h"
#include "engine/drawing/drawing.h"
#include "engine/sound/sound_log.h"
#include "tests/bench/bench.h"
#include "tests/bench/frame_cost.h"
#include "tests/driver/band.h"
#include "tests/driver/composer_hands.h"

namespace {
constexpr double FrameSeconds = 1.0 / 60;

void StoreBusySong(ComposerHands& hands) {
    hands.player.GoToHub();
    hands.Store(Band::BusySong(16, 185));
    SoundLog::SetKept(false);
}

// A frame is all that the game does up to the finished triangles.
Comparison PlayingFrame(bool isInEditor) {
    constexpr int Frames = 60, PianoRow = 4;
    Player player;
    ComposerHands hands{player};
    StoreBusySong(hands);
    hands.Enter();
    if (isInEditor) {
        hands.EditTrack(PianoRow);
        hands.Tap("Solo");
    }
    hands.Tap("Play Button", 3);
    Batch batch;
    const auto second = [&] {
        for (int frame = 0; frame < Frames; ++frame) {
            player.Frames();
            Drawing::Build(batch);
        }
    };
    return {SecondsPerCall(second) / Frames, FrameSeconds};
}
}  // namespace

BENCH(composerFrame, 0.06) { return PlayingFrame(false); }
BENCH(editorFrame, 0.06) { return PlayingFrame(true); }

// From the tap on the desk until all rows stand. Of several visits the smoothest counts, since the machine has its hiccups.
BENCH(composerWorstFrame, 1.0) {
    constexpr int Visits = 4;
    Player player;
    ComposerHands hands{player};
    StoreBusySong(hands);
    Batch batch;
    batch.waitsForPages = false;  // as in a window
    double smoothest = 1;
    for (int visit = 0; visit < Visits; ++visit) {
        player.GoToHub();
        for (int frame = 0; frame < 10; ++frame) {  // the hub paints its own scenery once that has come to rest
            player.Frames();
            Drawing::Build(batch);
        }
        player.Tap("Composer Building");
        double worst = 0;
        for (int framesOpen = 0; framesOpen < 30; framesOpen += SequencerScreenMain::Instance() && hands.List().IsOpen()) {
            const double start = ThreadSeconds();
            player.Frames();
            Drawing::Build(batch);
            worst = std::max(worst, ThreadSeconds() - start);
        }
        smoothest = std::min(smoothest, worst);
    }
    return {smoothest, FrameSeconds};
}
