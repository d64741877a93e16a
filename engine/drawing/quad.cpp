/*
 * Paints a rectangle with a gradient, or with a picture that wraps around by the material's
 * offset. Each visible part of the picture takes its own stretch of the gradient, so the colours
 * run on across the seams.
 */
#include "engine/drawing/quad.h"

#include "engine/drawing/batch.h"
#include "engine/drawing/bounds.h"

COMPONENT(Quad, Renderer, size)

Rect Quad::Bounds() const { return WorldBounds(Rect::Around({}, size)); }

void Quad::Draw(Batch& batch) {
    const Rect place = Rect::Around({}, size);
    const Tint tint = Tint(material.topColor, material.bottomColor) * material.Tint();
    if (!material.mainTexture) return batch.AddRect(place, tint);

    // A shifted picture shows as parts of four copies.
    const Vector2 shift{Repeat(material.offset.x, 1), Repeat(material.offset.y, 1)};
    // With an offset of 0.25 in x, the first copy fills 0 to 0.75 and the second 0.75 to 1; the
    // others have no area and are skipped.
    for (const Vector2 copy : {Vector2{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
        const Vector2 first = copy - shift;
        const Rect shown = Intersection({first, first + Vector2{1, 1}}, {{0, 0}, {1, 1}});
        if (shown.Width() <= 0 || shown.Height() <= 0) continue;
        const Rect part{place.min + size * shown.min, place.min + size * shown.max};
        // Shares count from the top, `shown` from the bottom, hence 1 minus.
        const Rect shares{{shown.min.x - first.x, 1 - (shown.max.y - first.y)},
                          {shown.max.x - first.x, 1 - (shown.min.y - first.y)}};
        batch.AddPartOfSprite(*material.mainTexture, shares, part,
                              {tint.At({0, 1 - shown.max.y}), tint.At({0, 1 - shown.min.y})});
    }
}
