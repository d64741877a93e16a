/*
 * Runs the sign-in as a small state machine. A login or a renewal that needs a kit goes through
 * SwitchState, which notes the time, sets the overlay and starts the kit's call. OnFrame then
 * polls Apple and Facebook, while Google answers through a callback. A finished login ends in
 * FinishLogin, which stores the provider or None and returns to Idle. The type is held both in the
 * save and in m_SocialLogin, which decides what a logout has to leave and which address is
 * reported.
 */
#include "game/backend/account/player_sign_in_manager.h"

#include "game/analytics/analytics_manager.h"
#include "game/backend/account/apple_sign_in_manager.h"
#include "game/backend/account/facebook_manager.h"
#include "game/backend/account/player_sign_in_module.h"
#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"

COMPONENT(PlayerSignInManager, Component, googleWebClientId)

namespace {
using enum ESocialSignInEvent;

// Init has to come first: after AutoSignIn it would put the state just started back to Idle and
// forget the type just set.
void RenewSignIn() {
    PlayerSignInManager::Instance()->Init();
    PlayerSignInManager::Instance()->AutoSignIn();
}

// The loading step lasts as long as IsAutoSignIn holds. A renewal that needs no kit, such as
// address and password, is over when start returns.
const LoadingStepRow renewSignIn({.state = ELoadingState::PlayerSignIn, .start = RenewSignIn, .isBusy = [] {
                                      return PlayerSignInManager::Instance()->IsAutoSignIn();
                                  }});

// How one provider's address is recorded.
struct EmailRecord {
    std::string email;
    // Both pointers are null in an empty record, so the address must be checked before either is
    // called through.
    bool (AccountSave::*isCollected)(std::string_view) const = nullptr;
    void (AccountSave::*setCollected)(std::string_view) = nullptr;
};

// Pairs the address of the current login with the two save methods that belong to the same
// provider, so that one provider's address is never marked as another's.
EmailRecord EmailRecordOf(const PlayerSignInManager& signIn) {
    using Save = AccountSave;
    const ServerManager& server = *ServerManager::Instance();
    if (signIn.IsFacebookLoggedIn()) {
        return {FacebookManager::Instance()->UserEmail(), &Save::IsCollectedEmailFacebook, &Save::SetCollectedEmailFacebook};
    }
    if (signIn.IsAppleLoggedIn()) {
        return {AppleSignInManager::Instance()->UserEmail(), &Save::IsCollectedEmailApple, &Save::SetCollectedEmailApple};
    }
    if (signIn.IsGoogleLoggedIn()) return {signIn.GoogleEmail(), &Save::IsCollectedEmailGoogle, &Save::SetCollectedEmailGoogle};
    // An address typed by the player counts only while the server manager holds a password with
    // it. Otherwise the record is empty and nothing is sent.
    if (!signIn.IsUserEmailLoggedIn() || !server.HasSignInUserPassword()) return {};
    return {server.GetSignInUserEmail(), &Save::IsCollectedEmailUser, &Save::SetCollectedEmailUser};
}

void Report(ESocialSignInEvent event) { AnalyticsManager::Instance()->SendSocialSignInEvent(event); }

void LogAutoSignIn(std::string_view way) {
    if (Tuner::Instance()->outputSignIn) Log::Info("Auto Sign-In: ", way);
}

// A panel that waits for a provider goes on to the reconnection under the same overlay, or closes it itself.
bool IsPanelWaiting() {
    return std::ranges::any_of(Object::FindAll<PlayerSignInModule>(), &PlayerSignInModule::IsCurrenctlySocialLogin);
}

const ReconnectionRow reconnection({.turn = EReconnection::SignInEmail,
                                    .refresh = [] { PlayerSignInManager::Instance()->SendPlayerSignInEmail(); }});
}  // namespace

// Only the memory is reset. The saved type stays, and AutoSignIn reads it from there.
void PlayerSignInManager::Init() {
    m_State = EState::Idle;
    m_SocialLogin = ESocialLogin::None;
}

