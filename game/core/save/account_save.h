#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/types/backend_types.h"

// The part of the SaveManager that keeps who the player is on this device.
class AccountSave {
public:
    static constexpr int AdultAge = 18;  // in every country: the backend keeps no address of anybody younger

    // ---- Age and consent. "Enable" says that the question is still to be asked.
    bool IsEnableAgeGate() const;
    void SetAgeGateEnabled(bool enabled);
    int PlayerAge() const;  // 0 while it is unknown
    void SetPlayerAge(int playerAge);
    bool IsEnablePrivacyConsent() const;
    void SetPrivacyConsentEnabled(bool enabled);
    bool IsPrivacyConsentGiven() const;
    void SetPrivacyConsentGiven(bool enable);
    bool IsUnderagePrivacyConsentFirstTime() const;
    void SetUnderagePrivacyConsentFirstTime(bool enable);
    bool IsUnderagePrivacyConsentReminder() const;
    void SetUnderagePrivacyConsentReminder(bool enable);

    // ---- The last sign-in
    ESocialLogin GetSignInType() const;
    void SaveSignInType(ESocialLogin value);
    std::string GetSignInUserEmail() const;
    void SaveSignInUserEmail(std::string_view email, std::string_view password);
    std::string GetSignInAppleEmail() const;
    void SaveSignInAppleEmail(std::string_view email);
    std::string GetSignInAppleUserId() const;
    void SaveSignInAppleUserId(std::string_view userId);
    std::string GetSignInFacebookEmail() const;
    void SaveSignInFacebookEmail(std::string_view email);
    std::string GetSignInGoogleEmail() const;
    void SaveSignInGoogleEmail(std::string_view email);

    // ---- Whether the backend has been told this address
    bool IsCollectedEmailFacebook(std::string_view email) const;
    void SetCollectedEmailFacebook(std::string_view email);
    bool IsCollectedEmailApple(std::string_view email) const;
    void SetCollectedEmailApple(std::string_view email);
    bool IsCollectedEmailGoogle(std::string_view email) const;
    void SetCollectedEmailGoogle(std::string_view email);
    bool IsCollectedEmailUser(std::string_view email) const;
    void SetCollectedEmailUser(std::string_view email);
    void ForgetEmailsOfAChild();  // as the backend does where the age says so

    // ---- Secrets: in the device's secure store, never in the save or the backend's record
    std::string GetSignInUserPassword() const;
    std::string GetPlayerPassword() const;
    void SavePlayerPassword(std::string_view password);
    std::string GetSignInAppleRawNonce() const;
    void SaveSignInAppleRawNonce(std::string_view value);
    std::string GetSignInAppleIdToken() const;
    void SaveSignInAppleIdToken(std::string_view value);
    std::string GetSignInAppleAccessToken() const;
    void SaveSignInAppleAccessToken(std::string_view value);

    // ---- Accounts that this device has seen
    std::string GetPreviousServerUserId() const;              // the account to which this save belongs; empty for none
    std::optional<std::string> GetPreviousAnonymousUserId();  // the first id under which it was asked for
    std::string KnownAnonymousUserId() const;                 // the same; empty where nobody has asked yet
    std::optional<std::string> SaveCurrentAnonymousUserId();

    // ---- Device and build
    std::string GetDeviceID() const;
    void GenerateDeviceID();  // where there is none
    void SendMyDeviceIdToServer();
    int GetBuildVersion() const;  // of the last completed start
    void SetBuildVersion(int buildVersion);
    bool IsGameUpdateNewSignInDesign() const;
    void SetGameUpdateNewSignInDesign(bool enable);

    // ---- Names. The social one is what others see; without it, the player's name is.
    std::string GetPlayerName() const;
    void SavePlayerName(std::string_view username);
    std::string GetPlayerSocialName() const;
    void SavePlayerSocialName(std::string_view username);
    bool IsPlayerNameGiven() const;
    void SavePlayerNameGiven(bool enable);
    bool IsPlayerNameChanged() const;  // published songs still bear the old one
    void SetPlayerNameChanged(bool enabled);
    bool IsPlayerArtistNameExist() const;  // one that may be published
    bool IsUpdatePlayerArtistName() const;
    void SaveUpdatePlayerArtistName(bool enable);

    // ---- Social rewards
    bool IsRewardActiveFbLogin() const;
    void SetRewardActiveFbLogin(bool enable);
    bool IsRewardClaimedFbLogin() const;
    void SetRewardClaimedFbLogin(bool enable);
    bool IsRewardActiveFbPageLike() const;
    void SetRewardActiveFbPageLike(bool enable);
    bool IsRewardClaimedFbPageLike() const;
    void SetRewardClaimedFbPageLike(bool enable);
};
