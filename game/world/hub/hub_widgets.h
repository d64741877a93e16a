#pragma once

#include "game/progression/daily/hub_daily_rewards.h"
#include "game/world/hub/hub_mini_games.h"

// The hub's corner sign and its daily reward keep quiet under a pop-up. On other screens there are none.
namespace HubWidgets {
inline void OnOpenPopUp() {
    if (const auto corner = HubMiniGames::Instance()) corner->OnOpenPopUp();
    if (const auto rewards = HubDailyRewards::Instance()) rewards->OnOpenPopUp();
}

inline void OnClosePopUp() {
    if (const auto corner = HubMiniGames::Instance()) corner->OnClosePopUp();
    if (const auto rewards = HubDailyRewards::Instance()) rewards->OnClosePopUp();
}
}  // namespace HubWidgets
