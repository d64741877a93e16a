/*
 * Changes the camera's size in one of two modes per frame: along a curve while an automatic zoom
 * runs, otherwise by the player's pinch and wheel. The player's changes go through AddToSize,
 * which clamps them, and then through RefreshDimensions, so that the swipe on the same object
 * learns the new view and pulls it into its bounds. SetAutoZoom switches the player's zoom and the
 * swipe off, and FinishAutoZoom asks for input again only if told to.
 */
#include "game/core/camera/camera_zoom.h"

#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/interface/event_system.h"
#include "game/core/camera/camera_swipe.h"
#include "game/core/context/tuner.h"
#include "game/core/input/world_input.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/time_utils.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"

COMPONENT(CameraZoom, Component, orthoSizeMin, orthoSizeMax, orthoZoomSpeed, orthoMouseWheelStep, pressHoldZoomSpeed, inertia,
          enableInertia, PressHoldZoomIn, PressHoldZoomOut)

namespace {
constexpr float RestingPixels = 0.01f;  // a pinch's glide ends below it

PuzzleCameraHandler* PuzzleCamera() { return SceneLauncher::IsPuzzle() ? PuzzleCameraHandler::Instance() : nullptr; }
}  // namespace

void CameraZoom::OnCreate() {
    m_MyCamera = Get<Camera>();
    m_CameraSwipeInput = Get<CameraSwipe>();
    m_WorldInput = Object::FindFirst<WorldInput>(EFind::AlsoInactive);
}

void CameraZoom::OnStart() { m_DefaultZoomValue = m_MyCamera->Size(); }

void CameraZoom::OnFrame() {
    if (m_IsAutoZooming) return UpdateCycleAutoZoom();
    UpdateCycleNormal();
}

// ---- By the player

void CameraZoom::SetPlayerInput(bool isEnabled) {
    m_IsZoomEnabled = isEnabled;
    if (!isEnabled) m_Delta = 0;
}

void CameraZoom::UpdateCycleNormal() {
    if (!m_IsZoomEnabled || !m_IsPlayerZoomEnabled) return;
    // Dropping the pinch here keeps an old glide from going on when the world's input returns.
    if (!m_WorldInput || !m_WorldInput->IsEnabled() || m_WorldInput->IsPaused()) {
        m_Delta = 0;
        m_IsPinchZooming = false;
        return;
    }
    UpdatePinch();
    UpdateWheel();
}

// Only the world's fingers count, not one that holds a button.
void CameraZoom::UpdatePinch() {
    const Touch* pair[2] = {};
    int count = 0;
    for (const Touch& touch : Input::Touches()) {
        if (touch.IsOver() || !m_WorldInput->FindTouch(touch.id)) continue;
        if (count < 2) pair[count] = &touch;
        ++count;
    }

    if (count == 2) {
        const Vector2 span = pair[0]->position - pair[1]->position;
        // The distance before this frame less the distance now: fingers closing from 100 to 90
        // pixels give 10, and a positive value enlarges the size.
        m_Delta = (span - pair[0]->delta + pair[1]->delta).Length() - span.Length();
        if (m_Delta != 0) m_IsPinchZooming = true;
    } else {
        // One finger left over keeps the flag set although the glide already runs. With an inertia
        // of 0.16, a delta of 10 becomes 8.4 in the first frame.
        if (count == 0) m_IsPinchZooming = false;
        m_Delta = enableInertia && std::abs(m_Delta) > RestingPixels ? m_Delta * (1 - Clamp01(inertia)) : 0;
    }
    AddTouchZoom(m_Delta);
}

void CameraZoom::UpdateWheel() {
    if (Input::Wheel() == 0 || EventSystem::RectangleAt(Input::PointerPosition())) return;
    // Negated, so that a positive wheel value shrinks the size and zooms in.
    AddMouseZoom(-Input::Wheel() * orthoMouseWheelStep);
}

