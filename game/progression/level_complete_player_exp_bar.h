#pragma once

#include "game/progression/exp_bar.h"

// The experience on the result card.
class LevelCompletePlayerExpBar : public SingletonComponent<LevelCompletePlayerExpBar, ExpBar> {
public:
    Ref<Text> textRewardCoins, textRewardDiamonds;
    bool isLevelUp = false;  // by the last gain; the card takes it back once it has shown it

    void PayExperience(int exp);  // with all that a new level brings
    void SaveLevelUpRewards() override;

    // ---- The card's
    void Activate(float duration) { m_Fill = Fill(duration); }
    void Skip();
    bool IsFillingUp() const { return m_Fill.IsRunning(); }

protected:
    void OnEnable() override;
    void OnGain(bool hasLevelRisen) override { isLevelUp = hasLevelRisen; }

private:
    RoutineHandle m_Fill;
};
