/*
 * Lays out each distinct text once, then draws it from the stored layout at a scaled place on the
 * graphic. Layouts are found by text alone, so the look that first printed a text shapes it from
 * then on.
 */
#include "game/composer/text_stamp.h"

#include "engine/drawing/batch.h"
#include "engine/drawing/text/draw_text.h"
#include "engine/interface/text.h"

void TextStamp::Print(Batch& batch, const Object& graphic, Text& look, const std::string& text, Place place) {
    if (!m_Layouts.contains(text)) {
        look.SetText(text);
        m_Layouts.emplace(text, look.Layout());
    }
    const TextLayout& layout = m_Layouts.at(text);
    // Only ever shrinks: a layout 200 wide with a widthMax of 100 gets at most 0.5. The 1 keeps an
    // empty text from dividing by zero.
    const float scale = std::min(place.scale, place.widthMax / std::max(layout.Size().x, 1.f));
    batch.SetPlacement(graphic.WorldMatrix() * Matrix{.right = {scale, 0, 0}, .up = {0, scale, 0}, .origin = place.position});
    DrawText(batch, layout, look.color);
    batch.SetPlacement(graphic.WorldMatrix());
}
