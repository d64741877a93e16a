#pragma once

#include <string>
#include "engine/data/enums.h"
#include "game/core/stand_in.h"
#include "game/types/analytics_types.h"
#include "game/types/core_types.h"

// Nothing leaves the device yet: every event ends in OnEvent, as one line.
class AnalyticsManager : public ResidentStandIn<AnalyticsManager> {
public:
    void SendButtonEvent(EButtonType button);
    void SendButtonEvent(ESceneType scene, EButtonType button);
    void SendButtonEvent(ESceneType scene, EPopUpType popUp, EButtonType button);
    void SendButtonEvent(ESceneType scene, EPopUpType popUp, EButtonType button, float eventValue);
    void SendDeepLinkEvent(EDeepLinkType type) { OnEvent("DeepLink" + std::string(Enum::Name(type))); }
    void SendMapSongInfoButtonEvent() { OnEvent("MapSongInfoButton"); }
    void SendScreenVisitEvent(ESceneType targetScene, ESceneType fromScene);

    template <class ELoadingState>
    void SendSplashScreenLoadingEvent(ELoadingState state) {
        OnEvent("SplashScreen_" + std::string(Enum::Name(state)));
    }
    void SendInternetConnectionEvent(EInternetConnectionEvent type) { OnEvent(std::string(Enum::Name(type))); }
    void SendTutorialStartEvent(const std::string& tutorialId) { OnEvent("Tutorial_Step_Start_" + tutorialId); }
    void SendTutorialCompleteEvent(const std::string& tutorialId) { OnEvent("Tutorial_Step_Complete_" + tutorialId); }
    void SendLastPlayedLevelEvent() { OnEvent("LastPlayedLevel"); }
    virtual void DeactivateSongGameplayTime() {}

protected:
    virtual void OnEvent(const std::string& /*line*/) {}  // its name, then its values: "Button PopUpSettings TermsOfUse"
};

class UserAnalyticsConcertManager : public StandIn<UserAnalyticsConcertManager> {
public:
    virtual void OnPausedAction() {}  // saves what has changed, on the device only
};

class InAppMessagesManager : public ResidentStandIn<InAppMessagesManager> {
public:
    int messageListCount = 0;
    bool isLoading = false, isReadyToShow = false;

    virtual void LoadMessages(bool /*isForced*/) {}
    int MessageListCount() const { return messageListCount; }
    bool IsLoading() const { return isLoading; }
    bool IsReadyToShow() const { return isReadyToShow; }
};

class InAppMessagePopUp : public PopUpStandIn<InAppMessagePopUp> {
public:
    virtual void ShowPopUp() { isOpen = true; }
};

class RateAppPopUp : public PopUpStandIn<RateAppPopUp> {
public:
    bool isDue = false;

    virtual void Init() {}
    virtual bool ShowIfDue() { return isOpen = isDue; }
};
