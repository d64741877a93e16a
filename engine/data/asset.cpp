/*
 * Keeps loaded assets by loader and name, so that asking again gives the same object while it is
 * held.
 */
#include "engine/data/asset.h"

namespace {
PerRun<std::map<Assets::Loader, std::map<std::string, std::shared_ptr<void>, std::less<>>>> held;
}

std::shared_ptr<void> Assets::Find(Loader kind, std::string_view name) {
    // A std::map doesn't move its entries, so this reference outlasts whatever else the loader
    // adds.
    auto& ofKind = (*held)[kind];
    if (const auto found = ofKind.find(name); found != ofKind.end()) return found->second;
    std::shared_ptr<void> asset = kind(name);
    // A failed load isn't remembered: the next Find tries again.
    if (asset) ofKind.emplace(name, asset);
    return asset;
}

void Assets::DropUnused() {
    size_t dropped;
    do {  // a template that goes lets go of its sprites
        dropped = 0;
        for (auto& [kind, ofKind] : *held) {
            dropped += std::erase_if(ofKind, [](const auto& entry) { return entry.second.use_count() == 1; });
        }
    } while (dropped > 0);
}
