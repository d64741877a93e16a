/*
 * Checks a player's name and has the backend save it. The two tests answer at once, while Register
 * and Announce are routines that work through manager singletons: they wait until the manager is
 * idle before they send, and once more until the request has ended.
 */
#include "game/backend/account/player_names.h"

#include "engine/data/unicode.h"
#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/util/banned_word_filter.h"
#include "game/progression/statistics/server_player_statistics.h"

namespace {
bool IsVisible(char32_t letter) {
    return Unicode::IsLetterOrDigit(letter) || Unicode::IsPunctuation(letter) || Unicode::IsSymbol(letter);
}
}  // namespace

bool PlayerNames::HoldsDefaultName(std::string_view name) {
    return Unicode::Lower(name).find(Unicode::Lower(Tuner::Instance()->playerUserNameDefault)) != std::string::npos;
}

bool PlayerNames::IsFitToShow(const std::string& name) {
    // Visibility is judged on the cleaned key, but the default and the banned words are looked for
    // in the name as given. An empty key fails, since any_of finds nothing in it.
    const std::string key = ServerPlayerSocialStatsManager::SanitizeServerPath(name);
    return std::ranges::any_of(Unicode::Decode(key), IsVisible) && !HoldsDefaultName(name) &&
           !BannedWordFilter::Instance()->CheckBannedWords(name);
}

// The backend knows whose a name is. An earlier one of one's own is free, also from before the account, and a sibling's isn't.
Routine PlayerNames::Register(std::string name, ERegistration* result) {
    ServerPlayerSocialStatsManager& names = *ServerPlayerSocialStatsManager::Instance();
    co_await names.WhileOccupiedOrBusy();
    names.SavePlayerName(name);
    co_await names.WhileOccupiedOrBusy();
    *result = ERegistration::NoAnswer;
    // Read only after the second wait, so that the outcome is the one of this save. Whatever is
    // neither Done nor Denied stays NoAnswer.
    if (names.LastOutcome() == Outcome::Done) *result = ERegistration::Done;
    if (names.LastOutcome() == Outcome::Denied) *result = ERegistration::Taken;
}

Routine PlayerNames::Announce() {
    ServerPlayerSocialStatsManager::Instance()->StorePlayerIdentification();
    ServerPlayerStatistics& statistics = *ServerPlayerStatistics::Instance();
    while (statistics.IsBusy()) co_await ServiceStep();
    statistics.PushPlayerName();
    while (statistics.IsBusy()) co_await ServiceStep();
}
