#include "game/tutorials/hint_hand.h"

#include "engine/drawing/sprite_renderer.h"
#include "engine/interface/image.h"

COMPONENT(HintHand, Component, picture, touchMark, pointing, pressing)

void Glide::Step(Object& hand, Vector3 aim) {
    hand.SetPositionXY(Lerp(hand.Position(), aim, share).XY());
    share += (1 - share) * growth;
}

void HintHand::SetShown(bool isShown) {
    m_IsShown = isShown;
    Refresh();
}

void HintHand::SetAlpha(float alpha) {
    Tintable::Of(*picture).SetAlpha(alpha);
    if (touchMark) Tintable::Of(*touchMark).SetAlpha(alpha);
}

void HintHand::SetPressed(bool isPressed) {
    m_IsPressed = isPressed;
    Refresh();
}

void HintHand::Bend(const HandPose& pose, float share) {
    Owner().SetLocalRotation(Quaternion::Blend(Owner().LocalRotation(), Quaternion::AboutZ(pose.angle), share));
    Owner().SetLocalScale(Lerp(Owner().LocalScale(), pose.scale, share));
}

void HintHand::Refresh() {
    const Asset<Sprite>& sprite = m_IsPressed ? pressing : pointing;
    if (const auto image = picture->Get<Image>()) image->SetSprite(sprite);
    if (const auto renderer = picture->Get<SpriteRenderer>()) renderer->sprite = sprite;
    Tintable::Of(*picture).SetShown(m_IsShown);
    if (touchMark) touchMark->SetActive(m_IsShown && m_IsPressed);
}
