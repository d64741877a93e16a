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

void ServerAssetsLoaderManager::OnFrame() {
    if (!ServerManager::Instance()->IsValidConnection()) return Deactivate();
    const auto next = std::ranges::find_if(assetLoadData, [](const auto& asset) { return asset.loadStep <= ELoadStep::Loading; });
    if (next != assetLoadData.end() && next->loadStep != ELoadStep::Loading && Time::Real() >= m_RetryTime) {
        StartLoading(next->assetType);
    }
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
    SetLoadStep(type, ELoadStep::Loading);
    if (!SaveManager::Instance()->IsUpdatePlayerArtistName()) SaveManager::Instance()->SaveUpdatePlayerArtistName(true);
    songs.RestartDatabaseRead();  // or one that failed would never be made again
    songs.ReadDatabase();
    co_await songs.WhileBusy();
    SetLoadStep(type, songs.IsDataSnapshot() ? ELoadStep::ReadyToFinalize : ELoadStep::Failed);
    if (!songs.IsDataSnapshot()) m_RetryTime = Time::Real() + RetryPauseSeconds(m_Failures++);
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
