#include "game/backend/data/server_assets_loader_manager.h"

#include "game/backend/retry_pause.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/progression/trophies/trophy_road_manager.h"

ENUM(ServerAssetsLoaderManager::EAssetType, PublishedSongs)
ENUM(ServerAssetsLoaderManager::ELoadStep, Waiting, Failed, Loading, ReadyToFinalize, CurrentlyFinalizing, ReadyToUse)
RECORD(ServerAssetsLoaderManager::AssetLoadData, name, assetType, loadStep)
COMPONENT(ServerAssetsLoaderManager, Component, assetLoadData)

namespace {
std::string UserId() { return ServerManager::Instance()->GetUserId().value_or(""); }
}  // namespace

void ServerAssetsLoaderManager::OnFrame() {
    if (!ServerManager::Instance()->IsValidConnection()) return Deactivate();
    const auto next = std::ranges::find_if(assetLoadData, [this](const auto& asset) { return IsToLoad(asset); });
    if (next != assetLoadData.end() && next->loadStep != ELoadStep::Loading && Time::Real() >= m_RetryTime) {
        StartLoading(next->assetType);
    }
}

bool ServerAssetsLoaderManager::IsToLoad(const AssetLoadData& asset) const {
    if (asset.loadStep == ELoadStep::CurrentlyFinalizing) return false;
    return asset.loadStep <= ELoadStep::Loading || m_Reader != UserId();
}

void ServerAssetsLoaderManager::Activate() {
    if (!ServerManager::Instance()->IsValidConnection()) return;
    SetOn(true);
    RefreshReadyAssets(EAssetType::PublishedSongs);
}

ServerAssetsLoaderManager::ELoadStep ServerAssetsLoaderManager::GetAssetLoadStep(EAssetType type) const {
    const auto asset = std::ranges::find(assetLoadData, type, &AssetLoadData::assetType);
    return asset == assetLoadData.end() ? ELoadStep::Waiting : asset->loadStep;
}

void ServerAssetsLoaderManager::SetLoadStep(EAssetType type, ELoadStep step) {
    const auto asset = std::ranges::find(assetLoadData, type, &AssetLoadData::assetType);
    if (asset != assetLoadData.end()) asset->loadStep = step;
}

Routine ServerAssetsLoaderManager::StartLoading(EAssetType type) {
    ServerPublishedSongsManager& songs = *ServerPublishedSongsManager::Instance();
    const bool wasReady = IsServerAssetReady(type);
    SetLoadStep(type, ELoadStep::Loading);
    m_Reader = UserId();
    if (!SaveManager::Instance()->IsUpdatePlayerArtistName()) SaveManager::Instance()->SaveUpdatePlayerArtistName(true);
    songs.ForgetDatabaseRead();  // or one that failed would never be made again
    songs.ReadDatabase();
    co_await songs.WhileBusy();
    SetLoadStep(type, songs.IsDataSnapshot() ? ELoadStep::ReadyToFinalize : ELoadStep::Failed);
    if (!songs.IsDataSnapshot()) m_RetryTime = Time::Real() + RetryPauseSeconds(m_Failures++);
    if (wasReady) FinalizeServerAssets(type);  // whoever uses them doesn't ask again
}

void ServerAssetsLoaderManager::LoadAgain(EAssetType type) {
    SetLoadStep(type, ELoadStep::Failed);
    Activate();
}

bool ServerAssetsLoaderManager::FinalizeServerAssets(EAssetType type) {
    if (!IsServerAssetReadyToFinalize(type)) return IsServerAssetReady(type);
    Finalize(type);
    return false;
}

Routine ServerAssetsLoaderManager::Finalize(EAssetType type) {
    ServerPublishedSongsManager& songs = *ServerPublishedSongsManager::Instance();
    SetLoadStep(type, ELoadStep::CurrentlyFinalizing);
    songs.CreateDatabaseResults();
    while (!songs.IsDatabaseResultsDone()) co_await ServiceStep();
    songs.PushOldPublishedSongLikes();
    co_await songs.WhileOccupiedOrBusy();
    SetLoadStep(type, ELoadStep::ReadyToUse);
    RefreshReadyAssets(type);
}

void ServerAssetsLoaderManager::RefreshReadyAssets(EAssetType type) {
    if (!IsServerAssetReady(type)) return;
    UserSongManager::Instance()->CheckLostPublishedSongs();
    if (TrophyRoadManager::Instance()->IsInitialized()) TrophyRoadManager::Instance()->CheckPublishedSongs();
}