void PlayerSignInManager::OnFrame() {
    // A kit that never answers must not hold the start. The saved sign-in is tried again at the next one.
    const bool isOverdue = IsAutoSignIn() && Time::Real() - m_StateStart > ServerManager::Instance()->serverRequestTimeout;
    // Goes to Idle without FinishLogin, which would save None and so forget the sign-in. Only
    // automatic states run out of time here; a login the player started may take as long as it
    // needs.
    if (isOverdue) return SwitchState(EState::Idle);

    const FacebookManager& facebook = *FacebookManager::Instance();
    const AppleSignInManager& apple = *AppleSignInManager::Instance();
    switch (m_State) {
        // Nothing is left to poll, so the component switches itself off. SwitchState switches it
        // on again for the next login.
        case EState::Idle: return SetOn(false);
        case EState::LoginApple:
            // The end of the process says nothing about success, so the credential decides:
            // without one the login ends as None.
            if (!apple.IsSignInProcess()) FinishLogin(ESocialLogin::Apple, apple.AppleIdCredential().has_value());
            return;
        case EState::ActivateFacebook:
            if (!facebook.IsActivating()) FinishFacebookActivation();
            return;
        case EState::LoginFacebook:
            if (!facebook.IsLoggingIn()) FinishLogin(ESocialLogin::Facebook, facebook.IsLoggedIn());
            return;
        case EState::AutoSignInGoogle:
        case EState::LoginGoogle: return;  // they end with the kit's answer
    }
}

// The state and its start time are set before the kit is called, because the answer can come
// within that call: without a Google kit, OnGoogleSignIn ends in FinishLogin, which calls
// SwitchState again with Idle. For the same reason nothing may follow the last switch, as it would
// act on a state already left.
void PlayerSignInManager::SwitchState(EState next) {
    m_State = next;
    m_StateStart = Time::Real();
    SetOn(true);
    if (const auto overlay = ServerConnectorPopUp::Instance()) {
        // A renewal during the splash stays without the overlay. ActivateFacebook needs the second
        // test, since it serves both a renewal and the player's own login.
        if (IsLoggingIn() && !IsAutoSignIn()) overlay->Show(false);
        if (next == EState::Idle && !IsPanelWaiting()) overlay->Hide();
    }
    switch (next) {
        case EState::Idle: return;
        case EState::AutoSignInGoogle: return OnGoogleSignIn(true);
        case EState::ActivateFacebook: return FacebookManager::Instance()->Activate();
        case EState::LoginFacebook: return FacebookManager::Instance()->LogIn();
        case EState::LoginGoogle: return OnGoogleSignIn(false);
        case EState::LoginApple: return AppleSignInManager::Instance()->SignIn();
    }
}

// The type is stored before the state turns Idle, so a panel that waits for IsLoggingIn to end
// finds the result in SocialLogin. A failure also overwrites the saved type, so the next start
// doesn't try this provider again.
void PlayerSignInManager::FinishLogin(ESocialLogin provider, bool isSignedIn) {
    SetSocialSignInType(isSignedIn ? provider : ESocialLogin::None);
    SwitchState(EState::Idle);
}

// ---- What is remembered

void PlayerSignInManager::AutoSignIn() {
    ServerManager& server = *ServerManager::Instance();
    const SaveManager& save = *SaveManager::Instance();
    // A device with several accounts doesn't renew one player's sign-in, and without a connection
    // the saved type is left as it is.
    if (!server.IsOnlineConnection() || save.IsMultiAccountEnabled()) return;
    const ESocialLogin type = GetAutoLoginType();
    if (type == ESocialLogin::Facebook) {
        // The login state is read only once the kit is activated, so the renewal goes on in
        // FinishFacebookActivation.
        if (!FacebookManager::Instance()->IsActivated()) return SwitchState(EState::ActivateFacebook);
        OnAutoSignInFacebook();
    } else if (type == ESocialLogin::Google) {
        LogAutoSignIn("Google");
        SwitchState(EState::AutoSignInGoogle);
    } else if (type == ESocialLogin::UserEmail) {
        LogAutoSignIn("User Email");
        // No kit takes part here: the saved address and password are handed to the server manager,
        // and the type is set at once, before any server has confirmed them.
        server.SetUserEmailSignIn(save.GetSignInUserEmail(), save.GetSignInUserPassword());
        SetSocialSignInType(type);
    }
}

ESocialLogin PlayerSignInManager::GetAutoLoginType() const {
    const ESocialLogin saved = SaveManager::Instance()->GetSignInType();
    // MaxCount isn't a provider, so a save that holds it counts as not signed in.
    return saved == ESocialLogin::MaxCount ? ESocialLogin::None : saved;
}

void PlayerSignInManager::SetSocialSignInType(ESocialLogin type) {
    SaveManager::Instance()->SaveSignInType(type);
    m_SocialLogin = type;
}

// Activating Facebook is a renewal only on the splash scene. Anywhere else it is the first half of
// a login the player asked for, which has no time limit and shows the overlay.
bool PlayerSignInManager::IsAutoSignIn() const {
    return m_State == EState::AutoSignInGoogle || (m_State == EState::ActivateFacebook && SceneLauncher::IsSplash());
}

