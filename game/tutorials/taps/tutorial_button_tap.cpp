/*
 * Runs a hint in which a hand taps at a target again and again until the player acts, a finger
 * interrupts or the hint is stopped. Setup decides whether it is due, Activating starts a
 * countdown that OnFrame runs down, and Begin then starts OnAnimation, which waits for a clear
 * screen, shows dimmer, bubbles and hand, and loops in Demonstrate. That loop has no end of its
 * own: Stop and Complete cut it off through StopRoutines. m_IsActivating covers the countdown and
 * m_IsActive what follows, waiting included, so an active hint needn't be visible yet.
 */
#include "game/tutorials/taps/tutorial_button_tap.h"

#include "engine/data/numbers.h"
#include "engine/input/input.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/currency_reward.h"
#include "game/library/core_song_library.h"
#include "game/tutorials/hint_hand.h"
#include "game/tutorials/info_bubble.h"
#include "game/tutorials/taps/tutorial_circle_fader.h"
#include "game/ui/popups/pop_up_controller.h"
#include "game/ui/popups/pop_up_faders.h"

COMPONENT(TutorialButtonTap, Component, parentPosition, requiredFtueState, isFtueTutorial, isPopUpTutorial, isAutoStart,
          isShowHand, isForcedTutorial, isForcedWithNoAction, isForcedWithEmptyClick, isEndedByAnyTouch, returnPause, flagName,
          enableSaveFlag, priorityTutorials, infoBubbles, activationPause, Activate, ManualActivate, ManualDeactivate, OnClick)

namespace {
constexpr float ActivationDelay = 0.2f, PopUpPollTime = 0.2f, FaderPollTime = 0.25f;
constexpr int FadeSteps = 25;
constexpr float PauseAfterFadeIn = 0.4f, PauseBetweenTaps = 0.75f;
constexpr float TapVolume = 1.35f;
// Steps in which the hand bends, and the share of the way left that it takes in each: fast down, slowly up.
constexpr int PressSteps = 6, ReleaseSteps = 60;
constexpr float PressShare = 0.5f, ReleaseShare = 0.07f;
constexpr HandPose Pressed{.angle = HandPose::PressAngle, .scale = {0.75f, 0.75f, 0.75f}};
}  // namespace

void TutorialButtonTap::OnFrame() {
    if (m_IsActivating) CountDown();
    const auto dimmer = TutorialCircleFader::Instance();
    if (parentPosition) Owner().SetPositionXY(parentPosition->Position().XY());
    if (dimmer && dimmer->IsShownFor(*this)) dimmer->SetPosition(Owner());
    if (isEndedByAnyTouch && (m_IsActive || m_IsActivating)) MakeWayForFingers();
    // After a tap on the dimmer the hint counts as active until the fade-out is over, so that
    // hints waiting for it don't start under a dimmer that is still fading.
    if (m_IsClosing && !(dimmer && dimmer->IsFading())) m_IsClosing = m_IsActive = false;
}

void TutorialButtonTap::CountDown() {
    m_ActivateTimer -= isPopUpTutorial ? Time::UnscaledDelta() : Time::Delta();
    // The timer runs on below zero while a priority hint is busy, so this one starts as soon as
    // that is done. Two hints must not list each other, or both would wait for ever.
    if (m_ActivateTimer > 0 || IsPriorityTutorials()) return;
    // Cleared before Activate, because Begin may return early and the hint would otherwise try
    // again in each frame.
    m_IsActivating = false;
    Activate();
}

void TutorialButtonTap::MakeWayForFingers() {
    if (!IsStillDue()) return Stop();
    if (Input::Touches().empty()) return;
    const auto dimmer = TutorialCircleFader::Instance();
    // Without a returnPause, a touch during the countdown changes nothing, as there is nothing to
    // clear away yet.
    const bool isSeen = IsSpriteEnabled() || (dimmer && dimmer->IsShownFor(*this));
    if (isSeen || returnPause > 0) Stop();
    // Repeated in each frame with a finger down, which sets the countdown back: with a returnPause
    // of 3 the hint returns three seconds after the last touch, not the first. It replaces the
    // ActivationDelay that Activating has just set.
    if (returnPause > 0 && Activating()) m_ActivateTimer = returnPause;
}

// ---- Starting and ending

void TutorialButtonTap::Setup() {
    m_IsActivating = m_IsActive = false;
    EnableSprite(false);
    if (isFtueTutorial ? IsAtItsStep() : isAutoStart) Activating();
}

bool TutorialButtonTap::Activating() {
    if (enableSaveFlag && !IsSaveFlagAvailable()) return false;
    m_ActivateTimer = ActivationDelay;
    m_IsActivating = true;
    return true;
}

void TutorialButtonTap::Activate() { Begin(false); }

void TutorialButtonTap::ManualActivate() { Begin(true); }

