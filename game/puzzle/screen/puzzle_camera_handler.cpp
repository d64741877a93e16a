#include "game/puzzle/screen/puzzle_camera_handler.h"

#include "engine/drawing/camera.h"
#include "game/core/util/resolution_utils.h"
#include "game/keyboards/keyboards.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/screen/puzzle_camera_swipe.h"
#include "game/puzzle/screen/puzzle_camera_zoom.h"
#include "game/puzzle/types/bird/birdie_controller.h"

COMPONENT(PuzzleCameraHandler, Component, isPlayerInputEnabled, isVerticalScrollingEnabled)

namespace {
constexpr float SlotsZoomDuration = 0.4f, SameSize = 0.01f;
constexpr float RestAtSlots = 0.3f;  // seconds after the last block was let go: the next may be taken at once

bool IsBirdWaiting() { return BirdieController::Instance() && BirdieController::Instance()->IsReady(); }
}  // namespace

void PuzzleCameraHandler::OnCreate() { DisablePlayerInput(); }

void PuzzleCameraHandler::OnStart() { m_OrthoSize = CameraOrthographicSize(); }

void PuzzleCameraHandler::OnFrame() {
    UpdateSlotsView();
    if (!IsFollowing()) return;
    m_MoveTimer = std::min(m_MoveTimer + Time::Delta(), m_MoveTime);
    ForcePosition(Lerp(m_ScrollLerpStart, m_ScrollLerpEnd, m_MoveTime > 0 ? m_MoveTimer / m_MoveTime : 1));
    if (m_MoveTimer == m_MoveTime) SetToInvalid();
}

Camera& PuzzleCameraHandler::GetCamera() const { return *Get<Camera>(); }
PuzzleCameraSwipe& PuzzleCameraHandler::GetPuzzleCameraSwipe() const { return *Get<PuzzleCameraSwipe>(); }
PuzzleCameraZoom& PuzzleCameraHandler::GetPuzzleCameraZoom() const { return *Get<PuzzleCameraZoom>(); }

// ---- The player's input

void PuzzleCameraHandler::EnablePuzzleCameraInput() { GetPuzzleCameraSwipe().SetPuzzleInputEnabled(true); }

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

// ---- On a phone

// The next block may be taken while the view is still on its way back: then it turns round.
void PuzzleCameraHandler::ShowSlots() {
    if (!m_SlotsView || (IsShowingSlots() && !m_IsLeavingSlots) || ShowingKeyboard() || !IsBirdWaiting()) return;
    const float size = m_SlotsView->Height() / 2;
    if (!m_IsLeavingSlots) {
        if (GetPuzzleCameraZoom().IsAutoZooming() || CameraOrthographicSize() <= size + SameSize) return;
        m_ViewBeforeSlots = GetCamera().View();
    }
    m_IsLeavingSlots = false;
    m_RestAtSlots = RestAtSlots;
    GetPuzzleCameraZoom().SetAutoZoom({.target = m_SlotsView->Center(), .size = size, .duration = SlotsZoomDuration});
}

// A bird that only shakes its head leaves the view as it is; its answer, a keyboard and the player show another one.
void PuzzleCameraHandler::UpdateSlotsView() {
    if (!IsShowingSlots()) return;
    const bool isHeld = Grabbable::PlayerGrabCount() > 0, isMoving = GetPuzzleCameraZoom().IsAutoZooming();
    const bool isElsewhere = !isHeld && !isMoving && CameraOrthographicSize() > m_SlotsView->Height() / 2 + SameSize;
    if (ShowingKeyboard() || isElsewhere) return ForgetViewBeforeSlots();
    m_RestAtSlots = isHeld ? RestAtSlots : m_RestAtSlots - Time::Delta();
    if (m_RestAtSlots > 0 || isMoving || !IsBirdWaiting()) return;
    m_IsLeavingSlots = true;
    GetPuzzleCameraZoom().SetAutoZoom({.target = m_ViewBeforeSlots->Center(),
                                       .size = m_ViewBeforeSlots->Height() / 2,
                                       .duration = SlotsZoomDuration,
                                       .enableInputAfterDone = true});
}

void PuzzleCameraHandler::ForgetViewBeforeSlots() {
    m_ViewBeforeSlots.reset();
    m_IsLeavingSlots = false;
}

// ---- Moving

Vector3 PuzzleCameraHandler::ForcePosition(Vector2 position) {
    Owner().SetPositionXY(position);
    return Owner().Position();
}

void PuzzleCameraHandler::SetAutoScrollToStartPointWithDuration(float duration) {
    Follow(EState::FollowToStartPoint, Owner().Position().XY(), m_CameraStartPos, duration);
}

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
