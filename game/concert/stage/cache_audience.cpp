/*
 * Lends listeners from a pool and takes them back. GetObject drops members whose object is gone,
 * then tries the kinds in random order until Take finds an inactive member or makes a new one.
 * Being inactive is what marks a member as free, so DisableObjects gives them back by switching
 * them off.
 */
#include "game/concert/stage/cache_audience.h"

COMPONENT(CacheAudience, Component, cacheCount, performanceAudience, rockAudience)

Object* CacheAudience::GetObject(ECachedAssetPipeline type) {
    // Take reads each member's object unchecked, so dead ones must go first.
    std::erase_if(m_Members, [](const Member& member) { return !member.object; });
    std::vector<std::string> kinds = KindsOf(type);
    Random::Shuffle(kinds);
    for (const std::string& kind : kinds) {
        if (Object* member = Take(kind)) return member;
    }
    return nullptr;
}

void CacheAudience::DisableObjects(ECachedAssetPipeline type) {
    const std::vector<std::string> kinds = KindsOf(type);
    for (const Member& member : m_Members) {
        if (!member.object || std::ranges::count(kinds, member.kind) == 0) continue;
        member.object->SetActive(false);
        member.object->SetParent(&Owner(), EKeep::LocalValues);
    }
}

std::vector<std::string> CacheAudience::KindsOf(ECachedAssetPipeline type) const {
    if (type == ECachedAssetPipeline::Invalid) return {};
    return type == ECachedAssetPipeline::RockAudience ? rockAudience : performanceAudience;
}

Object* CacheAudience::Take(const std::string& kind) {
    for (const Member& member : m_Members) {
        if (member.kind != kind || member.object->IsActive()) continue;
        member.object->SetActive(true);
        return member.object;
    }
    // With cacheCount 5 and five of the kind active, the next request gets null here, and
    // GetObject moves on to another kind.
    if (std::ranges::count(m_Members, kind, &Member::kind) >= cacheCount) return nullptr;
    return m_Members.emplace_back(Member{kind, Instantiate(kind, {&Owner()})}).object;
}
