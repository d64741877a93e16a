/*
 * Tells the player that the internet is missing and hides the caller's object until it closes.
 * Show does nothing but return false if the check finds a valid connection.
 */
#include "game/backend/connection/lost_wifi_pop_up.h"

#include "engine/interface/text.h"
#include "game/backend/account/sign_in_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/util/presence.h"
#include "game/ui/popups/fader_taps.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(LostWifiPopUp, PopUpController, textMessage, message, messageWhileNobodyPlays)

namespace {
const FaderTapRow tapBeside(FaderTap::Exiting<LostWifiPopUp>(EFaderTap::LostWifi));
}

bool LostWifiPopUp::Show(Object* callerObject, bool isCheckConnection) {
    if (isCheckConnection && ServerManager::Instance()->IsValidConnection()) return false;
    HubWidgets::OnOpenPopUp();
    if (IsShowing() && m_CallerObject) m_CallerObject->SetActive(true);  // nobody would show an earlier caller again
    // Kept so that OnClosed can show the object again; null is fine for callers that have nothing
    // to hide.
    m_CallerObject = callerObject;
    if (m_CallerObject) m_CallerObject->SetActive(false);
    textMessage->SetText(IsAnyShowing<SignInPopUp>() ? messageWhileNobodyPlays : message);
    Open();
    return true;
}

bool LostWifiPopUp::ShowIfOffline() {
    // The connection is tested here already, so Show is told not to ask for a sign-in as well.
    return !ServerManager::Instance()->IsOnlineConnection() && Instance()->Show(nullptr, false);
}

void LostWifiPopUp::OnClosed() {
    if (m_CallerObject) m_CallerObject->SetActive(true);
    HubWidgets::OnClosePopUp();
}
