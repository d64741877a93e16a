#include "game/core/save/account_save.h"

#include "engine/device/secrets.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_store.h"
#include "game/core/save/saved.h"
#include "game/core/util/banned_word_filter.h"
#include "game/core/util/random_code_manager.h"
#include "game/library/songs/user_song_manager.h"

namespace {
// After a sign-out a sibling or a parent may play on, and the account keeps its name and age: without the mark it is the record's
// that holds.
void SetPerson(const Saved& what, const auto& value) {
    what.Set(value);
    const bool isSignedOut = Saved("SignInType").Get<ESocialLogin>() == ESocialLogin::None;
    if (!isSignedOut || Saved("MultiAccountEnabled").Flag()) return;
    SaveStore::Confirm(what.Key(), what.Text());
    Saved("PlayedOnAfterSignOut").Set(true);
}
}  // namespace

bool AccountSave::IsEnableAgeGate() const { return Saved("EnableAgeGate").Flag(); }
void AccountSave::SetAgeGateEnabled(bool enabled) { Saved("EnableAgeGate").Set(enabled); }
int AccountSave::PlayerAge() const { return Saved("PlayerAge").Int(); }

void AccountSave::SetPlayerAge(int playerAge) {
    const Saved age("PlayerAge");
    if (playerAge < age.Int()) {
        age.Set(playerAge);              // a withdrawn consent holds for the account, too
    } else if (playerAge > age.Int()) {  // the same again would undo another device's
        SetPerson(age, playerAge);
    }
    ForgetEmailsOfAChild();
}

bool AccountSave::IsEnablePrivacyConsent() const { return Saved("EnablePrivacyConsent").Flag(); }
void AccountSave::SetPrivacyConsentEnabled(bool enabled) { Saved("EnablePrivacyConsent").Set(enabled); }
bool AccountSave::IsPrivacyConsentGiven() const { return Saved("PrivacyConsentGiven").Flag(); }
void AccountSave::SetPrivacyConsentGiven(bool enable) { Saved("PrivacyConsentGiven").Set(enable); }
bool AccountSave::IsUnderagePrivacyConsentFirstTime() const { return Saved("UnderagePrivacyConsentFirstTime").Flag(); }
void AccountSave::SetUnderagePrivacyConsentFirstTime(bool enable) { Saved("UnderagePrivacyConsentFirstTime").Set(enable); }
bool AccountSave::IsUnderagePrivacyConsentReminder() const { return Saved("UnderagePrivacyConsentReminder").Flag(); }
void AccountSave::SetUnderagePrivacyConsentReminder(bool enable) { Saved("UnderagePrivacyConsentReminder").Set(enable); }

ESocialLogin AccountSave::GetSignInType() const { return Saved("SignInType").Get<ESocialLogin>(); }
void AccountSave::SaveSignInType(ESocialLogin value) { Saved("SignInType").Set(value); }
std::string AccountSave::GetSignInUserEmail() const { return Saved("SignInUserEmail").Text(); }

void AccountSave::SaveSignInUserEmail(std::string_view email, std::string_view password) {
    Secrets::Set("SignInUserPassword", password);
    Saved("SignInUserEmail").Set(email);
}

std::string AccountSave::GetSignInAppleEmail() const { return Saved("SignInAppleEmail").Text(); }
void AccountSave::SaveSignInAppleEmail(std::string_view email) { Saved("SignInAppleEmail").Set(email); }
std::string AccountSave::GetSignInFacebookEmail() const { return Saved("SignInFacebookEmail").Text(); }
void AccountSave::SaveSignInFacebookEmail(std::string_view email) { Saved("SignInFacebookEmail").Set(email); }
std::string AccountSave::GetSignInGoogleEmail() const { return Saved("SignInGoogleEmail").Text(); }
void AccountSave::SaveSignInGoogleEmail(std::string_view email) { Saved("SignInGoogleEmail").Set(email); }
std::string AccountSave::GetSignInAppleUserId() const { return Saved("SignInAppleUserId").Text(); }
void AccountSave::SaveSignInAppleUserId(std::string_view userId) { Saved("SignInAppleUserId").Set(userId); }

bool AccountSave::IsCollectedEmailFacebook(std::string_view email) const {
    return Saved("CollectedEmailFacebook").Text() == email;
}
void AccountSave::SetCollectedEmailFacebook(std::string_view email) { Saved("CollectedEmailFacebook").Set(email); }
bool AccountSave::IsCollectedEmailApple(std::string_view email) const { return Saved("CollectedEmailApple").Text() == email; }
void AccountSave::SetCollectedEmailApple(std::string_view email) { Saved("CollectedEmailApple").Set(email); }
bool AccountSave::IsCollectedEmailGoogle(std::string_view email) const { return Saved("CollectedEmailGoogle").Text() == email; }
void AccountSave::SetCollectedEmailGoogle(std::string_view email) { Saved("CollectedEmailGoogle").Set(email); }
bool AccountSave::IsCollectedEmailUser(std::string_view email) const { return Saved("CollectedEmailUser").Text() == email; }
void AccountSave::SetCollectedEmailUser(std::string_view email) { Saved("CollectedEmailUser").Set(email); }

void AccountSave::ForgetEmailsOfAChild() {
    if (PlayerAge() >= AdultAge) return;
    for (const Saved& mark : {Saved("CollectedEmailFacebook"), Saved("CollectedEmailApple"), Saved("CollectedEmailGoogle"),
                              Saved("CollectedEmailUser")}) {
        if (!mark.Text().empty()) mark.Set("");
    }
}

