#pragma once

#include "game/ui/popups/pop_up_controller.h"

class DailyRewardSlot;

// The calendar of seven presents. While one is due it can't be left: its card comes by itself.
class DailyRewardsPopUp : public SingletonComponent<DailyRewardsPopUp, PopUpController> {
public:
    float durationRewardCollectPause = 0.2f;  // seconds for which the calendar stands before the card comes
    Ref<Object> contentSlots, contentTimer, buttonExit;
    Asset<Template> slot;                      // seven are made at the first opening
    bool isGiveWeeklyChallengeReward = false;  // it follows when the calendar closes

    void Open();
    void OnExit() override;
    void CollectReward();  // pays the due day

protected:
    void OnCreate() override;
    void OnClosed() override;

private:
    void RefreshSlots();
    void CreateSlots();
    Routine WaitForCollection();

    std::vector<Ref<DailyRewardSlot>> m_DaySlots;
};
