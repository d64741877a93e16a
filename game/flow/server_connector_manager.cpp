/*
 * Polls the line at intervals and picks one of three answers to a change: tell the subsystems that
 * it is gone, tell them that it is back, or sign in anew. The last runs as a routine,
 * OnConnecting, which awaits SignInAgain, then Reload if one is called for, then Refresh.
 * Subsystems are reached through the ReconnectionRow registry, whose optional steps are called by
 * kind. m_IsConnecting keeps the polling and a second ForceConnect out while that routine runs.
 */
#include "game/flow/server_connector_manager.h"

#include "engine/device/application.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/data/server_assets_loader_manager.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"

COMPONENT(ServerConnectorManager, Component, checkInterval)

namespace {
using EAssetType = ServerAssetsLoaderManager::EAssetType;

// A backend that says it is there and then answers nothing would keep a child behind the overlay for good.
constexpr float LongWaitSeconds = 10, RestSeconds = 300;

// Two states are kept apart here: the line may be online while this is still false, and that pair
// is what calls for a sign-in.
bool IsConnected() { return ServerManager::Instance()->IsValidConnection(); }

bool IsReloadWanted() {
    return std::ranges::any_of(ReconnectionRow::All(), [](const auto* row) { return row->wantsReload && row->wantsReload(); });
}

Routine WaitForScene() {
    while (SceneLauncher::IsSceneLoading()) co_await ServiceStep();
}
}  // namespace

void ServerConnectorManager::OnCreate() {
    m_CheckTimer = checkInterval;
    SceneLauncher::OnFinishLoading().Add(this, [this] { isInitialized = true; });
    ServerManager::Instance()->onReady.Add(this, &ServerConnectorManager::Init);
    // Or a server that was busy at the start would be left alone until the next one.
    Application::OnPause().Add(this, [this](bool isPaused) { m_IsPreviouslyOnline &= isPaused || IsConnected(); });
}

void ServerConnectorManager::OnFrame() {
    if (!isInitialized || m_IsConnecting) return;
    m_CheckTimer -= Time::Delta();
    if (m_CheckTimer > 0) return;
    // Set afresh, not topped up: after a frame of 2 s one check follows, not several. OnConnecting
    // may set the timer to 300 to hold the next check off.
    m_CheckTimer = checkInterval;
    CheckServerConnection();
}

// ---- Watching

void ServerConnectorManager::Init() { m_IsPreviouslyOnline = ServerManager::Instance()->IsOnlineConnection(); }

void ServerConnectorManager::CheckServerConnection() {
    ServerManager& server = *ServerManager::Instance();
    const bool isOnline = server.IsOnlineConnection();
    // A new sign-in may lead to the hub, or ask for a password, and on a shared device another child may answer. What is being
    // played or composed comes first.
    const bool isAtWork = SceneLauncher::IsPuzzle() || SceneLauncher::IsSequencer() || SceneLauncher::IsConcert();
    const bool isSignInOver = server.HasSessionEnded() || !IsConnected();
    // Leaving before the exchange below keeps the old value. If the line returns during a puzzle,
    // m_IsPreviouslyOnline stays false, and the first check after the puzzle still sees the change
    // and connects.
    if (isOnline && isSignInOver && (isAtWork || SceneLauncher::IsSceneLoading())) return;
    // Asked before the comparison, since a session can end while the line stays online.
    if (isOnline && server.HasSessionEnded()) return ForceConnect();
    if (std::exchange(m_IsPreviouslyOnline, isOnline) == isOnline) return;
    if (!isOnline) return FromOnlineToOffline();
    if (IsConnected()) return OnReconnectSimple();
    ForceConnect();
}

void ServerConnectorManager::FromOnlineToOffline() {
    ServerManager::Instance()->SetValidConnectionTryout(false);
    ReconnectionRow::Do(&Reconnection::goOffline);
}

void ServerConnectorManager::OnReconnectSimple() {
    ServerAssetsLoaderManager::Instance()->Activate();
    ReconnectionRow::Do(&Reconnection::comeBack);
    RefreshGameScreen();
    if (const auto overlay = ServerConnectorPopUp::Instance()) overlay->Hide();
}

void ServerConnectorManager::ForceConnect() {
    if (m_IsConnecting || !ServerManager::Instance()->IsOnlineConnection()) {
        // The request for a bare overlay holds for one attempt; dropped here, it cannot leak into
        // a later one.
        if (const auto overlay = ServerConnectorPopUp::Instance()) overlay->isNextWithoutLoadingIcon = false;
        return;
    }
    ServerManager::Instance()->SetValidConnectionTryout(false);
    OnConnecting();
}

// ---- Reconnecting

Routine ServerConnectorManager::OnConnecting() {
    const RaisedFlag connecting(m_IsConnecting);
    const float start = Time::Real();
    co_await SignInAgain();
    // 12 s without a connection sets the timer to 300; a failure after 3 s leaves it at
    // checkInterval, 0.35 by default.
    const bool wasSilent = !IsConnected() && Time::Real() - start > LongWaitSeconds;
    ServerManager& server = *ServerManager::Instance();
    const bool isRefused = server.isUserEmailError;                                           // the player goes on as a guest
    // The exchange clears isSaveAnothers even when the sign-in was refused, so one raised flag
    // asks for one reload at most.
    const bool isOutdated = std::exchange(server.isSaveAnothers, false) || IsReloadWanted();  // also if the line has gone again
    if (!isRefused && isOutdated) co_await Reload();
    if (!isRefused || IsConnected()) co_await Refresh();
    if (!isRefused) RefreshGameScreen();
    // Must come before the flag goes back to true: while it is false HideLoadingIcon does nothing,
    // and the overlay stays with the caller.
    HideLoadingIcon();
    isShowLoadingIcon = true;
    m_CheckTimer = wasSilent ? RestSeconds : checkInterval;
}

