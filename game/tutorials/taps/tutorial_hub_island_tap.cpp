#include "game/tutorials/taps/tutorial_hub_island_tap.h"

#include "engine/interface/image.h"
#include "game/core/save/save_manager.h"
#include "game/world/hub/hub_sphere.h"
#include "game/world/hub/hub_world_object.h"

COMPONENT(TutorialHubIslandTap, TutorialButtonTap, spriteHandGlow)

namespace {
constexpr float ReactivationDelay = 0.35f;

bool IsLockedIslandInFront() {
    const auto hub = HubSphere::Instance();
    return hub && hub->IslandOnFocus().IsLocked();
}
}  // namespace

void TutorialHubIslandTap::OnStart() {
    m_MaxAlphaHandGlow = std::exchange(spriteHandGlow->color.a, 0);
    if (SaveManager::Instance()->IsStudyModeEnabled()) isForcedTutorial = false;  // a class may be on its way to the school
}

void TutorialHubIslandTap::OnFrame() {
    if (m_ReactivateTimer && (*m_ReactivateTimer -= Time::Delta()) < 0) {
        m_ReactivateTimer.reset();
        if (!IsActive() && !IsActivating()) Setup();
    }
    TutorialButtonTap::OnFrame();
    spriteHandGlow->SetOn(IsSpriteEnabled());
}

// The child may have turned the hub to an island that is still locked, and may do so again, or open something, meanwhile.
Routine TutorialHubIslandTap::WaitForClearScreen() {
    co_await TutorialButtonTap::WaitForClearScreen();
    while (IsLockedIslandInFront()) {
        co_await HubSphere::Instance()->BringToFocus(EWorldType::Natural);
        co_await TutorialButtonTap::WaitForClearScreen();
    }
}

void TutorialHubIslandTap::Reactivate() { m_ReactivateTimer = ReactivationDelay; }

void TutorialHubIslandTap::MakeWay() {
    m_ReactivateTimer.reset();
    Stop();
}

void TutorialHubIslandTap::SetHandAlpha(float alpha) {
    TutorialButtonTap::SetHandAlpha(alpha);
    spriteHandGlow->color.a = m_MaxAlphaHandGlow * alpha;
}
