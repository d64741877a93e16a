#include "game/backend/account/player_names.h"

#include "engine/data/unicode.h"
#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/backend/server_manager.h"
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
    const std::string key = ServerPlayerSocialStatsManager::SanitizeServerPath(name);
    return std::ranges::any_of(Unicode::Decode(key), IsVisible) && !HoldsDefaultName(name) &&
           !BannedWordFilter::Instance()->CheckBannedWords(name);
}

// Of two who find a name free at the same moment, the backend refuses the second. An earlier one of one's own is free.
Routine PlayerNames::Register(std::string name, std::string* sentName, ERegistration* result) {
    ServerPlayerSocialStatsManager& names = *ServerPlayerSocialStatsManager::Instance();
    *result = ERegistration::Taken;
    co_await names.WhileOccupiedOrBusy();
    names.CheckPlayerNameExist(name);
    co_await names.WhileOccupiedOrBusy();
    if (names.ReturnBoolean() && name != *sentName) {
        names.GetPlayerIdentificationId(name);
        co_await names.WhileOccupiedOrBusy();
        const bool isOwn = names.TempServerValue() == ServerManager::Instance()->GetMyUserId();
        if (!isOwn && names.LastOutcome() == Outcome::Done) co_return;
    }
    if (names.LastOutcome() == Outcome::Done) {
        *sentName = name;
        names.SavePlayerName(name);
        co_await names.WhileOccupiedOrBusy();
    }
    if (names.LastOutcome() == Outcome::Denied) co_return;
    *result = names.LastOutcome() == Outcome::Done ? ERegistration::Done : ERegistration::NoAnswer;
    if (*result == ERegistration::Done) sentName->clear();  // whoever signs in here next is somebody else
}

Routine PlayerNames::Announce() {
    ServerPlayerSocialStatsManager::Instance()->StorePlayerIdentification();
    ServerPlayerStatistics& statistics = *ServerPlayerStatistics::Instance();
    while (statistics.IsBusy()) co_await ServiceStep();
    statistics.PushPlayerName();
    while (statistics.IsBusy()) co_await ServiceStep();
}
