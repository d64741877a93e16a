#pragma once

#include "engine/physics/collision_filter.h"
#include "engine/physics/pose.h"
#include "engine/physics/solver_shape.h"
#include "engine/physics/touching_pairs.h"

// All enabled bodies and colliders of a run, and the step that moves them. Components use physics.h instead.
class PhysicsWorld {
public:
    CollisionFilter filter;
    float contactOffset = 0.01f;
    const LayerMask queried;

    PhysicsWorld();
    ~PhysicsWorld();
    static PhysicsWorld& Current();

    // A hook that fails may leave any of these out: the next ones go on from what has been done.
    void Introduce(Collider& collider);
    void Add(Collider& collider);
    void Remove(Collider& collider);
    static void Forget(Collider& collider);  // which is being freed: nobody is told
    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    const std::vector<SolverShape>& Shapes() const { return m_Shapes; }

    void BeginStep();  // before OnStep
    void Solve();      // and report contacts and triggers; without a body it costs nothing
    void EndStep();    // after the routines

private:
    friend class SmoothedBodies;
    class Solver;
    // A collider that takes part in this step.
    struct Candidate {
        Collider* collider;
        const SolverBody* carrier;
        Rect bounds = {};  // with the contact offset
    };

    void RemoveShape(Collider& collider);
    void FitShapes();
    void PlaceObjects();
    void FindTriggers();

    std::unique_ptr<Solver> m_Solver;
    std::vector<std::unique_ptr<SolverBody>> m_Bodies;
    std::vector<SolverShape> m_Shapes;
    TouchingPairs m_Pairs;
    uint32_t m_LastAge = 0;
    bool m_HaveBodiesChanged = false;
    std::vector<Candidate> m_Triggers, m_Solids;
    std::vector<SolverBody*> m_Moved;
};

// For as long as it lives, bodies stand where a picture between two steps shows them. The game never sees those places.
class SmoothedBodies {
public:
    SmoothedBodies();
    SmoothedBodies(const SmoothedBodies&) = delete;
    ~SmoothedBodies();

private:
    struct Shift {
        Object* object;
        int depth;
        Pose drawn;
        Vector3 localPosition;
        Quaternion localRotation;
    };
    static PerRun<std::vector<Shift>> s_Shifts;
};
