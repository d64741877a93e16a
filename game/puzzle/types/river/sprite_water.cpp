/*
 * Each frame puts the object at its starting local position plus an offset that turns about Z with
 * game time.
 */
#include "game/puzzle/types/river/sprite_water.h"

COMPONENT(SpriteWater, Component, magnitude, rate)

void SpriteWater::OnFrame() {
    const Vector3 offset = Quaternion::AboutZ(Time::Game() * rate) * Vector3(1, 1, 1) * magnitude;
    Owner().SetLocalPosition(m_TargetPosition + offset);
    m_CurrentOffsetY = -offset.y;
}