void TutorialButtonTap::Begin(bool isFastShow) {
    // Two shows can't run at once. After OnClick this also keeps the hint from starting again
    // until Stop clears m_IsActive.
    if (m_IsActive || !Owner().IsActiveInTree()) return;
    EnableSprite(false);
    m_IsActivating = false;
    m_IsActive = true;
    OnAnimation(isFastShow);
}

void TutorialButtonTap::ManualDeactivate() {
    if (m_IsActive) Stop();
}

void TutorialButtonTap::Stop() {
    // Routines go first, as one left running would show the hand again at a later step. Unlike
    // Complete this writes nothing to the save, so the hint can stay due.
    StopRoutines();
    m_IsActivating = m_IsActive = m_IsClosing = false;
    EnableSprite(false);
    HideDimmer();
}

void TutorialButtonTap::OnClick() {
    if (!Owner().IsActiveInTree()) return;
    HideDimmer();
    Complete();
}

void TutorialButtonTap::OnEmptyClick() {
    // Further taps while the dimmer is still fading out are dropped.
    if (m_IsClosing || !(isForcedWithNoAction || isForcedWithEmptyClick)) return;
    Complete();
    const auto dimmer = TutorialCircleFader::Instance();
    if (dimmer) dimmer->Hide(false);
    // Without a dimmer there is no fade to wait for, and the hint ends at once.
    m_IsClosing = m_IsActive = static_cast<bool>(dimmer);
}

void TutorialButtonTap::Complete() {
    // Only the first completion writes; later ones find the key false and leave the save alone.
    if (enableSaveFlag && IsSaveFlagAvailable()) {
        SaveManager::Instance()->SaveData(flagName, "false");
        SaveManager::Instance()->FlushData();
    }
    StopRoutines();
    m_IsActivating = false;  // a player who was quicker than the hint doesn't get it afterwards
    EnableSprite(false);
    for (const Ref<InfoBubble>& bubble : infoBubbles) bubble->Hide(true);
}

// ---- The show

Routine TutorialButtonTap::OnAnimation(bool isFastShow) {
    if (!isFastShow) co_await WaitForClearScreen();
    if (isForcedTutorial) ShowDimmer();
    for (const Ref<InfoBubble>& bubble : infoBubbles) bubble->Show();
    if (const auto hand = Get<HintHand>()) {
        // A show that was cut off in mid-press leaves the hand bent, so each show begins from the
        // rest pose.
        hand->Bend({});
        hand->SetPressed(false);
    }
    if (isFastShow) {
        SetHandAlpha(1);
        EnableSprite(true);
    } else {
        co_await OnFadeInSprite();
    }
    co_await Demonstrate(isFastShow);
}

Routine TutorialButtonTap::WaitForClearScreen() {
    const auto fader = SceneFader::Instance();
    while (fader && !SceneFader::Instance()->IsFinishedFading()) co_await NextStep();
    while (IsPopUpOpen()) co_await Pause(PopUpPollTime);
    if (activationPause > 0) co_await Pause(activationPause);
    while (IsPopUpOpen()) co_await Pause(PopUpPollTime);  // one that came in the pause must not end up under the dimmer
}

// A pop-up that opens hides the hand at the next of these checks, and the tap then goes on where
// it was.
Routine TutorialButtonTap::Demonstrate(bool) {
    while (true) {
        co_await NextStep();
        co_await FlickAndHold();
        co_await Pause(HoldTime);
        co_await OnCheckPopUpStates();
        co_await ReleaseFlick();
        co_await OnCheckPopUpStates();
        co_await Pause(PauseBetweenTaps);
        co_await OnCheckPopUpStates();
    }
}

Routine TutorialButtonTap::FlickAndHold() {
    if (IsAudible()) SoundManager::Instance()->PlaySoundTutorialTapDown(TapVolume);
    co_await Flick(Pressed, PressSteps, PressShare);
}

Routine TutorialButtonTap::ReleaseFlick() {
    if (IsAudible()) SoundManager::Instance()->PlaySoundTutorialTapRelease(TapVolume);
    co_await Flick({}, ReleaseSteps, ReleaseShare);
}

// The pose's angle tells a press from a release. Without a hand the steps still pass, so the
// rhythm of the show stays the same.
Routine TutorialButtonTap::Flick(HandPose pose, int steps, float share) {
    const Ref<HintHand> hand = Owner().GetInChildren<HintHand>();
    if (hand) hand->SetPressed(pose.angle != 0);
    for (int step = 0; step < steps; ++step) {
        if (hand) hand->Bend(pose, share);
        co_await NextStep();
        // Within a bend only the pop-ups' fader is looked for; the wider IsPopUpOpen is asked
        // between the phases.
        if (isPopUpTutorial || !IsAnyShowing<PopUpFader>()) continue;
        EnableSprite(false);
        while (IsAnyShowing<PopUpFader>()) co_await Pause(FaderPollTime);
        co_await OnFadeInSprite();
    }
    if (hand) hand->Bend(pose);
}

