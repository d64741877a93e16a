#include "game/tutorials/taps/tutorial_hub_island_tap.h"

#include "engine/interface/image.h"
#include "game/core/util/presence.h"
#include "game/progression/daily/daily_rewards_pop_up.h"

COMPONENT(TutorialHubIslandTap, TutorialButtonTap, spriteHandGlow)

namespace {
constexpr float ReactivationDelay = 0.35f;
}

void TutorialHubIslandTap::OnStart() { m_MaxAlphaHandGlow = std::exchange(spriteHandGlow->color.a, 0); }

void TutorialHubIslandTap::OnFrame() {
    MakeWayForDailyRewards();
    if (m_ReactivateTimer && (*m_ReactivateTimer -= Time::Delta()) < 0) {
        m_ReactivateTimer.reset();
        SetMuted(false);
        Activate();
    }
    TutorialButtonTap::OnFrame();
    spriteHandGlow->SetOn(IsSpriteEnabled());
}

void TutorialHubIslandTap::Reactivate() { m_ReactivateTimer = ReactivationDelay; }

void TutorialHubIslandTap::SetHandAlpha(float alpha) {
    TutorialButtonTap::SetHandAlpha(alpha);
    spriteHandGlow->color.a = m_MaxAlphaHandGlow * alpha;
}

// They open by themselves, once, just after the arrival.
void TutorialHubIslandTap::MakeWayForDailyRewards() {
    const bool isOpen = IsAnyOpen<DailyRewardsPopUp>();
    if (m_DailyRewards == EDailyRewards::NotYetSeen && isOpen) {
        m_DailyRewards = EDailyRewards::Open;
        Stop();
    } else if (m_DailyRewards == EDailyRewards::Open && !isOpen) {
        m_DailyRewards = EDailyRewards::Over;
        Setup();
    }
}
