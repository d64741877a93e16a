/*
 * Signs the player in through Apple's kit in up to three steps. SignIn() asks whether the saved
 * user is still authorised, Begin() sends the request, and OnAnswer() keeps the account in memory
 * and saves the user id and e-mail. The process flag covers the whole chain, so others can poll
 * it.
 */
#include "game/backend/account/apple_sign_in_manager.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/text_utils.h"

COMPONENT(AppleSignInManager, Component, clientId, isRequestFullName)

namespace {
constexpr int NonceLength = 32;
}

void AppleSignInManager::OnCreate() {
    // Once access is revoked, RawNonce() and IdToken() return empty texts too.
    if (Kit()) Kit()->onRevoked.Add(this, [this] { m_AppleIdCredential.reset(); });
}

void AppleSignInManager::SignIn() {
    if (!Kit()) return;
    AnalyticsManager::Instance()->SendSocialSignInEvent(ESocialSignInEvent::SocialSignIn_Apple_Start);
    const std::string userId = SaveManager::Instance()->GetSignInAppleUserId();
    if (userId.empty()) return Begin(false);
    m_IsSignInProcess = true;
    // The answer becomes Begin()'s isQuick: a user who is no longer authorised gets the full
    // sign-in.
    Kit()->AskIfAuthorized(userId, AnswerTo(*this, &AppleSignInManager::Begin));
}

void AppleSignInManager::Begin(bool isQuick) {
    m_IsSignInProcess = IsSupported();
    if (!m_IsSignInProcess) return;
    m_IsQuick = isQuick;
    m_AppleIdCredential.reset();
    m_RawNonce = TextUtils::GenerateRandomString(NonceLength);
    // The provider receives only the hash. The raw nonce stays here, so that whoever checks the
    // token can compare the two.
    Kit()->SignIn({.clientId = clientId,
                   .isSilent = isQuick,
                   .nonce = TextUtils::GenerateSHA256NonceFromRawNonce(m_RawNonce),
                   .wantsFullName = isRequestFullName && !isQuick},
                  AnswerTo(*this, &AppleSignInManager::OnAnswer));
}

void AppleSignInManager::OnAnswer(const ProviderAnswer& answer) {
    m_IsSignInProcess = false;
    m_AppleIdCredential = answer.account;
    if (!answer.account) return AnalyticsManager::Instance()->SendSocialSignInEventAppleError(answer.error);

    SaveManager& save = *SaveManager::Instance();
    save.SaveSignInAppleUserId(answer.account->userId);
    // Apple passes on the e-mail only at the first authorisation, so an empty one must not replace
    // what was saved.
    if (!m_IsQuick && !answer.account->email.empty()) {
        m_UserEmail = answer.account->email;
        save.SaveSignInAppleEmail(m_UserEmail);
    }
    AnalyticsManager::Instance()->SendSocialSignInEvent(ESocialSignInEvent::SocialSignIn_Apple_Success);
}
