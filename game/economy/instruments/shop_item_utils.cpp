/*
 * Keeps the loaded instruments in one list per category and answers lookups by name, shop text and
 * icon. Filling goes in order: Clear, AddShopItem for each instrument, then SetUpItems, which
 * needs the price table. Lookups hand out references and pointers into these lists, so don't hold
 * them across another filling or sorting.
 */
#include "game/economy/instruments/shop_item_utils.h"

#include <array>

#include "game/economy/instruments/instrument_data_manager.h"
#include "game/economy/instruments/instrument_icons.h"

namespace {
PerRun<std::array<std::vector<AssetBundleInstrumentItem>, size_t(EInstrumentCategory::Max)>> s_InstrumentItems;

// Tuples compare from left to right, so price counts only within the same currency and world: an
// item for 900 in an earlier world stands before one for 100 in a later world.
auto PlaceOf(const AssetBundleInstrumentItem& item) {
    const InstrumentDataManager& table = *InstrumentDataManager::Instance();
    return std::tuple(table.GetShopPriceType(item.instrumentID), item.worldType, table.GetShopPriceValue(item.instrumentID));
}
}  // namespace

namespace ShopItemUtils {
void Clear() { *s_InstrumentItems = {}; }

void AddShopItem(const AssetBundleInstrumentItem& instrumentItem) {
    // The category is the index, and at() throws for one outside the array, such as Max.
    s_InstrumentItems->at(size_t(instrumentItem.instrumentCategory)).push_back(instrumentItem);
}

void SetUpItems() {
    // Being stable, the sort leaves items with equal keys in the order they were added.
    for (auto& category : *s_InstrumentItems) std::ranges::stable_sort(category, {}, PlaceOf);
}

const std::vector<AssetBundleInstrumentItem>& GetShopItems(EInstrumentCategory category) {
    return s_InstrumentItems->at(size_t(category));
}

const AssetBundleInstrumentItem* GetInstrumentItem(std::string_view instrumentName) {
    // The name alone doesn't tell the category, so all lists are searched in turn; the first match
    // wins, and an unknown name gives null.
    for (const auto& category : *s_InstrumentItems) {
        const auto item = std::ranges::find(category, instrumentName, &AssetBundleInstrumentItem::instrumentID);
        if (item != category.end()) return &*item;
    }
    return nullptr;
}

std::string GetInstrumentShopName(std::string_view instrumentName) {
    const AssetBundleInstrumentItem* item = GetInstrumentItem(instrumentName);
    return item ? item->shopItemName : "";
}

bool IsValidShopItem(std::string_view instrumentId) {
    return InstrumentDataManager::Instance()->IsAcquiredGiftInstrument(instrumentId) && GetInstrumentSprite(instrumentId);
}

Asset<Sprite> GetInstrumentSprite(std::string_view instrumentId) {
    return InstrumentShopIconManager::Instance()->GetShopIcon(instrumentId);
}

void ShowSequencerTrackPanelIcon(std::string_view instrumentId, Image& parentImage) {
    const InstrumentShopIconManager& icons = *InstrumentShopIconManager::Instance();
    icons.ShowIcon(instrumentId, parentImage, icons.trackPanelIconSize);
}

void ShowSequencerTrackEditorIcon(std::string_view instrumentId, Image& parentImage) {
    const InstrumentShopIconManager& icons = *InstrumentShopIconManager::Instance();
    icons.ShowIcon(instrumentId, parentImage, icons.trackEditorIconSize);
}
}  // namespace ShopItemUtils
