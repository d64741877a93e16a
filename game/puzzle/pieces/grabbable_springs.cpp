#include "engine/drawing/camera.h"
#include "engine/physics/rigid_body.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_close_up.h"
#include "game/puzzle/screen/puzzle_colliders.h"

namespace {
constexpr float LockDistance = 0.15f;                    // nearer than this it is put exactly into its place
constexpr float FirmShare = 0.2f;                        // of the way into its place, each step
constexpr float ResnapWait = 0.1f;                       // after the last finger has let go
constexpr float LargestSlip = 0.5f;                      // of a finger that taps
constexpr float DepthShare = 0.3f, UprightShare = 0.2f;  // of what is left, each step
}  // namespace

void Grabbable::OnStep() {
    if (!m_Body || m_Body->type == EBodyType::Static) return;
    RunTimers();
    if (MoveSuddenly()) return;
    if (grabbedBy) {
        ApplyGrabForce();
    } else if (IsBarredByPinnedNote()) {
        snappedTo->Get<SnapController>()->ReleaseSnappedObject();
        Get<FloatingBirdBehaviour>()->SetFloatingTarget();
    } else if (isFixed || snappedTo) {
        ApplySnapForce(HeldPosition().XY());
    }
    m_Body->velocity *= freeFloatDamping;
    if (!snappable && snappedTo) ReleaseSnap();

    const Vector3 position = Owner().Position();
    if (std::abs(position.z - m_Now.targetZ) > 0.001f)
        Owner().SetPosition({position.XY(), Lerp(position.z, m_Now.targetZ, DepthShare)});
}

void Grabbable::RunTimers() {
    if (m_Now.touchTimer.IsRunning() && m_Now.touchTimer.Advance(Time::Delta())) touched = false;

    if ((!isFixed && !snappedTo) || PlayerGrabCount() > 0) m_Now.resnapWait.Stop();
    if (m_Now.resnapWait.IsRunning() && m_Now.resnapWait.Advance(Time::Delta())) m_Now.resnapTicks = 1;

    if (m_Now.lock != ELock::Waiting && m_Now.lock != ELock::MovingIn) return;
    if (!m_Now.lockTimer.Advance(Time::Delta())) return;
    if (std::exchange(m_Now.lock, ELock::Closing) == ELock::MovingIn) return;
    ResetForces();
    m_Now.lock = ELock::MovingIn;
    m_Now.lockTimer.Start(TunerPuzzles::Instance()->noteSnapMoveIntoSlotTime);
}

bool Grabbable::MoveSuddenly() {
    if (m_Now.resnapTicks >= 0) {
        // A fixed one too: shoved past its neighbour, it would stay wedged behind that.
        if (m_Now.resnapTicks-- == 0 && (snappedTo || isFixed) && !grabbedBy) {
            StartLock();
            EnableNoteBlockCollisions(false);
        }
        return true;
    }
    if (grabbedBy) {
        m_Now.hasBeenInsideCollision = PuzzleColliders::IsInsideGround(Owner().Position().XY());
        if (m_Now.hasBeenInsideCollision) ResetForces();
        return m_Now.hasBeenInsideCollision;
    }
    if (!std::exchange(m_Now.hasBeenDropped, false)) return false;
    if (std::exchange(m_Now.hasBeenInsideCollision, false)) ResetForces();
    Owner().SetPosition({Owner().Position().XY(), 0});
    return true;
}

void Grabbable::ApplyGrabForce() {
    if (!grabbedBy || !m_Body) return;
    const Vector2 way = PlaceInHand() - Owner().Position().XY();
    m_Body->AddForce(way * grabbedForceFactor);
    Vector2& velocity = m_Body->velocity;
    if (way.Length() <= grabbedSlowDownDistance) {
        velocity *= way.Length() / grabbedSlowDownDistance;
    } else {
        velocity = velocity.Normalized() * std::min(velocity.Length(), grabbedMaxVelocity);
    }
}

