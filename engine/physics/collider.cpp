/*
 * Ties a collider's life to the physics world and works out where its shape lies. Creating,
 * enabling and disabling it are passed on to the current PhysicsWorld, and its destructor has the
 * world forget it. The outline is made on demand: WorldOutline has the subclass trace it again
 * only when the placement or the form has changed since the last time.
 */
#include "engine/physics/collider.h"

#include "engine/physics/physics_world.h"
#include "engine/physics/rigid_body.h"

COMPONENT(Collider, Component, isTrigger, offset, friction, bounciness)
COMPONENT(BoxCollider, Collider, size)
COMPONENT(CircleCollider, Collider, radius)
COMPONENT(EdgeCollider, Collider, m_Points)

Collider::~Collider() { PhysicsWorld::Forget(*this); }

void Collider::OnCreate() { PhysicsWorld::Current().Introduce(*this); }

void Collider::OnEnable() { PhysicsWorld::Current().Add(*this); }

void Collider::OnDisable() { PhysicsWorld::Current().Remove(*this); }

void Collider::OnReset() {
    // Over a copy, because SetIgnored erases from this very list while the loop runs.
    for (Collider* other : std::vector(m_Ignored)) {
        if (other) CollisionFilter::SetIgnored(*this, *other, false);
    }
}

RigidBody* Collider::Body() const {
    for (const Object* object = &Owner(); object; object = object->Parent()) {
        // A body that is off is passed over, and the search goes on further up.
        if (RigidBody* body = object->Get<RigidBody>(); body && body->IsOn()) return body;
    }
    return nullptr;
}

const Outline& Collider::WorldOutline() const {
    const Rect form = CurrentForm();  // first: a subclass may place its object while it works the form out
    const uint32_t placement = Owner().PlacementVersion();
    if (placement == m_TracedPlacement && form == m_TracedForm) return m_Outline;
    m_TracedPlacement = placement;
    m_TracedForm = form;
    Trace(m_Outline, form, Owner().WorldMatrix());
    // Trace sets only kind, points and radius; bounds and version come from here.
    m_Outline.Finish();
    return m_Outline;
}

void BoxCollider::Trace(Outline& outline, const Rect& form, const Matrix& toWorld) const {
    const auto [min, max] = form;
    outline.kind = Outline::EKind::Box;
    outline.points = {toWorld.Point(min).XY(), toWorld.Point({max.x, min.y}).XY(), toWorld.Point(max).XY(),
                      toWorld.Point({min.x, max.y}).XY()};
}

void CircleCollider::Trace(Outline& outline, const Rect&, const Matrix& toWorld) const {
    outline.kind = Outline::EKind::Circle;
    outline.points = {toWorld.Point(offset).XY()};
    // A circle stays a circle under uneven scale: radius 0.5 with scales 2 and 3 gives 1.5.
    outline.radius = std::abs(radius) * std::max(toWorld.right.XY().Length(), toWorld.up.XY().Length());
}

void EdgeCollider::Trace(Outline& outline, const Rect&, const Matrix& toWorld) const {
    outline.kind = Outline::EKind::Line;
    outline.points.clear();
    for (const Vector2 point : m_Points) outline.points.push_back(toWorld.Point(point + offset).XY());
}
