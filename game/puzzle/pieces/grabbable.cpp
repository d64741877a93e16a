/*
 * Ties a block to a finger, a slot or a fixed place, and sets its constraints, friction, layer and
 * collisions to match. NotifySetGrabbed counts a grab and raises onSetGrabbed, through which
 * SetGrabbed takes hold; Drop lets go and offers the block to SnapController. SnapTo and
 * ReleaseSnap tie it to a slot and loosen it. The state of the current handling lies in m_Now,
 * while PlayerGrabCount is shared by all blocks, so each grab needs its release.
 */
#include "game/puzzle/pieces/grabbable.h"

#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/physics/physics.h"
#include "game/core/context/layer_utils.h"
#include "game/core/input/puzzle_screen_touch.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/ui/behaviours/swaying.h"

// Fingers, slots and constraints. What happens in each step stands in grabbable_springs.cpp.
COMPONENT(Grabbable, Component, maxOffset, snappable, grabbedSlowDownDistance, grabbedMaxVelocity, grabbedForceFactor,
          forceFactorDefault, forceFactorInterpolation, freeFloatDamping, snappedDamping, touchTimeout, lockRotationWhenSnapped,
          maxSnappedOffsetX, Drop)

namespace {
constexpr float HeldZ = -1;
constexpr float FingerTip = 5;  // millimetres from where a finger touches to its upper edge

bool IsStackPuzzle() { return IsPuzzleKind(ELevelType::Interval, ELevelType::Chord); }

bool IsPillarBlock() { return PuzzleController::Instance() && PuzzleController::Instance()->IsPillarPuzzle(); }

bool IsBirdJumping() {
    const auto avatar = BirdieBaseController::Instance();
    const auto body = BirdieController::Instance();
    return avatar && body && avatar->IsActive() && !body->IsReady();
}

// So far that a child sees both the block and its slot. Not where slots stand on each other: it would go into the upper one.
float LiftOverFinger() {
    if (!Screen::IsPhone() || IsStackPuzzle()) return 0;
    const float unitsPerPixel = 2 * Camera::Main()->Size() / static_cast<float>(Screen::Height());
    // Half a slot plus the finger tip. With a camera size of 5 and 1000 pixels a pixel is 0.01
    // units; at 10 pixels per millimetre the tip adds 50 pixels, or 0.5 units.
    return GridManager::Instance()->slotSize / 2 + FingerTip * Screen::PixelsPerMillimetre() * unitsPerPixel;
}

void EnablePlayerCameraInput(bool enable) {
    if (const auto builder = PuzzleBaseController::Instance()) builder->EnablePlayerCameraInput(enable);
}
}  // namespace

int& Grabbable::PlayerGrabCount() {
    static PerRun<int> count;
    return *count;
}

void Grabbable::OnCreate() {
    m_Body = Get<RigidBody>();
    // Read before a grab can set it to 0; LeaveFinger and OnReset put this value back.
    if (const auto collider = Get<Collider>()) m_Friction = collider->friction;
    onSetGrabbed.Add(this, &Grabbable::SetGrabbed);
}

void Grabbable::OnEnable() {
    SetFree();
    isFixed = false;
    m_Now.lock = ELock::None;
    m_Now.hasBeenDropped = m_Now.hasBeenInsideCollision = false;
    // SnapTo refuses a block that isn't touched. Without a timeout it counts as touched from the
    // start, and with one it has to be grabbed first.
    touched = touchTimeout <= 0;
}

void Grabbable::OnReset() {
    SetFriction(m_Friction);
    grabbedBy = snappedTo = m_FixedTarget = nullptr;
    touched = isFixed = m_IsDisabled = false;
    fixedPosition = {};
    m_Now = {};
}

// ---- Fingers

void Grabbable::NotifySetGrabbed(Object* touch) {
    ++PlayerGrabCount();
    // Both counts rise together, but NotifyGrabReleased lowers the first and Drop the second. From
    // the difference Drop sees whether a release is still owed.
    ++m_Now.unreleased;
    ++m_Now.undropped;
    onSetGrabbed.Raise(touch);
    // A grab on a fixed block is counted and announced, but the camera stays with the player.
    if (isFixed) return;
    m_Now.isHoldingCamera = true;
    EnablePlayerCameraInput(false);
}

void Grabbable::NotifyGrabReleased() {
    PlayerGrabCount() = std::max(PlayerGrabCount() - 1, 0);
    m_Now.unreleased = std::max(m_Now.unreleased - 1, 0);
    // With two fingers on the block, the first release only lowers the count from 2 to 1. The
    // second gives the camera back, unless another block that took it is still in use.
    if (m_Now.unreleased == 0 && std::exchange(m_Now.isHoldingCamera, false) && !IsAnotherHeld()) EnablePlayerCameraInput(true);
    if (snappedTo && !isFixed) m_Now.resnapTicks = 1;
}

bool Grabbable::IsAnotherHeld() const {
    const auto builder = PuzzleBaseController::Instance();
    return builder && std::ranges::any_of(builder->NoteObjects(), [this](const Object* block) {
               const auto piece = block ? block->Get<Grabbable>().Get() : nullptr;
               return piece && piece != this && piece->m_Now.isHoldingCamera && !piece->IsFree();
           });
}

