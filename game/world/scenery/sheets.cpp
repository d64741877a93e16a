/*
 * Draws the sky's rings and the rows of tiles straight into a batch, without an object for each
 * piece. Both work out places in local space on every draw, so changed fields show at once.
 */
#include "game/world/scenery/sheets.h"

#include "engine/drawing/batch.h"
#include "engine/drawing/sprite.h"

COMPONENT(SkyRings, Renderer, sprite, isQuarter, turn, scales, colors)
COMPONENT(SpriteStrip, Renderer, sprites, color, step, first, last, rows, rowStep, rowShift)

constexpr Rect Sky{{-40, -40}, {40, 40}};

Rect SkyRings::Bounds() const { return WorldBounds(Sky); }

void SkyRings::Draw(Batch& batch) {
    if (!sprite || colors.empty()) return;
    batch.AddRect(Sky, colors.back() * material.Tint());
    // Goes from the outermost ring inwards, so that smaller ones lie on top. With 3 scales and 4
    // colours the rings are 2, 1 and 0, and the fourth colour is left to the sky.
    for (int ring = std::min(std::ssize(scales), std::ssize(colors)) - 1; ring >= 0; --ring) {
        const Rect place = sprite->Place(sprite->WorldSize() * scales[ring]);
        const Quaternion turned = Quaternion::AboutZ(turn * ring);
        batch.SetPlacement(Owner().WorldMatrix() * Matrix{.right = turned * Vector3(1, 0), .up = turned * Vector3(0, 1)});
        for (const Vector2 mirror : {Vector2{1, 1}, {-1, 1}, {1, -1}, {-1, -1}}) {
            batch.AddSprite(*sprite, {place.min * mirror, place.max * mirror}, colors[ring] * material.Tint());
            if (!isQuarter) break;
        }
    }
}

Rect SpriteStrip::Bounds() const {
    // Spans from the lowest row's first tile to the top row's last one. Only odd rows are shifted,
    // so both sides get the shift as a margin.
    return WorldBounds(
        sprites.empty() ? Rect()
                        : Rect{PlaceOf(first, rows - 1).min - Vector2{rowShift, 0}, PlaceOf(last, 0).max + Vector2{rowShift, 0}});
}

void SpriteStrip::Draw(Batch& batch) {
    if (sprites.empty()) return;
    for (int row = 0; row < rows; ++row) {
        if (!batch.IsVisible({PlaceOf(first, row).min, PlaceOf(last, row).max})) continue;
        for (int tile = first; tile <= last; ++tile) {
            const Rect place = PlaceOf(tile, row);
            if (batch.IsVisible(place)) batch.AddSprite(SpriteOf(tile), place, color * material.Tint());
        }
    }
}

Rect SpriteStrip::PlaceOf(int tile, int row) const {
    const Rect place = SpriteOf(tile).Place();
    // Tile 3 of row 1, with a step of 2, a shift of 0.5 and a row step of 1, lies at 6.5 and -1.
    const Vector2 shift{tile * step + row % 2 * rowShift, -row * rowStep};
    return {place.min + shift, place.max + shift};
}

// Tiles left of the pivot have negative numbers, so the sign is dropped first: of 3 sprites, tile
// -1 takes number 1. The list must not be empty.
const Sprite& SpriteStrip::SpriteOf(int tile) const { return *sprites[std::abs(tile) % sprites.size()]; }
