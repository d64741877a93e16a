/*
 * Shows currency values as text and counts them towards a target over time. A panel keeps its
 * settled value in m_CurrentValue and its target in m_IncrementalChangeEnd; OnFrame shows the
 * steps between, and Rest settles on a value. The coin and diamond panels read their balance from
 * the save. The reward item counts from 0 to its total in the same way, and both switch themselves
 * off while no count is running.
 */
#include "game/economy/currency_panel.h"

#include "engine/interface/text.h"
#include "game/core/save/save_manager.h"
#include "game/ui/behaviours/single_scale.h"

COMPONENT(CurrencyPanel, Component, textCurrency)
COMPONENT(CurrencyPanelCoins, CurrencyPanel)
COMPONENT(CurrencyPanelDiamonds, CurrencyPanel)
COMPONENT(CurrencyPopUpManager, Component, panelCoins, panelDiamonds)
COMPONENT(CurrencyUIManager, CurrencyPopUpManager)
COMPONENT(CurrencyRewardItem, Component, markerFirst, textRewardValue, scaleEffect)

void CurrencyPanel::OnStart() {
    if (!m_CurrentValue) RefreshCurrency();  // unless it was told another value before its first frame
}

void CurrencyPanel::OnFrame() {
    if (!IsIncrementalChange()) return SetOn(false);
    if (m_Count.Advance(Time::UnscaledDelta())) return Rest(m_IncrementalChangeEnd);
    // m_CurrentValue stays at the start of the count until Rest moves it: from 100 to 150, a share
    // of 0.5 shows 125. A double holds any int exactly, where a float would round large balances.
    SetValueText(
        static_cast<int>(*m_CurrentValue + static_cast<double>(m_IncrementalChangeEnd - *m_CurrentValue) * m_Count.Share()));
}

void CurrencyPanel::RefreshCurrency() {
    if (Owner().IsActiveInTree()) Rest(GetCurrentAmount());
}

void CurrencyPanel::SetIncrementalChange(int valueDifference, float duration) {
    if (!Owner().IsActiveInTree()) return;
    // A count under way jumps to its end first, so nothing is lost: two quick changes of 50 from
    // 100 aim at 150 and then at 200.
    StopIncrementing();
    // The object is known to be active here, so the refresh does set a value and the next line may
    // read it.
    if (!m_CurrentValue) RefreshCurrency();
    m_IncrementalChangeEnd = *m_CurrentValue + valueDifference;
    m_Count.Start(duration);
    SetOn(true);
}

void CurrencyPanel::StopIncrementing() {
    if (IsIncrementalChange()) Rest(m_IncrementalChangeEnd);
}

// Starts from the wallet's balance, not from the shown value: with 150 in the wallet and a reward
// of 50 it shows 100, from where SetIncrementalChange can count back up.
void CurrencyPanel::Decrease(int decreaseAmount) { Rest(GetCurrentAmount() - decreaseAmount); }

void CurrencyPanel::SetValueText(int value) {
    if (textCurrency) textCurrency->SetText(Join(value));
}

// The one place that sets m_CurrentValue. It ends the count too, or the next frame would overwrite
// the text.
void CurrencyPanel::Rest(int value) {
    m_Count.Stop();
    m_CurrentValue = value;
    SetValueText(value);
}

int CurrencyPanelCoins::GetCurrentAmount() const { return SaveManager::Instance()->PlayerCoins(); }
int CurrencyPanelDiamonds::GetCurrentAmount() const { return SaveManager::Instance()->PlayerDiamonds(); }

void CurrencyPopUpManager::RefreshCurrency() {
    if (panelCoins) panelCoins->RefreshCurrency();
    if (panelDiamonds) panelDiamonds->RefreshCurrency();
}

// ---- CurrencyRewardItem

void CurrencyRewardItem::OnFrame() {
    if (!IsValueIncreasing()) return SetOn(false);
    m_Count.Advance(Time::Delta());
    SetCurrentValue(m_TotalValue * m_Count.Share());
}

void CurrencyRewardItem::SetValueIncrease(int totalValue) {
    m_TotalValue = totalValue;
    // A count still running would replace the 0 on the next frame.
    m_Count.Stop();
    SetCurrentValue(0);
}

void CurrencyRewardItem::ActivateValueIncrease(float duration) {
    m_Count.Start(duration);
    SetOn(true);
}

void CurrencyRewardItem::SetRewardValue(int totalValue) {
    m_TotalValue = totalValue;
    Skip();
}

void CurrencyRewardItem::SetCurrentValue(float exactValue) { SetCurrentValue(RoundToInt(exactValue)); }
void CurrencyRewardItem::SetCurrentValue(int value) { textRewardValue->SetText(Join(markerFirst, value)); }

void CurrencyRewardItem::Skip() {
    m_Count.Stop();
    SetCurrentValue(m_TotalValue);
}

void CurrencyRewardItem::ShowScaleEffect() {
    if (scaleEffect) scaleEffect->ScaleUp();
}
