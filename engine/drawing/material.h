#pragma once

#include "engine/drawing/sprite.h"

// A renderer's own values, apart from those of its kind. In data a record of these fields.
struct Material {
    Color color;                  // "_Color": multiplies whatever the renderer draws
    float alpha = 1;              // "_Alpha": so does this
    Color topColor, bottomColor;  // "_TopColor", "_BottomColor": of a Quad
    Asset<Sprite> mainTexture;    // "_MainTex": fills a Quad, or takes the place of a SpriteRenderer's picture
    Vector2 offset;               // shifts it on a Quad, in shares of its size; what leaves on one side comes in on the other

    Color Tint() const { return color.WithAlpha(color.a * alpha); }

    // By those names. An unknown one is a fault.
    void SetColor(std::string_view name, Color value);
    void SetFloat(std::string_view name, float value);
};
