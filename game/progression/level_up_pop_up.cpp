/*
 * Presents a level that has already been reached, together with the reward listed for it.
 * ShowPopUp gathers the values and opens; both the button and the exit go through OnContinue,
 * while Clear closes without waiting for a fade.
 */
#include "game/progression/level_up_pop_up.h"

#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/dynamic_links_manager.h"
#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/sound/sound_manager.h"
#include "game/economy/currency_panel.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/player_data_manager.h"
#include "game/world/map/map_return_manager.h"

COMPONENT(LevelUpPopUp, PopUpController, textPlayerLevel, rewardCoins, rewardDiamonds, buttonShare, OnContinue, OnShare)

namespace {
void ShowReward(CurrencyRewardItem& item, int amount) {
    // An amount of 0 hides its item instead of showing a zero.
    item.Owner().SetActive(amount > 0);
    item.SetRewardValue(amount);
}
}  // namespace

void LevelUpPopUp::ShowPopUp() {
    const int level = SaveManager::Instance()->PlayerLevel();
    DynamicLinksManager::Instance()->Reset();
    AnalyticsManager::Instance()->SendPlayerLevelUpEvent();
    SongDataManager::Instance()->ShowExclamationsOnPlayerLevelUp();

    // A level without a row is still celebrated: both amounts become 0 and their items stay
    // hidden.
    const PlayerLevelUpData* row = PlayerDataManager::Instance()->GetLevelUpData(level);
    m_RewardDiamondsValue = row ? row->diamonds : 0;
    textPlayerLevel->SetText(Join(level));
    buttonShare->SetActive(!DynamicLinksManager::Instance()->webAddress.empty());
    Open();
    ShowReward(*rewardCoins, row ? row->coins : 0);
    ShowReward(*rewardDiamonds, m_RewardDiamondsValue);
    SoundManager::Instance()->PlaySoundPlayerLevelUp();
}

void LevelUpPopUp::OnContinue() {
    // Ignores taps during a fade, so that a closing isn't started twice.
    if (IsFading()) return;
    // Turned on before Close, and only where the map's queue allows it. Without a queue the
    // setting stays as it was.
    if (const auto queue = MapReturnManager::Instance(); queue && queue->IsFadeInAllowed()) SetUseFader(true);
    Close();
}

void LevelUpPopUp::OnShare() { DynamicLinksManager::Instance()->ShareLinkLevelUp(); }

void LevelUpPopUp::OnClosed() {
    // Restores the setting, so a choice made for this showing doesn't carry over to the next.
    SetUseFader(true);
    ServerPlayerSocialStatsManager::Instance()->StorePlayerIdentification();
}

void LevelUpPopUp::Clear() {
    // Done here as well, since a pop-up that isn't showing skips ForceClose.
    SetUseFader(true);
    if (IsShowing()) ForceClose();
    DynamicLinksManager::Instance()->Reset();
}

void LevelUpPopUp::EnableWorldInput(bool enable) {
    // While the map's return is at work, this pop-up neither locks nor frees the world's input.
    if (!MapReturnManager::IsAtWork()) PopUpController::EnableWorldInput(enable);
}
