/*
 * Draws the lettering unless both tint colours are fully transparent, and asks a SizeFitter on the
 * same object for layout when the text changes.
 */
#include "engine/interface/text.h"

#include "engine/drawing/batch.h"
#include "engine/drawing/text/draw_text.h"
#include "engine/interface/layout_group.h"

COMPONENT(Text, Graphic, LETTERING_FIELDS)

void Text::Paint(Batch& batch, float alpha) {
    const Tint tint = TintAt(alpha);
    if (tint.from.a > 0 || tint.to.a > 0) DrawText(batch, Layout(), tint);
}

void Text::OnTextChanged() {
    if (SizeFitter* fitter = Get<SizeFitter>()) fitter->AskForLayout();
}
