/*
 * Turns the raw text fields of a backend message into values that the game can act on. Each
 * reading has a fallback for text it does not know, so a misspelt field changes how a message
 * behaves but does not stop it from being read.
 */
#include "game/outreach/in_app_message_data.h"

#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "engine/drawing/text/text_layout.h"
#include "game/analytics/analytics_manager.h"

namespace {
using enum EMessageAction;

constexpr std::pair<std::string_view, EMessageAction> Actions[] = {
    {"Open_CoinShop", OpenCoinShop},
    {"Open_Sequencer", OpenSequencer},
    {"Open_Sequencer_Not_Visited", OpenSequencerNotVisited},
    {"Open_Sequencer_Already_Visited", OpenSequencerAlreadyVisited},
    {"Open_SongPack_Purchase", OpenSongPack_Purchase},
    {"Open_SongPack_Continue", OpenSongPack_Continue},
    {"Open_HatShop", OpenHatShop},
    {"Open_Practice", OpenPractice},
    {"Open_Published_Songs", OpenPublishedSongs},
    {"Select_SongPack", SelectSongPack},
    {"Player_Sign_In", PlayerSignIn},
    {"Game_Economy", GameEconomy},
    {"Daily_Challenge", DailyChallenge},
};
}  // namespace

EMessageAction InAppMessageData::ActionType() const {
    // The match is exact, including case. Empty or unknown text ends as Invalid, which leaves the
    // message without an action button.
    for (const auto& [name, action] : Actions) {
        if (name == ACTION_TYPE) return action;
    }
    return Invalid;
}

int InAppMessageData::ActionValue() const { return Numbers::ParseInt(ACTION_VALUE).value_or(NoValue); }

// GameEconomy is a known action, but there is nothing for it to open.
bool InAppMessageData::HasButton() const { return ActionType() != Invalid && ActionType() != GameEconomy; }

bool InAppMessageData::IsAboutSongPack() const {
    const EMessageAction action = ActionType();
    return action == OpenSongPack_Purchase || action == OpenSongPack_Continue || action == SelectSongPack;
}

EAgeGroupEvent InAppMessageData::GetAgeGroup() const { return AnalyticsManager::GetAgeGroup(AGE_GROUP); }

bool InAppMessageData::IsFor(const std::optional<std::string>& userId, EAgeGroupEvent ageGroup) const {
    // The age group counts only where no players are named; a message with a USER_ID ignores it.
    if (USER_ID.empty()) return GetAgeGroup() == EAgeGroupEvent::MaxValue || GetAgeGroup() == ageGroup;
    // Whole entries are compared, so "12" is not found in "123, 45". A player without an id gets
    // no message that names players.
    return userId && std::ranges::count(Unicode::Split(USER_ID, ", "), *userId) > 0;
}

ETextAlign InAppMessageData::MessageAlignment() const {
    if (FONT_ALIGN_MESSAGE == "Align_Left") return ETextAlign::Left;
    return FONT_ALIGN_MESSAGE == "Align_Flush" ? ETextAlign::Justified : ETextAlign::Center;
}
