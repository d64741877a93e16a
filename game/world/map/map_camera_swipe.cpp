/*
 * Moves a map's camera along x and keeps it within the screen bounds. Dragging and gliding both
 * step through MoveByDelta, where CheckBounds corrects the position and a correction ends the
 * motion.
 */
#include "game/world/map/map_camera_swipe.h"

COMPONENT(MapCameraSwipe, CameraSwipe)

void MapCameraSwipe::OnStart() {
    RefreshDimensions();
    SetSwipeEnabled(true);
}

void MapCameraSwipe::SetScreenBounds(float minX, float maxX, float minY, float maxY) {
    RefreshDimensions();
    // Half a view is added above and below, so minY and maxY limit the camera's centre, while x
    // limits the picture's edges.
    SetScreenBoundsEdges({{minX, minY - m_HalfExtent.y}, {maxX, maxY + m_HalfExtent.y}});
}

void MapCameraSwipe::FocusOnLevelButton(float x) {
    Owner().SetPositionXY({x, Owner().Position().y});
    CheckBounds();
}

bool MapCameraSwipe::CheckBounds() {
    if (!m_IsScreenBounds) return false;
    const float x = Owner().Position().x;
    Owner().SetPositionXY(PositionInBounds());
    return Owner().Position().x != x;
}

// The touch moves through the world with the camera, and only that brings the movement to rest under a resting finger.
Routine MapCameraSwipe::DragToMove(Ref<Object> touch) {
    m_Delta = {};
    float previous = touch->Position().x;
    while (IsFollowing(touch)) {
        const float finger = touch->Position().x, before = Owner().Position().x;
        // Averages the last step with the new one, so a finger going 0.2 left from rest moves the
        // camera right by 0.1 times the sensitivity.
        m_Delta.x = sensitivity * Lerp(m_Delta.x, previous - finger, 0.5f);
        MoveByDelta();
        previous = finger;
        m_TotalDragDelta += std::abs(Owner().Position().x - before);
        co_await EndOfFrame();
    }
    while (std::abs(m_Delta.x) > RestingDelta) {
        MoveByDelta();
        // An inertia of 0.1 keeps 90 percent per frame; with 0 only the map's ends would stop the
        // glide.
        m_Delta.x *= 1 - Clamp01(inertia);
        co_await EndOfFrame();
    }
}

void MapCameraSwipe::MoveByDelta() {
    Owner().SetPositionXY(Owner().Position().XY() + m_Delta * Clamp01(swipeForce));
    if (CheckBounds()) m_Delta = {};
}
