/*
 * Sends the account events whose names or parameters need working out before they reach the event
 * table.
 */
#include "game/analytics/events/account_events.h"

#include "game/analytics/analytics_manager.h"

namespace {
constexpr size_t LongestError = 40;
}

void AccountEvents::SendSocialSignInEventAppleError(Text errorDescription) {
    std::string word(errorDescription);  // a stranger's text, about to become part of a name
    // Letters above 127 go first, so std::isalnum sees ASCII only: "Error 7: no" becomes
    // "Error7no".
    std::erase_if(word, [](unsigned char letter) { return letter > 127 || (!std::isalnum(letter) && letter != '_'); });
    SendName("SocialSignIn_Apple_Error_", word.substr(0, LongestError));
}

void AccountEvents::SendUserAgeEvent(int age) { SendName("User_", AnalyticsManager::GetAgeGroupEvent(age)); }

void AccountEvents::SendAppRateEvent(EAppRateType type, int stars) {
    // Stars count only for AppRate_Submit.
    SendAs(std::string(Enum::Name(type)), "AppRate_",
           {{"Stars", AnalyticsValue(stars).If(type == EAppRateType::AppRate_Submit)}});
}
