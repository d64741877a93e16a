#pragma once

#include "game/ui/popups/pop_up_controller.h"

// Messages about the platform's game service, in content/templates/account/. No screen places them while there is none.

class SignInGameCenterDisabledPopUp : public SingletonComponent<SignInGameCenterDisabledPopUp, PopUpController> {
public:
    void ShowPopUp();
};

class SignInGooglePlayGamesDisabledPopUp : public SingletonComponent<SignInGooglePlayGamesDisabledPopUp, PopUpController> {
public:
    void ShowPopUp();
    void OnSignIn();  // reconnects once it has closed

protected:
    void OnClosed() override;

private:
    bool m_IsSignIn = false;
};

class GoogleSignOutConfirmationPopUp : public SingletonComponent<GoogleSignOutConfirmationPopUp, PopUpController> {
public:
    void ShowPopUp() { Open(); }
    void OnContinue();
};
