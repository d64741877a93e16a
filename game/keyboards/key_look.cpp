/*
 * Paints one key as lit, at rest or on its way up. Show swaps the sprites and chooses two colours,
 * and ShowDepth blends between them by a depth from 0 at rest to 1 when down. On release the timer
 * runs, and Apply brings the depth back to 0.
 */
#include "game/keyboards/key_look.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/rect_transform.h"
#include "engine/interface/text.h"
#include "game/keyboards/virtual_instrument_key.h"

COMPONENT(KeyLook, TimedBehaviour, fill, keyDown, face, sign, picture, label, top, spriteFillLit, spriteFaceLit, colorDefault,
          colorDisabled, colorShare, sink, pictureScaleLit, releaseSeconds)

void KeyLook::OnCreate() {
    isTimeIndependentUpdate = true;
    // Kept from the start, because Show overwrites the image's sprite and needs this one again at
    // rest.
    m_SpriteFill = fill->GetSprite();
    if (face) m_SpriteFace = face->GetSprite();
}

void KeyLook::Show(const VirtualInstrumentKey& key, bool isColored, bool immediate) {
    m_LitColor = key.colorEffectSelected;
    m_RestingColor = key.isScaleNote ? colorDefault : colorDisabled;
    // A share of 0.25 gives three parts of the neutral colour and one of the strong. Keys outside
    // the scale stay in the disabled colour.
    if (key.isScaleNote && isColored) m_RestingColor = Lerp(key.colorEffectNeutral, m_LitColor, colorShare);

    if (spriteFillLit) fill->SetSprite(key.isLit ? spriteFillLit : m_SpriteFill);
    if (keyDown) keyDown->SetOn(key.isLit);
    if (face) {
        face->SetSprite(key.isLit ? spriteFaceLit : m_SpriteFace);
        // A face without a resting sprite appears only while the key is lit.
        face->SetOn(key.isLit || m_SpriteFace);
    }
    if (sign) {
        sign->SetOn(key.isScaleNote && !key.isLit);
        sign->color = m_LitColor;
    }

    // Only a change from lit to unlit is softened. Another Show during the release ends it and
    // puts the key at rest at once.
    const bool comesUp = std::exchange(m_IsLit, key.isLit) && !key.isLit && !immediate;
    if (comesUp) return Run(releaseSeconds);
    Deactivate();
    ShowDepth(key.isLit ? 1 : 0);
}

Vector3 KeyLook::TopCenter() const {
    const Rect place = RectTransform::WorldRectOf(Owner());
    return {place.Center().x, place.max.y, 0};
}

void KeyLook::ShowDepth(float depth) {
    fill->color = Lerp(m_RestingColor, m_LitColor, depth);
    if (top) RectTransform::Of(*top).SetAnchoredPosition({0, -sink * depth});
    if (!picture) return;
    const float size = Lerp(1.f, pictureScaleLit, depth);
    picture->Owner().SetLocalScale({size, size, 1});
}
