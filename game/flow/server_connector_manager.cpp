#include "game/flow/server_connector_manager.h"

#include "game/backend/account/parent_age_gate.h"
#include "game/backend/account/player_account_screen.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/backend/account/underage_sign_in_pop_up.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/data/server_assets_loader_manager.h"
#include "game/backend/data/server_error_report_manager.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/loading_faders.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/economy/currency_reward.h"
#include "game/economy/hats/accessory_manager.h"
#include "game/economy/instruments/download_instrument_pop_up.h"
#include "game/economy/instruments/instrument_data_manager.h"
#include "game/flow/screen_buttons.h"
#include "game/flow/settings_pop_up.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/entry/education_material_screen.h"
#include "game/groups/pop_ups/group_pop_up.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/screen/library_screen.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/progression/daily/log_in_date_manager.h"
#include "game/progression/missions/effect_my_mission_progress.h"
#include "game/progression/missions/player_mission_manager.h"
#include "game/progression/player_exp_bar_increase.h"
#include "game/progression/profile/player_profile_pop_up.h"
#include "game/progression/profile/profile_manager.h"
#include "game/progression/profile/profile_pop_up_old.h"
#include "game/progression/statistics/server_player_statistics.h"
#include "game/progression/trophies/trophy_road_manager.h"
#include "game/ui/bubbles/common_hint_bubble.h"
#include "game/ui/bubbles/common_message_box_manager.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/blockers.h"
#include "game/ui/popups/pop_up_faders.h"
#include "game/world/hub/canvas_hub_manager.h"

COMPONENT(ServerConnectorManager, Component, checkInterval)

namespace {
using EAssetType = ServerAssetsLoaderManager::EAssetType;

// A backend that says it is there and then answers nothing would keep a child behind the overlay for good.
constexpr float LongWaitSeconds = 10, RestSeconds = 300;

bool IsConnected() { return ServerManager::Instance()->IsValidConnection(); }

// Whoever has changed the player's age needs every screen anew, also without a connection.
bool HasAgeChanged() {
    const auto settings = SettingsPopUp::Instance();
    return UnderageSignInPopUp::IsWaiting() || (settings && settings->isWithdrawConsentReload);
}

Routine WaitForScene() {
    while (SceneLauncher::IsSceneLoading()) co_await ServiceStep();
}

Routine WaitUntilIdle(const auto* manager) {
    while (manager->IsOccupied() || manager->IsBusy()) co_await ServiceStep();
}
}  // namespace

void ServerConnectorManager::OnCreate() {
    m_CheckTimer = checkInterval;
    SceneLauncher::OnFinishLoading().Add(this, [this] { isInitialized = true; });
    ServerManager::Instance()->onReady.Add(this, &ServerConnectorManager::Init);
}

void ServerConnectorManager::OnFrame() {
    if (!isInitialized || m_IsConnecting) return;
    m_CheckTimer -= Time::Delta();
    if (m_CheckTimer > 0) return;
    m_CheckTimer = checkInterval;
    CheckServerConnection();
}

// ---- Watching

void ServerConnectorManager::Init() { m_IsPreviouslyOnline = ServerManager::Instance()->IsOnlineConnection(); }

void ServerConnectorManager::CheckServerConnection() {
    ServerManager& server = *ServerManager::Instance();
    const bool isOnline = server.IsOnlineConnection();
    if (isOnline && server.IsRecordStale() && !SceneLauncher::IsPuzzle() && !SceneLauncher::IsSceneLoading())
        return ForceConnect();
    if (std::exchange(m_IsPreviouslyOnline, isOnline) == isOnline) return;
    if (!isOnline) return FromOnlineToOffline();
    if (IsConnected()) return OnReconnectSimple();
    ForceConnect();
}

void ServerConnectorManager::FromOnlineToOffline() {
    ServerManager::Instance()->SetValidConnectionTryout(false);
    if (SceneLauncher::IsHub() && IsAnyOpen<LibraryScreen>()) LibraryScreen::Instance()->OnInternetReconnect();
}

void ServerConnectorManager::OnReconnectSimple() {
    ServerAssetsLoaderManager::Instance()->Activate();
    ServerPlayerStatistics::Instance()->PushPracticeData();  // what was played while the line was gone
    ServerPlayerStatistics::Instance()->PushMyCustomSongProgressData();
    RefreshGameScreen();
    if (const auto overlay = ServerConnectorPopUp::Instance()) overlay->Hide();
}

