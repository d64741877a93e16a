/*
 * Finds an instrument's picture by its id, loads the sprite on request and scales it into a given
 * box. The card component adds the turn and a backdrop in the colour of the instrument's world,
 * and takes both picture and colour from the manager, which must exist by then.
 */
#include "game/economy/instruments/instrument_icons.h"

#include "engine/interface/image.h"
#include "engine/interface/rect_transform.h"
#include "game/economy/instruments/shop_item_utils.h"

RECORD(InstrumentShopIcon, instrumentID, sprite, turn)
COMPONENT(InstrumentShopIconManager, Component, trackPanelIconSize, trackEditorIconSize, shopIcons, worldColors, lightColor)
COMPONENT(ItemSpriteInstrument, Component, iconItem, backdrop, itemIconSizeX, itemIconMaxSizeY, standingLength)

namespace {
constexpr float LightShare = 0.55f;
}  // namespace

const InstrumentShopIcon* InstrumentShopIconManager::Find(std::string_view instrumentId) const {
    const auto icon = std::ranges::find(shopIcons, instrumentId, &InstrumentShopIcon::instrumentID);
    return icon == shopIcons.end() ? nullptr : &*icon;
}

Asset<Sprite> InstrumentShopIconManager::GetShopIcon(std::string_view instrumentId) const {
    const InstrumentShopIcon* icon = Find(instrumentId);
    return icon ? Asset<Sprite>::Load(icon->sprite) : Asset<Sprite>();
}

Color InstrumentShopIconManager::WorldColorOf(std::string_view instrumentId) const {
    const AssetBundleInstrumentItem* item = ShopItemUtils::GetInstrumentItem(instrumentId);
    // An unknown instrument gets the light colour. The list needs an entry for each world type in
    // use, since at() throws beyond its end.
    return item ? worldColors.at(size_t(item->worldType)) : lightColor;
}

void InstrumentShopIconManager::ShowIcon(std::string_view instrumentId, Image& parentImage, Vector2 maxSize) const {
    const Asset<Sprite> sprite = GetShopIcon(instrumentId);
    if (!sprite) return;
    parentImage.SetSprite(sprite);
    parentImage.SetOn(true);
    const Vector2 size = parentImage.SpriteRect().Size();
    // The smaller ratio keeps the proportions and fits both sides: 400 by 200 in a box of 320 by
    // 350 gives min(0.8, 1.75) = 0.8, so 320 by 160. Small sprites are enlarged in the same way.
    RectTransform::Of(parentImage.Owner()).SetSize(size * std::min(maxSize.x / size.x, maxSize.y / size.y));
}

void ItemSpriteInstrument::SetInstrument(std::string_view instrumentName) {
    const InstrumentShopIconManager& icons = *InstrumentShopIconManager::Instance();
    const InstrumentShopIcon* icon = icons.Find(instrumentName);
    iconItem->SetOn(icon);
    if (!icon) return;
    // The box applies before the turn, so a turned picture gets its own limit for the length that
    // will stand up.
    const float width = icon->turn == 0 ? itemIconSizeX : standingLength;
    icons.ShowIcon(instrumentName, *iconItem, {width, itemIconMaxSizeY});
    iconItem->Owner().SetLocalAngle(icon->turn);

    if (!backdrop) return;
    backdrop->bottom = icons.WorldColorOf(instrumentName);
    // The top lies 55% of the way to the light colour: a channel of 0.2 under a light of 1.0
    // becomes 0.64.
    backdrop->top = Lerp(backdrop->bottom, icons.lightColor, LightShare);
}