void CameraZoom::AddTouchZoom(float pixelsCloser) {
    if (pixelsCloser == 0) return;
    const Tuner& tuner = *Tuner::Instance();
    AddToSize(orthoZoomSpeed * pixelsCloser * tuner.pinchZoomDPIMultiply * tuner.GetScreenDPI());
    RefreshDimensions();
}

void CameraZoom::AddMouseZoom(float zoomStep) {
    if (zoomStep == 0) return;
    AddToSize(zoomStep);
    RefreshDimensions();
}

void CameraZoom::PressHoldZoomIn() {
    // At 1.8 a second, a frame of 0.02 seconds takes 0.036 off the size.
    PressHoldZoomChangeValue(-TimeScaleIndependentUpdate::DeltaTime() * pressHoldZoomSpeed);
    RefreshDimensions();
}

void CameraZoom::PressHoldZoomOut() {
    PressHoldZoomChangeValue(TimeScaleIndependentUpdate::DeltaTime() * pressHoldZoomSpeed);
    RefreshDimensions();
}

// The clamp also brings back a size that an automatic zoom left beyond the limits: from 9 with a
// maximum of 7.5, a small step lands on 7.5.
void CameraZoom::AddToSize(float offset) { m_MyCamera->SetSize(Clamp(m_MyCamera->Size() + offset, orthoSizeMin, orthoSizeMax)); }

void CameraZoom::RefreshDimensions() {
    if (!m_CameraSwipeInput) return;
    m_CameraSwipeInput->RefreshDimensions();
    m_CameraSwipeInput->CheckBounds();
}

// ---- By itself

void CameraZoom::SetAutoZoom(const AutoZoom& zoom) {
    m_AutoZoom = zoom;
    // Kept as a copy, so the caller's curve need not outlive the call.
    m_AutoZoomCurve = zoom.curve ? *zoom.curve : Tuner::Instance()->cameraAutoZoomCurve;
    m_AutoZoomStart = Owner().Position().XY();
    m_AutoZoomStartSize = m_MyCamera->Size();
    // An immediate zoom starts with its timer at the end, so the next update already finishes it.
    m_AutoZoomTimer = zoom.isImmediate ? zoom.duration : 0;
    m_IsAutoZooming = true;
    SetPlayerInput(false);
    if (!m_CameraSwipeInput) return;
    m_CameraSwipeInput->ResetSwiping();  // a glide would carry the camera off its target
    m_CameraSwipeInput->SetSwipeEnabled(false);
}

void CameraZoom::UpdateCycleAutoZoom() {
    m_AutoZoomTimer = std::min(m_AutoZoomTimer + Time::Delta(), m_AutoZoom.duration);
    // A duration of 0 counts as the curve's end instead of dividing by 0.
    const float share = m_AutoZoomCurve.Evaluate(m_AutoZoom.duration > 0 ? m_AutoZoomTimer / m_AutoZoom.duration : 1);
    m_MyCamera->SetSize(Lerp(m_AutoZoomStartSize, m_AutoZoom.size, share));
    Owner().SetPositionXY(Lerp(m_AutoZoomStart, m_AutoZoom.target, share));
    // The exact comparison works because std::min returns the duration itself once the timer has
    // reached it.
    if (m_AutoZoomTimer == m_AutoZoom.duration) FinishAutoZoom();
}

void CameraZoom::FinishAutoZoom() {
    if (m_AutoZoom.isUpdateBoundsAfterDone) UpdateBoundsAfterZoom();
    m_IsAutoZooming = false;
    if (!m_AutoZoom.enableInputAfterDone) return;
    // In a puzzle the handler turns the input on in place of this component.
    if (auto* handler = PuzzleCamera()) return handler->EnablePlayerInput();
    EnablePlayerInput();
}

void CameraZoom::UpdateBoundsAfterZoom() {
    if (!m_CameraSwipeInput) return;
    // The automatic zoom sets the size without telling the swipe, so the half extent is brought up
    // to date before the handler sets the bounds.
    m_CameraSwipeInput->RefreshDimensions();
    if (auto* handler = PuzzleCamera()) {
        handler->SetSwipeScreenBoundsTop();
        handler->SetSwipeScreenBoundsBottom();
    }
}
