/*
 * Loads an instrument's icon from band/, or gives an empty asset when the shop has no name for it.
 */
#include "game/economy/economy.h"

#include "engine/drawing/sprite.h"
#include "game/library/packs/song_item.h"

Asset<Sprite> ShopItemUtils::GetInstrumentIcon(std::string_view instrumentName) {
    if (GetInstrumentShopName(instrumentName).empty()) return {};
    return Asset<Sprite>::Load(Join("band/", instrumentName));
}
