// What the main screens ask of a tablet's graphics card, and with it of its battery.
#include "engine/drawing/batch.h"
#include "engine/drawing/bounds.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/unseen_parts.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/types/core_types.h"
#include "tests/bench/bench.h"
#include "tests/driver/band.h"
#include "tests/driver/composer_hands.h"
#include "tests/driver/concert_ways.h"

namespace {
constexpr double MostOverdraw = 3, MostDrawCalls = 150;
constexpr float SecondsToRest = 4, SecondsAtRest = 5;
constexpr int PianoRow = 4;

// A row of the table below. The name ends the names of its benchmarks, and a still screen gets one
// benchmark more, for painting at rest.
struct MainScreen {
    const char* name;
    // A plain function pointer, so the lambdas in the table can't capture anything.
    void (*open)(Player&);
    bool isStill = false;  // nothing on it moves by itself, as a character or a hint does
};

void OpenFromHub(Player& player, std::initializer_list<const char*> taps) {
    player.GoToHub();
    for (const char* name : taps) {
        // A missed tap throws, or the benchmark would measure whatever screen was open instead.
        if (!player.Tap(name)) throw std::runtime_error(Join(name, " can't be tapped"));
        player.WaitForScreen();
        player.Wait(1);
    }
}

void OpenComposer(Player& player, bool isInEditor) {
    ComposerHands hands{player};
    player.GoToHub();
    // The song is stored before the composer is entered, so that there is a busy one to show.
    hands.Store(Band::BusySong(16, 185));
    hands.Enter();
    if (isInEditor) hands.EditTrack(PianoRow);
}

void OpenPuzzle(Player& player) {
    player.GoTo(ESceneType::MapRock);
    for (const char* name : {"Level Button_1", "Start Level Button"}) {
        player.Tap(name);
        player.Wait(1);
    }
    // The taps above aren't checked one by one. If either fails, the puzzle isn't reached and this
    // throws.
    if (!player.WaitUntil(SceneLauncher::IsPuzzle)) throw std::runtime_error("the game doesn't reach the puzzle");
    player.WaitForScreen();
}

const MainScreen MainScreens[] = {
    {"Hub", [](Player& player) { player.GoToHub(); }},
    {"Map", [](Player& player) { player.GoTo(ESceneType::MapUniversal); }},
    {"Puzzle", OpenPuzzle},
    {"Concert", [](Player& player) { OpenConcert(player, Band::BusySong(4, 120)); }},
    {"Composer", [](Player& player) { OpenComposer(player, false); }},
    {"Editor", [](Player& player) { OpenComposer(player, true); }, true},
    {"Practice",
     [](Player& player) {
         OpenFromHub(player, {"Practice Building", "Close Button"});
     },
     true},
    {"Library",
     [](Player& player) {
         OpenFromHub(player, {"Library Building", "Published Tab/Loose"});
     },
     true},
    {"Shop", [](Player& player) { OpenFromHub(player, {"Shop Button"}); }, true},
    {"Profile", [](Player& player) { OpenFromHub(player, {"Portrait"}); }, true},
};

// At rest, on a cheap tablet.
void Show(Player& player, const MainScreen& screen) {
    player.SetScreen(1280, 800, 189);
    screen.open(player);
    player.Wait(SecondsToRest);
    player.Frames(10, Engine::EPicture::Draw);  // kept scenery is painted once
}

// What reaches the graphics card, without what lies hidden.
template <class Measure>
Count OfPainting(const MainScreen& screen, Measure measure) {
    // Each measurement has a player of its own, so no screen inherits what another one left open.
    Player player;
    Show(player, screen);
    Batch batch;
    Drawing::Build(batch);
    UnseenParts unseen;
    return {measure(unseen.Without(batch))};
}

// How many times the screen is painted over.
double Overdraw(const Batch& painted) {
    double pixels = 0;
    for (const Batch::Quad& quad : painted.Quads()) {
        // The quad's own area is scaled by the part of its bounding box that is on the screen. A
        // square standing on its corner in a box of 200 by 200 covers 20,000 pixels, and with half
        // of the box outside it counts as 10,000. This is exact for upright quads and an estimate
        // for turned ones.
        Rect around{quad[0].position, quad[0].position};
        for (const Vertex& vertex : quad) around = Including(around, vertex.position);
        const Rect shown = Intersection(around, {{}, painted.ScreenSize()});
        const Vector2 side = quad[1].position - quad[0].position, other = quad[3].position - quad[0].position;
        // The cross product of two sides from corner 0 is the area of a parallelogram, whichever
        // way round the corners go.
        const double whole = around.Width() * around.Height(), own = std::abs(side.x * other.y - side.y * other.x);
        // A quad without area would divide by zero. Width and height are tested apart, as two
        // negative ones would give a positive product.
        if (whole > 0 && shown.Width() > 0 && shown.Height() > 0) pixels += own * shown.Width() * shown.Height() / whole;
    }
    // A result of 1 means as many painted pixels as the screen has.
    return pixels / (painted.ScreenSize().x * painted.ScreenSize().y);
}

// Pictures painted in some seconds of doing nothing.
Count IdlePainting(const MainScreen& screen) {
    Player player;
    Show(player, screen);
    // The counter already holds the pictures of the opening, so the difference is what counts.
    const int64_t before = Drawing::PaintedPictures();
    player.Frames(static_cast<int>(SecondsAtRest / Time::FrameSeconds), Engine::EPicture::Draw);
    return {static_cast<double>(Drawing::PaintedPictures() - before)};
}

// From the launch to a hub that takes touches, by the game's own clock.
Count StartSeconds() {
    Player player;
    player.GoToHub();
    player.RestartGame();
    return {Time::Real()};
}

// The initialiser runs as the program starts and registers a set of benchmarks for each row, with
// names such as overdrawHub. The value itself just gives the lambda something to initialise. The
// table has to stand above it.
const bool areRegistered = [] {
    RegisterBench("startSeconds", 3, StartSeconds);
    for (const MainScreen& screen : MainScreens) {
        const auto calls = [](const Batch& painted) { return static_cast<double>(painted.Runs().size()); };
        // The row is captured by reference, which holds because the table lives as long as the
        // program. The lambda that counts draw calls is local to the loop and is copied.
        RegisterBench(Join("overdraw", screen.name), MostOverdraw, [&] { return OfPainting(screen, Overdraw); });
        RegisterBench(Join("drawCalls", screen.name), MostDrawCalls, [&, calls] { return OfPainting(screen, calls); });
        if (screen.isStill) RegisterBench(Join("idlePainting", screen.name), 0, [&] { return IdlePainting(screen); });
    }
    return true;
}();
}  // namespace
