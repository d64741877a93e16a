/*
 * Enters the component into the current PhysicsWorld while it is enabled, and reads the drawn
 * position from its twin there.
 */
#include "engine/physics/rigid_body.h"

#include "engine/physics/physics_world.h"
#include "engine/physics/solver_body.h"

ENUM(EBodyType, Dynamic, Kinematic, Static)
ENUM(EInterpolation, None, Interpolate, Extrapolate)
COMPONENT(RigidBody, Component, type, velocity, spin, mass, gravityScale, drag, spinDrag, freezeX, freezeY, freezeRotation,
          interpolation)

RigidBody::~RigidBody() {
    // The twin's destructor clears m_Solver, so this runs only for a body whose twin still exists.
    if (m_Solver) PhysicsWorld::Current().Remove(*this);
}

void RigidBody::OnEnable() { PhysicsWorld::Current().Add(*this); }

void RigidBody::OnDisable() {
    PhysicsWorld::Current().Remove(*this);
    velocity = {};
    spin = 0;
    // Forces gathered before the switch-off would otherwise act in the first step after it is
    // enabled again.
    OnReset();
}

void RigidBody::OnReset() {
    m_Force = {};
    m_Torque = 0;
}

Vector3 RigidBody::DrawnPosition() const {
    const auto pose = m_Solver ? m_Solver->lastStep.PoseToDraw(Owner()) : std::nullopt;
    return pose ? Vector3(pose->position, Owner().Position().z) : Owner().Position();
}
