#pragma once

#include "game/backend/account/identity_provider.h"

// Signs in with this provider's kit, under a fresh nonce each time. Tokens and nonce stay in memory.
class AppleSignInManager : public SingletonComponent<AppleSignInManager> {
public:
    std::string clientId;
    bool isRequestFullName = false;

    void SignIn();  // the quick way where the saved user is still authorised

    bool IsSupported() const { return Kit(); }
    bool IsSignInProcess() const { return m_IsSignInProcess; }
    const std::optional<ProviderAccount>& AppleIdCredential() const { return m_AppleIdCredential; }
    const std::string& UserEmail() const { return m_UserEmail; }
    std::string RawNonce() const { return m_AppleIdCredential ? m_RawNonce : ""; }
    std::string IdToken() const { return m_AppleIdCredential ? m_AppleIdCredential->token : ""; }

protected:
    void OnCreate() override;

private:
    IdentityProvider* Kit() const { return IdentityProvider::Of(ESocialLogin::Apple, clientId); }
    void Begin(bool isQuick);
    void OnAnswer(const ProviderAnswer& answer);

    std::optional<ProviderAccount> m_AppleIdCredential;
    std::string m_UserEmail, m_RawNonce;
    bool m_IsSignInProcess = false, m_IsQuick = false;
};
