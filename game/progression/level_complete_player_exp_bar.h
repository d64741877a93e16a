#pragma once

#include "engine/objects/component.h"

class ProgressBar;
class Text;

// The experience on the result card. The gain is the player's at once; the bar shows it when the card says so.
class LevelCompletePlayerExpBar : public SingletonComponent<LevelCompletePlayerExpBar> {
public:
    Ref<Text> textPlayerLevel, textNextLevel, textRewardCoins, textRewardDiamonds;
    Ref<ProgressBar> progressBar;
    bool isLevelUp = false;  // by the last gain; the card takes it back once it has shown it

    // ---- Before the card opens
    void ResetPlayerExpGainValue() { m_PlayerExpGainValue = 0; }
    bool IncreasePlayerExp(int expIncrease);  // true where the level rose
    void SaveLevelUpRewards();                // pays those of the level that is saved
    void RefreshContent();

    // ---- The card's
    int GetPlayerExpGainValue() const { return m_PlayerExpGainValue; }
    void Activate(float duration);
    void Skip();
    bool IsValidExpIncrease() const { return m_Start.has_value(); }
    bool IsFillingUp() const { return m_Fill.IsRunning(); }

protected:
    void OnEnable() override;

private:
    struct Standing {
        int level, exp;
    };

    Routine Fill(Standing start, float duration);
    void Show(Standing standing);

    std::optional<Standing> m_Start;  // of a fill that is prepared
    RoutineHandle m_Fill;
    int m_PlayerExpGainValue = 0;
};
