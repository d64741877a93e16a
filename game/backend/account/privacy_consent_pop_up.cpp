/*
 * Shows the consent question and carries its answer into the save, the analytics and the services.
 * Both answers end in Answer, which reports the press, stores the consent and then calls
 * SetPlayerFullAge. That method reads the consent back from the save, so the save has to be
 * written first. TakeBack keeps the same order without a pop-up. While the UnderageSignInPopUp is
 * waiting, this pop-up leaves the fader and the world input to it.
 */
#include "game/backend/account/privacy_consent_pop_up.h"

#include "engine/device/device.h"
#include "game/analytics/analytics_manager.h"
#include "game/analytics/analytics_sink.h"
#include "game/backend/account/facebook_manager.h"
#include "game/backend/account/underage_sign_in_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/ui/popups/base_pop_up.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(PrivacyConsentPopUp, PopUpController, buttonCancel, buttonPrivacyPolicy, OnAgree, OnCancel, OnPrivacyPolicy)

namespace {
void SendButtonEvent(EButtonType button) { AnalyticsManager::Instance()->SendButtonEvent(EPopUpType::ConsentScreen, button); }

// From ParentAgeLimit upwards the adults' setting decides. Below it the underage pop-up's rule
// does, which holds only on the splash scene. With a limit of 16, an age of 16 already counts as
// adult.
bool IsForced() {
    const Tuner& tuner = *Tuner::Instance();
    return SaveManager::Instance()->PlayerAge() >= tuner.ParentAgeLimit() ? tuner.isForcedConsentAdults
                                                                          : UnderageSignInPopUp::IsForced();
}
}  // namespace

void PrivacyConsentPopUp::SetPlayerFullAge(bool enable) {
    Tuner& tuner = *Tuner::Instance();
    const SaveManager& save = *SaveManager::Instance();
    ServerManager::Instance()->EnableAnalytics(enable && save.IsPrivacyConsentGiven() && !save.IsStudyModeEnabled());
    // Switching off works in every case, but switching on needs enableMainGameServices. Without it
    // both flags keep the value they had.
    if (!enable || tuner.enableMainGameServices) tuner.enableGameServices = tuner.enableGooglePlayGames = enable;
    if (enable && tuner.enableFacebook) FacebookManager::Instance()->Activate();
}

void PrivacyConsentPopUp::TakeBack() {
    SaveManager::Instance()->SetPrivacyConsentGiven(false);
    SetPlayerFullAge(SaveManager::Instance()->PlayerAge() >= Tuner::Instance()->ParentAgeLimit());
    AnalyticsSink::DeleteNotes();
}

void PrivacyConsentPopUp::ShowPopUp() {
    Base().isUseFader = !UnderageSignInPopUp::IsWaiting();  // that one's fader stands
    HubWidgets::OnOpenPopUp();
    buttonCancel->SetActive(!IsForced());
    buttonPrivacyPolicy->SetActive(!Tuner::Instance()->privacyPolicyUrl.empty());
    Open();
}

void PrivacyConsentPopUp::Answer(bool isGiven) {
    // Without this, a call while the pop-up isn't open would still change the save and send
    // events.
    if (!IsOpen()) return;
    AnalyticsManager& analytics = *AnalyticsManager::Instance();
    SaveManager& save = *SaveManager::Instance();
    SendButtonEvent(isGiven ? EButtonType::Yes : EButtonType::No);
    if (isGiven) {
        analytics.SendPrivacyConsentAgreeEvent();
    } else {
        analytics.SendPrivacyConsentCancelEvent();
    }
    save.SetPrivacyConsentGiven(isGiven);
    save.SetPrivacyConsentEnabled(false);
    SetPlayerFullAge(isGiven);
    if (!isGiven) AnalyticsSink::DeleteNotes();
    // A refusal outside the splash scene leaves the first-time flag as it was;
    // UnderageSignInPopUp::IsForced reads that flag.
    if (isGiven || SceneLauncher::IsSplash()) save.SetUnderagePrivacyConsentFirstTime(false);
    Close();
}

void PrivacyConsentPopUp::OnPrivacyPolicy() {
    SendButtonEvent(EButtonType::PrivacyPolicy);
    AnalyticsManager::Instance()->SendPrivacyConsenPrivacyLinkEvent();
    Device::OpenAddress(Tuner::Instance()->privacyPolicyUrl);
}

void PrivacyConsentPopUp::OnClosed() { HubWidgets::OnClosePopUp(); }

void PrivacyConsentPopUp::EnableWorldInput(bool enable) {
    if (!UnderageSignInPopUp::IsWaiting()) PopUpController::EnableWorldInput(enable);
}
