/*
 * Looks up a hat's row by its item type, then either makes an object from one of the row's two
 * template paths or reads the sprite out of that template. Each lookup goes through Entry, so an
 * unlisted hat takes the same way as a listed one, with empty paths and false flags.
 */
#include "game/core/assets/cache_player_accessories.h"

#include "engine/drawing/sprite_renderer.h"
#include "game/core/assets/asset_bundle_loader.h"

RECORD(PlayerAccessoryHatPrefab, name, pathPrefab, pathPrefab_SoloSad, itemType, isSoloWings, isSoloWingInFront,
       isSoloHandInFront)
COMPONENT(CachePlayerAccessories, Component, prefabHats)

namespace {
Object* Create(std::string_view path) { return path.empty() ? nullptr : AssetBundleLoader::LoadResourcePrefab(path); }

// Whichever link is missing, the path, the template, the child or its renderer, the result is an
// empty sprite.
Asset<Sprite> SpriteIn(std::string_view path) {
    const auto hat = path.empty() ? Asset<Template>() : Asset<Template>::Load(path);
    const Object* item = hat ? hat->Original().DeepChild("SpriteItem") : nullptr;
    const auto renderer = item ? item->Get<SpriteRenderer>() : nullptr;
    return renderer ? renderer->sprite : Asset<Sprite>();
}
}  // namespace

Object* CachePlayerAccessories::GetHatObject_SoloHappy(EPlayerAccessoryHat itemType) const {
    return Create(Entry(itemType).pathPrefab);
}

Object* CachePlayerAccessories::GetHatObject_SoloSad(EPlayerAccessoryHat itemType) const {
    return Create(Entry(itemType).pathPrefab_SoloSad);
}

Asset<Sprite> CachePlayerAccessories::GetSpriteHat_SoloHappy(EPlayerAccessoryHat hatType) const {
    return SpriteIn(Entry(hatType).pathPrefab);
}

Asset<Sprite> CachePlayerAccessories::GetSpriteHat_SoloSad(EPlayerAccessoryHat hatType) const {
    return SpriteIn(Entry(hatType).pathPrefab_SoloSad);
}

const PlayerAccessoryHatPrefab& CachePlayerAccessories::Entry(EPlayerAccessoryHat itemType) const {
    // Static because the function returns a reference, which must outlive the call.
    static const PlayerAccessoryHatPrefab unlisted;
    const auto entry = std::ranges::find(prefabHats, itemType, &PlayerAccessoryHatPrefab::itemType);
    return entry == prefabHats.end() ? unlisted : *entry;
}
