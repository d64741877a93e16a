#include "game/backend/account/withdraw_consent_pop_up.h"

#include "engine/device/device.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/privacy_consent_pop_up.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/time_utils.h"
#include "game/flow/settings_pop_up.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(WithdrawConsentPopUp, PopUpController, buttonPrivacyPolicy, OnYes, OnNo, OnPrivacyPolicy)

namespace {
void SendButtonEvent(EButtonType button) { AnalyticsManager::Instance()->SendButtonEvent(EPopUpType::WithdrawConsent, button); }
}  // namespace

void WithdrawConsentPopUp::ShowPopUp() {
    m_IsAnswerYes = false;
    buttonPrivacyPolicy->SetActive(!Tuner::Instance()->privacyPolicyUrl.empty());
    Open(false, true);
}

// It holds from the tap on, also if the game is ended while the pop-up closes.
void WithdrawConsentPopUp::OnYes() {
    if (!IsOpen()) return;
    SendButtonEvent(EButtonType::Yes);
    AnalyticsManager::Instance()->SendWithdrawConsentYesEvent();
    SaveManager& save = *SaveManager::Instance();
    save.SetPlayerAge(Tuner::Instance()->ParentAgeLimit() - 1);
    save.SetUnderagePrivacyConsentFirstTime(false);  // the next start asks nobody: it may be the child's
    save.SetUnderagePrivacyConsentReminder(false);
    PrivacyConsentPopUp::TakeBack();
    m_IsAnswerYes = true;
    Close();
}

void WithdrawConsentPopUp::OnNo() {
    if (!IsOpen()) return;
    SendButtonEvent(EButtonType::No);
    AnalyticsManager::Instance()->SendWithdrawConsentNoEvent();
    Close();
}

void WithdrawConsentPopUp::OnPrivacyPolicy() {
    SendButtonEvent(EButtonType::PrivacyPolicy);
    AnalyticsManager::Instance()->SendWithdrawConsentPrivacyLinkEvent();
    Device::OpenAddress(Tuner::Instance()->privacyPolicyUrl);
}

// The hub wakes up after a yes too: without a line no reconnection reloads it.
void WithdrawConsentPopUp::OnClosed() {
    HubWidgets::OnClosePopUp();
    TimeScaleUtils::ResumeTime();
    if (m_IsAnswerYes) SettingsPopUp::Instance()->WithdrawConsentAction();
}
