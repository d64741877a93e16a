#pragma once

#include "engine/interface/graphic.h"

class Sprite;

enum class EFillFrom { Left, Right };

// A sprite stretched over its rectangle, sliced where the sprite has borders; without a sprite, a plain colour.
// It needs no RectTransform to show the sprite at its own size.
class Image : public Graphic {
public:
    float fill = 1;  // the share of its width that shows
    EFillFrom fillFrom = EFillFrom::Left;
    std::optional<float> corner;  // draws all four borders at that size instead of their own
    bool keepsAspect = false;     // the largest size that fits, in the middle

    const Asset<Sprite>& GetSprite() const { return m_Sprite; }
    void SetSprite(const Asset<Sprite>& sprite);
    Rect SpriteRect() const;  // the sprite's own pixels, around its pivot; a point without one

protected:
    void Paint(Batch& batch, float alpha) override;

private:
    friend Declaration<Image>;

    void FollowSprite();

    Asset<Sprite> m_Sprite;
    const Sprite* m_FollowedSprite = nullptr;  // only compared: clips write m_Sprite directly
};

// All pictures are drawn as vectors and kept in several sizes, so the two differ only by name.
class VectorImage : public Image {};
