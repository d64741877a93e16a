#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

class SingleScale;
class Text;

// Shows a balance of the wallet, and can count from one value to another. It never changes the wallet, and does nothing
// while its object is inactive.
class CurrencyPanel : public Component {
public:
    Ref<Text> textCurrency;  // may be none

    virtual int GetCurrentAmount() const { return 0; }
    void RefreshCurrency();
    void SetIncrementalChange(int valueDifference, float duration);
    void StopIncrementing();            // at the end value
    void Decrease(int decreaseAmount);  // shows the balance as it was before a reward
    void SetValueText(int value);
    bool IsIncrementalChange() const { return m_Count.IsRunning(); }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Rest(int value);

    std::optional<int> m_CurrentValue;
    int m_IncrementalChangeEnd = 0;
    Timer m_Count;
};

class CurrencyPanelCoins : public CurrencyPanel {
public:
    int GetCurrentAmount() const override;
};

class CurrencyPanelDiamonds : public CurrencyPanel {
public:
    int GetCurrentAmount() const override;
};

// The two counters of a pop-up; either may be none.
class CurrencyPopUpManager : public Component {
public:
    Ref<CurrencyPanelCoins> panelCoins;
    Ref<CurrencyPanelDiamonds> panelDiamonds;

    void RefreshCurrency();
};

// Those of the current screen. Whoever changes the wallet refreshes them.
class CurrencyUIManager : public SingletonComponent<CurrencyUIManager, CurrencyPopUpManager> {};

// A reward on a result card that counts up from 0, in game time.
class CurrencyRewardItem : public Component {
public:
    std::string markerFirst;  // before the number
    Ref<Text> textRewardValue;
    Ref<SingleScale> scaleEffect;  // may be none

    void SetValueIncrease(int totalValue);  // shows 0
    void ActivateValueIncrease(float duration);
    void SetRewardValue(int totalValue);  // at once
    void SetCurrentValue(float exactValue);
    void SetCurrentValue(int value);
    void Skip();
    void ShowScaleEffect();
    bool IsValueIncreasing() const { return m_Count.IsRunning(); }

protected:
    void OnFrame() override;

private:
    int m_TotalValue = 0;
    Timer m_Count;
};
