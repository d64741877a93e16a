#pragma once

#include "engine/objects/component.h"

class ProgressBar;
class Text;

// The player's level, and how far it is to the next. A gain is the player's at once; the bar shows it when it is told to.
class ExpBar : public Component {
public:
    Ref<Text> textPlayerLevel;
    Ref<Text> textNextLevel;       // may be none
    Ref<ProgressBar> progressBar;  // may be none

    virtual void RefreshContent();            // shows what is saved, and forgets a fill
    bool IncreasePlayerExp(int expIncrease);  // prepares the fill; true where the level rose
    virtual void SaveLevelUpRewards();

    int GetPlayerExpGainValue() const { return m_PlayerExpGainValue; }
    bool IsValidExpIncrease() const { return m_Start.has_value(); }

protected:
    virtual void OnGain(bool /*hasLevelRisen*/) {}
    Routine Fill(float duration);  // the one that is prepared, if any
    void ShowEndOfFill() { ShowExp(m_ExpAfterGain); }

private:
    struct Standing {
        int level = 1, exp = 0;
    };

    void ShowExp(int exp);  // steps the shown level up on the way
    void Draw();

    std::optional<Standing> m_Start;
    Standing m_Shown;
    int m_PlayerExpGainValue = 0, m_ExpAfterGain = 0;
};
