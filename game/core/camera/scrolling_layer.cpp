/*
 * Shifts a layer sideways by its share of an offset, counted from a remembered start or from where
 * it stands.
 */
#include "game/core/camera/scrolling_layer.h"

COMPONENT(ScrollingLayer, Component, scrollingSpeed)

void ScrollingLayer::SetTotalOffset(float offset) {
    const Vector3 position = Owner().Position();
    if (!m_StartingX) m_StartingX = position.x;
    Owner().SetPositionXY({*m_StartingX + scrollingSpeed * offset, position.y});
}

void ScrollingLayer::AddScrolling(float delta) {
    const Vector3 position = Owner().Position();
    // Stored before the move, so a later SetTotalOffset still counts from the first position.
    if (!m_StartingX) m_StartingX = position.x;
    Owner().SetPositionXY({position.x + scrollingSpeed * delta, position.y});
}
