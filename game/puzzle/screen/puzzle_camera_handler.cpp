/*
 * Moves the camera along a straight line in a set time, and passes switches, sizes and bounds on
 * to the drag and zoom components beside it. Follow stores a way, and OnFrame walks it until the
 * timer is full, which ends the state. Three of the bounds setters read the camera's present
 * position, so the camera has to stand at the wanted place before they are called.
 */
#include "game/puzzle/screen/puzzle_camera_handler.h"

#include "engine/drawing/camera.h"
#include "game/core/util/resolution_utils.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/screen/puzzle_camera_swipe.h"
#include "game/puzzle/screen/puzzle_camera_zoom.h"

COMPONENT(PuzzleCameraHandler, Component, isPlayerInputEnabled, isVerticalScrollingEnabled)

void PuzzleCameraHandler::OnCreate() { DisablePlayerInput(); }

void PuzzleCameraHandler::OnStart() { m_OrthoSize = CameraOrthographicSize(); }

void PuzzleCameraHandler::OnFrame() {
    if (!IsFollowing()) return;
    // Capped at m_MoveTime, so the last step lands exactly on the end and the comparison for
    // equality below is sure to succeed.
    m_MoveTimer = std::min(m_MoveTimer + Time::Delta(), m_MoveTime);
    // After 0.5 of 2 seconds the share is 0.25. A time of 0 counts as arrived, which avoids
    // dividing by zero.
    ForcePosition(Lerp(m_ScrollLerpStart, m_ScrollLerpEnd, m_MoveTime > 0 ? m_MoveTimer / m_MoveTime : 1));
    if (m_MoveTimer == m_MoveTime) SetToInvalid();
}

Camera& PuzzleCameraHandler::GetCamera() const { return *Get<Camera>(); }
PuzzleCameraSwipe& PuzzleCameraHandler::GetPuzzleCameraSwipe() const { return *Get<PuzzleCameraSwipe>(); }
PuzzleCameraZoom& PuzzleCameraHandler::GetPuzzleCameraZoom() const { return *Get<PuzzleCameraZoom>(); }

// ---- The player's input

void PuzzleCameraHandler::EnablePuzzleCameraInput() { GetPuzzleCameraSwipe().SetPuzzleInputEnabled(true); }

// Passes on isPlayerInputEnabled instead of true: while that flag is off, enabling leaves both
// drag and zoom off.
void PuzzleCameraHandler::EnablePlayerInput() {
    EnablePlayerSwipe();
    GetPuzzleCameraZoom().SetPlayerInput(isPlayerInputEnabled);
}

void PuzzleCameraHandler::DisablePlayerInput() {
    DisablePlayerSwipe();
    GetPuzzleCameraZoom().SetPlayerInput(false);
}

void PuzzleCameraHandler::EnablePlayerSwipe() { GetPuzzleCameraSwipe().SetPlayerInput(isPlayerInputEnabled); }

void PuzzleCameraHandler::DisablePlayerSwipe() {
    GetPuzzleCameraSwipe().ResetSwiping();  // a glide would go on without bounds
    GetPuzzleCameraSwipe().SetPlayerInput(false);
}

// ---- Size and bounds

float PuzzleCameraHandler::CameraOrthographicSize() const { return GetCamera().Size(); }

// Counts from the stored size, not from the camera's present one: 5 with a multiplier of 1.2 and
// an addition of 1 gives 7 on a box-shaped screen and 6 elsewhere.
float PuzzleCameraHandler::GetCameraSize(float multiplier, float iPadCameraSizeAddition) const {
    const bool isBox = ResolutionUtils::GetScreenAspectType() == EScreenAspectType::Box;
    return m_OrthoSize * multiplier + (isBox ? iPadCameraSizeAddition : 0);
}

void PuzzleCameraHandler::SetCameraSize(float size) {
    GetCamera().SetSize(size);
    GetPuzzleCameraZoom().SetDefaultZoomValue(size);
    GetPuzzleCameraZoom().orthoSizeMax = size;
    GetPuzzleCameraSwipe().RefreshDimensions();
}

void PuzzleCameraHandler::SetSwipeScreenBounds() {
    const Vector3 at = Owner().Position();
    GetPuzzleCameraSwipe().SetScreenBounds(at.x, at.x, at.y, at.y);
}

void PuzzleCameraHandler::SetSwipeScreenBoundsTop() { GetPuzzleCameraSwipe().SetScreenBoundsTop(Owner().Position().y); }
void PuzzleCameraHandler::SetSwipeScreenBoundsBottom() { GetPuzzleCameraSwipe().SetScreenBoundsBottom(Owner().Position().y); }
void PuzzleCameraHandler::SetSwipeScreenBoundsEdgeRight(float edge) { GetPuzzleCameraSwipe().SetScreenBoundsEdgeRight(edge); }

// ---- Moving

Vector3 PuzzleCameraHandler::ForcePosition(Vector2 position) {
    Owner().SetPositionXY(position);
    return Owner().Position();
}

void PuzzleCameraHandler::SetAutoScrollToStartPointWithDuration(float duration) {
    Follow(EState::FollowToStartPoint, Owner().Position().XY(), m_CameraStartPos, duration);
}

// Begins at the puzzle's start, wherever the camera is: Follow puts it there at once. Without
// vertical scrolling the height of the start is kept all the way.
void PuzzleCameraHandler::SetAutoScrollToEndPoint(float totalDuration) {
    if (IsRiverPuzzleKind()) return;
    const Vector2 end{m_CameraEndPos.x, isVerticalScrollingEnabled ? m_CameraEndPos.y : m_CameraStartPos.y};
    Follow(EState::FollowToEndPoint, m_CameraStartPos, end, totalDuration);
}

void PuzzleCameraHandler::Follow(EState state, Vector2 from, Vector2 to, float duration) {
    m_CurrentState = state;
    m_ScrollLerpStart = from;
    m_ScrollLerpEnd = to;
    m_MoveTimer = 0;
    m_MoveTime = std::max(duration, 0.f);
    ForcePosition(from);
}
