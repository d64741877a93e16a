#pragma once

#include "engine/objects/component.h"
#include "engine/physics/outline.h"

class RigidBody;

// A shape on its object's layer. It belongs to the nearest body on or above its object, and without one stands still.
// Fields and the object's placement and scale count at once; with a size of 0 it is as if off.
class Collider : public Component {
public:
    bool isTrigger = false;  // reports what overlaps it, and stops nothing
    Vector2 offset;
    float friction = 0.4f, bounciness = 0;

    ~Collider() override;

    RigidBody* Body() const;
    const Outline& WorldOutline() const;
    Rect Bounds() const { return WorldOutline().bounds; }
    bool Contains(Vector2 worldPoint) const { return WorldOutline().Contains(worldPoint); }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnReset() override;  // it ignores nobody any more

    // All that the shape depends on besides the placement: while it stays the same, the outline is kept.
    virtual Rect CurrentForm() const = 0;
    virtual void Trace(Outline& outline, const Rect& form, const Matrix& toWorld) const = 0;

private:
    friend class CollisionFilter;
    friend class Physics;
    friend class PhysicsWorld;
    friend class SolverShape;
    friend class TouchingPairs;

    uint32_t m_Age = 0;  // rises in the order of creation
    float m_ContactOffset = 0;
    uint32_t m_Index = UINT32_MAX;         // among the enabled ones
    std::vector<Ref<Collider>> m_Ignored;  // kept on both sides
    uint32_t m_IgnoredVersion = 0;
    mutable Outline m_Outline;
    mutable Rect m_TracedForm;
    mutable uint32_t m_TracedPlacement = 0;
};

class BoxCollider : public Collider {
public:
    Vector2 size{1, 1};

    // In its object's own space. A subclass may take it from elsewhere, such as a rectangle of the interface.
    virtual Rect Box() const { return Rect::Around(offset, size); }

protected:
    Rect CurrentForm() const override { return Box(); }
    void Trace(Outline& outline, const Rect& form, const Matrix& toWorld) const override;
};

class CircleCollider : public Collider {
public:
    float radius = 0.5f;  // times the larger of the x and y scale

protected:
    Rect CurrentForm() const override { return {offset, {radius, radius}}; }
    void Trace(Outline& outline, const Rect& form, const Matrix& toWorld) const override;
};

// A line through points that holds on both sides. It has no inside.
class EdgeCollider : public Collider {
protected:
    Rect CurrentForm() const override { return {offset, offset}; }
    void Trace(Outline& outline, const Rect& form, const Matrix& toWorld) const override;

private:
    friend Declaration<EdgeCollider>;
    std::vector<Vector2> m_Points{{-0.5f, 0}, {0.5f, 0}};
};

// What OnContactBegin and OnContactEnd are told. An end has no points and no velocity.
struct Contact {
    Collider &own, &other;
    std::span<const Vector2> points;  // one or two, in the world
    Vector2 normal;                   // from the other towards the own
    Vector2 relativeVelocity;         // the other's minus the own, before they hit

    Object& OtherObject() const { return other.Owner(); }
};
