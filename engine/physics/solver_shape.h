#pragma once

#include "engine/physics/collider.h"

class b2Body;
class b2Fixture;
class b2Shape;
class CollisionFilter;
class SolverBody;

// The solver's twin of an enabled collider. Only solid ones that may touch something have shapes in the solver.
class SolverShape {
public:
    explicit SolverShape(Collider& collider) : m_Collider(&collider) {}
    static Collider& ColliderOf(b2Fixture& fixture);

    Collider& OwnCollider() const { return *m_Collider; }
    SolverBody* Carrier() const { return m_Carrier; }  // none: it stands on the ground

    // Brings the solver up to date. False for a collider that can touch nothing.
    bool Fit(b2Body& ground, const CollisionFilter& filter, bool haveBodiesChanged);
    void Release();
    void Leave(const SolverBody& body);  // which is about to go

private:
    // What the solver was last told about who may touch it, and how.
    struct Rules {
        Layer layer;
        LayerMask touched;
        uint32_t ignoredVersion = 0;
        bool operator==(const Rules&) const = default;
    };

    void FindCarrier(bool haveBodiesChanged);
    bool StillFits(const Outline& outline, const b2Body& body) const;
    void Build(const Outline& outline, b2Body& body);
    void AddFixture(const b2Shape& shape, b2Body& body);

    Collider* m_Collider;
    SolverBody* m_Carrier = nullptr;
    uint32_t m_CarrierPlacement = 0;  // of its object when the carrier was looked for; 0: not yet
    std::vector<b2Fixture*> m_Fixtures;
    std::vector<Vector2> m_Points;  // as built, in the carrier's space
    float m_Radius = 0, m_Spread = 0, m_Friction = 0, m_Bounciness = 0;
    uint32_t m_OutlineVersion = 0;
    Rules m_Rules;
};
