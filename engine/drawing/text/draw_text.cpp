/*
 * Turns a finished layout into textured quads, one for each visible glyph that the atlas has a
 * picture of. The picture is taken in the size step that suits the font size on screen and
 * stretched over the glyph's corners, which the tint colours one by one. Corners and colours must
 * come in the same order, clockwise from the upper left, since the batch gets them side by side.
 */
#include "engine/drawing/text/draw_text.h"

#include "engine/drawing/text/letter_atlas.h"

namespace {
constexpr float TintTop = 0.75f, TintBottom = -0.2f;  // font sizes above the baseline

// A picture is a little larger or smaller than its glyph, and follows the glyph's corners wherever they were moved.
std::array<Vector2, 4> CornersOf(const Glyph& glyph, const Rect& covers) {
    const auto& [lowerLeft, upperLeft, upperRight, lowerRight] = glyph.corners;
    // The shares can lie below 0 or above 1, as a picture's clear rim may reach past the box;
    // clamping would squeeze the letter.
    const Vector2 leftBottom = LerpUnclamped(lowerLeft, lowerRight, covers.min.x);
    const Vector2 rightBottom = LerpUnclamped(lowerLeft, lowerRight, covers.max.x);
    const Vector2 leftTop = LerpUnclamped(upperLeft, upperRight, covers.min.x);
    const Vector2 rightTop = LerpUnclamped(upperLeft, upperRight, covers.max.x);
    return {LerpUnclamped(leftBottom, leftTop, covers.max.y), LerpUnclamped(rightBottom, rightTop, covers.max.y),
            LerpUnclamped(rightBottom, rightTop, covers.min.y), LerpUnclamped(leftBottom, leftTop, covers.min.y)};
}

std::array<Rgba, 4> ColorsOf(const Glyph& glyph, const Tint& tint, const Rect& textBounds) {
    const Rect& box = glyph.shape->box;
    // A box from the baseline up to 0.7 gets 0.05 / 0.95 = 0.05 at its top and 0.75 / 0.95 = 0.79
    // at its bottom.
    const float top = InverseLerp(TintTop, TintBottom, box.max.y), bottom = InverseLerp(TintTop, TintBottom, box.min.y);
    const float left = InverseLerp(textBounds.min.x, textBounds.max.x, glyph.corners[0].x);
    const float right = InverseLerp(textBounds.min.x, textBounds.max.x, glyph.corners[2].x);
    const auto at = [&](Vector2 share) {
        const Color color = tint.At(share);
        // A glyph's own colour replaces the tint but still fades with it: alphas of 0.5 and 0.5
        // give 0.25.
        return Rgba::Premultiplied(glyph.hasOwnColor ? glyph.color.WithAlpha(glyph.color.a * color.a) : color);
    };
    return {at({left, top}), at({right, top}), at({right, bottom}), at({left, bottom})};
}
}  // namespace

void DrawText(Batch& batch, const TextLayout& layout, const Tint& tint) {
    if (tint.from.a <= 0 && tint.to.a <= 0) return;
    LetterAtlas& atlas = LetterAtlas::ForThisFrame();
    const size_t sizeIndex = LetterAtlas::SizeIndexFor(layout.FontSize() * batch.PixelsPerUnit());
    const bool isPlain = tint.from == tint.to;
    const Rgba plain = Rgba::Premultiplied(tint.from);
    // Finding the bounds walks over all glyphs, so only a sideways tint pays for it.
    const Rect bounds = tint.isSideways ? layout.Bounds() : Rect();

    for (const Glyph& glyph : layout.Glyphs()) {
        if (!glyph.isVisible) continue;
        const LetterPicture& picture = atlas.PictureOf(*glyph.shape, sizeIndex);
        if (!picture.page) continue;
        const auto colors =
            isPlain && !glyph.hasOwnColor ? std::array{plain, plain, plain, plain} : ColorsOf(glyph, tint, bounds);
        batch.AddQuad(CornersOf(glyph, picture.covers), colors, picture.page, picture.texels);
    }
}
