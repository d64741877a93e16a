#pragma once

#include <string>
#include <vector>

#include "game/types/music_types.h"

class Image;
class Sprite;
template <class T>
class Asset;

struct AssetBundleInstrumentItem {
    std::string instrumentID, shopItemName;
    EWorldType worldType = EWorldType::Natural;
    EInstrumentCategory instrumentCategory = EInstrumentCategory::Special;
};

// The loaded instruments by category.
namespace ShopItemUtils {
void Clear();
void AddShopItem(const AssetBundleInstrumentItem& instrumentItem);
void SetUpItems();  // sorts: those for coins before those for diamonds, then by world, then by price

const std::vector<AssetBundleInstrumentItem>& GetShopItems(EInstrumentCategory category);
const AssetBundleInstrumentItem* GetInstrumentItem(std::string_view instrumentName);
std::string GetInstrumentShopName(std::string_view instrumentName);  // empty for an unknown one
bool IsValidShopItem(std::string_view instrumentId);                 // it gets a card

Asset<Sprite> GetInstrumentSprite(std::string_view instrumentId);  // none for an unknown one
void ShowSequencerTrackPanelIcon(std::string_view instrumentId, Image& parentImage);
void ShowSequencerTrackEditorIcon(std::string_view instrumentId, Image& parentImage);
}  // namespace ShopItemUtils
