#pragma once

#include "game/core/stand_in.h"
#include "game/types/analytics_types.h"
#include "game/types/core_types.h"

class UserAnalyticsConcertManager : public StandIn<UserAnalyticsConcertManager> {
public:
    virtual void OnPausedAction() {}  // saves what has changed, on the device only
};

class UserAnalyticsCustomSongsManager : public ResidentStandIn<UserAnalyticsCustomSongsManager> {
public:
    virtual void UpdateCurrentPuzzleData(EPuzzleResult) {}
    virtual bool IsBusy() const { return false; }
};

class InAppMessagesManager : public ResidentStandIn<InAppMessagesManager> {
public:
    int messageListCount = 0;
    bool isLoading = false, isReadyToShow = false;

    virtual void LoadMessages(bool /*isForced*/) {}
    int MessageListCount() const { return messageListCount; }
    bool IsLoading() const { return isLoading; }
    bool IsReadyToShow() const { return isReadyToShow; }
    virtual void RefreshMessages() {}
};

class InAppMessagePopUp : public PopUpStandIn<InAppMessagePopUp> {
public:
    virtual void ShowPopUp() { isOpen = true; }
};

// An event's present, which takes the place of the hub's corner.
class HubPresentExternalLink : public StandIn<HubPresentExternalLink> {
public:
    bool IsActive() const { return true; }
};

class RateAppPopUp : public PopUpStandIn<RateAppPopUp> {
public:
    bool isDue = false;

    virtual void Init() {}
    virtual bool ShowIfDue() { return isOpen = isDue; }
};

// What the video scene is told before the switch.
class YoutubePlayer : public ResidentStandIn<YoutubePlayer> {
public:
    ESceneType nextScene = ESceneType::Hub;
    bool isRandomVideo = false, isRefillHearts = false;
};
