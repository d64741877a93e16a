#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

// Who may touch whom, and what lies where.
class Physics {
public:
    static constexpr Vector2 Gravity{0, -9.81f};

    // How far outside their outline colliders touch, for those created from now on. At first 0.01.
    static void SetContactOffset(float offset);

    // ---- Contacts and triggers. Each run begins with the layers of content/physics_contacts.json.
    static void SetLayersTouch(Layer a, Layer b, bool touch);
    static void SetIgnored(Collider& a, Collider& b, bool ignored);  // remembered while one is off
    static bool IsIgnored(const Collider& a, const Collider& b);

    // ---- Queries see every enabled collider where it is at this moment, triggers too, but never the layer "Unqueried".
    // What contains the point or reaches into the circle: the one with the smallest z, then the oldest.
    static Collider* At(Vector2 point, LayerMask mask = LayerMask::All(), float radius = 0);
    static std::vector<Collider*> AllAt(Vector2 point, LayerMask mask = LayerMask::All(), float radius = 0);  // in that order
    // Of what contains the point, else of what eight rays of that length meet first: the object whose position is nearest.
    static Collider* Closest(Vector2 point, LayerMask mask, float reach);
    // Whatever else lies there. Of an open line of edges: within its bounds, and on the side of their middle.
    static bool IsInsideGround(Vector2 point, const Collider& ground);

private:
    static bool IsInFront(const Collider* a, const Collider* b);
};
