/*
 * Keeps a table of active finger ids, each with a touch object from a pool that grows on demand. A
 * subclass calls AddTouch on a press, moves what FindTouch returns on a hold, and asks IsTap
 * before RemoveTouch on a release. Whether a pooled touch is switched on is what marks it as
 * taken, so the table and the switches must change together. Cancelling goes through the
 * subclass's OnButtonUp, while pausing and removing bypass it.
 */
#include "game/core/input/world_input.h"

#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/physics/physics.h"
#include "game/core/camera/camera_swipe.h"
#include "game/core/input/touch_input.h"

COMPONENT(WorldInput, Component, touchPrefab, tapHitRadius, clickDistanceThreshold, uiMask, SetPlayerInputDisabled)

namespace {
constexpr float ShortestReach = 0.05f;  // of the search for the closest, without the extra radius
constexpr float WobbleInches = 0.12f;   // so far a child's tap may slide, also where that is much of a small screen

Object* OwnerOf(const Collider* collider) { return collider ? &collider->Owner() : nullptr; }
}  // namespace

void WorldInput::OnCreate() {
    m_ActiveTouches.reserve(TOUCH_CACHE_MAX);
    m_ListTempTouchIds.reserve(TOUCH_CACHE_MAX);
    while (std::ssize(m_Pool) < TOUCH_CACHE_MAX) CreateNewTouchObject();
}

// A release can get lost, as when the driver is switched off under a finger.
void WorldInput::OnLateFrame() {
    const TouchInput* driver = TouchInput::Instance();
    // This runs after the driver has counted the frame's fingers. Only a driver with a receiver
    // can prove by a zero that touches kept here are stale; without one they are left alone.
    if (IsActiveTouches() && driver && driver->IsActive() && driver->ActiveTouchCount() == 0) FlushActiveTouches();
}

void WorldInput::CancelTouch(int touchId, Vector2 screenPoint) {
    // While this is raised IsTap says no, so the subclass can run its usual release without
    // triggering a tap.
    const RaisedFlag cancelling(m_IsCancelling);
    OnButtonUp(screenPoint, touchId);
}

void WorldInput::FlushActiveTouches() {
    m_ListTempTouchIds.clear();
    // The ids are copied because each release takes its entry out of m_ActiveTouches, which would
    // upset a loop over it.
    for (const ActiveTouch& active : m_ActiveTouches) m_ListTempTouchIds.push_back(active.id);
    // Goes by index and reads the size anew, since a nested flush clears and refills this very
    // list. An id that is gone by then has to be harmless to OnButtonUp, as it is in BasicInput.
    for (size_t i = 0; i < m_ListTempTouchIds.size(); ++i) CancelTouch(m_ListTempTouchIds[i]);  // a listener may flush too
}

void WorldInput::Pause() {
    // Raised first, so that whoever gets the "Drop" of a removed touch already finds the input
    // paused.
    m_IsPaused = true;
    RemoveAllTouches();
}

void WorldInput::Continue(bool isRemoveTouches) {
    m_IsPaused = false;
    if (isRemoveTouches) RemoveAllTouches();
}

// Takes the front one until none is left instead of iterating, because the "Drop" that a removal
// sends may lead to further removals.
void WorldInput::RemoveAllTouches() {
    while (IsActiveTouches()) RemoveTouch(m_ActiveTouches.front().id);
    m_ListVirtualInstrumentTouchId.clear();
}

void WorldInput::ResetSwiping() {
    if (CameraSwipe* swipe = Swipe()) swipe->ResetSwiping();
    RemoveAllTouches();
}

PuzzleScreenTouch* WorldInput::FindTouch(int touchId) const {
    const auto found = std::ranges::find(m_ActiveTouches, touchId, &ActiveTouch::id);
    return found == m_ActiveTouches.end() ? nullptr : found->touch;
}

Vector2 WorldInput::TouchCentre() const {
    Vector2 sum;
    for (const ActiveTouch& active : m_ActiveTouches) sum += active.touch->Owner().Position().XY();
    // With no touches the factor is zero and the result is the origin. Touches at (1, 2) and (3,
    // 4) add up to (4, 6), and half of that is (2, 3).
    return sum * DivideOrZero(1, ActiveTouchCount());
}

