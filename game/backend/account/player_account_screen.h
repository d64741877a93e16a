#pragma once

#include "game/ui/popups/pop_up_controller.h"

class PlayerSignInModule;

// Holds the account panel outside the welcome pages. It pushes the hub's screens aside, and brings back the one that was there.
class PlayerAccountScreen : public SingletonComponent<PlayerAccountScreen, PopUpController> {
public:
    Ref<PlayerSignInModule> playerSignInModule;

    void Show(bool isFaderImmediate = false);
    void Exit();
    void OnExit() override { Exit(); }
    void OnSignOut();  // and reconnects anonymously
    void OnServerConnectDone() { Exit(); }

protected:
    void OnClosed() override;

private:
    void PushHubAside();
    void RestoreHub();

    bool m_IsPracticeScreenOpen = false, m_IsPlayerProfileOpen = false;
};
