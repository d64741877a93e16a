/*
 * Keeps the first interruption of a game as text for whoever reads it afterwards. It listens for
 * the loading of the empty scene and looks in each late frame for an open connection overlay.
 */
#include "tests/driver/family/interruptions.h"

#include "game/backend/connection/server_connector_pop_up.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/flow/server_connector_manager.h"

COMPONENT(Interruptions, Component)

Interruptions& Interruptions::Begin() { return ServerConnectorManager::Instance()->Owner().AddComponent<Interruptions>(); }

void Interruptions::OnCreate() {
    SceneLauncher::OnStartLoading().Add(this, [this](ESceneType next) {
        if (next == ESceneType::EmptyScene) Note("the screen is loaded anew");
    });
}

// The overlay also stands over what the player has asked for, such as publishing a song.
void Interruptions::OnLateFrame() {
    if (IsAnyOpen<ServerConnectorPopUp>() && ServerConnectorManager::Instance()->IsConnecting()) Note("the game connects anew");
}

void Interruptions::Note(std::string_view what) {
    // Overlays are seen again in each frame, and one interruption may lead to another, so later
    // ones don't replace the first.
    if (first.empty()) first = what;
}
