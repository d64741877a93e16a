/*
 * Each of these objects compares itself with the guide's saved step, which GuideStep reads afresh
 * on every call. The locked button and the skip offer can also move the guide on: the button
 * through FTUE_Tutorial_Manager, the offer by saving a later step itself. The info bubble goes by
 * a saved flag of its own instead.
 */
#include "game/tutorials/ftue_objects.h"

#include "engine/input/input.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/tutorials/ftue_tutorial_manager.h"

COMPONENT(LockedButton_FTUE, LockedButton, requirement)
COMPONENT(HiddenObject_FTUE, Component, ftueStates)
COMPONENT(SkipMap_FTUE, Component, parentBlockerMask, parentDialogue, buttonSkip, OnToggleDialogue, OnSkipMap)
COMPONENT(InfoBubbleTutorialSkipButton, Component, Show, OnClick)

namespace {
EFirstTimeUserExperience GuideStep() { return SaveManager::Instance()->TutorialState_FTUE(); }
}  // namespace

void LockedButton_FTUE::CheckUnlock() {
    if (requirement == GuideStep()) return LockedButton::CheckUnlock();
    // Relies on the order of the enum. A step already passed opens the button instantly; one still
    // to come changes nothing.
    if (requirement < GuideStep()) SetUnlocked(true);
}

void LockedButton_FTUE::SetUnlocked(bool instant) {
    LockedButton::SetUnlocked(instant);
    // An instant unlock only restores an earlier state, so it must not move the guide on.
    if (!instant && requirement == EFirstTimeUserExperience::UnlockLibrary) FTUE_Tutorial_Manager::Instance()->LibraryUnlocked();
}

void HiddenObject_FTUE::OnStart() {
    if (std::ranges::count(ftueStates, GuideStep()) > 0) Owner().SetActive(false);
}

// ---- Skipping the first song

void SkipMap_FTUE::OnStart() {
    ShowDialogue(false);
    Owner().SetActive(Tuner::Instance()->enableTutorialMapSkip && GuideStep() == EFirstTimeUserExperience::FirstSong);
}

void SkipMap_FTUE::OnToggleDialogue() {
    // One handler opens and closes. The state is read before ShowDialogue changes it, and the
    // input controller is off while the dialogue is open.
    const bool opens = !parentDialogue->IsActive();
    AnalyticsManager::Instance()->SendButtonEvent(opens ? EButtonType::TutorialSkipOpen : EButtonType::TutorialSkipNo);
    ShowDialogue(opens);
    GUIController::Instance()->EnableInputController(!opens);
}

void SkipMap_FTUE::OnSkipMap() {
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::TutorialSkipYes);
    AnalyticsManager::Instance()->DeactivateSongGameplayTime();
    SaveManager::Instance()->SaveTutorial_FTUE(EFirstTimeUserExperience::UnlockLibrary);
    SaveManager::Instance()->SetTutorialFirstTime(false);  // or the next start would lead back into the song
    GUIController::Instance()->Hub();
}

void SkipMap_FTUE::ShowDialogue(bool isShown) {
    parentDialogue->SetActive(isShown);
    parentBlockerMask->SetActive(isShown);
    buttonSkip->SetActive(!isShown);
}

void InfoBubbleTutorialSkipButton::OnFrame() {
    // Relies on the order of ETouchPhase: phases after Stationary don't count as a finger on the
    // screen.
    const auto isDown = [](const Touch& touch) { return touch.phase <= ETouchPhase::Stationary; };
    if (std::ranges::any_of(Input::Touches(), isDown)) OnClick();
}

void InfoBubbleTutorialSkipButton::Show() {
    if (!Tuner::Instance()->enableTutorialMapSkip || !SaveManager::Instance()->IsInfoBubbleTutorialSkipButton()) return;
    m_IsShowing = true;
    Owner().SetActive(true);
}

void InfoBubbleTutorialSkipButton::OnClick() {
    // Lowers the flag while testing it, so a second call does nothing and the saved flag is
    // cleared only by a bubble that was really shown.
    if (!std::exchange(m_IsShowing, false)) return;
    SaveManager::Instance()->SetInfoBubbleTutorialSkipButton(false);
    Owner().SetActive(false);
}
