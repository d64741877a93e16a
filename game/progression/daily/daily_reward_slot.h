#pragma once

#include "game/progression/daily/daily_rewards_manager.h"

class Sprite;
class Text;

// A reward as a heap of coins or diamonds, with its amount. Template: "progress/reward_heap".
class DailyRewardHeap : public Component {
public:
    Asset<Sprite> spriteCoins, spriteGems;
    std::vector<Ref<Object>> heaps;  // by the table's ICON_ID
    Ref<Text> textRewardAmount;

    void Show(const DailyRewardsData& reward);
};

// One day of the calendar, with a look for each of its states.
class DailyRewardSlot : public Component {
public:
    enum class ERewardState { Collected, Open, Waiting };

    std::vector<Ref<Object>> looks;  // by state
    Ref<Text> textDay;
    std::string TEMPLATE_DAY;
    Ref<DailyRewardHeap> heap;
    Ref<Object> wrapped, largeWrapped;  // the present that waits; the second on the last day

    void Init(int day, const DailyRewardsData& reward);  // takes its place among the seven
    void Refresh(int dayCount, bool isDue);

private:
    int m_Day = 1;
};

// Counts down to the local midnight.
class DailyRewardTimer : public Component {
public:
    Ref<Text> textTime;

protected:
    void OnEnable() override { OnLateFrame(); }
    void OnLateFrame() override;
};
