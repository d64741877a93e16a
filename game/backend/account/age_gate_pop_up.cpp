/*
 * Asks for the player's age on a wheel and decides from a saved age who is asked for privacy
 * consent. While loading, AskForConsent() calls the gate unforced with its question switched off,
 * so that RouteSavedAge() picks the consent dialog, the parent's pop-up or an immediate verdict.
 * When the wheel does open, OnSubmit() leads through the parental gate where needed to Submit(),
 * which keeps the age for the caller. PlayerAgeInfo stands apart: it fades an explanation in and
 * out.
 */
#include "game/backend/account/age_gate_pop_up.h"

#include "engine/data/numbers.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/snap_scroll.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/account/privacy_consent_pop_up.h"
#include "game/backend/account/underage_sign_in_pop_up.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/presence.h"
#include "game/core/util/text_utils.h"

COMPONENT(ItemAgeGatePlayerAge, Component, textAgeValue)
COMPONENT(AgePicker, PopUpController, simpleScrollPlayerAge, ageItemTemplate, buttonSubmit, playerAgeMin, playerAgeMax,
          playerAgeDefault, OnSubmit)
COMPONENT(PlayerAgePickerSlider, AgePicker)
COMPONENT(AgeGatePopUp, AgePicker)
COMPONENT(PlayerAgeInfo, Component, fadeDuration, overlay, parentButtonExit, OnButtonShow, OnButtonExit)

namespace {
// A school answers for its pupils.
void AskForConsent() {
    SaveManager& save = *SaveManager::Instance();
    // An age of 0 means that none is saved yet, so there is nothing to decide from.
    if (save.PlayerAge() == 0 || save.IsStudyModeEnabled() || save.IsMultiAccountEnabled()) return;
    // Has to precede ShowPopUp(false), which would open the wheel while the gate is enabled
    // instead of using the saved age.
    save.SetAgeGateEnabled(false);  // the age may have come with an account's record
    AgeGatePopUp::Instance()->ShowPopUp(false);
}

// Waiting is checked besides the visible pop-ups, so the loading step also stays busy while the
// underage sign-in waits with nothing on screen.
bool IsAskingForConsent() { return IsAnyShowing<PrivacyConsentPopUp, UnderageSignInPopUp>() || UnderageSignInPopUp::IsWaiting(); }

const LoadingStepRow askForConsent({.state = ELoadingState::DailyRewards, .start = AskForConsent, .isBusy = IsAskingForConsent});

void AskParent() {
    SaveManager& save = *SaveManager::Instance();
    const bool isDue = save.IsUnderagePrivacyConsentFirstTime() || save.IsUnderagePrivacyConsentReminder();
    // All three must hold. A reminder that is due outside the splash scene, for example, takes the
    // path below: consent is switched off and the player counts as under age.
    if (SceneLauncher::IsSplash() && isDue && !save.IsPrivacyConsentGiven())
        return UnderageSignInPopUp::Instance()->ShowPopUp(true);
    save.SetPrivacyConsentEnabled(false);
    PrivacyConsentPopUp::SetPlayerFullAge(false);
}
}  // namespace

void ItemAgeGatePlayerAge::Init(int age) { textAgeValue->SetText(TextUtils::GetNumberValueText(age)); }

// ---- The wheel

void AgePicker::OnCreate() { buttonSubmit->onClick.Add(this, &AgePicker::OnSubmit); }

void AgePicker::ResetItems(std::string_view inputPlayerAge) { m_StartAge = Numbers::ParseInt(inputPlayerAge); }

void AgePicker::ShowPicker() {
    // Cleared before opening, or a caller could take the previous round's answer for this one.
    m_IsAgeSubmitted = false;
    Open();
    // With a threshold of 0 the slightest movement turns the wheel. The setting is shared by the
    // whole interface, so OnDisable() puts it back.
    GUIController::Instance()->SetPixelDragTreshold(0);
    if (simpleScrollPlayerAge->PanelCount() == 0) CreateItems();

    // The start age is used up here: the next opening falls back to the saved age unless
    // ResetItems() is called again.
    int age = std::exchange(m_StartAge, std::nullopt).value_or(SaveManager::Instance()->PlayerAge());
    if (age == 0) age = playerAgeDefault;
    // An age off the wheel becomes the youngest one, not the default: with a range of 1 to 90, 95
    // turns into 1.
    if (age < playerAgeMin || age > playerAgeMax) age = playerAgeMin;
    // Panels run from old to young. With a maximum of 90, age 12 is panel 78, and OnSubmit()
    // reverses this with 90 - 78 = 12.
    simpleScrollPlayerAge->startPanel = playerAgeMax - age;
    simpleScrollPlayerAge->SetUp();
}

