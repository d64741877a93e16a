/*
 * Offers Facebook sign-in as a few requests and the flags that show their progress. Call
 * Activate() before relying on IsLoggedIn(), which needs its success.
 */
#pragma once

#include "game/backend/account/identity_provider.h"

// Turns the answers of this provider's kit into flags that the PlayerSignInManager looks at.
class FacebookManager : public SingletonComponent<FacebookManager> {
public:
    std::string clientId;

    void Activate();
    void LogIn();
    void LogOut();

    bool IsSupported() const { return Kit(); }
    bool IsActivating() const { return m_IsActivating; }
    bool IsActivated() const { return m_IsActivated; }
    bool IsLoggingIn() const { return m_IsLoggingIn; }
    // Asks the kit each time instead of remembering a login, so a session that ends there is
    // noticed at once.
    bool IsLoggedIn() const { return m_IsActivated && Kit() && Kit()->CurrentAccount(); }
    std::string MyAccessToken() const { return IsLoggedIn() ? Kit()->CurrentAccount()->token : ""; }
    const std::string& UserEmail() const { return m_UserEmail; }

private:
    // May be null, which is what IsSupported() reports; test it before use.
    IdentityProvider* Kit() const { return IdentityProvider::Of(ESocialLogin::Facebook, clientId); }
    void InitCallback(bool isReady);
    void AuthCallback(const ProviderAnswer& answer);
    void ReceiveUserEmail(const std::string& email);

    std::string m_UserEmail;
    bool m_IsActivating = false, m_IsActivated = false, m_IsLoggingIn = false;
};
