/*
 * Holds the picture's size and dpi in one state per run, from which shape and physical measures
 * are worked out at each call, so they can't fall out of step. Set is the one way in: it repairs
 * its input and raises the event only for a real change.
 */
#include "engine/device/screen.h"

namespace {
constexpr float UsualDpi = 96;
constexpr float MillimetresPerInch = 25.4f;
constexpr float LowestPhone = 40, HighestPhone = 85;  // mm; less is a sliver of a window, the smallest tablets are 87 high
constexpr float MinutesAwake = 4;                     // long enough to think about a puzzle, or to sing a song first
constexpr float NarrowestAspect = 4.f / 3, WidestAspect = 21.f / 9;

struct State {
    int width = 1920, height = 1080;
    float dpi = UsualDpi;
    int64_t lastUse = 0;  // in real time
    Event<> onChanged;
};
PerRun<State> screen;
}  // namespace

int Screen::Width() { return screen->width; }
int Screen::Height() { return screen->height; }
Vector2 Screen::Size() { return {static_cast<float>(Width()), static_cast<float>(Height())}; }
float Screen::Aspect() { return Size().x / Size().y; }
float Screen::Dpi() { return screen->dpi; }
float Screen::PixelsPerMillimetre() { return Dpi() / MillimetresPerInch; }
// 1080 pixels at 400 dpi are about 69 mm, a phone; at 96 dpi they are 286 mm, none.
bool Screen::IsPhone() {
    const float height = Size().y / PixelsPerMillimetre();
    return height >= LowestPhone && height < HighestPhone;
}
Event<>& Screen::OnChanged() { return screen->onChanged; }

void Screen::KeepAwake() { screen->lastUse = Time::RealUnits(); }
bool Screen::MaySleep() { return Time::RealUnits() - screen->lastUse > Time::ToUnits(MinutesAwake * 60); }

// At most one side is cut: 2400 × 900 is too wide and gives 2100 × 900, 1000 × 1000 is too narrow
// and gives 1000 × 750.
Vector2 Screen::PlayablePart(Vector2 room) {
    return {std::min(room.x, room.y * WidestAspect), std::min(room.y, room.x / NarrowestAspect)};
}

void Screen::Set(int width, int height, float dpi) {
    const auto wanted = std::tuple(std::max(width, 1), std::max(height, 1), dpi > 0 ? dpi : UsualDpi);
    auto present = std::tie(screen->width, screen->height, screen->dpi);
    if (present == wanted) return;
    // `present` is a tuple of references, so this writes the three fields, before listeners read
    // them.
    present = wanted;
    screen->onChanged.Raise();
}
