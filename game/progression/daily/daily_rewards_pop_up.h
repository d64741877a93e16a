#pragma once

#include "game/progression/daily/daily_rewards_manager.h"
#include "game/ui/popups/pop_up_controller.h"

class DailyRewardSlot;
class Sprite;

// The calendar of seven presents. While one is due it can't be left: its card comes by itself.
class DailyRewardsPopUp : public SingletonComponent<DailyRewardsPopUp, PopUpController> {
public:
    float durationRewardCollectPause = 0.2f;  // seconds from the opening to the card
    Ref<Object> contentSlots, contentTimer, buttonExit;
    Asset<Template> slot;
    std::vector<Asset<Sprite>> spriteCoins, spriteGems;  // by the table's ICON_ID
    bool isGiveWeeklyChallengeReward = false;            // it follows when the calendar closes

    void Open();
    void OnExit() override;
    void CollectReward();        // pays the due day
    void SetWaitToCollect(float pauseDuration);  // then the due day's card
    Asset<Sprite> PictureOf(const DailyRewardsData& reward) const;

protected:
    void OnCreate() override;
    void OnClosed() override;

private:
    void MakeSlots();
    void RefreshSlots();
    void ActionTimerEndPoint();
    Routine WaitForCollection(float pauseDuration);

    std::vector<Ref<DailyRewardSlot>> m_DaySlots;
    RoutineHandle m_Waiting;
};