// It rises while it is drawn away; a tap, or a slip of one, moves nothing. At the lower edge of the screen, where no finger gets
// below a slot, the block comes down to it.
Vector2 Grabbable::PlaceInHand() {
    const Vector2 finger = grabbedBy->Position().XY();
    if (m_Now.lift <= 0) return finger + m_Now.offset;
    const float drawn = Distance(finger, m_Now.grabPoint) - LargestSlip;
    m_Now.lifted = std::max(m_Now.lifted, Clamp01(drawn / m_Now.lift));
    if (const auto closeUp = PuzzleCloseUp::Instance(); closeUp && m_Now.lifted > 0) closeUp->ShowSlots();
    const float room = Clamp01((finger.y - Camera::Main()->View().min.y) / (2 * m_Now.lift));
    return finger + Lerp(m_Now.offset, {0, m_Now.lift * room}, m_Now.lifted);
}

void Grabbable::ApplySnapForce(Vector2 target) {
    if (lockRotationWhenSnapped) {
        m_Body->spin = 0;
        if (Owner().Rotation() != Quaternion()) Owner().SetRotation(Quaternion::Blend(Owner().Rotation(), {}, UprightShare));
    }
    const bool isAside = std::abs(target.x - Owner().Position().x) > maxSnappedOffsetX;
    if (m_Body->freezeX && isAside && m_Now.lock != ELock::MovingIn) Owner().SetPositionXY({target.x, Owner().Position().y});

    const Vector2 way = target - Owner().Position().XY();
    if (m_Now.lock == ELock::Closing && way.Length() < LockDistance) return FinishLock(target);
    if (StandFirm(way.Length())) return Owner().Translate(way * FirmShare);
    m_Body->AddForce(way * (m_Body->interpolation == EInterpolation::None ? forceFactorDefault : forceFactorInterpolation));
    m_Body->velocity *= snappedDamping;
    if (!IsRiverPuzzleKind()) WatchPlayerDrags(way.Length());
}

// Flung out of its slot and below the other note of its interval, it would push against that for ever.
bool Grabbable::IsBarredByPinnedNote() const {
    const auto builder = PuzzleBaseController::Instance();
    return snappedTo && !isFixed && builder && IsPuzzleKind(ELevelType::Interval) && SnapController::IsBirdieReady() &&
           !builder->IsAboveFixedNotes(Owner());
}

// What is in its place for good gives way to the bird alone. Shoved under water, a settled block would throw out whatever shoved
// it; lifted out of it, it would be missing from the answer; and a pinned one would be wedged above a piece from below.
bool Grabbable::StandFirm(float distance) {
    const bool isRiver = IsRiverPuzzleKind();
    if (isRiver ? !m_IsDisabled : !isFixed || !IsPuzzleKind(ELevelType::Interval)) return false;
    const bool isFirm = distance < LockDistance && SnapController::IsBirdieReady();
    m_Body->freezeX = isRiver || isFirm;
    m_Body->freezeY = isFirm;
    return isFirm;
}

// Another block may have been dragged into its place.
void Grabbable::WatchPlayerDrags(float distance) {
    const bool isDragging = PlayerGrabCount() > 0;
    if (std::exchange(m_Now.hasSeenPlayerDrag, isDragging) && !isDragging && distance >= LockDistance)
        m_Now.resnapWait.Start(ResnapWait);
}

void Grabbable::StartLock() {
    EnablePhysicsInterpolation(false);
    m_Now.lock = ELock::Waiting;
    m_Now.lockTimer.Start(TunerPuzzles::Instance()->noteSnapActivationTime);
}

void Grabbable::FinishLock(Vector2 target) {
    Owner().SetPosition(target);
    ResetForces();
    EnableNoteBlockCollisions(true);
    FreezeMovement();
    EnablePhysicsInterpolation(true);
    m_Now.lock = ELock::None;
}
