/*
 * Turns the table of hats into typed rows and answers which hats are priced, owned or open as a
 * song challenge. A loading step starts Load, which tries the backend's table and falls back on
 * the shipped one; both go through ReadTable, where each row is checked and converted by ReadRow.
 * The queries then combine the rows in m_Hats with the clock and the ownership in SaveManager, so
 * their answers can change without a new load.
 */
#include "game/economy/hats/accessory_manager.h"

#include "engine/data/http.h"
#include "engine/data/numbers.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/json_utils.h"
#include "game/core/util/text_utils.h"
#include "game/music/catalogue/song_data_manager.h"

// A row as the table spells it.
struct HatTableRow {
    std::string Name, ID, Coin_Price, Diamond_Price, Song_ID;
    std::string Song_Challenge_Deadline_Year, Song_Challenge_Deadline_Month, Song_Challenge_Deadline_Day;
};
RECORD(HatTableRow, Name, ID, Coin_Price, Diamond_Price, Song_ID, Song_Challenge_Deadline_Year, Song_Challenge_Deadline_Month,
       Song_Challenge_Deadline_Day)
COMPONENT(AccessoryManager, Component, streamingAssetFolder, streamingAssetData_Hats)

namespace {
// The step stays busy until Load has ended, including the wait for the shipped file.
const LoadingStepRow loadHats({.state = ELoadingState::Accessories,
                               .start = [] { AccessoryManager::Instance()->LoadData(); },
                               .isBusy = [] { return AccessoryManager::Instance()->IsLoading(); }});

// A single space counts as blank, just like an empty field.
bool IsPresent(std::string_view field) { return !field.empty() && field != " "; }
int NumberOf(std::string_view field) { return Numbers::ParseInt(field).value_or(0); }
// A blank price is fine, since a hat may lack one; text that is no number becomes -1 and fails
// like a negative price.
bool IsSoundPrice(std::string_view field) { return !IsPresent(field) || Numbers::ParseInt(field).value_or(-1) >= 0; }

// Currency and amount always come from the same field.
void ReadPrice(const HatTableRow& row, PlayerAccessoryHatData& hat) {
    // A diamond price above zero wins over coins: coins "100" with diamonds "0" costs 100 coins,
    // but coins "100" with diamonds "5" costs 5 diamonds. With both blank, priceType stays
    // MaxCount, which means not for sale.
    const bool isCoins = IsPresent(row.Coin_Price) && NumberOf(row.Diamond_Price) == 0;
    if (!isCoins && !IsPresent(row.Diamond_Price)) return;
    hat.priceType = isCoins ? EPriceType::Coins : EPriceType::Diamonds;
    hat.priceValue = NumberOf(isCoins ? row.Coin_Price : row.Diamond_Price);
}

// Without a song that can be played and a day that exists, the hat is only for sale.
void ReadChallenge(const HatTableRow& row, PlayerAccessoryHatData& hat) {
    hat.songId = NumberOf(row.Song_ID);
    // The song is looked up while the table is read, so the catalogue has to know it by then.
    // Leaving here keeps the deadline unset, and the challenge never counts as open.
    if (hat.songId < 1 || !SongDataManager::Instance()->GetSongPack(hat.songId)) return;
    hat.deadline = DateTime::From(NumberOf(row.Song_Challenge_Deadline_Year), NumberOf(row.Song_Challenge_Deadline_Month),
                                  NumberOf(row.Song_Challenge_Deadline_Day));
}

std::optional<PlayerAccessoryHatData> ReadRow(const HatTableRow& row) {
    PlayerAccessoryHatData hat;
    hat.hatType = Enum::Parse<EPlayerAccessoryHat>(row.ID);
    if (hat.hatType == EPlayerAccessoryHat::Invalid || hat.hatType == EPlayerAccessoryHat::MaxCount) return {};
    // A bad price drops the whole row, so a typing error can't turn into a free hat.
    if (!IsSoundPrice(row.Coin_Price) || !IsSoundPrice(row.Diamond_Price)) return {};
    hat.name = IsPresent(row.Name) ? TextUtils::SetParameter(row.Name, "%U", true) : row.ID;
    ReadPrice(row, hat);
    ReadChallenge(row, hat);
    return hat;
}

bool IsOwned(EPlayerAccessoryHat hatType) { return SaveManager::Instance()->IsAccessoryHatPurchased(hatType); }
bool IsChallengeOpen(const PlayerAccessoryHatData& hat) { return hat.ChallengeTimeLeft().ticks > 0 && !IsOwned(hat.hatType); }
}  // namespace

