/*
 * Converts between pixels and places on the grid, and keeps size and corner within what the grid
 * can fill.
 */
#include "game/composer/editor/grid_view.h"

namespace {
constexpr float StepsPerBeat = 4;
constexpr float FingerWidth = 96;
constexpr float LeastColumns = 16;  // in view: a bar of sixteenths
}  // namespace

Vector2 GridView::Cell() const {
    // At the default size with beats of 100 pixels in an area 1920 wide, a step has 25 pixels for
    // columns of 4, but 96 for columns of 1.
    const float column = std::min(FingerWidth, area.x / LeastColumns);
    const float step = std::max(beat / StepsPerBeat, column / float(columnSteps)) * defaultSize / m_Size;
    return {std::max(step, area.x / grid.x), std::max(Beat(), area.y / grid.y)};
}

void GridView::SetSize(float size, Vector2 aroundPoint) {
    // Read at the old size, so that it lies under the same point at the new one.
    const Vector2 place = ToPlace(aroundPoint);
    m_Size = Clamp(size, SizeMin, sizeMax);
    SetCorner(place - InCells(aroundPoint));
}

void GridView::SetCorner(Vector2 place) {
    const Vector2 most = grid - InCells(area);
    m_Corner = {Clamp(place.x, 0.f, std::max(most.x, 0.f)), Clamp(place.y, 0.f, std::max(most.y, 0.f))};
}

float GridView::SizeThatShows(float beats, float rows) const {
    return defaultSize * beat * std::max(beats / area.x, rows / area.y);
}
