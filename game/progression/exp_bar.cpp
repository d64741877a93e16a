/*
 * Keeps the experience the player owns apart from what the bar shows. IncreasePlayerExp notes the
 * old standing and books the gain at once; Fill later runs the bar up to m_ExpAfterGain.
 * Experience is a running total and levels are thresholds in it, so nothing returns to zero at a
 * new level.
 */
#include "game/progression/exp_bar.h"

#include "engine/interface/text.h"
#include "game/core/save/save_manager.h"
#include "game/progression/owed_rewards.h"
#include "game/progression/player_data_manager.h"
#include "game/ui/widgets/progress_bar.h"

COMPONENT(ExpBar, Component, textPlayerLevel, textNextLevel, progressBar)

namespace {
// 0 beyond the last level.
int ExpToLeave(int level) { return PlayerDataManager::Instance()->GetRequiredExp(level + 1); }
}  // namespace

void ExpBar::RefreshContent() {
    m_Start.reset();
    m_Shown = {SaveManager::Instance()->PlayerLevel(), SaveManager::Instance()->PlayerExp()};
    m_ExpAfterGain = m_Shown.exp;
    Draw();
}

bool ExpBar::IncreasePlayerExp(int expIncrease) {
    m_PlayerExpGainValue = expIncrease;
    // Has to come before the gain is booked, or the fill would start from the new total.
    RefreshContent();
    if (expIncrease > 0 && ExpToLeave(m_Shown.level) > 0) {
        m_Start = m_Shown;
        m_ExpAfterGain += expIncrease;
    }
    OwedRewards::StrikeOffExp(expIncrease);
    const bool hasLevelRisen = expIncrease > 0 && PlayerDataManager::Instance()->IncreasePlayerExp(expIncrease);
    OnGain(hasLevelRisen);
    return hasLevelRisen;
}

void ExpBar::SaveLevelUpRewards() { PlayerDataManager::Instance()->PayLevelUpReward(); }

Routine ExpBar::Fill(float duration) {
    if (!m_Start) co_return;
    // Emptying m_Start makes a second Fill return at once, and IsValidExpIncrease turns false as
    // the fill begins.
    const int start = std::exchange(m_Start, std::nullopt)->exp;
    for (float timer = 0; timer < duration; timer += Time::Delta()) {
        // From 100 to 160 in 2 seconds, the bar stands at 115 after half a second.
        ShowExp(start + static_cast<int>(static_cast<float>(m_ExpAfterGain - start) * timer / duration));
        co_await Frame();
    }
    // The loop stops short of the full duration, so this sets the exact total; a duration of 0
    // comes straight here.
    ShowEndOfFill();
}

void ExpBar::ShowExp(int exp) {
    m_Shown.exp = exp;
    while (ExpToLeave(m_Shown.level) > 0 && exp >= ExpToLeave(m_Shown.level)) ++m_Shown.level;
    Draw();
}

void ExpBar::Draw() {
    const auto from = static_cast<float>(PlayerDataManager::Instance()->GetRequiredExp(m_Shown.level));
    const auto to = static_cast<float>(ExpToLeave(m_Shown.level));
    textPlayerLevel->SetText(Join(m_Shown.level));
    if (textNextLevel) textNextLevel->SetText(Join(to > 0 ? m_Shown.level + 1 : m_Shown.level));
    if (progressBar) progressBar->SetProgressValue(to > 0 ? InverseLerp(from, to, static_cast<float>(m_Shown.exp)) : 1);
}
