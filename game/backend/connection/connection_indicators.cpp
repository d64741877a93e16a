/*
 * Polls the connection and passes the result to Show, which each kind of indicator turns into its
 * own effect. Refresh runs at creation and then whenever the timer has run down, so a change shows
 * up to 0.35 seconds late.
 */
#include "game/backend/connection/connection_indicators.h"

#include "engine/drawing/sprite_renderer.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "game/backend/server_manager.h"

COMPONENT(ConnectionIndicator, Component, isServerRequired)
COMPONENT(OnlineButton, ConnectionIndicator)
COMPONENT(OfflineIcon, ConnectionIndicator)
COMPONENT(OnlineElement, Component)

namespace {
constexpr float CheckSeconds = 0.35f;
}

void ConnectionIndicator::OnFrame() {
    m_CheckTimer -= Time::Delta();
    if (m_CheckTimer <= 0) Refresh();
}

void ConnectionIndicator::Refresh() {
    const ServerManager& server = *ServerManager::Instance();
    Show(isServerRequired ? server.IsValidConnection() : server.IsOnlineConnection());
    m_CheckTimer = CheckSeconds;
}

void OnlineButton::Show(bool isConnected) { Get<Button>()->SetInteractable(isConnected); }

void OfflineIcon::Show(bool isConnected) {
    // Either component may be missing; the one that is there is switched.
    if (const auto image = Get<Image>()) image->SetOn(!isConnected);
    if (const auto sprite = Get<SpriteRenderer>()) sprite->SetOn(!isConnected);
}

// Decided once: a later change of the connection doesn't alter it.
void OnlineElement::OnCreate() { Owner().SetActive(ServerManager::Instance()->IsValidConnection()); }
