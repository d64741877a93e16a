#include "game/puzzle/screen/puzzle_close_up.h"

#include "engine/drawing/camera.h"
#include "game/keyboards/keyboards.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_zoom.h"
#include "game/puzzle/types/bird/birdie_controller.h"

COMPONENT(PuzzleCloseUp, Component)

namespace {
constexpr float ToSlots = 0.4f, ToWork = 0.7f;  // seconds of the way
constexpr float SameSize = 0.01f;
constexpr float RestAtSlots = 0.3f;  // seconds after the last block was let go: the next may be taken at once

bool IsBirdWaiting() { return BirdieController::Instance() && BirdieController::Instance()->IsReady(); }

CameraZoom::AutoZoom Towards(const Rect& view, float duration) {
    return {.target = view.Center(), .size = view.Height() / 2, .duration = duration, .enableInputAfterDone = true};
}
}  // namespace

void PuzzleCloseUp::SetViews(const Views& views) {
    m_Views = views;
    m_IsWorkDue = true;
    ForgetViewBeforeSlots();
}

void PuzzleCloseUp::OnFrame() {
    UpdateSlots();
    if (m_Views.atWork && !IsShowingSlots() && !IsRiverPuzzleKind()) UpdateWork();
}

// ---- While a block is carried

// The next block may be taken while the view is still on its way back: then it turns round.
void PuzzleCloseUp::ShowSlots() {
    if (!m_Views.slots || (IsShowingSlots() && !m_IsLeavingSlots) || ShowingKeyboard() || !IsBirdWaiting()) return;
    PuzzleCameraZoom& zoom = *Get<PuzzleCameraZoom>();
    if (!m_IsLeavingSlots) {
        const Rect view = Get<Camera>()->View();
        if (zoom.IsAutoZooming() || view.Height() <= m_Views.slots->Height() + SameSize) return;
        m_ViewBeforeSlots = view;
    }
    m_IsLeavingSlots = false;
    m_RestAtSlots = RestAtSlots;
    CameraZoom::AutoZoom way = Towards(*m_Views.slots, ToSlots);
    way.enableInputAfterDone = false;
    zoom.SetAutoZoom(way);
}

// A bird that only shakes its head leaves the view as it is; its answer, a keyboard and the player show another one.
void PuzzleCloseUp::UpdateSlots() {
    if (!IsShowingSlots()) return;
    PuzzleCameraZoom& zoom = *Get<PuzzleCameraZoom>();
    const bool isHeld = Grabbable::PlayerGrabCount() > 0, isMoving = zoom.IsAutoZooming();
    const bool isElsewhere = !isHeld && !isMoving && Get<Camera>()->View().Height() > m_Views.slots->Height() + SameSize;
    if (ShowingKeyboard() || isElsewhere) return ForgetViewBeforeSlots();
    m_RestAtSlots = isHeld ? RestAtSlots : m_RestAtSlots - Time::Delta();
    if (m_RestAtSlots > 0 || isMoving || !IsBirdWaiting()) return;
    m_IsLeavingSlots = true;
    zoom.SetAutoZoom(Towards(*m_ViewBeforeSlots, ToSlots));
}

void PuzzleCloseUp::ForgetViewBeforeSlots() {
    m_ViewBeforeSlots.reset();
    m_IsLeavingSlots = false;
}

// ---- While the bird waits

void PuzzleCloseUp::UpdateWork() {
    PuzzleCameraZoom& zoom = *Get<PuzzleCameraZoom>();
    const auto puzzle = PuzzleBaseController::Instance();
    if (!IsBirdWaiting() || ShowingKeyboard() || !puzzle || puzzle->IsPuzzleSolved()) {
        m_IsWorkDue = true;
        return;
    }
    const bool isBusy = zoom.IsAutoZooming() || Get<PuzzleCameraHandler>()->IsFollowing() || Grabbable::PlayerGrabCount() > 0;
    if (isBusy || !std::exchange(m_IsWorkDue, false) || zoom.IsCurrentlyZoomDifference()) return;
    zoom.SetAutoZoom(Towards(*m_Views.atWork, ToWork));
}
