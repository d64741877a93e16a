/*
 * Turns the due state of the daily calendar into what the hub button shows: particles, a hop now
 * and then, and an exclamation mark. RefreshEffects reads that state afresh at the start, when a
 * new present comes due, and when the pop-up reports opening or closing.
 */
#include "game/progression/daily/hub_daily_rewards.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/save/save_manager.h"
#include "game/progression/daily/daily_rewards_pop_up.h"
#include "game/progression/daily/log_in_date_manager.h"
#include "game/ui/behaviours/looping.h"
#include "game/ui/exclamation_manager.h"
#include "game/world/hub/canvas_hub_manager.h"

COMPONENT(HubDailyRewards, Component, isDisabled, shakeWaitTimeMin, shakeWaitTimeMax, particlesRewardAvailable, effectShake,
          exclamationSpawner, OnClick)

void HubDailyRewards::OnStart() {
    LogInDateManager& calendar = *LogInDateManager::Instance();
    // Leaves before it subscribes to onRewardDue, so a button that is switched off here isn't
    // brought back by a new day.
    if (isDisabled || !calendar.IsDailyRewardEnabled()) return Owner().SetActive(false);
    calendar.onRewardDue.Add(this, [this] { RefreshEffects(); });
    RefreshEffects();
}

void HubDailyRewards::OnFrame() {
    // The timer starts at 0, so the first hop comes at once; each later wait is drawn anew.
    m_ShakeTimer -= Time::Delta();
    if (m_ShakeTimer > 0) return;
    m_ShakeTimer = Random::Float(shakeWaitTimeMin, shakeWaitTimeMax);
    effectShake->Activate();
}

void HubDailyRewards::OnClick() {
    if (CanvasHubManager::IsGameUiActive()) return;
    AnalyticsManager::Instance()->SendButtonEvent(EPopUpType::DailyRewards, EButtonType::Open);
    DailyRewardsPopUp::Instance()->Open();
}

void HubDailyRewards::OnOpenPopUp() {
    m_IsPopUpOpen = true;
    RefreshEffects();
}

void HubDailyRewards::OnClosePopUp() {
    m_IsPopUpOpen = false;
    RefreshEffects();
}

void HubDailyRewards::RefreshEffects() {
    const bool isDue = LogInDateManager::Instance()->IsNextDayLogIn();
    particlesRewardAvailable->SetActive(isDue && !m_IsPopUpOpen);
    SetOn(isDue && !m_IsPopUpOpen);

    ExclamationManager& marks = *ExclamationManager::Instance();
    // Unlike the sparkle, the mark ignores whether the pop-up is open. It also shows with nothing
    // due, until the screen has been visited once.
    if (isDue || !SaveManager::Instance()->IsScreenVisitedDailyRewards()) {
        marks.AddExclamation(EExclamationType::Hub_Button_DailyRewards, {}, true);
    } else {
        marks.RemoveExclamationType(EExclamationType::Hub_Button_DailyRewards);
    }
    exclamationSpawner->Refresh();
}
