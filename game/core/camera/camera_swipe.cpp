/*
 * Moves the camera against the finger's movement and keeps its view inside a rectangle. A touch
 * from WorldInput starts the DragToMove routine, which runs DragStep while the finger is followed
 * and then GlideStep until the movement has died down; OnFrame pulls the camera back through
 * CheckBounds. The steps share m_Delta, and the bounds work reads m_HalfExtent, which
 * RefreshDimensions must bring up to date after a change of the camera's size.
 */
#include "game/core/camera/camera_swipe.h"

#include "engine/drawing/camera.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/camera/camera_zoom.h"
#include "game/core/input/world_input.h"

COMPONENT(CameraSwipe, Component, sensitivity, swipeForce, inertia, openMenuThresholdMax, overshootMax, ShowBackgroundFirework)

namespace {
constexpr float SettledDistance = 0.001f;  // nearer to its bounds the camera stops creeping, so that scenery can be kept
constexpr float HighestFirework = 0.75f;   // of the way up to the view's edge
constexpr int OneSmallFireworkIn = 3;
}  // namespace

void CameraSwipe::OnCreate() {
    m_MyCamera = Get<Camera>();
    m_CameraZoomInput = Get<CameraZoom>();
    m_WorldInput = Object::FindFirst<WorldInput>(EFind::AlsoInactive);
    SubscribeTouchEvents();
    RefreshDimensions();
}

void CameraSwipe::OnFrame() {
    if (!m_IsScreenBounds || !m_IsSwipeEnabled) return;
    RefreshDimensions();
    CheckBounds();
}

// ---- The finger

void CameraSwipe::SubscribeTouchEvents() {
    if (!m_WorldInput) return;
    // Removing first leaves a single subscription when this is called again.
    UnsubscribeTouchEvents();
    m_WorldInput->onTouchDown.Add(this, &CameraSwipe::OnTouchDown);
    m_WorldInput->onTouchUp.Add(this, &CameraSwipe::OnTouchUp);
}

void CameraSwipe::UnsubscribeTouchEvents() {
    if (!m_WorldInput) return;
    m_WorldInput->onTouchDown.Remove(this, &CameraSwipe::OnTouchDown);
    m_WorldInput->onTouchUp.Remove(this, &CameraSwipe::OnTouchUp);
}

void CameraSwipe::OnTouchDown(Object* touch) {
    m_TotalDragDelta = 0;  // in any case, or no touch would be a tap after a last drag
    if (!m_IsPlayerInputEnabled) return;
    m_IsDragging = true;
    // Two routines at once would both move the camera in a frame, so the latest touch ends the one
    // before.
    m_Drag.Stop();
    m_Drag = DragToMove(touch);
}

void CameraSwipe::OnTouchUp(Object*) {
    if (!m_IsPlayerInputEnabled) return;
    m_IsDragging = false;
    m_IsSwipeEnabled = true;
}

// Of several fingers it follows the middle, so that a pinch zooms around that point instead of pulling the world aside.
Routine CameraSwipe::DragToMove(Ref<Object> touch) {
    Vector2 previous = m_WorldInput->TouchCentre();
    while (IsFollowing(touch)) {
        const Vector2 centre = m_WorldInput->TouchCentre();
        // While the zoom is off the centre is still tracked, or the camera would jump by the whole
        // missed way once it is on again.
        if (!m_CameraZoomInput || m_CameraZoomInput->IsZoomEnabled()) DragStep(centre - previous, swipeForce);
        previous = centre;
        co_await EndOfFrame();
    }
    while (m_Delta.Length() > RestingDelta) {
        GlideStep(swipeForce);
        co_await EndOfFrame();
    }
    m_Delta = {};
}

bool CameraSwipe::IsFollowing(const Ref<Object>& touch) const {
    return m_IsDragging && m_IsSwipeEnabled && touch && touch->Get<PuzzleScreenTouch>()->IsOn();
}

// The touch moves through the world with the camera, and only that brings the movement to rest under a resting finger.
void CameraSwipe::DragStep(Vector2 touchMovement, float force) {
    const Vector2 wanted{m_IsHorizontalSwipeEnabled ? -touchMovement.x : 0, m_IsVerticalSwipeEnabled ? -touchMovement.y : 0};
    // At a sensitivity of 2 the old movement is kept whole, as Lerp halves it and the factor
    // doubles it. Under a resting finger, a camera step of 0.2 * m_Delta comes back as an opposite
    // wanted movement, which leaves 0.8 of m_Delta.
    m_Delta = Lerp(m_Delta, wanted, 0.5f) * sensitivity;
    const Vector2 step = m_Delta * Clamp01(force);
    Owner().SetPositionXY(Owner().Position().XY() + step);
    m_TotalDragDelta += step.Length();
    if (!m_IsScreenBounds) return;
    RefreshDimensions();
    CheckBounds();
}

