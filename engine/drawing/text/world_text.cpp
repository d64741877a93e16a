/*
 * Draws the laid-out text in a tint made of its top and bottom colours, multiplied by the
 * material's own.
 */
#include "engine/drawing/text/world_text.h"

#include "engine/drawing/text/draw_text.h"

COMPONENT(WorldText, Renderer, LETTERING_FIELDS, color, bottomColor, pixelsPerUnit, size)

void WorldText::Draw(Batch& batch) {
    // Alphas of 0.8 here and 0.5 in `color` give 0.4.
    const Color bottom = bottomColor ? bottomColor->WithAlpha(bottomColor->a * color.a) : color;
    DrawText(batch, Layout(), Tint(color, bottom) * material.Tint());
}
