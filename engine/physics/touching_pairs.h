#pragma once

#include "engine/physics/collider.h"

class CollisionFilter;

// Two colliders that were found to touch in one step.
struct Meeting {
    Collider *a, *b;
    bool isTrigger;
    int pointCount = 0;
    std::array<Vector2, 2> points = {};
    Vector2 normal = {}, relativeVelocity = {};  // as `a` is told
};

// Compares what touches from step to step and tells the hooks, whatever those do to the scene in between.
// Whoever is told an end was told its beginning.
class TouchingPairs {
public:
    bool IsEmpty() const { return m_Pairs.empty(); }

    void Found(Meeting meeting);
    void Report(const CollisionFilter& filter);  // ends first, then beginnings and stays; oldest colliders first
    void EndAllOf(const Collider& collider);
    void Forget(const Collider& collider);

private:
    using Key = uint64_t;
    struct Pair {
        Key key;
        Meeting meeting;
        bool isSecondTold = false;

        bool Involves(const Collider& collider) const { return meeting.a == &collider || meeting.b == &collider; }
    };

    Pair* Find(Key key);
    void Begin(const Pair& found);
    void Stay(const Pair& found);
    void End(Key key);

    std::vector<Pair> m_Pairs, m_Found;  // sorted by key
    std::vector<Key> m_Ended;
};
