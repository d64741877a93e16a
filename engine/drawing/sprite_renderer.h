#pragma once

#include "engine/drawing/renderer.h"

// Shows a sprite with its pivot on the object. A negative scale, or half a turn about y, mirrors it.
class SpriteRenderer : public Renderer {
public:
    Asset<Sprite> sprite;
    Color color;
    std::optional<Color> bottomColor;  // then `color` is that of the top, and its alpha fades both
    bool flipX = false, flipY = false;
    std::optional<Vector2> size;   // in the object's units, instead of the sprite's own; borders aren't stretched
    std::optional<Vector2> pivot;  // instead of the sprite's own
    std::optional<float> corner;   // with a size: all four borders at so many pixels; 0 leaves only the middle

    Vector2 DrawnSize() const;  // before the object's scale
    Rect Bounds() const override;

protected:
    void Draw(Batch& batch) override;

private:
    Rect Place() const;
};