Vector2 WorldInput::GetPosition(Vector2 screenPoint) {
    // Looked up on first use, so creating the input needs no camera yet. As long as there is none,
    // every point maps to the origin.
    if (!m_Camera) SetCamera();
    return m_Camera ? m_Camera->ScreenToWorld(screenPoint) : Vector2();
}

Object* WorldInput::CastHit(Vector2 point, LayerMask mask, bool isExtraRadius) const {
    return OwnerOf(Physics::At(point, mask, isExtraRadius ? tapHitRadius : 0));
}

Object* WorldInput::CastHitClosest(Vector2 point, LayerMask mask, bool isExtraRadius) const {
    // A search for the closest needs some reach even without the extra radius, where CastHit makes
    // do with zero.
    return OwnerOf(Physics::Closest(point, mask, isExtraRadius ? tapHitRadius : ShortestReach));
}

bool WorldInput::WantsTouchAt(Vector2 screenPoint) {
    return !m_IsPaused && CastHit(GetPosition(screenPoint), LayerMask::All(), true);
}

void WorldInput::NotifyTouchDown(Object* touchObject, int touchId) {
    onTouchDown.Raise(touchObject);
    onTouchDownWithId.Raise(touchObject, touchId);
}

void WorldInput::SetCamera() { m_Camera = Camera::Main(); }

CameraSwipe* WorldInput::Swipe() {
    if (!m_Camera) SetCamera();
    return m_Camera ? m_Camera->Get<CameraSwipe>() : nullptr;
}

PuzzleScreenTouch& WorldInput::AddTouch(Vector2 screenPoint, int touchId) {
    // A second press with an active id only moves its touch; type and haste stay as they were.
    PuzzleScreenTouch* touch = FindTouch(touchId);
    if (!touch) {
        touch = &GetFreeTouchObject();
        // Switching it on takes it out of the free ones. The fields after it are set anew because
        // a pooled touch still has those of its last finger.
        touch->SetOn(true);
        touch->touchType = EWorldTouchType::Normal;
        touch->isHasty = EventSystem::IsHasty(touchId);
        m_ActiveTouches.push_back({touchId, touch});
        // Only the step to exactly two turns all active touches into zooming ones, the first
        // included. A third finger stays Normal, and one that is left over stays Zoom.
        if (ActiveTouchCount() == 2) SetZoomTouch();
    }
    touch->Owner().SetPosition(GetPosition(screenPoint));
    return *touch;
}

void WorldInput::RemoveTouch(int touchId) {
    PuzzleScreenTouch* touch = FindTouch(touchId);
    // The entry goes before the touch is switched off: that sends "Drop", and its receiver must no
    // longer find this finger active.
    std::erase_if(m_ActiveTouches, [&](const ActiveTouch& active) { return active.id == touchId; });
    if (touch) touch->SetOn(false);
}

bool WorldInput::IsTap(const PuzzleScreenTouch& touch) {
    // Two pixels this far apart, taken into the world, give the wobble at the present zoom. At 200
    // dots per inch it is 24 pixels: with 100 pixels to a unit that is 0.24, so the default
    // threshold of 0.25 decides, and with 50 it is 0.48, which wins.
    const float wobble = Distance(GetPosition({}), GetPosition({WobbleInches * Screen::Dpi(), 0}));
    return !m_IsCancelling && Distance(m_ClickStart, touch.Owner().Position()) < std::max(clickDistanceThreshold, wobble);
}

PuzzleScreenTouch& WorldInput::GetFreeTouchObject() {
    const auto free = std::ranges::find(m_Pool, false, &Component::IsOn);
    return free == m_Pool.end() ? CreateNewTouchObject() : **free;
}

PuzzleScreenTouch& WorldInput::CreateNewTouchObject() {
    Object& object = touchPrefab ? Instantiate(*touchPrefab, {.parent = &Owner()}) : Object::Create("", &Owner());
    object.SetName(Join("Touch ", m_Pool.size() + 1));
    // A template may bring its own component; otherwise one is added.
    PuzzleScreenTouch* touch = object.Get<PuzzleScreenTouch>();
    if (!touch) touch = &object.AddComponent<PuzzleScreenTouch>();
    // Off means free, which is what GetFreeTouchObject looks for. AddTouch switches it on.
    touch->SetOn(false);
    return *m_Pool.emplace_back(touch);
}

void WorldInput::SetZoomTouch() {
    for (const ActiveTouch& active : m_ActiveTouches) active.touch->touchType = EWorldTouchType::Zoom;
}
