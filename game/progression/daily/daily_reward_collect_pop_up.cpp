/*
 * Shows the due reward on a card coloured by its currency, and bursts stars once the card has
 * faded in. Tapping collect merely closes the card; the reward is credited from OnClosed.
 */
#include "game/progression/daily/daily_reward_collect_pop_up.h"

#include "engine/drawing/particles/particle_system.h"
#include "game/core/sound/sound_manager.h"
#include "game/progression/daily/daily_reward_slot.h"
#include "game/progression/daily/daily_rewards_pop_up.h"

COMPONENT(DailyRewardCollectPopUp, PopUpController, heap, cardBlue, cardGreen, starBurst, OnCollect)

void DailyRewardCollectPopUp::ShowPopUp(const DailyRewardsData& reward) {
    const bool isGems = reward.GetRewardType() == EDailyRewardType::Gems;
    cardGreen->SetActive(isGems);
    cardBlue->SetActive(!isGems);
    heap->Show(reward);
    Open();
    SoundManager::Instance()->PlaySoundRewardItem();
    BurstWhenOpen();
}

// Runs on over later frames, so ShowPopUp returns before the burst.
Routine DailyRewardCollectPopUp::BurstWhenOpen() {
    while (IsFading()) co_await Frame();
    starBurst->Play();
}

// The calendar checks again that a reward is due before it pays.
void DailyRewardCollectPopUp::OnClosed() { DailyRewardsPopUp::Instance()->CollectReward(); }
