/*
 * Answers what lies where and passes contact settings on to the current world and its filter.
 * Queries go through the world's enabled shapes, narrow them down by layer and test each outline
 * as it is now, so they don't wait for the next step. Where several colliders qualify, IsInFront
 * sets the order, except in Closest, which goes by the distance to the object's position.
 */
#include "engine/physics/physics.h"

#include "engine/physics/physics_world.h"

namespace {
constexpr int RayCount = 8;

void ForEachQueried(LayerMask mask, auto visit) {
    const PhysicsWorld& world = PhysicsWorld::Current();
    // Whatever the caller asks for, layers that the world leaves out of queries stay out.
    mask.bits &= world.queried.bits;
    for (const SolverShape& shape : world.Shapes()) {
        Collider& collider = shape.OwnCollider();
        if (mask.Has(collider.Owner().PhysicsLayer()) && collider.Owner().IsActiveInTree()) visit(collider);
    }
}

Collider* FirstMet(const std::vector<Collider*>& colliders, Vector2 from, Vector2 to) {
    Collider* first = nullptr;
    float nearest = INFINITY;
    for (Collider* collider : colliders) {
        const auto share = collider->WorldOutline().FirstCrossing(from, to);
        if (share && *share < nearest) {
            first = collider;
            nearest = *share;
        }
    }
    return first;
}
}  // namespace

void Physics::SetContactOffset(float offset) { PhysicsWorld::Current().contactOffset = std::max(offset, 0.f); }

void Physics::SetLayersTouch(Layer a, Layer b, bool touch) { PhysicsWorld::Current().filter.SetLayersTouch(a, b, touch); }

void Physics::SetIgnored(Collider& a, Collider& b, bool ignored) { CollisionFilter::SetIgnored(a, b, ignored); }

bool Physics::IsIgnored(const Collider& a, const Collider& b) { return CollisionFilter::IsIgnored(a, b); }

Collider* Physics::At(Vector2 point, LayerMask mask, float radius) {
    Collider* first = nullptr;
    ForEachQueried(mask, [&](Collider& collider) {
        // The shapes stand in no useful order, so each hit is compared with the best so far.
        if (collider.WorldOutline().IsWithin(radius, point) && (!first || IsInFront(&collider, first))) first = &collider;
    });
    return first;
}

std::vector<Collider*> Physics::AllAt(Vector2 point, LayerMask mask, float radius) {
    std::vector<Collider*> all;
    ForEachQueried(mask, [&](Collider& collider) {
        if (collider.WorldOutline().IsWithin(radius, point)) all.push_back(&collider);
    });
    std::ranges::sort(all, IsInFront);
    return all;
}

// Works in two stages: what contains the point wins over anything merely nearby, even if the
// position of the latter's object is nearer. Only without such a collider are the rays cast.
Collider* Physics::Closest(Vector2 point, LayerMask mask, float reach) {
    const std::vector<Collider*> inReach = AllAt(point, mask, reach);
    const auto distanceOf = [point](const Collider* collider) { return (collider->Owner().Position().XY() - point).Length(); };
    Collider* closest = nullptr;
    const auto consider = [&](Collider* collider) {
        // FirstMet may hand in none. At equal distance the one considered first stays.
        if (collider && (!closest || distanceOf(collider) < distanceOf(closest))) closest = collider;
    };
    for (Collider* collider : inReach) {
        if (collider->Contains(point)) consider(collider);
    }
    if (closest) return closest;
    for (int ray = 0; ray < RayCount; ++ray) {
        const float angle = 2 * Pi * static_cast<float>(ray) / RayCount;
        // Ray 0 points up and ray 2, at 90 degrees, to the left, in steps of 45. Testing those in
        // reach is enough, as no ray is longer than that.
        consider(FirstMet(inReach, point, point + Vector2{-std::sin(angle), std::cos(angle)} * reach));
    }
    return closest;
}

bool Physics::IsInsideGround(Vector2 point, const Collider& ground) {
    const Outline& outline = ground.WorldOutline();
    if (!ground.IsEnabled() || outline.kind == Outline::EKind::Nothing) return false;
    if (outline.kind != Outline::EKind::Line) return outline.Contains(point);
    // With edges through (0, 0), (2, 4) and (4, 0) the middle is (2, 2). From (2, 1) no edge is in
    // the way, so it is inside; from (0.5, 3) the left edge is crossed, so it is not.
    return outline.bounds.Contains(point) && !outline.FirstCrossing(point, outline.bounds.Center());
}

bool Physics::IsInFront(const Collider* a, const Collider* b) {
    // The age settles equal z, so that the result doesn't depend on the order of the shapes.
    return std::pair(a->Owner().Position().z, a->m_Age) < std::pair(b->Owner().Position().z, b->m_Age);
}
