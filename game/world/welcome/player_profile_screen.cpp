/*
 * Swaps the hub's profile for the name and age form, and swaps it back when the form closes. Show
 * opens the pop-up, lets the module show its form and, where there is a hub, force-closes the
 * profile; OnClosed undoes this. The module does the saving, while a routine here waits for it and
 * closes the pop-up only on success, so a failed save leaves the form open.
 */
#include "game/world/welcome/player_profile_screen.h"

#include "game/analytics/analytics_manager.h"
#include "game/backend/account/player_account_screen.h"
#include "game/core/context/tuner.h"
#include "game/progression/profile/player_profile_pop_up.h"
#include "game/progression/profile/profile_pop_up_old.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/welcome/player_profile_module.h"

COMPONENT(PlayerProfileScreen, PopUpController, playerProfileModule, OnSaveProfile)

namespace {
// Acts on the profile that the Tuner has chosen; false where there is none.
bool WithProfile(auto action) {
    // The two profiles are of different classes, so the lambda is generic and the action is
    // compiled once for each of them.
    const auto with = [&](auto profile) {
        if (profile) action(*profile);
        return static_cast<bool>(profile);
    };
    if (Tuner::Instance()->enableOldPlayerProfileScreen) return with(ProfilePopUpOld::Instance());
    return with(PlayerProfilePopUp::Instance());
}
}  // namespace

void PlayerProfileScreen::GiveOldPlayerName(std::optional<std::string> name) {
    playerProfileModule->GiveOldPlayerName(std::move(name));
}

void PlayerProfileScreen::Show() {
    Open();
    RefreshContent();
    const auto hub = CanvasHubManager::Instance();
    if (!hub) return;
    hub->GoToEmptyScreen();
    WithProfile([](auto& profile) { profile.ForceClose(); });
}

void PlayerProfileScreen::RefreshContent() { playerProfileModule->ShowContent(true); }

void PlayerProfileScreen::Exit() { Close(); }

void PlayerProfileScreen::OnButtonExit() {
    // Exit is ignored while a save runs, so the form stays until the outcome is known.
    if (!IsOpen() || playerProfileModule->IsSavingProfile()) return;
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::PlayerProfileExit);
    Exit();
}

void PlayerProfileScreen::OnSaveProfile() {
    if (!IsOpen()) return;
    // The save must be started before the wait, which would end at once if no save were running.
    playerProfileModule->OnPlayerProfileSave();
    SaveProfileAction();
}

void PlayerProfileScreen::OnButtonAlreadyMember() {
    playerProfileModule->ShowContent(false);
    ForceClose();
    PlayerAccountScreen::Instance()->Show();
}

void PlayerProfileScreen::OnClosed() {
    playerProfileModule->ShowContent(false);
    const auto hub = CanvasHubManager::Instance();
    // The condition itself reopens the profile; the hub's main screen is the fallback where no
    // profile exists. Without a hub neither happens.
    if (hub && !WithProfile([](auto& profile) { profile.ForceOpen(); })) hub->GoToHubMain();
}

Routine PlayerProfileScreen::SaveProfileAction() {
    while (playerProfileModule->IsSavingProfile()) co_await ServiceStep();
    if (playerProfileModule->ProfileSaveSuccess()) Exit();
}
