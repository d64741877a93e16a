/*
 * Pays the experience for the result card and lets the card play the fill afterwards. The gain and
 * the reward of a new level are settled before any animation, so Skip can simply show the save.
 */
#include "game/progression/level_complete_player_exp_bar.h"

#include "engine/interface/text.h"
#include "game/core/save/save_manager.h"
#include "game/progression/player_data_manager.h"
#include "game/progression/trophies/trophy_road_manager.h"

COMPONENT(LevelCompletePlayerExpBar, ExpBar, textRewardCoins, textRewardDiamonds)

void LevelCompletePlayerExpBar::OnEnable() {
    // Refreshing would drop a gain that was prepared before the card came on.
    if (!IsValidExpIncrease()) RefreshContent();
}

void LevelCompletePlayerExpBar::SaveLevelUpRewards() {
    const PlayerLevelUpData reward = PlayerDataManager::Instance()->PayLevelUpReward();
    textRewardCoins->SetText(Join("+", reward.coins));
    textRewardDiamonds->SetText(Join("+", reward.diamonds));
}

void LevelCompletePlayerExpBar::Skip() {
    // A fill still running would draw over the saved values.
    m_Fill.Stop();
    RefreshContent();
}

void LevelCompletePlayerExpBar::PayExperience(int exp) {
    // Another device may have paid it meanwhile.
    if (!IncreasePlayerExp(std::min(exp, SaveManager::Instance()->OwedExp()))) return;
    SaveLevelUpRewards();
    TrophyRoadManager::Instance()->SetPlayerLevelUp(SaveManager::Instance()->PlayerLevel());
}
