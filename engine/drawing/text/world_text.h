#pragma once

#include "engine/drawing/renderer.h"
#include "engine/drawing/text/lettering.h"

// A text among the sprites. Its font size counts in pixels like theirs; its layout and rendered size in its object's units.
class WorldText : public Renderer, public Lettering {
public:
    Color color;
    std::optional<Color> bottomColor;  // then `color` is that of the top, and its alpha fades both
    float pixelsPerUnit = 100;
    Vector2 size;  // of a box around the object to align, wrap and shrink in; 0: aligned on the object itself

    Rect Bounds() const override { return WorldBounds(Layout().Bounds()); }

protected:
    void Draw(Batch& batch) override;
    Rect TextBox() const override { return Rect::Around({}, size); }
    float UnitsPerFontPixel() const override { return DivideOrZero(1, pixelsPerUnit); }

private:
    friend Declaration<WorldText>;
};
