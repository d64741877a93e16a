#pragma once

#include "game/ui/popups/pop_up_controller.h"

class CurrencyRewardItem;

// Celebrates the level that is saved. It shows that level's reward, and pays nothing.
class LevelUpPopUp : public SingletonComponent<LevelUpPopUp, PopUpController> {
public:
    Ref<Text> textPlayerLevel;
    Ref<CurrencyRewardItem> rewardCoins, rewardDiamonds;
    Ref<Object> buttonShare;  // shows only where a link can be made

    void ShowPopUp();
    void OnContinue();
    void OnShare();
    void OnExit() override { OnContinue(); }
    void Clear();  // at each scene switch

    int RewardDiamondsValue() const { return m_RewardDiamondsValue; }

protected:
    void OnClosed() override;
    void EnableWorldInput(bool enable) override;

private:
    int m_RewardDiamondsValue = 0;
};
