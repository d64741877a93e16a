/*
 * Bare sign-in and account screens that keep a few flags and give fixed answers, without
 * contacting a provider. Showing a screen sets isOpen, and the account screen's two closing calls
 * clear it; the error and consent calls do nothing.
 */
#pragma once

#include "engine/objects/component.h"
#include "game/backend/parent_age_gate.h"
#include "game/core/stand_in.h"
#include "game/types/backend_types.h"

// ---- Sign-in

class PlayerSignInManager : public ResidentStandIn<PlayerSignInManager> {
public:
    // Set from outside: no method of this class changes it.
    bool isSocialLoggedIn = false;

    bool IsSocialLoggedIn() const { return isSocialLoggedIn; }  // with a provider, or with e-mail and password
    // These answers agree with each other: no provider is logged in, both tokens are empty and the
    // automatic login is None. IsSocialLoggedIn() may still be true beside them.
    bool IsFacebookLoggedIn() const { return false; }
    bool IsGoogleLoggedIn() const { return false; }
    bool IsAppleLoggedIn() const { return false; }
    std::string FacebookAccessToken() const { return ""; }
    std::string GoogleIdToken() const { return ""; }
    ESocialLogin GetAutoLoginType() const { return ESocialLogin::None; }
    void SetSocialSignInType(ESocialLogin) {}
    void SendPlayerSignInEmail() {}
};

// ---- Screens

class PlayerAccountScreen : public PopUpStandIn<PlayerAccountScreen> {
public:
    virtual void Show() { isOpen = true; }
    virtual void OnServerConnectDone() { isOpen = false; }
    virtual void ForceClose() { isOpen = false; }
};

class UnderageSignInPopUp : public PopUpStandIn<UnderageSignInPopUp> {
public:
    // Independent of isOpen: showing the pop-up does not start the wait.
    bool isWaitForUnderageSignIn = false;

    virtual void ShowPopUp() { isOpen = true; }
    bool IsWaitForUnderageSignIn() const { return isWaitForUnderageSignIn; }
};

class WithdrawConsentPopUp : public PopUpStandIn<WithdrawConsentPopUp> {
public:
    virtual void ShowPopUp() { isOpen = true; }
};

class SignInPopUp : public PopUpStandIn<SignInPopUp> {
public:
    enum class EPageType { SignIn, Create };

    void ShowPopUp() { isOpen = true; }
    void ShowErrorUsernameTaken() {}
    void ShowErrorWrongUsername() {}
    void ShowErrorWrongPassword() {}
    // Follows from isOpen alone: false after ShowPopUp(), true again once the flag is cleared.
    bool IsSignedIn() const { return !isOpen; }
    EPageType PageType() const { return EPageType::SignIn; }
};

class PrivacyConsentPopUp : public PopUpStandIn<PrivacyConsentPopUp> {
public:
    void SetPlayerFullAge(bool) {}
};