void CameraSwipe::GlideStep(float force) {
    const Vector2 position = Owner().Position().XY();
    if (m_IsScreenBounds) {
        // Let go beyond a bound, it would first leap further out.
        const Vector2 wayBack = PositionInBounds() - position;
        // Opposite signs mean that the glide leads away from the bounds on this axis, so it stops
        // there while the other axis glides on. Inside the bounds the way back is 0 and nothing
        // stops.
        if (wayBack.x * m_Delta.x < 0) m_Delta.x = 0;
        if (wayBack.y * m_Delta.y < 0) m_Delta.y = 0;
    }
    Owner().SetPositionXY(position + m_Delta * Clamp01(force));
    m_Delta *= 1 - Clamp01(inertia);
}

void CameraSwipe::ResetSwiping() {
    m_Drag.Stop();
    m_Delta = {};
    // Swiping comes back only where a drag was cut off; if it was switched off with no drag under
    // way, it stays off.
    if (std::exchange(m_IsDragging, false)) m_IsSwipeEnabled = true;
}

void CameraSwipe::OnReset() {
    ResetSwiping();
    m_IsSwipeEnabled = true;
}

void CameraSwipe::SetPlayerInput(bool isEnabled) {
    m_IsPlayerInputEnabled = m_IsScreenBounds = m_IsSwipeEnabled = isEnabled && m_IsPuzzleInputEnabled;
}

// ---- Bounds

void CameraSwipe::SetScreenBounds(float minX, float maxX, float minY, float maxY) {
    // The half extent at the largest size turns limits of the centre into edges: with orthoSizeMax
    // 7.5 and aspect 2, a minX of 0 puts the left edge at -15. m_HalfExtent keeps that size until
    // the next refresh.
    RefreshDimensions(m_CameraZoomInput ? m_CameraZoomInput->orthoSizeMax : m_MyCamera->Size());
    SetScreenBoundsEdges({Vector2{minX, minY} - m_HalfExtent, Vector2{maxX, maxY} + m_HalfExtent});
}

// The edge stays put when the size changes later: a maxY of 3 at size 5 sets it to 8, and at size
// 4 the centre may then rise to 4.
void CameraSwipe::SetScreenBoundsTop(float maxY) { m_Bounds.max.y = maxY + m_MyCamera->Size(); }
void CameraSwipe::SetScreenBoundsBottom(float minY) { m_Bounds.min.y = minY - m_MyCamera->Size(); }

Vector2 CameraSwipe::PositionInBounds() const {
    const Vector3 position = Owner().Position();
    // The lower limit is applied last and so wins: for bounds from 0 to 10 and a half of 6, the
    // upper limit gives at most 4, which the lower one lifts to 6.
    const auto within = [](float at, float half, float min, float max) { return std::max(min + half, std::min(at, max - half)); };
    return {within(position.x, m_HalfExtent.x, m_Bounds.min.x, m_Bounds.max.x),
            within(position.y, m_HalfExtent.y, m_Bounds.min.y, m_Bounds.max.y)};
}

bool CameraSwipe::CheckBounds() {
    if (m_Bounds.min == m_Bounds.max) return true;  // it has none yet; a zoom keeps to them also while fingers are off
    const Vector2 target = PositionInBounds(), beyond = Owner().Position().XY() - target;
    if (beyond == Vector2()) return true;
    const auto left = [this](float way) {
        // Halves the distance per call, not per frame: 1 unit beyond becomes 0.5, then 0.25, until
        // it is under SettledDistance and snaps to the bound. A frame with both a DragStep and
        // OnFrame can halve it twice.
        return std::abs(way) < SettledDistance ? 0 : Clamp(way / 2, -overshootMax, overshootMax);
    };
    Owner().SetPositionXY(target + Vector2{left(beyond.x), left(beyond.y)});
    return true;
}

// ---- The view

void CameraSwipe::RefreshDimensions() { RefreshDimensions(m_MyCamera->Size()); }
void CameraSwipe::RefreshDimensions(float orthoSize) { m_HalfExtent = {orthoSize * m_MyCamera->Aspect(), orthoSize}; }

void CameraSwipe::ShowBackgroundFirework() const {
    const auto effects = CachePuzzleEffects::Instance();
    if (!effects) return;
    const float x = Random::Float(GetCurrentPosLeft(), GetCurrentPosRight());
    // With the camera at 0 and a half height of 4, y runs from -2 up to Lerp(-2, 4, 0.75) = 2.5.
    const float lowest = Owner().Position().y - m_HalfExtent.y / 2;
    const float y = Random::Float(lowest, Lerp(lowest, GetCurrentPosTop(), HighestFirework));
    const bool isSmall = Random::Int(0, OneSmallFireworkIn) == 0;
    effects->ShowEffect(isSmall ? EffectType::ConfettiBackgroundSmall : EffectType::ConfettiBackgroundBig, {x, y});
}
