/*
 * Leads from the sign-in offer through the age question to the consent question, and saves the new
 * age only if the consent is given. OnSignIn closes the pop-up with m_IsWaitForUnderageSignIn
 * raised, and OnClosed then starts WaitForAge, which shows the other pop-ups in turn. As long as
 * that flag is up, EnableCanvas and EnableWorldInput do nothing, so this canvas and its fader stay
 * behind the others. WaitForAge lowers the flag at the end and gives the world back, or reloads
 * the hub.
 */
#include "game/backend/account/underage_sign_in_pop_up.h"

#include "engine/interface/text.h"
#include "engine/objects/fault_guard.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/age_gate_pop_up.h"
#include "game/backend/account/hub_reload.h"
#include "game/backend/account/privacy_consent_pop_up.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/base_pop_up.h"
#include "game/ui/popups/message_pop_up.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(UnderageSignInPopUp, PopUpController, textDescription, buttonClose, descriptionPrivacyConsentEnabled,
          descriptionPrivacyConsentDisabledAndroid, messageSignInUnderAge, OnSignIn)

namespace {
// The start asks once, and once more after a withdrawal.
void MarkAsAsked(bool isAnswered) {
    if (!SceneLauncher::IsSplash()) return;
    SaveManager& save = *SaveManager::Instance();
    // Going on to the age question is not an answer yet. With forced consent the first-time flag
    // therefore stays up, and IsForced still holds if the pop-up is shown again.
    if (isAnswered || !Tuner::Instance()->isForcedConsentUnderage) save.SetUnderagePrivacyConsentFirstTime(false);
    save.SetUnderagePrivacyConsentReminder(false);
}

void CloseAtOnce() {
    if (UnderageSignInPopUp::IsWaiting()) UnderageSignInPopUp::Instance()->ForceClose();
}

const ReconnectionRow reconnection({.turn = EReconnection::UnderageSignIn,
                                    .wantsReload = UnderageSignInPopUp::IsWaiting,
                                    .close = CloseAtOnce});
}  // namespace

// Needs all three: the splash scene, the setting and the first-time flag. ShowPopUp then hides the
// close button, and PrivacyConsentPopUp follows the same rule for a player below the age limit.
bool UnderageSignInPopUp::IsForced() {
    return SceneLauncher::IsSplash() && Tuner::Instance()->isForcedConsentUnderage &&
           SaveManager::Instance()->IsUnderagePrivacyConsentFirstTime();
}

void UnderageSignInPopUp::ShowPopUp(bool immediate, std::optional<bool> isFaderImmediate) {
    AnalyticsManager::Instance()->SendUnderageSignInOpenEvent();
    // A wait left from an earlier showing ends here. Its flag must be down before Open, or the two
    // overrides at the end would ignore the canvas and the world input.
    m_WaitForAge.Stop();
    m_IsWaitForUnderageSignIn = false;
    const bool isAsked = !Tuner::Instance()->isDisablePrivacyConsentPopUp;
    textDescription->SetText(isAsked ? descriptionPrivacyConsentEnabled : descriptionPrivacyConsentDisabledAndroid);
    buttonClose->SetActive(!IsForced());
    Open(immediate, isFaderImmediate);
}

void UnderageSignInPopUp::OnSignIn() {
    if (!IsOpen()) return;
    AnalyticsManager::Instance()->SendUnderageSignInParentsAccessEvent();
    MarkAsAsked(false);
    // Raised before Close, so that the closing can't switch off the canvas or free the world
    // input, and OnClosed knows that a wait has to begin.
    m_IsWaitForUnderageSignIn = true;
    Close(false);
}

void UnderageSignInPopUp::OnExit() {
    if (!IsOpen()) return;
    AnalyticsManager::Instance()->SendUnderageSignInCloseEvent();
    MarkAsAsked(true);
    Close();
}

void UnderageSignInPopUp::ForceClose() {
    // The routine stops first, so it can't go on after the closing. The flag falls before the base
    // class acts, or EnableCanvas would hold back.
    m_WaitForAge.Stop();
    m_IsWaitForUnderageSignIn = false;
    PopUpController::ForceClose();
}

// Its own object is hidden by now, so the routine needs another.
void UnderageSignInPopUp::OnClosed() {
    if (!m_IsWaitForUnderageSignIn) return HubWidgets::OnClosePopUp();
    m_WaitForAge = Start(*CommonAssetsManager::Instance(), WaitForAge());
}

Routine UnderageSignInPopUp::WaitForAge() {
    const SaveManager& save = *SaveManager::Instance();
    const int ageBefore = save.PlayerAge();
    // An exception that left the routine here would skip the lines below, and the raised flag
    // would keep the canvas and the world input locked.
    try {
        co_await AskForAge();
    } catch (...) {
        FaultGuard::Report(this, std::current_exception(), "AskForAge");  // the player goes on without an answer
    }

    Base().HideFader(false);
    while (Base().IsFadingOutBackgroundFader()) co_await Frame();
    // Lowered only after the fade has ended, since EnableCanvas(false) works from here on and
    // would cut the fade short.
    m_IsWaitForUnderageSignIn = false;
    EnableCanvas(false);
    // A refusal or a closed picker leaves the age as it was, and the hub simply goes on. A changed
    // age reloads it, without freeing the world input first.
    if (SceneLauncher::IsHub() && save.PlayerAge() != ageBefore) co_return ReloadHub();
    EnableWorldInput(true);
    HubWidgets::OnClosePopUp();
}

Routine UnderageSignInPopUp::AskForAge() {
    AgeGatePopUp& picker = *AgeGatePopUp::Instance();
    // The fader of this pop-up still stands, so the picker does without its own until it has
    // closed.
    picker.Get<BasePopUp>()->isUseFader = false;
    picker.ShowPopUp(true);
    while (picker.IsShowing()) co_await Frame();
    picker.Get<BasePopUp>()->isUseFader = true;
    if (picker.IsAgeSubmitted()) co_await AskParentOf(picker.UserAge());
}

Routine UnderageSignInPopUp::AskParentOf(int age) {
    SaveManager& save = *SaveManager::Instance();
    // An age below the limit ends in a message and changes nothing in the save. With a limit of
    // 16, an entry of 15 stops here and 16 goes on.
    if (age < Tuner::Instance()->ParentAgeLimit()) {
        MessagePopUp::Instance()->ShowPopUp(messageSignInUnderAge);
        while (MessagePopUp::Instance()->IsShowing()) co_await Frame();
        co_return;
    }
    if (Tuner::Instance()->isDisablePrivacyConsentPopUp) {
        // With the consent question disabled, a sufficient age counts as consent. It is stored
        // before SetPlayerFullAge, which reads it to decide on the analytics.
        save.SetPrivacyConsentGiven(true);
        PrivacyConsentPopUp::SetPlayerFullAge(true);
    } else {
        PrivacyConsentPopUp::Instance()->ShowPopUp();
        while (PrivacyConsentPopUp::Instance()->IsOpen()) co_await Frame();
    }
    // The pop-up returns no answer of its own, so the save is asked. After a refusal the earlier
    // age stays.
    if (save.IsPrivacyConsentGiven()) save.SetPlayerAge(age);
}

void UnderageSignInPopUp::EnableCanvas(bool enable) {
    if (!m_IsWaitForUnderageSignIn) PopUpController::EnableCanvas(enable);
}

void UnderageSignInPopUp::EnableWorldInput(bool enable) {
    if (!m_IsWaitForUnderageSignIn) PopUpController::EnableWorldInput(enable);
}
