/*
 * Steers a loose block with forces: it flies to freeFloatTarget and then drifts between random
 * points around it. OnStep leaves a falling block alone, keeps a slotted one straight, follows one
 * that is held, and asks FreeForce for the push on a free one. FreeForce chooses between settling
 * where it was let go, heading home and idling, by m_IsPassiveMode and m_IsReachedFloatTarget. A
 * block that lies badly gives its column back and asks the builder for another; SetFloatTarget
 * then sends it on its way.
 */
#include "game/puzzle/pieces/floating_bird_behaviour.h"

#include "engine/drawing/camera.h"
#include "engine/interface/event_system.h"
#include "engine/physics/physics.h"
#include "game/core/context/tuner.h"
#include "game/keyboards/keyboards.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_swipe.h"
#include "game/puzzle/screen/puzzle_close_up.h"
#include "game/puzzle/screen/puzzle_colliders.h"
#include "game/puzzle/types/bird/birdie_controller.h"

COMPONENT(FloatingBirdBehaviour, FallingNoteBehaviour, freeFloatTarget, straighteningDamping, headingSpeed)

namespace {
constexpr float AtFloatTarget = 0.5f, AtIdleTarget = 0.1f;  // units
constexpr float AtRest = 0.025f, Stuck = 0.0005f;           // units in a step
constexpr int StepsBetweenLooks = 40;
constexpr float FigureMargin = 0.55f;  // half a block
constexpr float SideMargin = 0.4f;     // slots
constexpr float StuckTime = 0.1f;
constexpr float IdlePull = 0.5f, SmallestIdleArea = 0.35f;
constexpr int PlacesToCompare = 5;

float Margin() { return Tuner::Instance()->puzzleFloatingNoteMarginScreenBorder; }

bool IsBehindKeyboard(float y) {
    const VirtualInstrumentManager* keyboard = ActiveKeyboard();
    return keyboard && keyboard->PianoAreaBorderTop() > y - Margin();
}

// Tests one direction only: the sides if isAcross is set, otherwise the height. Without a camera
// or its swipe, no position counts as outside.
bool IsOverSwipeBounds(Vector2 position, bool isAcross, float margin) {
    const auto camera = PuzzleCameraHandler::Instance();
    const PuzzleCameraSwipe* swipe = camera ? camera->Get<PuzzleCameraSwipe>().Get() : nullptr;
    return swipe && swipe->IsOverCameraSwipeBounds(position, isAcross, !isAcross, margin);
}

// Under a button or at the very side no finger reaches it, and in front of the waiting bird or a creature it takes their taps.
bool IsInTheWay(Vector2 position) {
    const auto bird = BirdieController::Instance();
    const auto builder = PuzzleBaseController::Instance();
    if (!bird || !builder || (!bird->IsReady() && !builder->IsPuzzleEndScenario())) return false;
    // While the close-up shows the slots, no place is in the way; while it is at work, every place
    // outside its area is.
    if (const auto closeUp = PuzzleCloseUp::Instance()) {
        if (closeUp->IsShowingSlots()) return false;
        if (closeUp->AtWork() && !closeUp->AtWork()->Contains(position)) return true;
    }
    if (IsOverSwipeBounds(position, true, SideMargin) || PuzzleColliders::IsInsideGround(position)) return true;
    const LayerMask figures = LayerMask::Of({"Player", "NPC", "Button"});  // the last: a snake's head
    return Physics::At(position, figures, FigureMargin) || EventSystem::RectangleAt(Camera::Main()->WorldToScreen(position));
}

bool IsShuffleGettingReady() {
    const auto shuffle = PuzzleNoteShuffleManager::Instance();
    return shuffle && shuffle->State() == PuzzleNoteShuffleManager::EState::GettingReady;
}
}  // namespace

void FloatingBirdBehaviour::OnCreate() {
    FallingNoteBehaviour::OnCreate();
    // A target of zero counts as not set, and the block takes the place where it was created as
    // its home.
    if (freeFloatTarget == Vector3()) freeFloatTarget = Owner().Position();
}

void FloatingBirdBehaviour::OnEnable() {
    m_IsReachedFloatTarget = false;
    m_MoveSpeedMultiplier = m_MoveAreaShrinker = 1;
    m_StuckIdleMovementTimer = 0;
}

void FloatingBirdBehaviour::OnStep() {
    if (IsStunned()) return;
    const Grabbable* grabbable = Get<Grabbable>();
    if (grabbable && (grabbable->isFixed || grabbable->snappedTo)) {
        m_IsReachedFloatTarget = true;
        if (!grabbable->lockRotationWhenSnapped) Straighten();
        return;
    }
    if (grabbable && !grabbable->IsFree()) {
        RideAlong();
    } else {
        Get<RigidBody>()->AddForce(FreeForce());
    }
    // Stored after the forces are chosen, because Settle and WatchForBeingStuck measure the way
    // since the last step against it.
    m_PreviousPosition = Owner().Position().XY();
    Straighten();
}

