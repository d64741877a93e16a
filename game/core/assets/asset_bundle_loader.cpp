/*
 * Makes the instruments a step of the start-up loading, and gives pools a way to copy templates.
 */
#include "game/core/assets/asset_bundle_loader.h"

#include "game/core/startup/loading_step.h"
#include "game/music/instruments/addressable_instruments.h"

COMPONENT(AssetBundleLoader, Component)

namespace {
// The lambdas look up the singleton when they run, not when this constant is built, so the
// component needn't exist yet at that time.
const LoadingStepRow loadInstruments({.state = ELoadingState::InstrumentAssets,
                                      .start = [] { AssetBundleLoader::Instance()->ActivateLoading(); },
                                      .isBusy = [] { return !AssetBundleLoader::Instance()->IsLoadingFinished(); }});
}  // namespace

void AssetBundleLoader::ActivateLoading() { Get<AddressableInstruments>()->Activate(); }

bool AssetBundleLoader::IsLoadingFinished() const { return Get<AddressableInstruments>()->IsLoadingFinished(); }

Object* AssetBundleLoader::LoadResourcePrefab(std::string_view filePath, Vector3 position) {
    return Instantiate(filePath, {.position = position});
}
