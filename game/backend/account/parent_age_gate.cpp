/*
 * Holds back an action until an adult has swiped, with an overlay that fades in, waits and fades
 * out. Guard stores the action with its asker, OnFrame moves the fades on and looks for the swipe,
 * and SwitchState is the one place where the state changes. The action runs there, on reaching
 * Closed, and only after a correct answer. World input is off from Show until then, and comes back
 * only if it was on before.
 */
#include "game/backend/account/parent_age_gate.h"

#include "engine/device/device.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/text.h"
#include "game/core/context/tuner.h"
#include "game/core/input/swipe_recognition.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/util/time_utils.h"
#include "game/ui/common_assets_manager.h"

COMPONENT(ParentAgeGate, Component, fadeDuration, overlay, buttonExit, textMessage, messageFingers, messageMouse, OnButtonShow,
          OnButtonExit)

namespace {
constexpr int FingersToPass = 2;

void CloseAtOnce() {
    if (const auto gate = ParentAgeGate::Instance()) gate->ForceClose();
}

// A reconnection closes the gate without a correct answer, so the waiting action is dropped.
const ReconnectionRow reconnection({.turn = EReconnection::ParentAgeGate, .close = CloseAtOnce});
}  // namespace

void ParentAgeGate::OnFrame() {
    if (m_State == EState::FadingIn) {
        FadeTo(1, EState::WaitingForSwipe);
    } else if (m_State == EState::FadingOut) {
        FadeTo(0, EState::Closed);
    } else if (m_State == EState::WaitingForSwipe && SwipeRecognition::Instance()->GetSwipeRight() >= FingersToPass) {
        // Kept through the fade: SwitchState reads it once the overlay has gone.
        m_IsCorrectAnswer = true;
        Hide(false);
    }
}

void ParentAgeGate::Guard(Component& asker, std::function<void()> action) {
    // A player exactly at the limit passes without the gate.
    if (SaveManager::Instance()->PlayerAge() >= Tuner::Instance()->ParentAgeLimit()) return action();
    const auto gate = Instance();
    if (!gate) return;
    // Shown first, because Show clears the stored action; the new one must be set after it.
    gate->OnButtonShow();
    gate->m_Asker = &asker;
    gate->m_Action = std::move(action);
}

void ParentAgeGate::Withdraw(const Component& asker) {
    const auto gate = Instance();
    if (!gate || !gate->m_Action || gate->m_Asker.Get() != &asker) return;
    gate->m_Action = nullptr;  // also where the gate is passed, and only fading out
    gate->ForceClose();
}

void ParentAgeGate::Show(bool immediate) {
    m_Action = nullptr;
    // Also when it is asked again: the pop-up below it may have closed meanwhile, and given the input back.
    m_WasWorldInputOn = (m_WasWorldInputOn && !IsClosed()) || GUIController::Instance()->IsEnabledInputController();
    GUIController::Instance()->EnableInputController(false);
    m_IsCorrectAnswer = false;
    textMessage->SetText(Device::HasTouchScreen() ? messageFingers : messageMouse);
    SwitchState(immediate ? EState::WaitingForSwipe : EState::FadingIn);
}

void ParentAgeGate::Hide(bool immediate) {
    if (IsClosed()) return;
    SwipeRecognition::Instance()->Clear();
    SwitchState(immediate ? EState::Closed : EState::FadingOut);
}

void ParentAgeGate::OnButtonExit() {
    m_IsCorrectAnswer = false;
    Hide(false);
}

void ParentAgeGate::ForceClose() {
    // A gate that is fading out no longer counts as showing, so a passed one ends its fade and
    // still runs its action.
    if (!IsShowing()) return;
    m_IsCorrectAnswer = false;
    Hide(true);
}

void ParentAgeGate::SwitchState(EState state) {
    m_State = state;
    m_FadeTimer = 0;
    // A fade starts from the overlay's present alpha, so leaving before it is fully shown doesn't
    // make it jump.
    m_FadeStart = overlay->alpha;
    buttonExit->SetOn(state == EState::WaitingForSwipe);
    if (state == EState::WaitingForSwipe) overlay->alpha = 1;
    if (state == EState::Closed) overlay->alpha = 0;
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::ParentAgeGate, state != EState::Closed);
    if (state != EState::Closed) return;
    if (m_WasWorldInputOn) GUIController::Instance()->EnableInputController(true);
    // Taken out before it runs, so the action may itself bring up the gate again and store another
    // one.
    const std::function<void()> action = std::exchange(m_Action, nullptr);
    // The asker may have been destroyed or switched off during the fade; then its action must not
    // run.
    if (action && m_IsCorrectAnswer && m_Asker && m_Asker->Owner().IsActiveInTree()) action();
}

void ParentAgeGate::FadeTo(float alpha, EState then) {
    m_FadeTimer += TimeScaleIndependentUpdate::DeltaTime();
    // Tested before the division, so a duration of 0 ends at once. With 0.35 seconds, 0.175 of
    // them bring a fade from 0 to 1 to 0.5.
    if (m_FadeTimer >= fadeDuration) return SwitchState(then);
    overlay->alpha = Lerp(m_FadeStart, alpha, m_FadeTimer / fadeDuration);
}