void FloatingBirdBehaviour::OnReset() {
    FallingNoteBehaviour::OnReset();
    m_IdleTarget = m_PreviousPosition = {};
    m_IsGrabbedByPlayer = m_PlayShootNote = m_IsPuzzleShuffleChild = m_IsSlippingThrough = false;
}

// Runs in each step of a ride. The grab ends a shuffle throw and any slipping through, and the
// block must head home again once it is let go, unless passive mode lets it stay.
void FloatingBirdBehaviour::RideAlong() {
    SlipThroughAll(false);
    m_IsPuzzleShuffleChild = m_IsReachedFloatTarget = false;
    m_IsGrabbedByPlayer = true;
    m_MoveSpeedMultiplier = m_MoveAreaShrinker = 1;
    const auto camera = PuzzleCameraHandler::Instance();
    m_IsPassiveMode = Tuner::Instance()->enablePuzzleNoteBlockFreeDrag || (camera && camera->IsPuzzleIntroZoomEnabled());
}

Vector2 FloatingBirdBehaviour::FreeForce() {
    // True only in the first free step after a ride. While the shuffle gets ready, the block makes
    // this place its home and idles at once.
    if (std::exchange(m_IsGrabbedByPlayer, false) && IsShuffleGettingReady()) {
        freeFloatTarget = Owner().Position();
        DrawIdleTarget();
        m_IsReachedFloatTarget = true;
    }
    if (m_IsPassiveMode) {
        Settle();
        return {};
    }
    if (m_IsReachedFloatTarget) return Idle() * m_MoveSpeedMultiplier;
    // The force grows with the distance. A multiplier of 0.3 slows down idling, but with
    // headingSpeed 1 a block 4 units from home is still pushed with 4.
    return Head() * std::max(m_MoveSpeedMultiplier, headingSpeed);
}

void FloatingBirdBehaviour::Settle() {
    if (Distance(Owner().Position().XY(), m_PreviousPosition) <= AtRest) {
        freeFloatTarget = Owner().Position();
        // Its home is now right here, so in the next step Head finds no way left, draws an idle
        // target and starts the idling.
        m_IsPassiveMode = m_IsReachedFloatTarget = false;
    } else if (IsOutsideScreenBoundaries()) {
        SetFloatingTarget();
    }
}

Vector2 FloatingBirdBehaviour::Idle() {
    const Vector2 position = Owner().Position().XY();
    const bool hasArrived = Distance(position, m_IdleTarget) <= AtIdleTarget;
    const bool looksAround = Time::StepCount() % StepsBetweenLooks == 0;
    // Not only on arrival: it may circle its target for a long time.
    if (((hasArrived || looksAround) && IsOutsideScreenBoundaries()) || (looksAround && (IsInTheWay(position) || BarsSlot()))) {
        SetFloatingTarget();
        // No push in this step, as the old idle target may no longer fit the new place.
        return {};
    }
    if (hasArrived || m_StuckIdleMovementTimer >= StuckTime) DrawIdleTarget();
    WatchForBeingStuck();
    // Half the distance, before the multiplier: 0.8 units away gives a pull of 0.4.
    return (m_IdleTarget - position) * IdlePull;
}

Vector2 FloatingBirdBehaviour::Head() {
    const Vector2 way = (freeFloatTarget - Owner().Position()).XY();
    // The shuffle may throw it under the steps, or into a high bank.
    const bool isBelow = m_StuckIdleMovementTimer >= StuckTime && way.y > AtFloatTarget;
    // Switching this on also sets the stuck timer to zero. Without that, the test below would take
    // the block as arrived in the same step and close the ground again. If it is stuck once more
    // while slipping, it does give up.
    if (isBelow || PuzzleColliders::IsInsideGround(Owner().Position().XY())) SlipThroughAll(true);
    // Until a thrown one is home it passes the others: where they lie in its place they would jam.
    const float home = m_IsPuzzleShuffleChild ? AtIdleTarget : AtFloatTarget;
    if (way.Length() <= home || m_StuckIdleMovementTimer >= StuckTime) {
        SlipThroughAll(false);
        DrawIdleTarget();
        m_IsReachedFloatTarget = true;
        // SlipThroughAll(false) does nothing for a block that wasn't slipping, so collisions that
        // were switched off by another caller need this call.
        if (m_IsPuzzleShuffleChild) Get<Grabbable>()->EnableNoteBlockCollisions(true);
    }
    WatchForBeingStuck();
    return way;
}

// A child has let it go there, and the slot would refuse the right one, too.
bool FloatingBirdBehaviour::BarsSlot() const {
    const auto block = Get<NoteObject>();
    return block && SnapController::IsBirdieReady() && SnapController::IsBarredBy(*block);
}

