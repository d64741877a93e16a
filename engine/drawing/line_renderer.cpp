/*
 * Draws a line as a chain of stretches between cross sections, one section for each point that
 * differs from the next. Draw measures the whole length first, since width and colour depend on
 * the share of it already passed. SectionAt then places the corners of a section, and AddStretch
 * joins it to the one before with three strips of quads.
 */
#include "engine/drawing/line_renderer.h"

#include "engine/drawing/batch.h"
#include "engine/drawing/bounds.h"

COMPONENT(LineRenderer, Renderer, points, isInWorldSpace, startWidth, endWidth, startColor, endColor)

namespace {
constexpr float LongestMitre = 2;  // in widths: a sharp bend gets no spike

// Across the line at one of its points: its core, and on both sides a pixel in which it fades.
struct Section {
    std::array<Vector2, 4> places;
    Rgba color;
};

Section SectionAt(Vector2 point, Vector2 before, Vector2 after, float width, Color color, float pixel) {
    const Vector2 along = (before + after).Normalized();
    // A bend widens the section so that the sides keep their distance: at a right angle the dot
    // products are 0.71 and `side` is 1.41 long. The last value limits it to 2. At an end one
    // direction is zero, and the other gives 1.
    const float straightness = std::max({along.Dot(before), along.Dot(after), 1 / LongestMitre});
    const Vector2 side = Vector2{-along.y, along.x} / straightness;
    // A line thinner than a pixel gets paler instead, or it would flicker as it moves.
    const float core = std::max(width - pixel, 0.f) / 2, rim = core + pixel;
    return {{point + side * rim, point + side * core, point - side * core, point - side * rim},
            Rgba::Premultiplied(color.WithAlpha(color.a * Clamp01(width / pixel)))};
}

void AddStretch(Batch& batch, const Section& from, const Section& to) {
    for (size_t strip = 0; strip < 3; ++strip) {
        // Places 0 and 3 are the outer rims, so the first and last strip fade and the middle one
        // is solid.
        const auto color = [](const Section& section, size_t place) { return place % 3 == 0 ? Rgba() : section.color; };
        batch.AddQuad({from.places[strip], to.places[strip], to.places[strip + 1], from.places[strip + 1]},
                      {color(from, strip), color(to, strip), color(to, strip + 1), color(from, strip + 1)});
    }
}
}  // namespace

Rect LineRenderer::Bounds() const {
    if (points.empty()) return WorldBounds({});
    Rect bounds{WorldPoint(0), WorldPoint(0)};
    for (size_t index = 1; index < points.size(); ++index) bounds = Including(bounds, WorldPoint(index));
    // Only a line with a bend can have a mitre, so two points need just half the width.
    return Grown(bounds, std::max(startWidth, endWidth) / 2 * (points.size() > 2 ? LongestMitre : 1));
}

void LineRenderer::Draw(Batch& batch) {
    float length = 0, passed = 0;
    for (size_t index = 1; index < points.size(); ++index) length += Distance(WorldPoint(index - 1), WorldPoint(index));
    // Catches no points, a single one and points that all coincide, and so keeps the division by
    // length from zero.
    if (!(length > 0)) return;

    batch.SetPlacement({});
    const float pixel = 1 / batch.PixelsPerUnit();
    std::optional<Section> last;
    Vector2 before;
    for (size_t index = 0; index < points.size(); ++index) {
        const bool isEnd = index + 1 == points.size();
        const Vector2 point = WorldPoint(index), step = isEnd ? Vector2() : WorldPoint(index + 1) - point;
        // A point equal to the next has no direction and would break the bend. Of A, B, B the
        // first B is skipped and the last one ends the line.
        if (!isEnd && step == Vector2()) continue;
        // By distance, not by number of points: at 0, 1 and 4 the middle one has share 0.25, so a
        // width from 0.1 to 0.5 is 0.2 there.
        const float share = passed / length;
        const Section section = SectionAt(point, before, step.Normalized(), Lerp(startWidth, endWidth, share),
                                          Lerp(startColor, endColor, share) * material.Tint(), pixel);
        if (last) AddStretch(batch, *last, section);
        last = section;
        before = step.Normalized();
        passed += step.Length();
    }
}

Vector2 LineRenderer::WorldPoint(size_t index) const {
    return (isInWorldSpace ? points[index] : Owner().ToWorld(points[index])).XY();
}