void ServerConnectorManager::ForceConnect() {
    if (m_IsConnecting || !ServerManager::Instance()->IsOnlineConnection()) {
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
    const bool wasSilent = !IsConnected() && Time::Real() - start > LongWaitSeconds;
    const bool isRefused = ServerManager::Instance()->isUserEmailError;  // the player goes on as a guest
    const bool isReloaded = !isRefused && TakeOverSave();
    if (isReloaded) co_await Reload();
    if (!isRefused || IsConnected()) {
        co_await WaitForScene();
        co_await RefreshSongs();
        co_await RefreshPlayer();
    }
    if (!isRefused) RefreshHub(isReloaded);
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
    save.SetServerToLocalDataCopy(false);
    server.Init();
    while (server.IsConnecting()) co_await ServiceStep();
}

bool ServerConnectorManager::TakeOverSave() {
    ServerManager& server = *ServerManager::Instance();
    SaveManager& save = *SaveManager::Instance();
    save.SaveCurrentServerUserId();
    if (save.IsServerToLocalDataCopy()) return true;  // also if the line has gone again: the screen shows another save

    if (server.IsDatabaseConnection() && std::exchange(server.isServerDatabaseCompared, false)) {
        save.SetServerDataBehind(true);
        save.Initialize();
        InitPlayerDataManagers();
        ValidateServerIntegrity();
    }
    return HasAgeChanged();
}

Routine ServerConnectorManager::Reload() {
    SaveManager& save = *SaveManager::Instance();
    ServerAssetsLoaderManager& assets = *ServerAssetsLoaderManager::Instance();
    while (SceneLauncher::IsSceneLoading() || GUIController::Instance()->IsSwitchRequested()) co_await ServiceStep();
    const ESceneType previousScene = SceneLauncher::CurrentSceneType();
    save.SetLoadUserDatabase(false);
    co_await SceneFader::Instance()->Cover();

    CloseCommonAssetScreens();
    while (IsAnyShowing<DownloadInstrumentPopUp>()) co_await ServiceStep();
    assets.FinalizeServerAssets(EAssetType::PublishedSongs);
    while (assets.IsServerAssetFinalizing(EAssetType::PublishedSongs)) co_await ServiceStep();
    SceneLauncher::Instance()->LoadSceneAsync(ESceneType::EmptyScene);
    co_await WaitForScene();

    save.ReloadPlayerData();
    save.ValidatePlayerLevel();
    InitPlayerDataManagers();
    ReloadGameScreen(previousScene);
    if (const auto settings = SettingsPopUp::Instance()) settings->isWithdrawConsentReload = false;
}

Routine ServerConnectorManager::RefreshSongs() {
    ServerAssetsLoaderManager::Instance()->Activate();
    if (IsConnected()) PlayerMissionManager::Instance()->Init();
    DailyChallengeManager::Instance()->Init();
    while (!DailyChallengeManager::Instance()->IsInitialized()) co_await ServiceStep();
    InstrumentManager::Instance()->ReceiveAllInstruments();
    if (IsConnected()) {
        ServerSongTemplateManager::Instance()->ReadDatabase();
        while (ServerSongTemplateManager::Instance()->IsBusy()) co_await ServiceStep();
    }
    UserSongManager::Instance()->UpdateUserName(false);
    while (UserSongManager::Instance()->IsPublishing()) co_await ServiceStep();
    if (std::exchange(m_IsReloadSongPreviews, false)) {
        SongPreviewManager::Instance()->CreateMySongs();
        while (SongPreviewManager::Instance()->IsLoading()) co_await ServiceStep();
    }
    const auto selection = SongSelectionPopUp::Instance();
    if (selection && IsConnected() && SceneLauncher::IsHub()) selection->ReloadSongObjects();
}

Routine ServerConnectorManager::RefreshPlayer() {
    if (IsConnected()) {
        ServerErrorReportManager::Instance()->Init();
        ServerPlayerSocialStatsManager::Instance()->Init();
        ServerPlayerStatistics* statistics = ServerPlayerStatistics::Instance();
        statistics->Init();
        statistics->PushPracticeData();
        co_await WaitUntilIdle(statistics);
        statistics->PushMyCustomSongProgressData();
        co_await WaitUntilIdle(statistics);

        ServerStudyGroupManager* groups = ServerStudyGroupManager::Instance();
        if (groups->IsNeeded()) groups->ReadDatabase();
        while (groups->IsBusy()) co_await ServiceStep();
    }
    PlayerSignInManager::Instance()->SendPlayerSignInEmail();
    const bool isRefused = ServerManager::Instance()->isUserEmailError;
    if (!isRefused && IsAnyOpen<PlayerAccountScreen>()) PlayerAccountScreen::Instance()->OnServerConnectDone();

    if (!SceneLauncher::IsSplash()) {
        while (PracticeModeManager::Instance()->IsBusy()) co_await ServiceStep();
        ProfileManager::Instance()->Init();
        ProfileManager::Instance()->UpdatePlayerProfileScreenData();
    }
    while (!PlayerMissionManager::Instance()->IsReady()) co_await ServiceStep();
}

void ServerConnectorManager::RefreshHub(bool wasReloaded) {
    if (!SceneLauncher::IsHub()) return;
    if (const auto portrait = ButtonUserProfile::Instance(); portrait && !wasReloaded) portrait->Refresh();
    RefreshGameScreen();
    const auto hub = CanvasHubManager::Instance();
    if (hub && !hub->IsHubMainCanvasEnabled()) return;
    if (IsAnyOpen<LibraryScreen, PracticeModePopUp, ProfilePopUpOld, PlayerProfilePopUp, UserGroupsScreen>()) return;
    ActivatePrivateStudyModeSignIn();
}

// ---- The steps that others take too

void ServerConnectorManager::ShowLoadingIcon() {
    ServerConnectorPopUp* overlay = ServerConnectorPopUp::Instance();
    if (!isShowLoadingIcon || !overlay || overlay->IsOpen()) return;
    overlay->Show(!std::exchange(overlay->isNextWithoutLoadingIcon, false));
}

void ServerConnectorManager::HideLoadingIcon() {
    if (const auto overlay = ServerConnectorPopUp::Instance(); overlay && isShowLoadingIcon) overlay->Hide();
}

// A pop-up with a PopUpController is found wherever it lies; any other screen needs its line here.
void ServerConnectorManager::CloseCommonAssetScreens() {
    if (IsAnyShowing<BlockerMaskFront>()) BlockerMaskFront::Instance()->Hide();
    for (PopUpController* popUp : Object::FindAll<PopUpController>(EFind::AlsoInactive)) {
        if (popUp->IsShowing()) popUp->ForceClose();
    }
    for (HubPage* page : Object::FindAll<HubPage>(EFind::AlsoInactive)) page->ForceClose();
    if (IsAnyActive<EffectMyMissionProgress>()) EffectMyMissionProgress::Instance()->ForceClose();
    GroupPopUp::ForceCloseAll();
    if (IsAnyOpen<LibraryScreen>()) LibraryScreen::Instance()->Close();
    if (const auto lessonPlan = EducationMaterialScreen::Instance()) lessonPlan->Hide();
    if (IsAnyShowing<CommonHintBubble>()) CommonHintBubble::Instance()->ForceClose();
    if (const auto drawer = CommonMessageBoxManager::Instance()) drawer->Hide(true);
    if (IsAnyShowing<ParentAgeGate>()) ParentAgeGate::Instance()->ForceClose();
    if (const auto overlay = PlayerExpBarIncrease::Instance()) overlay->ForceClose();
    if (const auto fader = FrontLoadingFader::Instance()) fader->Hide();
    if (IsAnyActive<CurrencyReward>()) {
        CurrencyReward::Instance()->ForceClose();
        CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::CurrencyReward, false);
    }
    if (IsAnyShowing<DefaultPopUpFader>()) DefaultPopUpFader::Instance()->Hide(true);
    if (IsAnyOpen<ServerConnectorPopUp>()) ServerConnectorPopUp::Instance()->ForceClose();
    if (UnderageSignInPopUp::IsWaiting()) UnderageSignInPopUp::Instance()->ForceClose();
}