void FloatingBirdBehaviour::SlipThroughAll(bool enable) {
    // A repeated call changes nothing. That matters in RideAlong, which calls this in each step,
    // and for the timer, which restarts only on a real change.
    if (std::exchange(m_IsSlippingThrough, enable) == enable) return;
    m_StuckIdleMovementTimer = 0;
    if (const auto grabbable = Get<Grabbable>()) grabbable->EnableNoteBlockCollisions(!enable);
    if (const auto ground = PuzzleColliders::Instance()) ground->LetThrough(*Get<Collider>(), enable);
}

void FloatingBirdBehaviour::DrawIdleTarget() {
    std::array<Vector2, PlacesToCompare> places;
    for (Vector2& place : places) {
        // With a shrinker of 0.5 the radius lies between 0.175 and 0.5, and the place is never
        // farther than that from home.
        const float radius = Random::Float(SmallestIdleArea, 1) * m_MoveAreaShrinker;
        place = freeFloatTarget.XY() + Random::InUnitSphere().XY() * radius;
    }
    const auto builder = PuzzleBaseController::Instance();
    const auto block = Get<NoteObject>();
    // Of the random places the one with the largest RoomAt wins. Without a builder or a NoteObject
    // there is nothing to compare, and the first will do.
    m_IdleTarget = builder && block ? std::ranges::max(places, {}, [&](Vector2 place) { return builder->RoomAt(*block, place); })
                                    : places.front();
    m_StuckIdleMovementTimer = 0;
}

void FloatingBirdBehaviour::WatchForBeingStuck() {
    // The time adds up over separate halts, since moving on doesn't clear it. A new target, a new
    // idle place, a change in slipping through or OnEnable does.
    if (Distance(Owner().Position().XY(), m_PreviousPosition) <= Stuck) m_StuckIdleMovementTimer += Time::Delta();
}

void FloatingBirdBehaviour::Straighten() {
    const float angle = Owner().Angle();
    // Turns back the shorter way: an angle of 350 gives 10 * 0.005 = 0.05, and one of 30 gives
    // -0.15.
    Get<RigidBody>()->AddTorque((angle > 180 ? 360 - angle : -angle) * straighteningDamping);
}

void FloatingBirdBehaviour::SetFloatTarget(float targetX, float targetY) {
    const GridManager& grid = *GridManager::Instance();
    const float margin = Margin() * grid.slotSize;
    // With borders at -4 and 4 and a margin of 0.5, a wanted height of 6 becomes 3.5. The column
    // is taken as given.
    const float y =
        Clamp(targetY, grid.GetBorderValue(EScreenBorder::Bottom) + margin, grid.GetBorderValue(EScreenBorder::Top) - margin);
    freeFloatTarget = {targetX, y};
    m_GivenFloatTargetX = targetX;
    m_StuckIdleMovementTimer = 0;
    m_IsReachedFloatTarget = m_IsPassiveMode = false;
}

void FloatingBirdBehaviour::SetFloatingTarget() {
    // Must come before the builder's call: once a new column is stored, the old one can't be named
    // any more.
    ReleaseFloatTarget();
    const auto builder = PuzzleBaseController::Instance();
    if (const auto block = Get<NoteObject>(); block && builder) builder->SetNewFloatTarget(*block);
}

void FloatingBirdBehaviour::SetStartingTarget() {
    ReleaseFloatTarget();
    if (const auto builder = PuzzleBaseController::Instance()) builder->SetStartingFloatTarget(*Get<NoteObject>());
}

bool FloatingBirdBehaviour::IsOutsideScreenBoundaries() const {
    const Vector3 position = Owner().Position();
    if (IsBehindKeyboard(position.y)) return true;
    return IsOverSwipeBounds(position.XY(), false, Margin());
}

void FloatingBirdBehaviour::Clear() {
    // StopRoutines alone would end a fall but leave its stronger or weaker gravity on the body;
    // Deactivate restores it. The second call also ends a note that is still waiting to sound.
    Deactivate();
    StopRoutines();
    m_PlayShootNote = true;
}

void FloatingBirdBehaviour::SetShootPlay(float waitTime) {
    // The exchange uses up the permission, so a second call before the next Clear plays nothing.
    if (std::exchange(m_PlayShootNote, false)) PlayShootNoteAfter(waitTime);
}

Routine FloatingBirdBehaviour::PlayShootNoteAfter(float seconds) {
    co_await Seconds(seconds);
    Get<NoteObject>()->PlayShootNote();
}

void FloatingBirdBehaviour::SetDefaultInterpolation() { Get<RigidBody>()->interpolation = EInterpolation::Interpolate; }

void FloatingBirdBehaviour::SetShuffleInterpolation() { Get<RigidBody>()->interpolation = EInterpolation::None; }
