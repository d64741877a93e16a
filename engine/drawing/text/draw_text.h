#pragma once

#include "engine/drawing/batch.h"
#include "engine/drawing/text/text_layout.h"

// Adds the glyphs at the batch's placement, sharp at its zoom. Two colours run over each line, or sideways over all of the text.
void DrawText(Batch& batch, const TextLayout& layout, const Tint& tint);
