/*
 * Declares the instrument side of the economy: pop-ups and a manager whose virtual methods largely
 * have neutral defaults, and a working table of the loaded shop instruments. AddShopItem fills the
 * table, with one list for each category, and Clear empties it. The lookups read the same table,
 * so an instrument is unknown to them until it has been added.
 */
#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/core/stand_in.h"
#include "game/types/economy_types.h"
#include "game/types/music_types.h"

class SongItem;
class Sprite;
template <class T>
class Asset;

// ---- Instruments

class GiftInstrumentPopUp : public PopUpStandIn<GiftInstrumentPopUp> {
public:
    bool isWaitingToShow = false;

    virtual void CheckSongCompleteInstrument() {}
    virtual void SetUseFader(bool /*isUseFader*/) {}
    virtual void CheckPuzzleInstrument() {}  // prepares the gift, where the level's instrument is one
    bool IsWaitingToShow() const { return isWaitingToShow; }
    // Opening takes the waiting flag down, so code that polls IsWaitingToShow doesn't show the
    // same gift twice.
    virtual void ShowPopUp() { isOpen = true, isWaitingToShow = false; }
    virtual void GiveFreeInstrument(std::string_view /*instrumentId*/, bool /*isForced*/) {}
};

class RequiredInstrumentPopUp : public PopUpStandIn<RequiredInstrumentPopUp> {
public:
    virtual bool ShowNewSong(SongItem&) { return false; }  // true where an instrument is missing, and it opened
};

class Button;
class DownloadInstrumentPopUp : public PopUpStandIn<DownloadInstrumentPopUp> {};

class InstrumentSelection : public PopUpStandIn<InstrumentSelection> {
public:
    virtual void OnSelectInstrument(Button&) {}
};

class InstrumentDataManager : public ResidentStandIn<InstrumentDataManager> {
public:
    int SimultaneousInstrumentLoadCount() const { return 4; }
    virtual bool IsGiftInstrument(std::string_view /*instrumentName*/) const { return false; }
    virtual void VerifyPurchasedInstruments() {}
};

// A card of the shop.
class InstrumentItem {
public:
    std::string instrumentId;

    const std::string& InstrumentId() const { return instrumentId; }
    void BuyItem() {}
};

struct AssetBundleInstrumentItem {
    std::string instrumentID, shopItemName;
    EWorldType worldType = EWorldType::Natural;
    EInstrumentCategory instrumentCategory = EInstrumentCategory::Special;
};

// The loaded instruments by category; not sorted yet.
class ShopItemUtils {
public:
    // Empties all categories at once; pointers to items taken from GetShopItems are invalid
    // afterwards.
    static void Clear() { *s_Items = {}; }
    static void AddShopItem(const std::string& id, const std::string& name, EWorldType world, EInstrumentCategory category) {
        // Duplicates are kept, and at() throws for a category outside the array, such as Max.
        s_Items->at(size_t(category)).push_back({id, name, world, category});
    }
    static void SetUpItems() {}
    static Asset<Sprite> GetInstrumentIcon(std::string_view instrumentName);     // none for an unknown one
    // Searches the categories in the order of the enum, so of two items with the same ID the one
    // in the earlier category gives the name.
    static std::string GetInstrumentShopName(std::string_view instrumentName) {  // empty where the shop has none
        for (const auto& category : *s_Items) {
            for (const AssetBundleInstrumentItem& item : category) {
                if (item.instrumentID == instrumentName) return item.shopItemName;
            }
        }
        return "";
    }
    // The reference is to the live list: adding to this category while looping over it can
    // invalidate the loop.
    static const auto& GetShopItems(EInstrumentCategory category) { return s_Items->at(size_t(category)); }

private:
    static inline PerRun<std::array<std::vector<AssetBundleInstrumentItem>, size_t(EInstrumentCategory::Max)>> s_Items;
};
