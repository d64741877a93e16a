#include "game/progression/level_complete_player_exp_bar.h"

#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/progression.h"
#include "game/ui/widgets/progress_bar.h"

COMPONENT(LevelCompletePlayerExpBar, Component, textPlayerLevel, textNextLevel, textRewardCoins, textRewardDiamonds, progressBar)

namespace {
// 0 beyond the last level.
int ExpToLeave(int level) { return PlayerDataManager::Instance()->GetRequiredExp(level + 1); }

void ReportReward(EPriceType currency, int amount, std::string_view item) {
    if (amount > 0) AnalyticsManager::Instance()->SendResourceEventSource(currency, amount, EPurchaseCategory::LevelUp, item);
}
}  // namespace

void LevelCompletePlayerExpBar::OnEnable() {
    if (!m_Start) RefreshContent();
}

bool LevelCompletePlayerExpBar::IncreasePlayerExp(int expIncrease) {
    const SaveManager& save = *SaveManager::Instance();
    m_PlayerExpGainValue = expIncrease;
    RefreshContent();
    if (expIncrease > 0 && ExpToLeave(save.PlayerLevel()) > 0) m_Start = {save.PlayerLevel(), save.PlayerExp()};
    isLevelUp = expIncrease > 0 && PlayerDataManager::Instance()->IncreasePlayerExp(expIncrease);
    return isLevelUp;
}

void LevelCompletePlayerExpBar::SaveLevelUpRewards() {
    SaveManager& save = *SaveManager::Instance();
    const LevelUpData reward = PlayerDataManager::Instance()->GetLevelUpData(save.PlayerLevel());
    save.AddPlayerCoins(reward.coins);
    save.AddPlayerDiamonds(reward.diamonds);
    ReportReward(EPriceType::Coins, reward.coins, "CoinReward");
    ReportReward(EPriceType::Diamonds, reward.diamonds, "GemReward");
    textRewardCoins->SetText(Join("+", reward.coins));
    textRewardDiamonds->SetText(Join("+", reward.diamonds));
    SongDataManager::Instance()->ShowExclamationsOnPlayerLevelUp();
    ServerPlayerSocialStatsManager::Instance()->StorePlayerIdentification();
}

void LevelCompletePlayerExpBar::RefreshContent() {
    m_Start.reset();
    Show({SaveManager::Instance()->PlayerLevel(), SaveManager::Instance()->PlayerExp()});
}

void LevelCompletePlayerExpBar::Activate(float duration) {
    if (m_Start) m_Fill = Fill(*std::exchange(m_Start, std::nullopt), duration);
}

void LevelCompletePlayerExpBar::Skip() {
    m_Fill.Stop();
    RefreshContent();
}

Routine LevelCompletePlayerExpBar::Fill(Standing start, float duration) {
    Standing shown = start;
    for (float timer = 0; timer < duration; timer += Time::Delta()) {
        shown.exp = start.exp + static_cast<int>(static_cast<float>(m_PlayerExpGainValue) * timer / duration);
        if (ExpToLeave(shown.level) > 0 && shown.exp >= ExpToLeave(shown.level)) ++shown.level;
        Show(shown);
        co_await Frame();
    }
}

void LevelCompletePlayerExpBar::Show(Standing standing) {
    const auto from = static_cast<float>(PlayerDataManager::Instance()->GetRequiredExp(standing.level));
    const auto to = static_cast<float>(ExpToLeave(standing.level));
    textPlayerLevel->SetText(Join(standing.level));
    textNextLevel->SetText(Join(to > 0 ? standing.level + 1 : standing.level));
    progressBar->SetProgressValue(to > 0 ? InverseLerp(from, to, static_cast<float>(standing.exp)) : 1);
}
