/*
 * Carries a body's state into the solver before a step and back after it. TakePlacement sets the
 * twin's type and place; then the shapes are fitted and fill in spread, which TakeMotion needs for
 * the inertia it hands over along with velocity, forces and damping. After solving, GiveMotion
 * writes velocity and spin back and tells whether the object has to be placed, which GivePlacement
 * does. m_Pose holds the placement on which object and twin last agreed, so the twin is only moved
 * when something else has moved the object.
 */
#include "engine/physics/solver_body.h"

#include <box2d/box2d.h>

namespace {
constexpr float RestingSpeed = 0.001f;
constexpr float FastSpeed = 1;  // a fiftieth of a unit in a step
constexpr float SmallestMass = 1e-4f;
constexpr float SpreadWithoutShape = 1.f / 6;  // that of a unit square
constexpr float LargestValue = 1e9f;

// The solver stops the program at a value that is no number.
float Sane(float value) { return std::abs(value) < LargestValue ? value : 0; }
b2Vec2 Sane(Vector2 vector) { return {Sane(vector.x), Sane(vector.y)}; }

b2BodyType ToSolver(EBodyType type) {
    if (type == EBodyType::Dynamic) return b2_dynamicBody;
    return type == EBodyType::Kinematic ? b2_kinematicBody : b2_staticBody;
}
}  // namespace

SolverBody::SolverBody(RigidBody& body, b2Body& ground) : m_Body(body), m_Ground(ground) {
    const b2BodyDef definition;
    m_Twin = ground.GetWorld()->CreateBody(&definition);
    body.m_Solver = this;
}

SolverBody::~SolverBody() {
    // Box2D destroys the joints and fixtures along with the body, so shapes that still hold
    // fixtures on it must have left before.
    m_Ground.GetWorld()->DestroyBody(m_Twin);
    m_Body.m_Solver = nullptr;
}

void SolverBody::TakePlacement() {
    if (m_Twin->GetType() != ToSolver(m_Body.type)) {
        m_Twin->SetType(ToSolver(m_Body.type));
        // The solver resets the mass data when the type changes. A stored mass of 0 equals no
        // clamped mass, so TakeMotion sets it again.
        ShapesChanged();
    }
    if (const Pose pose = Pose::Of(m_Body.Owner()); pose != m_Pose) {
        // A mere shift keeps the twin's own angle, which may count several full turns, rather than
        // one worked out from the up vector.
        m_Twin->SetTransform(Sane(pose.position), pose.up == m_Pose.up ? m_Twin->GetAngle() : Sane(pose.Radians()));
        m_Pose = pose;
    }
    m_Start = m_Twin->GetPosition();
    m_StartAngle = m_Twin->GetAngle();
    // Fitting a shape only ever raises spread, so without this a shape that is gone would still
    // count.
    spread = 0;
    isResting = false;
}

void SolverBody::TakeMotion() {
    RigidBody& body = m_Body;
    const Vector2 free{body.freezeX ? 0.f : 1, body.freezeY ? 0.f : 1};
    // Force and torque are taken out before the check for a dynamic body, so on other types they
    // are dropped rather than saved up.
    const b2Vec2 velocity = Sane(body.velocity * free), force = Sane(std::exchange(body.m_Force, {}) * free);
    const float torque = Sane(std::exchange(body.m_Torque, 0));
    m_Twin->SetLinearVelocity(velocity);
    m_Twin->SetAngularVelocity(body.freezeRotation ? 0 : Sane(body.spin) * DegreesToRadians);

    const bool isDynamic = body.type == EBodyType::Dynamic;
    // Without a contact nothing can push the body off its axis, and GiveMotion puts a frozen
    // coordinate back anyway.
    const bool isNearOthers = isDynamic && m_Twin->GetContactList();
    Lay(m_RailX, isNearOthers && body.freezeX, m_Start.x, {0, 1});
    Lay(m_RailY, isNearOthers && body.freezeY, m_Start.y, {1, 0});
    m_Speed = 0;
    if (!isDynamic) return;

    const float mass = std::max(Sane(body.mass), SmallestMass);
    // An inertia of 0 keeps the solver from turning the body. Otherwise a mass of 2 without any
    // spread gives 2 / 6, about 0.33.
    const float inertia = body.freezeRotation ? 0 : mass * (spread > 0 ? spread : SpreadWithoutShape);
    if (mass != m_Mass || inertia != m_Inertia) {
        const b2MassData data{m_Mass = mass, {0, 0}, m_Inertia = inertia};
        m_Twin->SetMassData(&data);
    }
    m_Twin->SetGravityScale(Sane(body.gravityScale) * free.y);
    m_Twin->SetLinearDamping(std::max(Sane(body.drag), 0.f));
    m_Twin->SetAngularDamping(std::max(Sane(body.spinDrag), 0.f));
    m_Twin->ApplyForceToCenter(force, true);
    m_Twin->ApplyTorque(torque, true);
    // The speed to expect once this step's force has acted, without gravity: in a step of 0.02
    // seconds, a force of 100 on a mass of 2 adds 1.
    m_Speed = (velocity + Time::StepSeconds / mass * force).Length();
}

bool SolverBody::IsFast() const { return m_Speed > FastSpeed; }

bool SolverBody::GiveMotion() {
    if (!Moves()) return false;
    b2Vec2 position = m_Twin->GetPosition(), velocity = m_Twin->GetLinearVelocity();
    if (m_Body.freezeX) {
        position.x = m_Start.x;
        velocity.x = 0;
    }
    if (m_Body.freezeY) {
        position.y = m_Start.y;
        velocity.y = 0;
    }
    if (isResting && std::abs(velocity.y) < RestingSpeed) velocity.y = 0;
    if (position != m_Twin->GetPosition()) m_Twin->SetTransform(position, m_Twin->GetAngle());
    m_Body.velocity = FromSolver(velocity);
    m_Body.spin = m_Twin->GetAngularVelocity() * RadiansToDegrees;
    return position != m_Start || m_Twin->GetAngle() != m_StartAngle;
}

void SolverBody::GivePlacement() {
    Object& object = m_Body.Owner();
    const b2Transform& transform = m_Twin->GetTransform();
    const bool hasTurned = m_Twin->GetAngle() != m_StartAngle;
    Pose{FromSolver(transform.p), hasTurned ? FromSolver(transform.q.GetYAxis()) : m_Pose.up}.ApplyTo(object);
    // Read back from the object rather than the twin, so that rounding on the way isn't taken for
    // a move in the next step.
    m_Pose = Pose::Of(object);
}

bool SolverBody::IsDisplaced() const { return Pose::Of(m_Body.Owner()) != m_Pose; }

void SolverBody::Lay(Rail& rail, bool isFrozen, float at, b2Vec2 along) {
    b2World& world = *m_Ground.GetWorld();
    // If the game has moved the body along its frozen axis, the old joint would pull it back, so a
    // new one is laid at the new place.
    if (rail.joint && (!isFrozen || rail.at != at)) world.DestroyJoint(std::exchange(rail.joint, nullptr));
    if (rail.joint || !isFrozen) return;
    b2WheelJointDef definition;  // without a spring it holds a point on a line, and leaves the turning free
    definition.Initialize(&m_Ground, m_Twin, m_Start, along);
    definition.collideConnected = true;
    rail = {world.CreateJoint(&definition), at};
}