// A passed deadline would give a negative span, so it is raised to zero: an hour before the
// midnight one hour is left, an hour after it none.
TimeSpan PlayerAccessoryHatData::ChallengeTimeLeft() const {
    return deadline ? std::max(*deadline - Clock::LocalNow(), TimeSpan{}) : TimeSpan{};
}

Routine AccessoryManager::Load() {
    const ServerManager& server = *ServerManager::Instance();
    const std::string fromBackend = server.IsValidConnection() ? server.CombinedDataAccessories().value_or("") : "";
    // ReadTable both stores the rows and reports success, so a backend table without one usable
    // row still leads to the shipped file.
    if (!fromBackend.empty() && ReadTable(fromBackend)) co_return;
    const HttpCall call = Http::Get(GetStreamingDataPath_Hats());
    co_await Finished(call);
    if (!call.Answer().IsSuccess() || !ReadTable(call.Answer().body)) Log::Warning("there is no table of hats");
}

bool AccessoryManager::ReadTable(std::string_view json) {
    std::vector<PlayerAccessoryHatData> hats;
    // Text that can't be parsed counts as a table without rows.
    const auto rows = JsonUtils::FromJson<HatTableRow>(json, "the table of hats").value_or(std::vector<HatTableRow>());
    for (const HatTableRow& row : rows) {
        if (const auto hat = ReadRow(row)) hats.push_back(*hat);
    }
    // Bad rows are skipped one by one: of 10 rows with 2 bad ones, 8 are kept and 2 are reported.
    if (hats.size() < rows.size()) Log::Warning("the table of hats has bad rows: ", rows.size() - hats.size());
    if (hats.empty()) return false;
    // Replaces the whole table, so pointers handed out by GetHatData or GetOpenChallenge must not
    // be kept across a load.
    m_Hats = std::move(hats);
    return true;
}

std::string AccessoryManager::GetStreamingDataPath_Hats() const {
    return "content:" + TextUtils::TablePath(streamingAssetFolder, streamingAssetData_Hats);
}

const PlayerAccessoryHatData* AccessoryManager::GetHatData(EPlayerAccessoryHat hatType) const {
    const auto found = std::ranges::find(m_Hats, hatType, &PlayerAccessoryHatData::hatType);
    return found == m_Hats.end() ? nullptr : &*found;
}

// Goes by the enum, so a hat without a row in the table counts too while it isn't owned.
bool AccessoryManager::IsHatsLeftToBuy() const { return !std::ranges::all_of(AllHats(), IsOwned); }

bool AccessoryManager::IsValidHatSongChallenge(EPlayerAccessoryHat hatType) const {
    const PlayerAccessoryHatData* hat = GetHatData(hatType);
    return hat && IsChallengeOpen(*hat);
}

// The order of the table decides here, not the nearest deadline.
EPlayerAccessoryHat AccessoryManager::GetNextValidHatSongChallenge() const {
    const auto found = std::ranges::find_if(m_Hats, IsChallengeOpen);
    return found == m_Hats.end() ? EPlayerAccessoryHat::Invalid : found->hatType;
}

// Owned and expired hats are passed over, so when two hats share a song, the second comes up once
// the first is won.
EPlayerAccessoryHat AccessoryManager::GetValidHatSongChallenge(int songId) const {
    for (const PlayerAccessoryHatData& hat : m_Hats) {
        if (hat.songId == songId && IsChallengeOpen(hat)) return hat.hatType;
    }
    return EPlayerAccessoryHat::Invalid;
}

// Goes on past closed rows, as a later row of the same hat may hold a challenge that is still
// open.
const PlayerAccessoryHatData* AccessoryManager::GetOpenChallenge(EPlayerAccessoryHat hatType) const {
    for (const PlayerAccessoryHatData& hat : m_Hats) {
        if (hat.hatType == hatType && IsChallengeOpen(hat)) return &hat;
    }
    return nullptr;
}

// Invalid stands for wearing no hat, so it is taken out of the list.
std::vector<EPlayerAccessoryHat> AccessoryManager::AllHats() {
    std::vector<EPlayerAccessoryHat> hats = Enum::Values<EPlayerAccessoryHat>();
    std::erase(hats, EPlayerAccessoryHat::Invalid);
    return hats;
}

void AccessoryManager::GiveHat(EPlayerAccessoryHat hatType) {
    SaveManager::Instance()->SetAccessoryHatPurchased(hatType, true);
    SaveManager::Instance()->SavePlayerAccessoryHat(hatType);
}
