/*
 * Three pop-ups about the platform's game service account. The two for a disabled service send
 * their analytics event before they open. A sign-in chosen in the Google Play one isn't acted on
 * at once: a flag carries it to OnClosed, which then forces the reconnection.
 */
#include "game/backend/account/game_service_pop_ups.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/flow/screen_buttons.h"
#include "game/flow/server_connector_manager.h"
#include "game/ui/popups/fader_taps.h"

COMPONENT(SignInGameCenterDisabledPopUp, PopUpController)
COMPONENT(SignInGooglePlayGamesDisabledPopUp, PopUpController, OnSignIn)
COMPONENT(GoogleSignOutConfirmationPopUp, PopUpController, OnContinue)

namespace {
const FaderTapRow tapBeside(FaderTap::Exiting<SignInGameCenterDisabledPopUp>(EFaderTap::SignInGameCenterDisabled));
}

void SignInGameCenterDisabledPopUp::ShowPopUp() {
    AnalyticsManager::Instance()->SendProfileMessageGameCenterDisabledEvent();
    Open();
}

void SignInGooglePlayGamesDisabledPopUp::ShowPopUp() {
    AnalyticsManager::Instance()->SendProfileMessageGooglePlayDisabledEvent();
    // Cleared on each showing, or a sign-in chosen last time would make a plain close reconnect.
    m_IsSignIn = false;
    Open();
}

void SignInGooglePlayGamesDisabledPopUp::OnSignIn() {
    // Set before Close, as OnClosed reads it.
    m_IsSignIn = true;
    Close();
}

void SignInGooglePlayGamesDisabledPopUp::OnClosed() {
    if (!m_IsSignIn) return;
    ServerConnectorManager::Instance()->ForceConnect();
}

void GoogleSignOutConfirmationPopUp::OnContinue() {
    Close();
    if (const auto portrait = ButtonUserProfile::Instance(); portrait && SceneLauncher::IsHub()) portrait->Refresh();
}
