/*
 * Keeps two flags, shown and pressed, and a pose with a size, and puts them on the hand's object
 * again whenever one changes, so pose and size can be set independently. Glide moves such a hand
 * step by step toward an aim.
 */
#include "game/tutorials/hint_hand.h"

#include "engine/drawing/sprite_renderer.h"
#include "engine/interface/image.h"

COMPONENT(HintHand, Component, picture, touchMark, pointing, pressing)

void Glide::Step(Object& hand, Vector3 aim) {
    // With the defaults the first step covers 0.05 of the way, and the share then becomes 0.05 +
    // 0.95 * 0.005 = 0.05475. It stays below 1, so the hand cannot overshoot.
    hand.SetPositionXY(Lerp(hand.Position(), aim, share).XY());
    Grow();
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
    m_Pose = {.angle = Lerp(m_Pose.angle, pose.angle, share), .scale = Lerp(m_Pose.scale, pose.scale, share)};
    Owner().SetLocalAngle(m_Pose.angle);
    SetSize(m_Size);
}

void HintHand::SetSize(float size) {
    m_Size = size;
    Owner().SetLocalScale(m_Pose.scale * size);
}

void HintHand::Refresh() {
    const Asset<Sprite>& sprite = m_IsPressed ? pressing : pointing;
    if (const auto image = picture->Get<Image>()) image->SetSprite(sprite);
    if (const auto renderer = picture->Get<SpriteRenderer>()) renderer->sprite = sprite;
    Tintable::Of(*picture).SetShown(m_IsShown);
    if (touchMark) touchMark->SetActive(m_IsShown && m_IsPressed);
}
