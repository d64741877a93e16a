/*
 * Moves the camera with one finger, lets it glide to rest and holds it within m_Bounds.
 * OnTouchDown decides whether a touch may begin a drag, DragToMove turns the finger's way into
 * steps, and CheckBounds puts the camera back inside. OnFrame hands the camera's horizontal way to
 * the scrolling layers, whatever moved it.
 */
#include "game/puzzle/screen/puzzle_camera_swipe.h"

#include "game/core/camera/camera_zoom.h"
#include "game/core/camera/scrolling_layer.h"
#include "game/core/context/tuner.h"
#include "game/keyboards/keyboards.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/screen/puzzle_screen_input.h"

COMPONENT(PuzzleCameraSwipe, CameraSwipe)

void PuzzleCameraSwipe::OnFrame() {
    CameraSwipe::OnFrame();
    if (!m_EnableLayerScrolling) return;
    // The exchange stores the new x and returns the old one: from 3 to 3.5 the way is 0.5, and the
    // layers get -0.5.
    const float x = Owner().Position().x, way = x - std::exchange(m_PreviousPosX, x);
    if (way == 0) return;
    for (const Ref<ScrollingLayer>& layer : m_ScrollingLayers) {
        if (layer) layer->AddScrolling(-way);
    }
}

void PuzzleCameraSwipe::OnTouchDown(Object* touch) {
    const auto input = PuzzleScreenInput::Instance();
    if (!input || input->IsUiButtonDown() || !touch || input->IsMultiTouch()) return;
    // A touch on the area of a showing keyboard does not begin a drag.
    const VirtualInstrumentManager* keyboard = ShowingKeyboard();
    if (!keyboard || !keyboard->IsInsideTouchArea(touch->Position().XY())) CameraSwipe::OnTouchDown(touch);
}

Routine PuzzleCameraSwipe::DragToMove(Ref<Object> touch) {
    const float force = IsRiverPuzzleKind() ? Tuner::Instance()->puzzleSwipeForceRiver : swipeForce;
    Vector2 previous = touch->Position().XY();
    m_Delta = {};
    while (IsFollowing(touch) && !m_WorldInput->IsMultiTouch()) {
        const Vector2 point = touch->Position().XY();
        if (!m_CameraZoomInput || m_CameraZoomInput->IsZoomEnabled()) DragStep(point - previous, force);
        // Also kept up while zooming is disabled and the step is left out, or the camera would
        // later jump by the whole missed way.
        previous = point;
        co_await EndOfFrame();
    }
    while (m_Delta.Length() > RestingDelta) {
        GlideStep(force);
        if (m_IsScreenBounds) CheckBounds();
        co_await EndOfFrame();
    }
}

bool PuzzleCameraSwipe::CheckBounds() {
    // Equal corners count as no bounds. A running automatic zoom is left alone, as being pulled
    // back would disturb its way.
    if (m_Bounds.min == m_Bounds.max || (m_CameraZoomInput && m_CameraZoomInput->IsAutoZooming())) return true;
    const Vector2 position = Owner().Position().XY(), inside = PositionInBounds();
    // Only the axis that met its limit loses its speed, so a slanting glide goes on along the
    // edge.
    if (inside.x != position.x) m_Delta.x = 0;
    if (inside.y != position.y) m_Delta.y = 0;
    if (inside != position) Owner().SetPositionXY(inside);
    return true;
}

void PuzzleCameraSwipe::EnableLayerScrolling(bool enable) {
    // Taken afresh, so that the way covered while scrolling was off does not reach the layers in
    // one leap.
    m_PreviousPosX = Owner().Position().x;
    m_EnableLayerScrolling = enable;
}

bool PuzzleCameraSwipe::IsOverCameraSwipeBounds(Vector2 position, bool includeX, bool includeY,
                                                float extraNoteBlockMargin) const {
    // With slots 1 wide, a margin of 2 and bounds from 0 to 20, positions up to 2 and from 18 on
    // count as over.
    const float margin = GridManager::Instance()->slotSize * extraNoteBlockMargin;
    const auto isOver = [&](float at, float min, float max) { return at <= min + margin || at >= max - margin; };
    return (includeX && isOver(position.x, m_Bounds.min.x, m_Bounds.max.x)) ||
           (includeY && isOver(position.y, m_Bounds.min.y, m_Bounds.max.y));
}
