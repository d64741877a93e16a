/*
 * Draws a dark cover around an elliptical hole and decides which touches it catches. The ellipse
 * fills the graphic's own rectangle; one ring of quads fades outwards from it, and a second
 * carries the full darkness on past the screen.
 */
#include "engine/interface/dimmer.h"

#include "engine/drawing/batch.h"

COMPONENT(Dimmer, Graphic, softness, holeBlocksTouches)

namespace {
constexpr int Segments = 64;
constexpr float ReachInScreens = 3;  // the hole may lie outside the screen
}  // namespace

void Dimmer::Paint(Batch& batch, float alpha) {
    const Rgba dark = Rgba::Premultiplied(TintAt(alpha).from), clear;
    if (dark.a == 0) return;
    const Rect hole = LocalRect();
    const Vector2 radii = hole.Size() / 2;
    const float reach = softness + ReachInScreens * DivideOrZero(batch.ScreenSize().Length(), batch.PixelsPerUnit());
    const auto point = [&](int segment, float beyond) {
        // The remainder turns segment 64 back into 0, so the last quad ends exactly where the
        // first begins.
        const float angle = 2 * Pi * static_cast<float>(segment % Segments) / Segments;
        return hole.Center() + Vector2{std::cos(angle), std::sin(angle)} * (radii + Vector2{beyond, beyond});
    };
    for (int at = 0, next = 1; at < Segments; ++at, ++next) {
        batch.AddQuad({point(at, 0), point(next, 0), point(next, softness), point(at, softness)}, {clear, clear, dark, dark});
        batch.AddQuad({point(at, softness), point(next, softness), point(next, reach), point(at, reach)},
                      {dark, dark, dark, dark});
    }
}

bool Dimmer::Catches(Vector2 localPoint) const {
    const Rect hole = LocalRect();
    const Vector2 way = localPoint - hole.Center();
    // Dividing by the size puts the edge at 0.5 in every direction: in a hole 200 wide, a point 80
    // beside the centre gives 0.4 and is inside.
    const bool isInHole = Vector2{way.x / hole.Width(), way.y / hole.Height()}.Length() <= 0.5f;
    return blocksTouches && (holeBlocksTouches || !isInHole);
}
