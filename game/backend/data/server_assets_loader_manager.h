#pragma once

#include "engine/objects/component.h"

// Loads in the background what is too large for the start: the published songs. A screen that needs them asks for the last
// step with FinalizeServerAssets, and polls.
class ServerAssetsLoaderManager : public SingletonComponent<ServerAssetsLoaderManager> {
public:
    enum class EAssetType { PublishedSongs };
    enum class ELoadStep { Waiting, Failed, Loading, ReadyToFinalize, CurrentlyFinalizing, ReadyToUse };
    struct AssetLoadData {
        std::string name;
        EAssetType assetType = EAssetType::PublishedSongs;
        ELoadStep loadStep = ELoadStep::Waiting;
    };

    std::vector<AssetLoadData> assetLoadData;

    void Activate();  // only with a valid connection; it stops by itself when that goes
    void Deactivate() { SetOn(false); }
    bool IsActive() const { return IsOn(); }

    ELoadStep GetAssetLoadStep(EAssetType type) const;
    void SetLoadStep(EAssetType type, ELoadStep step);
    Routine StartLoading(EAssetType type);
    void LoadAgain(EAssetType type);             // as soon as there is a connection
    bool FinalizeServerAssets(EAssetType type);  // true once it is ready to use
    void RefreshReadyAssets(EAssetType type);

    bool IsServerAssetLoading(EAssetType type) const { return GetAssetLoadStep(type) < ELoadStep::CurrentlyFinalizing; }
    bool IsServerAssetReadyToFinalize(EAssetType type) const { return GetAssetLoadStep(type) == ELoadStep::ReadyToFinalize; }
    bool IsServerAssetFinalizing(EAssetType type) const { return GetAssetLoadStep(type) == ELoadStep::CurrentlyFinalizing; }
    bool IsServerAssetReady(EAssetType type) const { return GetAssetLoadStep(type) == ELoadStep::ReadyToUse; }
    bool IsPublishedSongsReady() const { return IsServerAssetReady(EAssetType::PublishedSongs); }

protected:
    void OnCreate() override { Deactivate(); }
    void OnFrame() override;

private:
    bool IsToLoad(const AssetLoadData& asset) const;
    Routine Finalize(EAssetType type);

    std::string m_Reader;  // the account that has read them, whose likes they tell
    int m_Failures = 0;
    float m_RetryTime = 0;  // real time
};
