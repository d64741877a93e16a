/*
 * Lays a fader and a loading icon over the screen and pauses the world's input. Show and Hide are
 * a pair guarded by m_IsOpen, so repeated calls of either have no effect. ForceClose is the part
 * of Hide that only removes the overlay, and a reconnection uses it alone.
 */
#include "game/backend/connection/server_connector_pop_up.h"

#include "engine/drawing/animation/animator.h"
#include "engine/interface/image.h"
#include "game/core/input/world_input.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/util/presence.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/pop_up_faders.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(ServerConnectorPopUp, Component, popUpFader, iconLoading)

namespace {
void CloseAtOnce() {
    if (IsAnyOpen<ServerConnectorPopUp>()) ServerConnectorPopUp::Instance()->ForceClose();
}

const ReconnectionRow reconnection({.turn = EReconnection::ConnectorOverlay, .close = CloseAtOnce});
}  // namespace

void ServerConnectorPopUp::OnStart() {
    // If Show came before the start, the object has to stay active.
    if (!m_IsOpen) Owner().SetActive(false);
}

void ServerConnectorPopUp::Show(bool isLoadingIcon) {
    if (std::exchange(m_IsOpen, true)) return;
    // With the groups open the hub's widgets are left alone, here and in Hide.
    if (!IsAnyOpen<UserGroupsScreen>()) HubWidgets::OnOpenPopUp();
    WorldInput* input = m_WorldInput ? m_WorldInput.Get() : GUIController::Instance()->FindInputController();
    // Only an input that was still running is noted. One that somebody else had paused stays
    // paused after Hide.
    m_PausedInput = input && !input->IsPaused() ? input : nullptr;
    if (m_PausedInput) m_PausedInput->Pause();

    Owner().SetActive(true);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::ServerConnector, true);
    popUpFader->Show(true);
    iconLoading->SetOn(isLoadingIcon);
    iconLoading->Get<Animator>()->Play(Time::IsPaused() ? "turning" : "unfolding");  // in a pause it would never unfold
}

void ServerConnectorPopUp::Hide() {
    if (!m_IsOpen) return;
    ForceClose();
    if (!IsAnyOpen<UserGroupsScreen>()) HubWidgets::OnClosePopUp();
    if (m_PausedInput) m_PausedInput->Continue();
}

void ServerConnectorPopUp::ForceClose() {
    // Cleared here, so a Hide that follows does nothing and doesn't continue the input.
    m_IsOpen = false;
    popUpFader->Hide(true);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::ServerConnector, false);
    Owner().SetActive(false);
}

// Counts from the next Show on; Hide continues the input that was really paused, even if another
// is set meanwhile.
void ServerConnectorPopUp::SetInputController(WorldInput* worldInput) { m_WorldInput = worldInput; }
