/*
 * Runs the Facebook sign-in and reports its outcome to analytics. Requests return at once, and the
 * callbacks later update the flags that others poll. Until Activate() has succeeded, IsLoggedIn()
 * stays false.
 */
#include "game/backend/account/facebook_manager.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/save/save_manager.h"

COMPONENT(FacebookManager, Component, clientId)

using enum ESocialSignInEvent;

void FacebookManager::Activate() {
    // Repeated calls are ignored while one is under way or has succeeded; after a failure both
    // flags are false and it can be tried again.
    if (m_IsActivated || m_IsActivating || !Kit()) return;
    m_IsActivating = true;
    Kit()->Activate(AnswerTo(*this, &FacebookManager::InitCallback));
}

void FacebookManager::InitCallback(bool isReady) {
    m_IsActivated = isReady;
    m_IsActivating = false;
}

void FacebookManager::LogIn() {
    if (IsLoggedIn() || !Kit()) return;
    AnalyticsManager::Instance()->SendSocialSignInEvent(SocialSignIn_Facebook_Start);
    // Raised before the request, so that an answer arriving immediately is not overwritten.
    m_IsLoggingIn = true;
    Kit()->SignIn({.clientId = clientId}, AnswerTo(*this, &FacebookManager::AuthCallback));
}

void FacebookManager::AuthCallback(const ProviderAnswer& answer) {
    AnalyticsManager& analytics = *AnalyticsManager::Instance();
    m_IsLoggingIn = false;
    if (!answer.account) {
        return analytics.SendSocialSignInEvent(answer.isCancelled ? SocialSignIn_Facebook_Cancel : SocialSignIn_Facebook_Fail);
    }
    analytics.SendSocialSignInEvent(SocialSignIn_Facebook_Success);
    if (!answer.account->email.empty()) ReceiveUserEmail(answer.account->email);
}

void FacebookManager::ReceiveUserEmail(const std::string& email) {
    m_UserEmail = email;
    SaveManager::Instance()->SaveSignInFacebookEmail(email);
}

void FacebookManager::LogOut() {
    // IsLoggedIn() includes the test for the kit, so it can be used here without another.
    if (IsLoggedIn()) Kit()->SignOut();
    m_UserEmail.clear();  // or it would be recorded for the next account
}
