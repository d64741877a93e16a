#pragma once

#include "engine/objects/component.h"

enum class EBodyType { Dynamic, Kinematic, Static };
enum class EInterpolation { None, Interpolate, Extrapolate };

// Moves its object in x, y and about z, with the colliders on it and below it. All fields may be written at any time.
// Writing the position, its own or a parent's, moves the body and keeps its velocity. It turns about that position.
class RigidBody : public Component {
public:
    EBodyType type = EBodyType::Dynamic;  // a kinematic one follows its velocity alone, and nothing pushes it
    Vector2 velocity;                     // y is exactly 0 while it rests on something; lost when it is switched off
    float spin = 0;                       // degrees a second, counter-clockwise
    float mass = 1, gravityScale = 1;
    float drag = 0, spinDrag = 0.05f;
    bool freezeX = false, freezeY = false, freezeRotation = false;
    EInterpolation interpolation = EInterpolation::None;  // only a mark for the game's rules: every body is drawn smoothly

    ~RigidBody() override;

    // For the next step only.
    void AddForce(Vector2 force) { m_Force += force; }
    void AddTorque(float torque) { m_Torque += torque; }

    // Where this frame's picture shows it: up to a step behind its position. For a camera that follows it.
    Vector3 DrawnPosition() const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnReset() override;

private:
    friend class SolverBody;
    friend class PhysicsWorld;
    friend class SolverShape;

    Vector2 m_Force;
    float m_Torque = 0;
    class SolverBody* m_Solver = nullptr;  // while it is enabled
};
