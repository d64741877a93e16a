#include "engine/physics/solver_shape.h"

#include <box2d/box2d.h>

#include "engine/physics/collision_filter.h"
#include "engine/physics/solver_body.h"

namespace {
constexpr float Tolerance = 1e-4f;  // rounding alone builds no shape anew
// The solver stops a fast body 0.005 before an obstacle, and lets it through unless the two skins meet there.
constexpr float ThinnestSkin = 0.004f;
constexpr float LargestValue = 1e9f;

// Of friction and bounciness. The solver stops the program at a value that is no number.
float Sane(float value) { return value > 0 && value < LargestValue ? value : 0; }

b2PolygonShape Box(const std::vector<Vector2>& corners, float contactOffset) {
    b2PolygonShape box;  // filled by hand, since its own setter refuses the tiny boxes of a block that pops up
    box.m_count = 4;
    box.m_radius = std::max(contactOffset, ThinnestSkin);
    box.m_centroid = ToSolver((corners[0] + corners[2]) / 2);
    for (int index = 0; index < 4; ++index) {
        const Vector2 next = corners[(index + 1) % 4] - corners[index], before = corners[(index + 3) % 4] - corners[index];
        const auto inwards = [&](Vector2 side) {  // takes back what the skin is thicker than asked for
            return side.Normalized() * std::min(box.m_radius - contactOffset, side.Length() / 4);
        };
        box.m_vertices[index] = ToSolver(corners[index] + inwards(next) + inwards(before));
        box.m_normals[index] = ToSolver(Vector2{next.y, -next.x}.Normalized());
    }
    return box;
}

// The mean square distance from the origin: exact for boxes and circles.
float Spread(const std::vector<Vector2>& points, float radius) {
    Vector2 center;
    float squares = 0;
    for (const Vector2 point : points) center += point / static_cast<float>(points.size());
    for (const Vector2 point : points) squares += (point - center).Dot(point - center);
    return center.Dot(center) + squares / static_cast<float>(3 * points.size()) + radius * radius / 2;
}
}  // namespace

Collider& SolverShape::ColliderOf(b2Fixture& fixture) { return *reinterpret_cast<Collider*>(fixture.GetUserData().pointer); }

bool SolverShape::Fit(b2Body& ground, const CollisionFilter& filter, bool haveBodiesChanged) {
    const Collider& collider = *m_Collider;
    const Layer layer = collider.Owner().PhysicsLayer();
    const Rules rules{layer, filter.TouchedBy(layer), collider.m_IgnoredVersion};
    const bool mayTouch = rules.touched.bits && collider.IsEnabled();  // its own OnDisable may have failed
    const Outline* outline = mayTouch ? &collider.WorldOutline() : nullptr;
    if (!outline || outline->kind == Outline::EKind::Nothing) {
        Release();
        m_CarrierPlacement = 0;
        return false;
    }
    FindCarrier(haveBodiesChanged);
    if (collider.isTrigger) {
        Release();
        return true;
    }

    b2Body& body = m_Carrier ? m_Carrier->Twin() : ground;
    if (!StillFits(*outline, body)) {
        Build(*outline, body);
    } else if (rules != m_Rules) {
        for (b2Fixture* fixture : m_Fixtures) fixture->Refilter();
        ground.SetTransform(b2Vec2_zero, 0);  // the only way to have new pairs looked for before this step, not after it
    }
    m_Rules = rules;
    m_OutlineVersion = outline->version;
    if (m_Carrier) m_Carrier->spread = std::max(m_Carrier->spread, m_Spread);
    return true;
}

void SolverShape::Release() {
    if (m_Fixtures.empty()) return;
    for (b2Fixture* fixture : m_Fixtures) fixture->GetBody()->DestroyFixture(fixture);
    m_Fixtures.clear();
    if (m_Carrier) m_Carrier->ShapesChanged();
}

void SolverShape::Leave(const SolverBody& body) {
    if (m_Carrier != &body) return;
    Release();
    m_Carrier = nullptr;
}

// Re-parenting counts as a move, so a collider that hasn't moved still belongs to the same body.
void SolverShape::FindCarrier(bool haveBodiesChanged) {
    const Object& object = m_Collider->Owner();
    const uint32_t before = std::exchange(m_CarrierPlacement, object.PlacementVersion());
    if (!haveBodiesChanged && (before == m_CarrierPlacement || (m_Carrier && &m_Carrier->Body().Owner() == &object))) return;
    const RigidBody* body = m_Collider->Body();
    SolverBody* carrier = body ? body->m_Solver : nullptr;
    if (carrier != m_Carrier) Release();
    m_Carrier = carrier;
}

bool SolverShape::StillFits(const Outline& outline, const b2Body& body) const {
    if (m_Fixtures.empty() || m_Friction != Sane(m_Collider->friction) || m_Bounciness != Sane(m_Collider->bounciness))
        return false;
    if (outline.version == m_OutlineVersion) return true;
    if (outline.points.size() != m_Points.size() || std::abs(outline.radius - m_Radius) > Tolerance) return false;
    return std::ranges::equal(outline.points, m_Points, [&body](Vector2 inWorld, Vector2 built) {
        return b2DistanceSquared(body.GetLocalPoint(ToSolver(inWorld)), ToSolver(built)) < Tolerance * Tolerance;
    });
}

void SolverShape::Build(const Outline& outline, b2Body& body) {
    Release();
    m_Points.clear();
    for (const Vector2 point : outline.points) m_Points.push_back(FromSolver(body.GetLocalPoint(ToSolver(point))));
    m_Radius = outline.radius;
    m_Spread = Spread(m_Points, m_Radius);
    m_Friction = Sane(m_Collider->friction);
    m_Bounciness = Sane(m_Collider->bounciness);

    if (outline.kind == Outline::EKind::Box) return AddFixture(Box(m_Points, m_Collider->m_ContactOffset), body);
    if (outline.kind == Outline::EKind::Circle) {
        b2CircleShape circle;
        circle.m_p = ToSolver(m_Points[0]);
        circle.m_radius = m_Radius;
        return AddFixture(circle, body);
    }
    for (size_t index = 1; index < m_Points.size(); ++index) {
        if ((m_Points[index] - m_Points[index - 1]).Length() < Tolerance) continue;
        b2EdgeShape edge;
        edge.SetTwoSided(ToSolver(m_Points[index - 1]), ToSolver(m_Points[index]));
        edge.m_radius = std::max(m_Collider->m_ContactOffset, ThinnestSkin);
        AddFixture(edge, body);
    }
}

void SolverShape::AddFixture(const b2Shape& shape, b2Body& body) {
    b2FixtureDef definition;
    definition.shape = &shape;
    definition.friction = m_Friction;
    definition.restitution = m_Bounciness;
    definition.userData.pointer = reinterpret_cast<uintptr_t>(m_Collider);
    m_Fixtures.push_back(body.CreateFixture(&definition));
}
