#pragma once

#include <functional>

#include "engine/objects/component.h"

class SongItem;
class SpinWheel;

enum class EVideoCaller { LostHeartsPopUp, LevelCompletePopUp, HeartContainer };
enum class EVideoReward { DoubleReward, RefillHearts, OldCustomSongSelected, NewCustomSongSelected, SpinWheel, StartSongPlay };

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

    // A request takes the place of the one before. Only a song hears how it ended, since it waits behind a covered screen.
    void ShowRewardedVideo(EVideoCaller, EVideoReward) { Request(nullptr); }
    void ShowRewardedVideo(SpinWheel&, EVideoReward) { Request(nullptr); }
    void ShowRewardedVideo(SongItem& caller, EVideoReward) { Request(&caller); }

private:
    void Request(SongItem* song);
    Routine Show(Ref<SongItem> song);
};