void Grabbable::SetGrabbed(Object* touch) {
    // The first touch keeps the block; a second finger doesn't take it over.
    if (grabbedBy || isFixed || !m_Body) return;
    grabbedBy = touch;
    EnableNoteBlockCollisions(true);
    const Vector2 offset = (Owner().Position() - touch->Position()).XY();
    // Keeps the direction and cuts the length: with a maxOffset of 0.3, a grab 0.5 from the centre
    // holds the block at 0.3.
    m_Now.offset = offset.Normalized() * std::min(offset.Length(), maxOffset);
    m_Now.grabPoint = touch->Position().XY();
    m_Now.lift = LiftOverFinger();
    m_Now.lifted = 0;
    m_Now.targetZ = HeldZ;
    m_Now.touchTimer.Stop();
    m_Now.resnapTicks = -1;
    m_Now.lock = ELock::None;
    touched = true;
    if (const auto block = Get<NoteObject>()) {
        Owner().SetLayer(LayerUtils::Ids().grabbedNote);
        block->EnableCollisionBox(true);
        EnablePhysicsInterpolation(true);
    }
    FreezeNothing();
    SetFriction(0);  // else a finger deep below would hold it fast on the edge of what is in its way
    if (RotateToStraightAndHold* upright = UprightHold()) upright->Activate();
}

void Grabbable::Drop() {
    // A touch that a pause or a jump has ended was never released.
    m_Now.undropped = std::max(m_Now.undropped - 1, 0);
    // After a normal release both counts are 0 and nothing happens. If the release never came, 1
    // stands against 0 and it is made up for here.
    if (m_Now.unreleased > m_Now.undropped) NotifyGrabReleased();

    if (!grabbedBy) return;
    const auto holder = grabbedBy->Get<PuzzleScreenTouch>();
    if (holder && holder->heldObject == &Owner()) return;  // it was a second finger that left
    // LeaveFinger clears grabbedBy, so the finger's place has to be read before it.
    const Vector2 finger = grabbedBy->Position().XY();
    LeaveFinger();
    m_Now.hasBeenDropped = true;
    if (touchTimeout > 0) m_Now.touchTimer.Start(touchTimeout);
    // A snapped or lifted block is offered where it lies. If no slot takes it, a snapped one is
    // locked in its own again, and a lifted one gets a second try under the finger. One that is
    // neither is just let go.
    const bool isLifted = m_Now.lifted > 0;
    // A short way into the next slot doesn't take it out of its own.
    if ((snappedTo || isLifted) && SnapController::Offer(*this, Owner().Position().XY())) return;
    if (snappedTo) {
        SetMovementForSoloJumps(false);
        FreezeHorizontal();
    } else if (isLifted) {
        SnapController::Offer(*this, finger);  // some aim with the block, and some with the finger
    }
}

// Takes the block from the finger without offering it to a slot. The grab counts stay, and a later
// Drop still lowers them, as it does so before it looks at grabbedBy.
void Grabbable::SetFree() {
    if (!grabbedBy) return;
    LeaveFinger();
    touched = touchTimeout <= 0;
    if (snappedTo) FreezeRotation();
}

void Grabbable::LeaveFinger() {
    grabbedBy = nullptr;
    SetFriction(m_Friction);
    m_Now.targetZ = 0;
    if (IsRiverPuzzleKind()) EnableNoteBlockCollisions(true);
    // Undoes the layer for grabbed blocks; which layer comes back depends on whether the note is
    // empty.
    if (const auto block = Get<NoteObject>())
        Owner().SetLayer(block->IsEmptyNote() ? LayerUtils::Ids().emptyNote : LayerUtils::Ids().note);
    if (RotateToStraightAndHold* upright = UprightHold()) upright->Deactivate();
}

void Grabbable::SetFriction(float friction) {
    if (const auto collider = Get<Collider>()) collider->friction = friction;
}

void Grabbable::SetIsDisabled(bool isDisabled) {
    m_IsDisabled = isDisabled;
    if (isDisabled) SetFree();
}

// ---- Slots

void Grabbable::SnapTo(Object* slot) {
    if (!m_Body || !snappable || !touched) return;
    snappedTo = slot;
    // It must be upright before the rotation is frozen, or it would keep its tilt in the slot.
    Owner().SetRotation({});
    Freeze({.x = m_IsDisabled, .rotation = true});  // one that is settled gives way to no neighbour
    m_Now.lock = ELock::None;
    // In these cases the block is held by its slot, but without a lock, and its collisions stay as
    // they are.
    if (IsBirdJumping() || IsPuzzleKind(ELevelType::Chord)) return;
    StartLock();
    EnableNoteBlockCollisions(false);
}

void Grabbable::ReleaseSnap() {
    if (!m_Body) return;
    snappedTo = nullptr;
    EnableNoteBlockCollisions(true);
    // SetGrabbed has already cleared the lock and the constraints of a held block.
    if (grabbedBy) return;
    m_Now.lock = ELock::None;
    FreezeNothing();
}

