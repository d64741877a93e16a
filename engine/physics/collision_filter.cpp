/*
 * Keeps two kinds of exceptions to touching: a bit mask for each layer, filled from a content
 * file, and a list in each collider of those it ignores. Both are written on both sides, so a
 * question gets the same answer whichever way round it is asked.
 */
#include "engine/physics/collision_filter.h"

#include "engine/data/content.h"

struct ContactLayers {
    LayerMask touchNothing;
    std::vector<std::array<Layer, 2>> apart;
};
RECORD(ContactLayers, touchNothing, apart)

CollisionFilter::CollisionFilter() {
    ContactLayers layers;
    Content::ReadInto(layers, "physics_contacts.json");
    for (uint8_t index = 0; index < Layer::MaxCount; ++index) {
        // A layer in touchNothing gets no bits, and every other layer loses the bit of that layer.
        m_Touched[index].bits = layers.touchNothing.Has({index}) ? 0 : ~layers.touchNothing.bits;
    }
    for (const auto [a, b] : layers.apart) SetLayersTouch(a, b, false);
}

void CollisionFilter::SetLayersTouch(Layer a, Layer b, bool touch) {
    for (const auto& [one, other] : {std::pair(a, b), std::pair(b, a)}) {
        uint32_t& bits = m_Touched[one.index].bits;
        bits = (bits & ~(1u << other.index)) | uint32_t{touch} << other.index;
    }
}

void CollisionFilter::SetIgnored(Collider& a, Collider& b, bool ignored) {
    if (&a == &b || IsIgnored(a, b) == ignored) return;
    for (const auto& [one, other] : {std::pair(&a, &b), std::pair(&b, &a)}) {
        // Entries whose collider is gone are dropped along the way.
        std::erase_if(one->m_Ignored, [other](const Collider* listed) { return !listed || listed == other; });
        if (ignored) one->m_Ignored.push_back(other);
        ++one->m_IgnoredVersion;
    }
}

bool CollisionFilter::IsIgnored(const Collider& a, const Collider& b) {
    const bool isShorter = a.m_Ignored.size() < b.m_Ignored.size();
    const Collider* wanted = isShorter ? &b : &a;
    // As both sides list each other, searching the shorter list is enough.
    return std::ranges::any_of((isShorter ? a : b).m_Ignored, [wanted](const Collider* listed) { return listed == wanted; });
}
