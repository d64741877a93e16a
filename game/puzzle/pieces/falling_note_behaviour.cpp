/*
 * Lets a block drop for a while and then shoots it in again or destroys it. Fall takes the block
 * out of its slot, ends a fall that is still running and starts FallingCoroutine, which goes on to
 * ComeBack if the block is still free. Gravity differs during the fall, so both the coroutine and
 * Deactivate put the default back.
 */
#include "game/puzzle/pieces/falling_note_behaviour.h"

#include "engine/physics/rigid_body.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/types/river/interacts_with_water.h"

COMPONENT(FallingNoteBehaviour, Component, fallingDuration, stunnedGravity, shootAfterFall)

namespace {
constexpr float RightingTime = 0.3f, RightingShare = 0.2f;
}  // namespace

void FallingNoteBehaviour::OnCreate() { m_DefaultGravityScale = Get<RigidBody>()->gravityScale; }

void FallingNoteBehaviour::OnReset() {
    m_GivenFloatTargetX = 0;
    m_IsStunned = m_IsReachedFloatTarget = m_IsPassiveMode = false;
}

void FallingNoteBehaviour::Fall() {
    Grabbable& grabbable = *Get<Grabbable>();
    const auto block = Get<NoteObject>();
    if (grabbable.isFixed || (block && block->IsFixedWaterBlock())) return;
    grabbable.ReleaseSnap();
    Deactivate();
    FallingCoroutine();
}

void FallingNoteBehaviour::Deactivate() {
    // The exchange makes this work only during a fall; otherwise the gravity is left as it is.
    if (std::exchange(m_IsStunned, false)) Get<RigidBody>()->gravityScale = m_DefaultGravityScale;
    m_IsPassiveMode = false;
    StopRoutines("FallingCoroutine");
}

Routine FallingNoteBehaviour::FallingCoroutine() {
    RigidBody& body = *Get<RigidBody>();
    const Grabbable& grabbable = *Get<Grabbable>();
    m_IsStunned = true;
    if (const auto water = Get<InteractsWithWater>()) water->ResetSubmerged();
    body.velocity = {};
    body.gravityScale = stunnedGravity;
    for (float left = fallingDuration; left > 0 && grabbable.IsFree(); left -= Time::StepSeconds) co_await Step();

    body.gravityScale = m_DefaultGravityScale;
    m_IsStunned = m_IsReachedFloatTarget = false;
    if (grabbable.IsFree()) co_await ComeBack();
}

Routine FallingNoteBehaviour::ComeBack() {
    if (!shootAfterFall) {
        // The column goes back and the listeners are told while the block still exists.
        ReleaseFloatTarget();
        onDied.Raise(this);
        Owner().Destroy();
        co_return;
    }
    Grabbable& grabbable = *Get<Grabbable>();
    grabbable.ResetForces();
    for (float left = RightingTime; left > 0; left -= Time::StepSeconds) {
        Get<RigidBody>()->spin = 0;
        // Each step takes away a fifth of the remaining tilt: 50 degrees become 40, then 32.
        Owner().SetRotation(Quaternion::Blend(Owner().Rotation(), {}, RightingShare));
        co_await Step();
        if (!grabbable.IsFree()) co_return;
    }
    // SetFloatTarget overwrites m_GivenFloatTargetX, so the old column must be given back before a
    // new one is set.
    ReleaseFloatTarget();
    if (const auto builder = PuzzleBaseController::Instance()) builder->ShootNote(Owner());
}

void FallingNoteBehaviour::ReleaseFloatTarget() {
    if (const auto builder = PuzzleBaseController::Instance()) builder->ReleaseFloatTargetX(m_GivenFloatTargetX);
}