void ServerConnectorManager::RefreshGameScreen() {
    if (!SceneLauncher::IsHub()) return;
    if (IsAnyOpen<LibraryScreen>()) LibraryScreen::Instance()->OnInternetReconnect();
    if (IsAnyShowing<PlayerProfilePopUp>()) {
        PlayerProfilePopUp::Instance()->OnInternetReconnect();
    } else if (IsAnyShowing<ProfilePopUpOld>()) {
        ProfilePopUpOld::Instance()->OnInternetReconnect();
    }
    if (IsAnyShowing<SettingsPopUp>()) SettingsPopUp::Instance()->Init();
}

void ServerConnectorManager::ReloadGameScreen(ESceneType previousScene) {
    SaveManager& save = *SaveManager::Instance();
    save.FixOldTutorialMapFlow();
    if (previousScene == ESceneType::WelcomeScreen) save.SetScreenVisitedNewWelcomeScreen(true);
    if (!save.IsScreenVisitedNewWelcomeScreen()) return SceneLauncher::Instance()->LoadSceneAsync(ESceneType::WelcomeScreen);
    if (save.IsTutorialFirstTime()) return GUIController::Instance()->SongPackSelectedAsyncLoading();
    SceneLauncher::Instance()->LoadSceneAsync(ESceneType::Hub);
}

void ServerConnectorManager::InitPlayerDataManagers() {
    if (!SceneLauncher::IsSplash()) {
        // The mirror has taken over what the record brought; this is for a save that was changed in another way.
        m_IsReloadSongPreviews |= UserSongManager::Instance()->ReloadMyNewSongs();
        PracticeModeManager::Instance()->LoadPracticeRunData();  // before they are counted
    }
    if (SaveManager::Instance()->IsServerToLocalDataCopy()) PracticeModeManager::Instance()->ResetCurrentValues();
    LogInDateManager::Instance()->Initialize();
    TrophyRoadManager::Instance()->Init();
}

void ServerConnectorManager::ValidateServerIntegrity() {
    SongDataManager::Instance()->ValidateData();
    AccessoryManager::Instance()->ValidateServerIntegrity();
    InstrumentDataManager::Instance()->VerifyPurchasedInstruments();
}

bool ServerConnectorManager::ActivatePrivateStudyModeSignIn() {
    return SceneLauncher::Instance()->ActivatePrivateStudyModeSignIn();
}