// Not before they are needed: most starts never show them.
void AgePicker::CreateItems() {
    // Each item goes in front of the earlier ones, so the highest age ends up as panel 0. The
    // index arithmetic in ShowPicker() and OnSubmit() depends on it.
    for (int age = playerAgeMin; age <= playerAgeMax; ++age) {
        Object& item = simpleScrollPlayerAge->AddToFront(*ageItemTemplate);
        item.SetName(Join("item_age_", age));
        item.Get<ItemAgeGatePlayerAge>()->Init(age);
    }
}

// An age that opens the parental gate has to pass it first, or a child would need only this wheel.
void AgePicker::OnSubmit() {
    if (!IsOpen()) return;
    const int age = playerAgeMax - simpleScrollPlayerAge->TargetPanel();
    if (age < Tuner::Instance()->ParentAgeLimit()) return Submit(age);
    // The age is captured by value, so turning the wheel while the gate is up cannot change what
    // is submitted.
    ParentAgeGate::Guard(*this, [this, age] { Submit(age); });
}

void AgePicker::Submit(int age) {
    // Checked again because the parental gate may answer after the wheel was closed.
    if (!IsOpen()) return;
    m_UserAge = age;
    // Set before Close(), since a caller that sees the wheel gone reads this flag next.
    m_IsAgeSubmitted = true;
    Close();
}

void AgePicker::OnDisable() {
    if (const auto gui = GUIController::Instance()) gui->ResetPixelDragTreshold();
}

// ---- The gate

void AgeGatePopUp::ShowPopUp(bool isForced) {
    if (!isForced && !SaveManager::Instance()->IsEnableAgeGate()) return RouteSavedAge();
    AnalyticsManager::Instance()->SendUserAgeGateOpenEvent();
    ShowPicker();
}

void AgeGatePopUp::RouteSavedAge() {
    const SaveManager& save = *SaveManager::Instance();
    const Tuner& tuner = *Tuner::Instance();
    m_UserAge = save.PlayerAge();
    const bool isFullAge = m_UserAge >= tuner.ParentAgeLimit();
    // The general switch and the one for the age group must both be on. If not, the age alone
    // gives the verdict.
    const bool isAsked = tuner.enableConsentScreen && (isFullAge ? tuner.enableConsentAdults : tuner.enableConsentUnderage);
    if (!isAsked) return PrivacyConsentPopUp::SetPlayerFullAge(isFullAge);
    // Consent that was given and is no longer in question counts like full age, even for a younger
    // player.
    if (!save.IsEnablePrivacyConsent() && save.IsPrivacyConsentGiven()) return PrivacyConsentPopUp::SetPlayerFullAge(true);
    if (!isFullAge) return AskParent();
    // On a further device of the account nobody is asked: a parent's age may be that of a child, who would answer alone.
    const bool isFirstDevice = save.IsUnderagePrivacyConsentFirstTime();
    if (save.IsEnablePrivacyConsent() && isFirstDevice) return PrivacyConsentPopUp::Instance()->ShowPopUp();
    PrivacyConsentPopUp::SetPlayerFullAge(false);
}

void AgeGatePopUp::OnExit() {
    // Sent before Close(), because IsOpen() is part of the condition.
    if (IsOpen() && UnderageSignInPopUp::IsWaiting()) AnalyticsManager::Instance()->SendParentAgeGateCloseEvent();
    Close();
}

void AgeGatePopUp::EnableWorldInput(bool enable) {
    // While the underage sign-in waits, calls to switch world input on or off are both ignored.
    if (!UnderageSignInPopUp::IsWaiting()) PopUpController::EnableWorldInput(enable);
}

// ---- Why it is asked

void PlayerAgeInfo::Turn(bool isShowing, bool immediate) {
    // Set before the fade starts, because Fade() takes its target from it. The old fade is stopped
    // so that two of them never write the same alpha.
    m_IsShowing = isShowing;
    m_Fade.Stop();
    m_Fade = Fade(immediate ? 0 : fadeDuration);
}

Routine PlayerAgeInfo::Fade(float duration) {
    // Starts from the current alpha, so a fade that is turned round midway goes on without a jump.
    const float from = overlay->alpha, to = m_IsShowing ? 1 : 0;
    if (parentButtonExit) parentButtonExit->SetActive(!m_IsShowing);
    overlay->Owner().SetActive(true);
    overlay->interactable = false;
    // Unscaled time keeps the fade going when game time is paused. A duration of 0 skips the loop
    // and goes straight to the end state.
    for (float timer = 0; timer < duration; timer += Time::UnscaledDelta()) {
        overlay->alpha = Lerp(from, to, timer / duration);
        co_await Frame();
    }
    // The loop stops short of the full duration, so the exact end value is set here.
    overlay->alpha = to;
    overlay->interactable = true;
    overlay->Owner().SetActive(m_IsShowing);
}
