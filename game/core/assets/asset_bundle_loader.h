#pragma once

#include "engine/objects/component.h"

// Has the instruments loaded at start-up, by the AddressableInstruments on its object. All of them ship with the game.
class AssetBundleLoader : public SingletonComponent<AssetBundleLoader> {
public:
    void ActivateLoading();  // only the first call counts
    bool IsLoadingFinished() const;

    // A new copy of a template, for pools. None, with a warning, where there is no such template.
    static Object* LoadResourcePrefab(std::string_view filePath, Vector3 position = {});
};