Routine TutorialButtonTap::OnCheckPopUpStates() {
    if (!IsPopUpOpen()) co_return;
    EnableSprite(false);
    while (IsPopUpOpen()) co_await Pause(PopUpPollTime);
    co_await OnFadeInSprite();
}

Routine TutorialButtonTap::OnFadeInSprite() {
    co_await FadeHand(0, 1);
    co_await Pause(PauseAfterFadeIn);
}

Routine TutorialButtonTap::FadeHand(float from, float to) {
    // Alpha is set before the sprite is shown, or the hand would flash at its former alpha. From 0
    // to 1 in 25 steps, step 5 gives 0.2 and step 25 gives 1.
    SetHandAlpha(from);
    EnableSprite(true);
    for (int step = 1; step <= FadeSteps; ++step) {
        co_await NextStep();
        SetHandAlpha(Lerp(from, to, static_cast<float>(step) / FadeSteps));
    }
}

// ---- Hand and dimmer

void TutorialButtonTap::EnableSprite(bool enable) {
    // A hint without isShowHand is silent too, as IsAudible asks for a visible hand.
    if (const auto hand = Get<HintHand>()) hand->SetShown(enable && isShowHand);
}

bool TutorialButtonTap::IsSpriteEnabled() const { return Get<HintHand>() && Get<HintHand>()->IsShown(); }

void TutorialButtonTap::SetHandAlpha(float alpha) {
    if (const auto hand = Get<HintHand>()) hand->SetAlpha(alpha);
}

bool TutorialButtonTap::IsAudible() const {
    const auto fader = SceneFader::Instance();
    return IsSpriteEnabled() && SoundManager::Instance() && !(fader && fader->IsFadedOut());
}

void TutorialButtonTap::ShowDimmer() {
    const auto dimmer = TutorialCircleFader::Instance();
    if (!dimmer) return;
    dimmer->SetPosition(parentPosition ? *parentPosition : Owner());
    // Show clears the receiver and makes both the circle and its surroundings catch taps, so the
    // three settings below must come after it.
    dimmer->Show(false);
    dimmer->SetEmptyClickReceiver(this);
    dimmer->EnableCenterRaycast(isForcedWithNoAction);
    dimmer->EnableTaps(!isEndedByAnyTouch);
}

void TutorialButtonTap::HideDimmer() {
    const auto dimmer = TutorialCircleFader::Instance();
    // Another hint may have taken the dimmer over with its own Show, and then it isn't this one's
    // to hide.
    if (dimmer && dimmer->IsShownFor(*this)) dimmer->Hide(true);
}

// ---- Questions

// Some pop-ups lie on a paused game.
Wait TutorialButtonTap::NextStep() const { return isPopUpTutorial ? ServiceStep() : Step(); }
Wait TutorialButtonTap::Pause(float seconds) const { return isPopUpTutorial ? RealSeconds(seconds) : Seconds(seconds); }

bool TutorialButtonTap::IsStillDue() const {
    // A hint with neither steps nor a save flag is due at all times.
    return (!isFtueTutorial || IsAtItsStep()) && (!enableSaveFlag || IsSaveFlagAvailable());
}

bool TutorialButtonTap::IsAtItsStep() const {
    // An empty list matches no step, so a hint with isFtueTutorial and no steps doesn't start by
    // itself.
    return std::ranges::count(requiredFtueState, SaveManager::Instance()->TutorialState_FTUE()) > 0;
}

bool TutorialButtonTap::IsSaveFlagAvailable() const {
    // True means that the hint hasn't been completed yet. A value that can't be read as a bool
    // counts as true as well.
    return Numbers::ParseBool(SaveManager::Instance()->FetchData(flagName, "true")).value_or(true);
}

bool TutorialButtonTap::IsPriorityTutorials() const {
    return std::ranges::any_of(
        priorityTutorials, [](const Ref<TutorialButtonTap>& hint) { return hint && (hint->m_IsActivating || hint->m_IsActive); });
}

// Any pop-up but one that holds the hint; in the hub also a song's preview.
bool TutorialButtonTap::IsPopUpOpen() const {
    if (IsAnyActive<CurrencyReward>()) return true;  // it covers pop-ups too
    // Comes after the reward check, so a hint on a pop-up still waits for a CurrencyReward, but
    // for nothing else.
    if (isPopUpTutorial) return false;
    // This counts even for a hint inside the pop-up; only the search below leaves out the one that
    // holds it.
    if (IsAnyShowing<PopUpFader>()) return true;
    const auto isInFront = [this](const PopUpController* popUp) {
        return popUp->IsShowing() && !Owner().IsInside(popUp->Owner());
    };
    if (std::ranges::any_of(Object::FindAll<PopUpController>(), isInFront)) return true;
    return SceneLauncher::IsHub() && std::ranges::any_of(Object::FindAll<CoreSongLibrary>(), &CoreSongLibrary::IsSongPreview);
}
