#pragma once

#include "engine/objects/component.h"
#include "game/types/economy_types.h"

// A row of the instruments' table.
struct InstrumentShopData {
    std::string instrumentName;
    int playerLevel = 0;
    EPriceType priceType = EPriceType::Coins;
    int priceValue = 0;
    bool isFreeGiftSongCompleted = false;
    int freeGiftSongId = 0, freeGiftLevelNumber = 0;  // a song above 0 makes it a gift
    std::string freeGiftDescription;

    static std::optional<InstrumentShopData> From(Json row);  // none for a row that makes no sense
};

// What each instrument costs, from which level, and which ones are gifts. Of two rows with one name the first holds.
class InstrumentDataManager : public SingletonComponent<InstrumentDataManager> {
public:
    std::string streamingAssetFolder, streamingAssetShopInstruments;
    int simultaneousInstrumentLoadCount = 4;

    void LoadDefaultData();
    std::string GetStreamingPathShopInstruments() const;
    int SimultaneousInstrumentLoadCount() const { return simultaneousInstrumentLoadCount; }

    const InstrumentShopData* GetInstrumentData(std::string_view name) const;
    // Without a row these answer level 0 and 0 coins.
    int GetRequiredPlayerLevel(std::string_view name) const { return RowOf(name).playerLevel; }
    EPriceType GetShopPriceType(std::string_view name) const { return RowOf(name).priceType; }
    int GetShopPriceValue(std::string_view name) const { return RowOf(name).priceValue; }

    // ---- Gifts
    bool IsGiftInstrument(std::string_view name) const { return RowOf(name).freeGiftSongId > 0; }
    bool IsAcquiredGiftInstrument(std::string_view name) const;     // also one that is only sold
    bool IsValidPuzzleGiftInstrument(std::string_view name) const;  // a gift that is still to be given
    std::optional<std::string> GetValidSongCompleteGiftInstrument() const;
    std::string GetFreeGiftDescription(std::string_view name) const { return RowOf(name).freeGiftDescription; }

    void VerifyPurchasedInstruments();  // grants those of the packs that the player owns

private:
    const InstrumentShopData& RowOf(std::string_view name) const;

    std::vector<InstrumentShopData> m_Rows;
};
