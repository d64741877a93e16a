/*
 * Finds the first row for a world and loads a new object from the template path that the caller
 * picks by member pointer.
 */
#include "game/core/assets/cache_level_ground.h"

#include "game/core/assets/asset_bundle_loader.h"

RECORD(CacheLevelGround::Paths, worldType, bridge, interval, chordPress, river)
COMPONENT(CacheLevelGround, Component, paths)

Object* CacheLevelGround::Create(EWorldType worldType, std::string Paths::*kind) const {
    const auto row = std::ranges::find(paths, worldType, &Paths::worldType);
    return row == paths.end() ? nullptr : AssetBundleLoader::LoadResourcePrefab(*row.*kind);
}
