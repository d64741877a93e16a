#pragma once

#include "engine/objects/component.h"
#include "game/backend/parent_age_gate.h"
#include "game/core/stand_in.h"
#include "game/types/backend_types.h"

class Button;
class InstrumentItem;

// ---- Sign-in and the connection's watchdog

class PlayerSignInManager : public ResidentStandIn<PlayerSignInManager> {
public:
    bool isSocialLoggedIn = false;

    bool IsSocialLoggedIn() const { return isSocialLoggedIn; }  // with a provider, or with e-mail and password
};

class ServerConnectorManager : public StandIn<ServerConnectorManager> {
public:
    bool isInitialized = false;  // it watches from the first real scene on

    virtual void ForceConnect() {}
};

// ---- Screens

class LostWifiPopUp : public PopUpStandIn<LostWifiPopUp> {
public:
    bool isOnline = false;

    // True where it opened: with isCheckConnection only when offline.
    virtual bool Show(Object* /*caller*/, bool isCheckConnection) { return isOpen = !(isCheckConnection && isOnline); }
};

class LostServerConnectionPopUp : public PopUpStandIn<LostServerConnectionPopUp> {
public:
    virtual void ShowPopUp() { isOpen = true; }
    virtual void RetryWith(InstrumentItem&, Button*) {}  // the card to tap again once it has reconnected
};

class PlayerAccountScreen : public PopUpStandIn<PlayerAccountScreen> {
public:
    virtual void Show() { isOpen = true; }
};

class UnderageSignInPopUp : public PopUpStandIn<UnderageSignInPopUp> {
public:
    bool isWaitForUnderageSignIn = false;

    virtual void ShowPopUp() { isOpen = true; }
    bool IsWaitForUnderageSignIn() const { return isWaitForUnderageSignIn; }
};

class WithdrawConsentPopUp : public PopUpStandIn<WithdrawConsentPopUp> {
public:
    virtual void ShowPopUp() { isOpen = true; }
};
