/*
 * Holds what both profiles do alike: reporting and opening, drawing again after a reconnection,
 * and leading to the screen for the player's name. What is drawn is left to the derived classes
 * through ForceOpen and RefreshContent.
 */
#include "game/progression/profile/profile_pop_up.h"

#include "game/analytics/analytics_manager.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/text_utils.h"
#include "game/library/songs/user_song_manager.h"
#include "game/world/welcome/player_profile_screen.h"

COMPONENT(ProfilePopUp, HubPage, playerNameLengthMax)

namespace {
void RefreshProfile() {
    for (ProfilePopUp* profile : Object::FindAll<ProfilePopUp>(EFind::AlsoInactive)) profile->OnInternetReconnect();
}

const ReconnectionRow reconnection({.turn = EReconnection::ProfileScreen, .show = RefreshProfile});
}  // namespace

void ProfilePopUp::ShowPopUp() {
    AnalyticsManager::Instance()->SendButtonEvent(SceneLauncher::CurrentSceneType(), EButtonType::OpenPlayerProfile);
    ForceOpen();
}

void ProfilePopUp::OnInternetReconnect() {
    // The reconnection reaches closed profiles too. They are skipped, as they may not have fetched
    // their pages yet and draw afresh when opened.
    if (IsOpen()) RefreshContent();
}

void ProfilePopUp::OnSignIn() {
    if (LostWifiPopUp::ShowIfOffline()) return;
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::PlayerProfileEdit);
    const std::string name = UserSongManager::Instance()->FindPlayerArtistName();
    // A name that contains the default one anywhere counts as not chosen, so the screen is then
    // given no old name.
    const bool isChosen = name.find(Tuner::Instance()->playerUserNameDefault) == name.npos;
    PlayerProfileScreen::Instance()->GiveOldPlayerName(isChosen ? std::optional(name) : std::nullopt);
    PlayerProfileScreen::Instance()->Show();
}

std::string ProfilePopUp::ShownName() const {
    return TextUtils::CutTextByMaxLength(UserSongManager::Instance()->FindPlayerArtistName(), playerNameLengthMax, true);
}
