/*
 * Reads the instruments' table into rows and answers from them what an instrument costs, which
 * level it needs and whether it is a gift. Loading steps fill the table and grant what the owned
 * song packs include; the grant runs again on reconnection. Whether a gift is still to be given
 * isn't stored here: it follows from the row together with the purchases in the save.
 */
#include "game/economy/instruments/instrument_data_manager.h"

#include "engine/data/content.h"
#include "engine/data/numbers.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/text_utils.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"

COMPONENT(InstrumentDataManager, Component, streamingAssetFolder, streamingAssetShopInstruments, simultaneousInstrumentLoadCount)

namespace {
// Stands in for a name without a row: level 0, 0 coins, no gift. RowOf returns it by reference, so
// it has to outlive every call.
const InstrumentShopData NoRow;

const LoadingStepRow loadTable({.state = ELoadingState::InstrumentData,
                                .start = [] { InstrumentDataManager::Instance()->LoadDefaultData(); }});
const LoadingStepRow grantInstruments({.state = ELoadingState::PurchasedInstruments,
                                       .start = [] { InstrumentDataManager::Instance()->VerifyPurchasedInstruments(); }});

bool IsOwned(std::string_view name) { return SaveManager::Instance()->IsInstrumentPurchased(name); }

// An empty cell means 0, but text that isn't a number gives none, and From then drops the whole
// row.
std::optional<int> NumberOrZero(Json cell) { return cell.Text().empty() ? 0 : Numbers::ParseInt(cell.Text()); }

const ReconnectionRow reconnection({.turn = EReconnection::Instruments,
                                    .load = [] { InstrumentDataManager::Instance()->VerifyPurchasedInstruments(); },
                                    .refresh = [] { InstrumentManager::Instance()->ReceiveAllInstruments(); }});
}  // namespace

std::optional<InstrumentShopData> InstrumentShopData::From(Json row) {
    // Diamonds count only where the coin cell is empty: "" and "50" make 50 diamonds, "100" and
    // "50" make 100 coins, and two empty cells make 0 coins.
    const bool isDiamonds = row["price_coin"].Text().empty() && !row["price_diamond"].Text().empty();
    const auto price = NumberOrZero(row[isDiamonds ? "price_diamond" : "price_coin"]);
    const auto level = Numbers::ParseInt(row["player_level"].Text());
    const auto giftSong = NumberOrZero(row["free_gift_song_id"]), giftLevel = NumberOrZero(row["free_gift_level_number"]);
    // The level has no default of 0 as the price and gift cells do. One bad cell costs only this
    // row, since LoadDefaultData goes on with the next.
    if (!row["category"] || !price || *price < 0 || !level || !giftSong || !giftLevel) return {};

    InstrumentShopData data{.instrumentName = std::string(row["name"].Text()),
                            .playerLevel = *level,
                            .priceType = isDiamonds ? EPriceType::Diamonds : EPriceType::Coins,
                            .priceValue = *price,
                            .isFreeGiftSongCompleted = row["free_gift_song_completed"].Text() == "True",
                            .freeGiftSongId = *giftSong,
                            .freeGiftLevelNumber = *giftLevel};
    if (!row["free_gift_song_id"].Text().empty()) data.freeGiftDescription = row["free_gift_description"].Text();
    return data;
}

std::string InstrumentDataManager::GetStreamingPathShopInstruments() const {
    return TextUtils::TablePath(streamingAssetFolder, streamingAssetShopInstruments);
}

void InstrumentDataManager::LoadDefaultData() {
    // Emptied before reading, so a table that fails to load leaves no rows, and not the old ones.
    m_Rows.clear();
    const JsonDocument table(Content::Read(GetStreamingPathShopInstruments()).value_or(""));
    if (!table.Root().IsList()) return Log::Warning("the instruments' table can't be read");
    for (const auto [unused, row] : table.Root()) {
        if (const auto data = InstrumentShopData::From(row)) {
            m_Rows.push_back(*data);
        } else {
            Log::Warning("a row of the instruments' table is left out");
        }
    }
}

// The pointer leads into m_Rows and holds only until the table is loaded again; null means there
// is no such row.
const InstrumentShopData* InstrumentDataManager::GetInstrumentData(std::string_view name) const {
    const auto row = std::ranges::find(m_Rows, name, &InstrumentShopData::instrumentName);
    return row == m_Rows.end() ? nullptr : &*row;
}

const InstrumentShopData& InstrumentDataManager::RowOf(std::string_view name) const {
    const InstrumentShopData* row = GetInstrumentData(name);
    return row ? *row : NoRow;
}

// ---- Gifts

bool InstrumentDataManager::IsAcquiredGiftInstrument(std::string_view name) const {
    // True for a gift that is owned and for a row that is no gift at all; false for a name without
    // a row.
    return GetInstrumentData(name) && !IsValidPuzzleGiftInstrument(name);
}

// Owning the instrument ends the gift, which keeps it from being offered twice.
bool InstrumentDataManager::IsValidPuzzleGiftInstrument(std::string_view name) const {
    return IsGiftInstrument(name) && !IsOwned(name);
}

std::optional<std::string> InstrumentDataManager::GetValidSongCompleteGiftInstrument() const {
    if (!SongDataManager::Instance()->IsSongMapCompleted()) return {};
    // The first due gift in table order wins. If a song has two, the second is returned only once
    // the first is owned.
    for (const InstrumentShopData& row : m_Rows) {
        const bool isDue = row.isFreeGiftSongCompleted && row.freeGiftSongId == GameController::Instance()->currentSongPackID;
        if (isDue && IsValidPuzzleGiftInstrument(row.instrumentName)) return row.instrumentName;
    }
    return {};
}

void InstrumentDataManager::VerifyPurchasedInstruments() {
    const SongDataManager& songs = *SongDataManager::Instance();
    // Only names reported as missing are granted, so running this at loading and again on
    // reconnection doesn't grant owned ones anew.
    const auto grant = [](const std::vector<std::string>& missing) {
        for (const std::string& name : missing) SaveManager::Instance()->SetInstrumentPurchased(name, true);
    };
    for (const int songId : songs.GetPurchasedOldSongIDs()) grant(songs.GetNotPurchasedInstruments(songId));
    for (const int songId : songs.GetPurchasedNewSongIDs()) grant(songs.GetCustomSongPackNotPurchasedInstruments(songId));
}
