#pragma once

#include "engine/drawing/animation/animation.h"
#include "engine/objects/component.h"

// An object that an Animator moves, with the values that it had at rest. Only keyed channels are ever written.
// Colour, sprite and visibility are those of its first component that has a field "color": a sprite, an image or a text.
class AnimatedPart {
public:
    PartPose pose, fadesFrom;

    AnimatedPart(Object* object, int channels);

    bool HasAllThatIsKeyed() const;
    // With none for `sprite` or `visible`, the value at rest.
    void Show(const Asset<Sprite>* sprite, const bool* visible);
    bool IsAtRest(const Asset<Sprite>* sprite) const { return !sprite || *sprite == m_RestSprite; }

private:
    void Place();

    Ref<Object> m_Object;
    int m_Channels;
    Vector3 m_RestPosition, m_RestScale;
    Quaternion m_RestRotation;

    Ref<Component> m_Look;
    Color* m_Color = nullptr;  // its fields
    Asset<Sprite>* m_Sprite = nullptr;
    Color m_RestColor;
    Asset<Sprite> m_RestSprite;
    bool m_IsVisibleAtRest = true;
};