std::string AccountSave::GetSignInUserPassword() const { return Secrets::Get("SignInUserPassword"); }
std::string AccountSave::GetPlayerPassword() const { return Secrets::Get("PlayerPassword"); }
void AccountSave::SavePlayerPassword(std::string_view password) { Secrets::Set("PlayerPassword", password); }
std::string AccountSave::GetSignInAppleRawNonce() const { return Secrets::Get("SignInAppleRawNonce"); }
void AccountSave::SaveSignInAppleRawNonce(std::string_view value) { Secrets::Set("SignInAppleRawNonce", value); }
std::string AccountSave::GetSignInAppleIdToken() const { return Secrets::Get("SignInAppleIdToken"); }
void AccountSave::SaveSignInAppleIdToken(std::string_view value) { Secrets::Set("SignInAppleIdToken", value); }
std::string AccountSave::GetSignInAppleAccessToken() const { return Secrets::Get("SignInAppleAccessToken"); }
void AccountSave::SaveSignInAppleAccessToken(std::string_view value) { Secrets::Set("SignInAppleAccessToken", value); }

std::string AccountSave::GetPreviousServerUserId() const { return Saved("PreviousServerUserId").Text(); }

std::string AccountSave::KnownAnonymousUserId() const { return Saved("PreviousAnonymousUserId").Text(); }

std::optional<std::string> AccountSave::GetPreviousAnonymousUserId() {
    const std::string id = KnownAnonymousUserId();
    return id.empty() ? SaveCurrentAnonymousUserId() : id;
}

std::optional<std::string> AccountSave::SaveCurrentAnonymousUserId() {
    const auto id = ServerManager::Instance() ? ServerManager::Instance()->GetUserId() : std::nullopt;
    if (id) Saved("PreviousAnonymousUserId").Set(*id);
    return id;
}

std::string AccountSave::GetDeviceID() const { return Saved("Device_ID").Text(); }

void AccountSave::GenerateDeviceID() {
    if (GetDeviceID().empty()) Saved("Device_ID").Set(RandomCodeManager::Instance()->GetRandomDeviceId());
}

void AccountSave::SendMyDeviceIdToServer() {
    const Saved id("Device_ID");
    if (ServerManager::Instance() && !id.Text().empty()) ServerManager::Instance()->SaveToDatabase(id.Key(), id.Text());
}

int AccountSave::GetBuildVersion() const { return Saved("BuildVersion").Int(); }
void AccountSave::SetBuildVersion(int buildVersion) { Saved("BuildVersion").Set(buildVersion); }
bool AccountSave::IsGameUpdateNewSignInDesign() const { return Saved("GameUpdateNewSignInDesign").Flag(); }
void AccountSave::SetGameUpdateNewSignInDesign(bool enable) { Saved("GameUpdateNewSignInDesign").Set(enable); }

std::string AccountSave::GetPlayerName() const {
    const Saved name("PlayerName");
    return name.Exists() ? name.Text() : Tuner::Instance()->playerUserNameDefault;
}

void AccountSave::SavePlayerName(std::string_view username) {
    if (GetPlayerSocialName().empty()) SetPlayerNameChanged(true);
    SetPerson(Saved("PlayerName"), username);
}

std::string AccountSave::GetPlayerSocialName() const { return Saved("PlayerSocialName").Text(); }

void AccountSave::SavePlayerSocialName(std::string_view username) {
    if (username != GetPlayerSocialName()) SetPlayerNameChanged(true);
    SetPerson(Saved("PlayerSocialName"), username);
}

bool AccountSave::IsPlayerArtistNameExist() const {
    const std::string name = UserSongManager::Instance()->FindPlayerArtistName();
    return !name.empty() && name.find(Tuner::Instance()->playerUserNameDefault) == name.npos &&
           !BannedWordFilter::Instance()->CheckBannedWords(name);
}

bool AccountSave::IsPlayerNameGiven() const { return Saved("IsGivenPlayerName").Flag(); }
void AccountSave::SavePlayerNameGiven(bool enable) { Saved("IsGivenPlayerName").Set(enable); }
bool AccountSave::IsPlayerNameChanged() const { return Saved("IsPlayerNameChanged").Flag(); }
void AccountSave::SetPlayerNameChanged(bool enabled) { Saved("IsPlayerNameChanged").Set(enabled); }
bool AccountSave::IsUpdatePlayerArtistName() const { return Saved("IsUpdatePlayerArtistName").Flag(); }
void AccountSave::SaveUpdatePlayerArtistName(bool enable) { Saved("IsUpdatePlayerArtistName").Set(enable); }

bool AccountSave::IsRewardActiveFbLogin() const { return Saved("RewardActiveFbLogin").Flag(); }
void AccountSave::SetRewardActiveFbLogin(bool enable) { Saved("RewardActiveFbLogin").Set(enable); }
bool AccountSave::IsRewardClaimedFbLogin() const { return Saved("RewardClaimedFbLogin").Flag(); }
void AccountSave::SetRewardClaimedFbLogin(bool enable) { Saved("RewardClaimedFbLogin").Set(enable); }
bool AccountSave::IsRewardActiveFbPageLike() const { return Saved("RewardActiveFbPageLike").Flag(); }
void AccountSave::SetRewardActiveFbPageLike(bool enable) { Saved("RewardActiveFbPageLike").Set(enable); }
bool AccountSave::IsRewardClaimedFbPageLike() const { return Saved("RewardClaimedFbPageLike").Flag(); }
void AccountSave::SetRewardClaimedFbPageLike(bool enable) { Saved("RewardClaimedFbPageLike").Set(enable); }
