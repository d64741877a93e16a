/*
 * Turns start-up, sign-in, consent and sharing moments into analytics events through the protected
 * helpers of EventFamily. Where the name says it all, SendName sends it without a row in the event
 * table; usernames travel as parameters of a row instead. Deep links and app ratings put their
 * name together from an enum but share one row per group. The class keeps no state, so its
 * operations rely on no order of calls.
 */
#pragma once

#include "game/analytics/events/event_family.h"

// The start, signing in, age and consent, and sharing.
class AccountEvents : protected EventFamily {
public:
    // The auto parameter makes this a template for whatever Enum::Name accepts. Its text becomes
    // the end of the event name, so renaming an enum value can change what is reported.
    void SendSplashScreenLoadingEvent(auto loadingState) { SendName("SplashScreen_", Enum::Name(loadingState)); }
    void SendWelcomeScreenEvent(auto currentState) { SendName("WelcomeScreen_", Enum::Name(currentState)); }
    // The name stands in the middle: "Drummer" gives WelcomeScreen_Drummer_Tap.
    void SendWelcomeScreenMusicianTapEvent(Text musicianName) { SendName("WelcomeScreen_", musicianName, "_Tap"); }

    // ---- The backend and accounts
    void SendInternetConnectionEvent(EInternetConnectionEvent type) { SendName(Enum::Name(type)); }
    // No prefix is added here, so the enum's text is the whole event name.
    void SendServerManagerEvent(EServerManagerEvent type) { SendName(Enum::Name(type)); }
    void SendSocialSignInEvent(ESocialSignInEvent type) { SendName(Enum::Name(type)); }
    void SendSignInButtonEvent(ESignInButtonEvent type) { SendName(Enum::Name(type)); }
    void SendSignOutButtonEvent(ESignOutButtonEvent type) { SendName(Enum::Name(type)); }
    void SendSocialSignInEventAppleError(Text errorDescription);  // only its first letters and digits
    void SendCountryRegionEvent(ECountryRegion type) { SendName("Server_Region_", Enum::Name(type)); }
    // The username is a parameter and not part of the name, so that all players share one event.
    void SendMultiAccountSignInSuccessEvent(Text username) {
        Send("Server_SignInMultiAccount_Success", {{"Username", username}});
    }
    void SendMultiAccountSignInFailEvent(Text username) { Send("Server_SignInMultiAccount_Fail", {{"Username", username}}); }
    void SendMultiAccountCreateSuccessEvent(Text username) {
        Send("Server_CreateMultiAccount_Success", {{"Username", username}});
    }
    void SendMultiAccountCreateFailEvent(Text username) { Send("Server_CreateMultiAccount_Fail", {{"Username", username}}); }
    // The key is PlayerName here, not Username as in the multi-account events.
    void SendPlayerNameCreatedEvent(Text username) { Send("PlayerName_Created", {{"PlayerName", username}}); }
    void SendPlayerNameCancelledEvent() { SendName("PlayerName_Cancelled"); }
    void SendProfileMessageGameCenterDisabledEvent() { SendName("ProfileMessageGameCenterDisabled"); }
    void SendProfileMessageGooglePlayDisabledEvent() { SendName("ProfileMessageGooglePlayDisabled"); }

    // ---- Age and consent
    void SendUserAgeEvent(int age);
    void SendUserAgeGateOpenEvent() { SendName("UserAgeGateOpen"); }
    void SendParentAgeGateCloseEvent() { SendName("ParentAgeGateClose"); }
    void SendUnderageSignInOpenEvent() { SendName("UnderageSignInOpen"); }
    void SendUnderageSignInCloseEvent() { SendName("UnderageSignInClose"); }
    void SendUnderageSignInParentsAccessEvent() { SendName("UnderageSignInParentsAccess"); }
    void SendPrivacyConsentAgreeEvent() { SendName("PrivacyConsentAgree"); }
    void SendPrivacyConsentCancelEvent() { SendName("PrivacyConsentCancel"); }
    void SendPrivacyConsenPrivacyLinkEvent() { SendName("PrivacyConsentPrivacyLink"); }
    void SendWithdrawConsentYesEvent() { SendName("WithdrawConsentYes"); }
    void SendWithdrawConsentNoEvent() { SendName("WithdrawConsentNo"); }
    void SendWithdrawConsentPrivacyLinkEvent() { SendName("WithdrawConsentPrivacyLink"); }

    // ---- Sharing and rating
    void SendDeepLinkEvent(EDeepLinkType type) { SendAs(Join("DeepLink", Enum::Name(type)), "DeepLink_"); }
    void SendAppRateEvent(EAppRateType type, int stars);
};
