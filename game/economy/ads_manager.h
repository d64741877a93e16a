#pragma once

#include <functional>

#include "engine/objects/component.h"

class SongItem;

// The one place through which a rewarded video would be shown. The game attaches no service: no video is ever ready.
class AdsManager : public SingletonComponent<AdsManager> {
public:
    std::string placementIdSkippable = "video", placementIdRewarded = "rewardedVideo";
    bool isAdConfirmationAndroid = true;
    bool isAdSkipAndroid = true;
    std::vector<int> freeSongIds;
    std::function<bool(const std::string& placementId)> service;  // answers whether the video was watched

    bool IsAdVideoReady() const { return service != nullptr; }
    bool IsAdSkip() const { return isAdSkipAndroid; }
    bool IsFreeSong(int songId) const;

    void ShowRewardedVideo(SongItem& caller);  // and tells it how that ended; a request replaces the one before

private:
    Routine Show(Ref<SongItem> song);
};
