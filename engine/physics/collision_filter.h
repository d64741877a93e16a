/*
 * Declares the rules that the solver, the trigger search and the public Physics calls share: layer
 * masks belong to one filter object, while ignored pairs live in the colliders, which is why their
 * functions are static.
 */
#pragma once

#include <array>

#include "engine/physics/collider.h"

// Who may touch whom: pairs of layers, and single pairs of colliders.
class CollisionFilter {
public:
    CollisionFilter();

    void SetLayersTouch(Layer a, Layer b, bool touch);
    LayerMask TouchedBy(Layer layer) const { return m_Touched[layer.index]; }

    static void SetIgnored(Collider& a, Collider& b, bool ignored);
    static bool IsIgnored(const Collider& a, const Collider& b);

    bool Allows(const Collider& a, const Collider& b) const {
        return TouchedBy(a.Owner().PhysicsLayer()).Has(b.Owner().PhysicsLayer()) && !IsIgnored(a, b);
    }

private:
    std::array<LayerMask, Layer::MaxCount> m_Touched;
};
