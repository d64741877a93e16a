#pragma once

#include "game/backend/account/identity_provider.h"

// Remembers how the player is signed in, renews that at the start, and drives the providers' kits. It only prepares a token,
// or an address and a password: the ServerManager's next try signs in with them.
class PlayerSignInManager : public SingletonComponent<PlayerSignInManager> {
public:
    enum class EState { Idle, AutoSignInGoogle, ActivateFacebook, LoginFacebook, LoginGoogle, LoginApple };

    std::string googleWebClientId;

    void Init();
    void AutoSignIn();
    ESocialLogin GetAutoLoginType() const;
    void SetSocialSignInType(ESocialLogin type);
    void SwitchState(EState next);

    void OnLoginFacebook();
    void OnLoginGoogle() { SwitchState(EState::LoginGoogle); }
    void OnAppleSignIn() { SwitchState(EState::LoginApple); }
    void OnLogout();               // of the provider and the backend; the caller reconnects
    void SendPlayerSignInEmail();  // once for each address, and never a child's

    bool IsLoggingIn() const { return m_State >= EState::ActivateFacebook; }
    bool IsAutoSignIn() const;
    ESocialLogin SocialLogin() const { return m_SocialLogin; }
    bool IsSocialLoggedIn() const { return m_SocialLogin != ESocialLogin::None; }  // also with address and password
    bool IsFacebookLoggedIn() const { return m_SocialLogin == ESocialLogin::Facebook; }
    bool IsGoogleLoggedIn() const { return m_SocialLogin == ESocialLogin::Google; }
    bool IsUserEmailLoggedIn() const { return m_SocialLogin == ESocialLogin::UserEmail; }
    bool IsAppleLoggedIn() const { return m_SocialLogin == ESocialLogin::Apple; }
    bool IsGoogleSupported() const { return GoogleKit(); }
    bool IsShowButtonAlreadyMember() const;

    std::string FacebookAccessToken() const;
    const std::string& GoogleIdToken() const { return m_Google.token; }
    const std::string& GoogleEmail() const { return m_Google.email; }

protected:
    void OnFrame() override;

private:
    IdentityProvider* GoogleKit() const { return IdentityProvider::Of(ESocialLogin::Google, googleWebClientId); }
    void FinishLogin(ESocialLogin provider, bool isSignedIn);
    void FinishFacebookActivation();
    void OnAutoSignInFacebook();
    void OnGoogleSignIn(bool isSilent);
    void OnGoogleAuthenticationFinished(const ProviderAnswer& answer);

    ProviderAccount m_Google;
    EState m_State = EState::Idle;
    ESocialLogin m_SocialLogin = ESocialLogin::None;
    float m_StateStart = 0;  // real time
};
