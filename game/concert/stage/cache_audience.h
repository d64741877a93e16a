#pragma once

#include "engine/objects/component.h"
#include "game/types/concert_types.h"

// The listeners that a scene seats with an AssetPipelineSpawner, and gives back when it is left. Made when first asked for.
class CacheAudience : public SingletonComponent<CacheAudience> {
public:
    int cacheCount = 5;                                          // of each kind, at most
    std::vector<std::string> performanceAudience, rockAudience;  // a template for each kind

    Object* GetObject(ECachedAssetPipeline type);  // of a kind by chance; none when all are taken
    void DisableObjects(ECachedAssetPipeline type);

private:
    struct Member {
        std::string kind;
        Ref<Object> object;
    };

    std::vector<std::string> KindsOf(ECachedAssetPipeline type) const;
    Object* Take(const std::string& kind);

    std::vector<Member> m_Members;
};
