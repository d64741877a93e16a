/*
 * Draws a sprite, plain, sliced or replaced by a coloured rectangle, and clips it when only part
 * is to show. Both drawing and SetSprite check whether the sprite has changed, since that can
 * change the size of the rectangle.
 */
#include "engine/interface/image.h"

#include "engine/drawing/batch.h"
#include "engine/drawing/sprite.h"

ENUM(EFillFrom, Left, Right)
COMPONENT(Image, Graphic, fill, fillFrom, corner, keepsAspect, m_Sprite)
COMPONENT(VectorImage, Image)

namespace {
Rect Fitted(Vector2 size, const Rect& room) {
    // The smaller ratio wins: a sprite of 200 x 100 in a room of 100 x 100 is scaled by 0.5 to 100
    // x 50.
    return Rect::Around(room.Center(), size * std::min(DivideOrZero(room.Width(), size.x), DivideOrZero(room.Height(), size.y)));
}
}  // namespace

void Image::Paint(Batch& batch, float alpha) {
    FollowSprite();
    const Rect place = keepsAspect && m_Sprite ? Fitted(m_Sprite->size, LocalRect()) : LocalRect();
    const Tint tint = TintAt(alpha);
    const bool isClear = tint.from.a <= 0 && tint.to.a <= 0;
    if (isClear || fill <= 0 || place.Width() <= 0 || place.Height() <= 0 || !batch.IsVisible(place)) return;

    if (fill < 1) {
        // With a fill of 0.25, a width of 200 hides 150. The picture is cut off there, not
        // squeezed.
        const float hidden = place.Width() * (1 - fill);
        batch.PushClip((fillFrom == EFillFrom::Left ? Edges{.right = hidden} : Edges{.left = hidden}).Inside(place));
    }
    if (!m_Sprite) {
        batch.AddRect(place, tint);
    } else if (m_Sprite->IsSliced()) {
        batch.AddSliced(*m_Sprite, place, tint, {.corner = corner});
    } else {
        batch.AddSprite(*m_Sprite, place, tint);
    }
    if (fill < 1) batch.PopClip();
}

void Image::SetSprite(const Asset<Sprite>& sprite) {
    m_Sprite = sprite;
    FollowSprite();
}

Rect Image::SpriteRect() const { return m_Sprite ? m_Sprite->Place(m_Sprite->size) : Rect{}; }

void Image::FollowSprite() {
    if (std::exchange(m_FollowedSprite, m_Sprite.Get()) == m_Sprite.Get()) return;
    RectTransform* rectangle = Get<RectTransform>();
    // Only a rectangle without a size of its own is placed again.
    if (rectangle && rectangle->m_IsPlaced && !rectangle->m_Size) rectangle->Place();
}