Routine ServerConnectorManager::SignInAgain() {
    ServerManager& server = *ServerManager::Instance();
    SaveManager& save = *SaveManager::Instance();
    while (!ServerConnectorPopUp::Instance()) co_await ServiceStep();
    ShowLoadingIcon();
    co_await ServiceStep();
    if (IsAnyOpen<LostWifiPopUp>()) {
        LostWifiPopUp::Instance()->ForceClose();
        co_await ServiceStep();
    }
    // An address that has just been typed holds over the remembered one.
    const bool isRemembered = PlayerSignInManager::Instance()->GetAutoLoginType() == ESocialLogin::UserEmail;
    if (isRemembered && !SceneLauncher::IsSplash() && !server.IsUserEmailSignInRequested()) {
        server.SetUserEmailSignIn(save.GetSignInUserEmail(), save.GetSignInUserPassword());
    }
    // No result is handed back; OnConnecting reads the outcome from the server's state once
    // IsConnecting is false.
    server.Init();
    while (server.IsConnecting()) co_await ServiceStep();
}

Routine ServerConnectorManager::Reload() {
    SaveManager& save = *SaveManager::Instance();
    ServerAssetsLoaderManager& assets = *ServerAssetsLoaderManager::Instance();
    while (SceneLauncher::IsSceneLoading() || GUIController::Instance()->IsSwitchRequested()) co_await ServiceStep();
    // Taken before EmptyScene is loaded, after which the current type would no longer tell where
    // the player was.
    const ESceneType previousScene = SceneLauncher::CurrentSceneType();
    co_await SceneFader::Instance()->Cover();

    // Also clears the withdrawal mark of the settings, so that it does not ask for a second
    // reload.
    CloseCommonAssetScreens();
    assets.FinalizeServerAssets(EAssetType::PublishedSongs);
    while (assets.IsServerAssetFinalizing(EAssetType::PublishedSongs)) co_await ServiceStep();
    SceneLauncher::Instance()->LoadSceneAsync(ESceneType::EmptyScene);
    co_await WaitForScene();

    // Order matters: the save is read while the empty scene stands, its level is checked, and then
    // the managers load.
    save.ReloadPlayerData();
    save.ValidatePlayerLevel();
    InitPlayerDataManagers();
    ReloadGameScreen(previousScene);
}

Routine ServerConnectorManager::Refresh() {
    co_await WaitForScene();
    ServerAssetsLoaderManager::Instance()->Activate();
    for (const Reconnection& row : ReconnectionRow::InOrder()) {
        // Asked again for each row, as the connection may go while an earlier row was busy; rows
        // without needsSignIn still run.
        if (row.needsSignIn && !IsConnected()) continue;
        if (row.refresh) row.refresh();
        while (row.isBusy && row.isBusy()) co_await ServiceStep();
    }
}

// ---- The steps that others take too

void ServerConnectorManager::ShowLoadingIcon() {
    ServerConnectorPopUp* overlay = ServerConnectorPopUp::Instance();
    if (!isShowLoadingIcon || !overlay || overlay->IsOpen()) return;
    // isNextWithoutLoadingIcon is spent by the showing: true gives Show(false) once, and the next
    // showing gets Show(true).
    overlay->Show(!std::exchange(overlay->isNextWithoutLoadingIcon, false));
}

void ServerConnectorManager::HideLoadingIcon() {
    if (const auto overlay = ServerConnectorPopUp::Instance(); overlay && isShowLoadingIcon) overlay->Hide();
}

void ServerConnectorManager::CloseCommonAssetScreens() { ReconnectionRow::Do(&Reconnection::close); }

void ServerConnectorManager::RefreshGameScreen() {
    if (SceneLauncher::IsHub()) ReconnectionRow::Do(&Reconnection::show);
}

void ServerConnectorManager::ReloadGameScreen(ESceneType previousScene) {
    SaveManager& save = *SaveManager::Instance();
    save.FixOldTutorialMapFlow();
    // Whoever was on the welcome screen counts as having seen it, and is not sent back there by
    // the next line.
    if (previousScene == ESceneType::WelcomeScreen) save.SetScreenVisitedNewWelcomeScreen(true);
    if (!save.IsScreenVisitedNewWelcomeScreen()) return SceneLauncher::Instance()->LoadSceneAsync(ESceneType::WelcomeScreen);
    if (save.IsTutorialFirstTime()) return GUIController::Instance()->SongPackSelectedAsyncLoading();
    SceneLauncher::Instance()->LoadSceneAsync(ESceneType::Hub);
}

void ServerConnectorManager::InitPlayerDataManagers() { ReconnectionRow::Do(&Reconnection::load); }

bool ServerConnectorManager::ActivatePrivateStudyModeSignIn() {
    return SceneLauncher::Instance()->ActivatePrivateStudyModeSignIn();
}
