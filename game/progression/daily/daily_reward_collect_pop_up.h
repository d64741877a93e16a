#pragma once

#include "game/progression/daily/daily_rewards_manager.h"
#include "game/ui/popups/pop_up_controller.h"

class DailyRewardHeap;
class ParticleSystem;

// The card over the calendar that shows today's present. The only way out is to take it.
class DailyRewardCollectPopUp : public SingletonComponent<DailyRewardCollectPopUp, PopUpController> {
public:
    Ref<DailyRewardHeap> heap;
    Ref<Object> cardBlue, cardGreen;  // for coins, for diamonds
    Ref<ParticleSystem> starBurst;

    void ShowPopUp(const DailyRewardsData& reward);
    void OnCollect() { Close(); }

protected:
    void OnClosed() override;
    // Both are the calendar's.
    void EnableCanvas(bool) override {}
    void EnableWorldInput(bool) override {}

private:
    Routine BurstWhenOpen();
};
