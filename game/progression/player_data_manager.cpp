/*
 * Loads the level table from the content and applies it to the experience and level in the save.
 * The table has to be read before ValidatePlayerLevel compares it with the save, and the two
 * loading steps serve that order. Later, IncreasePlayerExp adds experience and may raise the
 * level, and PayLevelUpReward pays for whatever level is saved, so a caller must pay after one
 * rise and before causing the next.
 */
#include "game/progression/player_data_manager.h"

#include "engine/data/content.h"
#include "engine/data/numbers.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/json_utils.h"
#include "game/core/util/text_utils.h"
#include "game/economy/purchase/wallet.h"
#include "game/music/catalogue/song_data_manager.h"

// As the table spells it.
struct PlayerLevelRow {
    // All four are text in the JSON; ReadTable turns them into numbers.
    std::string lvl, xp, diamonds, coins;
};
RECORD(PlayerLevelRow, lvl, xp, diamonds, coins)
COMPONENT(PlayerDataManager, Component, streamingAssetFolder, streamingAssetLevelUp, expPerLevelEasy, expPerLevelMedium,
          expPerLevelHard, expMultiplierPractice)

namespace {
const LoadingStepRow load({.state = ELoadingState::PlayerData,
                           .start = [] { PlayerDataManager::Instance()->LoadDefaultData(); },
                           .isBusy = [] { return PlayerDataManager::Instance()->IsLoading(); }});
const LoadingStepRow validate({.state = ELoadingState::ValidateData,
                               .start = [] { PlayerDataManager::Instance()->ValidatePlayerLevel(); },
                               .order = -1});

SaveManager& Save() { return *SaveManager::Instance(); }
}  // namespace

// ---- The table

void PlayerDataManager::LoadDefaultData() { m_Loading = Load(); }

Routine PlayerDataManager::Load() {
    co_await ServiceStep();
    if (const auto text = Content::Read(GetStreamingLevelUpPath())) ReadTable(*text);
}

std::string PlayerDataManager::GetStreamingLevelUpPath() const {
    return TextUtils::TablePath(streamingAssetFolder, streamingAssetLevelUp);
}

void PlayerDataManager::ReadTable(std::string_view json) {
    // Cleared before parsing, so unreadable text leaves an empty table, with which no level can
    // rise.
    m_LevelUpData.clear();
    const auto rows = JsonUtils::FromJson<PlayerLevelRow>(json, "level table");
    if (!rows) return;
    for (const PlayerLevelRow& row : *rows) {
        const auto level = Numbers::ParseInt(row.lvl), exp = Numbers::ParseInt(row.xp);
        const auto diamonds = Numbers::ParseInt(row.diamonds), coins = Numbers::ParseInt(row.coins);
        if (!level || !exp || !diamonds || !coins) continue;
        m_LevelUpData.push_back({.level = *level, .requiredExp = *exp, .diamonds = *diamonds, .coins = *coins});
    }
    // ValidatePlayerLevel stops at the first row out of reach and so needs this order. Rows with
    // the same level keep their order in the table, and GetLevelUpData finds the first of them.
    std::ranges::stable_sort(m_LevelUpData, {}, &PlayerLevelUpData::level);
}

const PlayerLevelUpData* PlayerDataManager::GetLevelUpData(int level) const {
    const auto row = std::ranges::find(m_LevelUpData, level, &PlayerLevelUpData::level);
    // The pointer leads into the table and is invalid once ReadTable runs again.
    return row == m_LevelUpData.end() ? nullptr : &*row;
}

int PlayerDataManager::GetRequiredExp(int level) const {
    const PlayerLevelUpData* row = GetLevelUpData(level);
    return row ? row->requiredExp : 0;
}

// Requirements are totals, so a level at 300 with 240 saved lacks 60. A level without a row also
// gives 0, just like one already reached.
int PlayerDataManager::GetRequiredExpToReach(int level) const { return std::max(GetRequiredExp(level) - Save().PlayerExp(), 0); }

int PlayerDataManager::GetExpPerLevel(ESongDifficulty difficulty) const {
    switch (difficulty) {
        case ESongDifficulty::Tutorial:
        case ESongDifficulty::Easy: return expPerLevelEasy;
        case ESongDifficulty::Medium: return expPerLevelMedium;
        case ESongDifficulty::Hard: return expPerLevelHard;
        default: return 0;
    }
}

// ---- The player

bool PlayerDataManager::IncreasePlayerExp(int expAddition) {
    const int next = Save().PlayerLevel() + 1, required = GetRequiredExp(next);
    // This comes before the experience is saved: without a next row nothing is added, and
    // experience stops growing at the end of the table.
    if (required < 1) return false;
    Save().SavePlayerExp(Save().PlayerExp() + expAddition);
    // One call raises one level even if the sum passes several. With thresholds of 100 and 300,
    // adding 250 to 90 saves 340 but only the first level; PayAll therefore adds in portions that
    // end at a threshold.
    if (Save().PlayerExp() < required) return false;
    Save().SavePlayerLevel(next);
    return true;
}

PlayerLevelUpData PlayerDataManager::PayLevelUpReward() {
    const PlayerLevelUpData* row = GetLevelUpData(Save().PlayerLevel());
    // Without a row nobody is told of a new level either, and the caller gets a reward of zeros.
    if (!row) return {};
    for (const Price reward : {Price{EPriceType::Coins, row->coins}, Price{EPriceType::Diamonds, row->diamonds}}) {
        if (reward.value > 0) Wallet::Earn(reward, EPurchaseCategory::LevelUp);
    }
    AnalyticsManager::Instance()->SendPlayerLevelUpEvent();
    SongDataManager::Instance()->ShowExclamationsOnPlayerLevelUp();
    ServerPlayerSocialStatsManager::Instance()->StorePlayerIdentification();
    return *row;
}

// With levels 1 to 3 at 0, 100 and 300, an experience of 150 reaches 2. A saved level of 1 is
// raised to 2, while a saved 3 stays, as this never lowers a level. No reward is paid here, and an
// empty table changes nothing.
void PlayerDataManager::ValidatePlayerLevel() {
    int reached = 0;
    for (const PlayerLevelUpData& row : m_LevelUpData) {
        if (row.requiredExp > Save().PlayerExp()) break;
        reached = row.level;
    }
    if (Save().PlayerLevel() < reached) Save().SavePlayerLevel(reached);
}