bool PlayerSignInManager::IsShowButtonAlreadyMember() const {
    const SaveManager& save = *SaveManager::Instance();
    return !save.IsMultiAccountEnabled() && !save.IsStudyModeEnabled() && !IsSocialLoggedIn();
}

// The provider is chosen by m_SocialLogin, so the type may be set to None only after the kit has
// been told.
void PlayerSignInManager::OnLogout() {
    using enum ESignOutButtonEvent;
    AnalyticsManager& analytics = *AnalyticsManager::Instance();
    if (IsFacebookLoggedIn()) {
        analytics.SendSignOutButtonEvent(SignOutButtonFacebook);
        FacebookManager::Instance()->LogOut();
    } else if (IsGoogleLoggedIn()) {
        analytics.SendSignOutButtonEvent(SignOutButtonGoogle);
        if (GoogleKit()) GoogleKit()->SignOut();
    } else if (IsSocialLoggedIn()) {
        analytics.SendSignOutButtonEvent(IsAppleLoggedIn() ? SignOutButtonApple : SignOutButtonUserEmail);
    }
    ServerManager::Instance()->SignOut();
    SetSocialSignInType(ESocialLogin::None);
    SaveManager& save = *SaveManager::Instance();
    // The address is written back with an empty password, so it can still be shown or filled in
    // later.
    save.SaveSignInUserEmail(save.GetSignInUserEmail(), "");  // no password stays on the disk
}

void PlayerSignInManager::SendPlayerSignInEmail() {
    const SaveManager& save = *SaveManager::Instance();
    const EmailRecord record = EmailRecordOf(*this);
    // The empty address is tested first, as only a filled record has a method to call through.
    // Then come the age and whether this address was recorded before.
    if (record.email.empty() || save.PlayerAge() < SaveManager::AdultAge || (save.*record.isCollected)(record.email)) return;
    // The address is marked as collected in the callback and not here. The record is captured by
    // copy, since the local one is gone once this method returns.
    ServerPlayerSocialStatsManager::Instance()->SendSignIn(
        m_SocialLogin, record.email, [record] { (*SaveManager::Instance().*record.setCollected)(record.email); });
}

// ---- The providers

void PlayerSignInManager::OnLoginFacebook() {
    // Without activation the login takes two steps: ActivateFacebook first, then
    // FinishFacebookActivation moves on to LoginFacebook.
    SwitchState(FacebookManager::Instance()->IsActivated() ? EState::LoginFacebook : EState::ActivateFacebook);
}

// On the splash scene an existing login is taken over without asking the player, and the state
// ends Idle either way. Elsewhere the login follows, unless the activation failed.
void PlayerSignInManager::FinishFacebookActivation() {
    if (SceneLauncher::IsSplash()) OnAutoSignInFacebook();
    const bool goesOn = !SceneLauncher::IsSplash() && FacebookManager::Instance()->IsActivated();
    SwitchState(goesOn ? EState::LoginFacebook : EState::Idle);
}

void PlayerSignInManager::OnAutoSignInFacebook() {
    // Without a login in the kit the saved type stays untouched, unlike after a failed login.
    if (!FacebookManager::Instance()->IsLoggedIn()) return;
    LogAutoSignIn("Facebook");
    SetSocialSignInType(ESocialLogin::Facebook);
}

std::string PlayerSignInManager::FacebookAccessToken() const { return FacebookManager::Instance()->MyAccessToken(); }

void PlayerSignInManager::OnGoogleSignIn(bool isSilent) {
    Report(SocialSignIn_Google_Start);
    // An empty answer takes the usual way out, so the state can't hang in a Google login when
    // there is no kit.
    if (!GoogleKit()) return OnGoogleAuthenticationFinished({});
    GoogleKit()->SignIn({.clientId = googleWebClientId, .isSilent = isSilent},
                        AnswerTo(*this, &PlayerSignInManager::OnGoogleAuthenticationFinished));
}

void PlayerSignInManager::OnGoogleAuthenticationFinished(const ProviderAnswer& answer) {
    if (m_State != EState::AutoSignInGoogle && m_State != EState::LoginGoogle) return;  // the start went on without it
    if (answer.account) {
        Report(SocialSignIn_Google_Success);
        m_Google = *answer.account;
        // An answer may come without an address; the one saved earlier is then kept.
        if (!m_Google.email.empty()) SaveManager::Instance()->SaveSignInGoogleEmail(m_Google.email);
    } else {
        Report(answer.isCancelled ? SocialSignIn_Google_Cancel : SocialSignIn_Google_Fail);
    }
    FinishLogin(ESocialLogin::Google, answer.account.has_value());
}
