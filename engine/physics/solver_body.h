#pragma once

#include <box2d/b2_math.h>

#include "engine/physics/pose.h"
#include "engine/physics/rigid_body.h"

class b2Body;
class b2Joint;

inline b2Vec2 ToSolver(Vector2 vector) { return {vector.x, vector.y}; }
inline Vector2 FromSolver(b2Vec2 vector) { return {vector.x, vector.y}; }

// The solver's twin of an enabled body. The body's fields and its object's placement are the truth between two steps.
class SolverBody {
public:
    StepWay lastStep;
    float spread = 0;        // of its shapes: their mean square distance from its position
    bool isResting = false;  // in this step something holds it from below or above

    SolverBody(RigidBody& body, b2Body& ground);
    SolverBody(const SolverBody&) = delete;
    ~SolverBody();

    RigidBody& Body() const { return m_Body; }
    b2Body& Twin() const { return *m_Twin; }
    bool Moves() const { return m_Body.type != EBodyType::Static; }

    void TakePlacement();  // before its shapes are fitted
    void TakeMotion();     // after that
    bool IsFast() const;   // it could sink visibly into something within a step
    bool GiveMotion();     // after the solver; false where its object needs no placing
    void GivePlacement();
    bool IsDisplaced() const;  // since GivePlacement, as by a body above it

    // The solver works the mass out anew whenever a shape goes.
    void ShapesChanged() { m_Mass = 0; }

private:
    // Keeps a frozen axis in the solver, so that whoever pushes against the body meets a wall.
    struct Rail {
        b2Joint* joint = nullptr;
        float at = 0;
    };
    void Lay(Rail& rail, bool isFrozen, float at, b2Vec2 along);

    RigidBody& m_Body;
    b2Body& m_Ground;
    b2Body* m_Twin;
    Pose m_Pose;  // of the object when the two last agreed
    b2Vec2 m_Start{0, 0};
    float m_StartAngle = 0;
    float m_Mass = 0, m_Inertia = 0;
    float m_Speed = 0;
    Rail m_RailX, m_RailY;
};
