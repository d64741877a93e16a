/*
 * Draws a sprite at its own size, or sliced when a size is set. Bounds and drawing share one
 * rectangle, so they agree.
 */
#include "engine/drawing/sprite_renderer.h"

#include "engine/drawing/batch.h"

COMPONENT(SpriteRenderer, Renderer, sprite, color, bottomColor, flipX, flipY, size, pivot, corner)

Vector2 SpriteRenderer::DrawnSize() const {
    if (size) return *size;
    return sprite ? sprite->WorldSize() : Vector2();
}

Rect SpriteRenderer::Bounds() const { return WorldBounds(Place()); }

void SpriteRenderer::Draw(Batch& batch) {
    // The material's picture replaces only what is drawn; size and pivot still come from `sprite`.
    const Sprite* shown = material.mainTexture ? material.mainTexture.Get() : sprite.Get();
    if (!shown) return;
    const Color top = color * material.Tint();
    const Tint tint(top, bottomColor ? *bottomColor * material.Tint() * Color().WithAlpha(color.a) : top);
    if (size) return batch.AddSliced(*shown, Place(), tint, {1 / shown->pixelsPerUnit, corner});
    batch.AddSprite(*shown, Place(), tint);
}

// A flip mirrors it around its pivot.
Rect SpriteRenderer::Place() const {
    // A flip makes the extent negative: width 2 with pivot 0.25 runs from 0.5 to -1.5 instead of
    // -0.5 to 1.5.
    const Vector2 extent = DrawnSize() * Vector2{flipX ? -1.f : 1.f, flipY ? -1.f : 1.f};
    const Vector2 first = -extent * pivot.value_or(sprite ? sprite->pivot : Vector2{0.5f, 0.5f});
    return {first, first + extent};
}
