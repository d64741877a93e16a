#pragma once

#include "engine/objects/component.h"
#include "game/types/core_types.h"

// The connection's watchdog. When the line comes back and nobody is signed in, it connects again behind an overlay, and
// brings every subsystem up to date; where the save has changed by that, the screen is loaded anew.
class ServerConnectorManager : public SingletonComponent<ServerConnectorManager> {
public:
    float checkInterval = 0.35f;    // seconds of game time
    bool isInitialized = false;     // it watches from the first real scene on
    bool isShowLoadingIcon = true;  // off: the next reconnection leaves the overlay to its caller

    void Init();          // at the end of each try: changes of the line count from here
    void ForceConnect();  // nothing while offline or connecting
    bool IsConnecting() const { return m_IsConnecting; }

    void ShowLoadingIcon();
    void HideLoadingIcon();
    void CloseCommonAssetScreens();  // every pop-up that stands, at once
    void RefreshGameScreen();
    void ReloadGameScreen(ESceneType previousScene);  // behind a screen that is covered already
    void InitPlayerDataManagers();
    bool ActivatePrivateStudyModeSignIn();  // true where it opened the account screen

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void CheckServerConnection();
    void OnReconnectSimple();
    void FromOnlineToOffline();

    Routine OnConnecting();
    Routine SignInAgain();
    Routine Reload();
    Routine Refresh();

    float m_CheckTimer = 0;
    bool m_IsPreviouslyOnline = false, m_IsConnecting = false;
};