Vector3 Grabbable::GetSnappedPosition() const {
    // A z of NoPositionZ means that the block has no place, so callers must test z before they use
    // the rest. A fixed river block that may move has none either, even with a slot.
    const bool staysFixed = isFixed && (!IsRiverPuzzleKind() || TunerPuzzles::Instance()->isRiverPuzzleFixedUnmovableBlock);
    return staysFixed || (snappedTo && !isFixed) ? HeldPosition() : Vector3(0, 0, NoPositionZ);
}

Vector3 Grabbable::HeldPosition() const {
    // The slot comes first, then the fixed target, and last the place stored when the block was
    // fixed.
    if (snappedTo) return snappedTo->Position();
    return m_FixedTarget ? m_FixedTarget->Position() : fixedPosition;
}

// ---- Pre-placed pieces

void Grabbable::SetFixed(bool newIsFixed, const NoteGroup& noteGroup) {
    // Taken from where the block stands now, so it has to be put in place before this call.
    fixedPosition = Owner().Position();
    isFixed = newIsFixed;
    const auto block = Get<NoteObject>();
    if (!isFixed) {
        if (block) block->SetSingleColor(Color::White());
        return;
    }
    if (block) {
        block->SetNote(noteGroup);
        block->RefreshColor();
        block->SetIsNeutralColor(false);
    }
    // SetFree may set constraints of its own, so FreezeMovement has to follow it.
    SetFree();
    FreezeMovement();
    if (!IsRiverPuzzleKind()) EnablePhysicsInterpolation(false);
}

void Grabbable::SetFixedMelodyObject() {
    fixedPosition = Owner().Position();
    isFixed = true;
    FreezeMovement();
    EnablePhysicsInterpolation(false);
}

// ---- While the bird jumps

void Grabbable::PrepareMovementForSoloJumps() {
    if (IsPillarBlock()) return;
    m_Now.resnapTicks = -1;
    m_Now.resnapWait.Stop();
    m_Now.hasSeenPlayerDrag = false;
    const Vector3 position = GetSnappedPosition();
    // A block without a slot or fixed place stays where it is, and in its finger.
    if (position.z == NoPositionZ) return;
    SetFree();  // it is part of the answer, wherever a finger has pulled it
    Owner().SetPositionXY(position.XY());
}

void Grabbable::SetMovementForSoloJumps(bool enable) {
    if (IsPillarBlock()) return;
    EnablePhysicsInterpolation(!enable);
    // Blocks in interval and chord puzzles get the change of interpolation only.
    if (IsStackPuzzle()) return;
    m_Now.lock = ELock::None;
    EnableNoteBlockCollisions(true);
    if (enable) {
        PrepareMovementForSoloJumps();
        // Comes last, because letting go of the finger just before may have replaced the
        // constraints.
        FreezeMovementSoloJumps();
    } else if (isFixed || snappedTo) {
        StartLock();
    }
}

// ---- The body

void Grabbable::EnableNoteBlockCollisions(bool enable) {
    const auto builder = PuzzleBaseController::Instance();
    const auto own = Get<Collider>();
    // The flag is the opposite of enable, so if the two differ, the wanted state is already there.
    if (!builder || !own || IsStackPuzzle() || m_Now.isNoteCollisionsIgnored != enable) return;
    m_Now.isNoteCollisionsIgnored = !enable;
    for (Collider* other : builder->TotalNoteBlockColliders()) {
        if (!other || other == own) continue;
        const auto piece = other->Get<Grabbable>();
        // A pair collides only if both blocks want it. If this one switches its collisions on
        // while the other still ignores notes, the pair stays ignored until the other switches
        // back, too.
        Physics::SetIgnored(*own, *other, !enable || (piece && piece->m_Now.isNoteCollisionsIgnored));
    }
}

void Grabbable::EnablePhysicsInterpolation(bool enable) {
    // Only river puzzles interpolate; elsewhere a call with true switches it off as well.
    if (m_Body) m_Body->interpolation = enable && IsRiverPuzzleKind() ? EInterpolation::Interpolate : EInterpolation::None;
}

void Grabbable::ResetForces() {
    if (!m_Body) return;
    m_Body->velocity = {};
    m_Body->spin = 0;
}

void Grabbable::FreezeMovement() { Freeze({.x = IsRiverPuzzleKind() || IsPillarBlock(), .rotation = true}); }

void Grabbable::FreezeMovementSoloJumps() { Freeze({.x = !IsPuzzleKind(ELevelType::Chord), .rotation = true}); }

// Replaces all constraints at once, so the last call counts. The height is never frozen here.
void Grabbable::Freeze(Frozen frozen) {
    if (!m_Body) return;
    m_Body->type = EBodyType::Dynamic;
    m_Body->freezeX = frozen.x;
    m_Body->freezeY = false;
    m_Body->freezeRotation = frozen.rotation;
}

FallingNoteBehaviour* Grabbable::FallingNoteScript() const { return Get<FallingNoteBehaviour>(); }

RotateToStraightAndHold* Grabbable::UprightHold() const { return Get<RotateToStraightAndHold>(); }
