#include "game/flow/way_home.h"

#include "engine/interface/event_system.h"
#include "engine/objects/fault_guard.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/flow/server_connector_manager.h"
#include "game/ui/popups/blockers.h"

COMPONENT(WayHome, Component, patience)

namespace {
bool IsScreenLocked() {
    const auto fader = SceneFader::Instance();
    return EventSystem::IsLocked() || IsAnyShowing<BlockerMaskFront>() || (fader && fader->IsFadedOut());
}

// These wait for a disk or a line, and look after their own faults.
bool IsGameBusy() {
    return SceneLauncher::CurrentSceneType() < ESceneType::Hub || SceneLauncher::IsSceneLoading() ||
           ServerConnectorManager::Instance()->IsConnecting();
}

void Unlock() {
    GUIController::Instance()->EnableEventSystem(true);
    EventSystem::Instance()->SetOn(true);
    GUIController::Instance()->EnableInputController(true);
    if (const auto blocker = BlockerMaskFront::Instance()) blocker->Hide();
}
}  // namespace

void WayHome::OnFrame() {
    const bool isLocked = IsScreenLocked();
    if (!isLocked) m_KnownFaults = FaultGuard::Count();
    const bool isVictim = isLocked && !IsGameBusy() && FaultGuard::Count() > m_KnownFaults;
    m_LockedSeconds = isVictim ? m_LockedSeconds + Time::UnscaledDelta() : 0;
    if (m_LockedSeconds < patience) return;
    m_KnownFaults = FaultGuard::Count();
    Unlock();
    if (!SceneLauncher::IsHub()) return GUIController::Instance()->Hub(true);
    SceneFader::Instance()->SetFadeState(ESceneFadeState::FadeIn);
}
