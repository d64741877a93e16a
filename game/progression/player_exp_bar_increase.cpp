/*
 * Runs the overlay as one routine: Present scales it up, fills the bar, pauses and ends in Leave.
 * A tap or a reconnection cuts this short through Disappear, which stops the running routine and
 * starts Leave itself. What Show does to the canvas, the world input and the screen's own bar is
 * undone in Leave, so each way out has to pass through it. The state tells whether a close is
 * still due.
 */
#include "game/progression/player_exp_bar_increase.h"

#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/progression/hud_player_exp_bar.h"
#include "game/tutorials/ftue_objects.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/fader_taps.h"
#include "game/world/map/map_return_manager.h"

COMPONENT(PlayerExpBarIncrease, ExpBar, scaleAppear, durationPauseAfterFillUp, OnExit)

namespace {
const FaderTapRow tapBeside(
    {.place = EFaderTap::PlayerExpBarIncrease,
     .isOpen = [] { return PlayerExpBarIncrease::Instance() && !PlayerExpBarIncrease::Instance()->IsFinished(); },
     .close = [] { PlayerExpBarIncrease::Instance()->OnExit(); }});

void EnableCanvas(bool enable) { CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::PlayerExpBarIncrease, enable); }

void CloseAtOnce() {
    if (const auto overlay = PlayerExpBarIncrease::Instance()) overlay->ForceClose();
}

const ReconnectionRow reconnection({.turn = EReconnection::ExperienceBar, .close = CloseAtOnce});
}  // namespace

void PlayerExpBarIncrease::SetInputController(WorldInput* worldInput) { m_WorldInput.SetInput(worldInput); }

void PlayerExpBarIncrease::Show() {
    EnableCanvas(true);
    EnableWorldInput(false);
    if (const auto hud = HudPlayerExpBar::Instance()) hud->Hide();
    // Otherwise the Leave of an earlier showing could go on and switch off the canvas under the
    // new one.
    StopRoutines();
    Present();
}

Routine PlayerExpBarIncrease::Present() {
    m_State = EState::Showing;
    scaleAppear->ScaleUp();
    while (scaleAppear->IsScaling()) co_await Frame();
    // The time grows with the gain: 200 points take 1.5 seconds.
    co_await Fill(static_cast<float>(GetPlayerExpGainValue()) * EXP_TICK_DURATION);
    co_await Seconds(durationPauseAfterFillUp);
    co_await Leave(false);
}

void PlayerExpBarIncrease::OnExit() {
    // A further tap while it scales down is ignored and doesn't start Leave again.
    if (m_State == EState::Invalid || m_State == EState::Disappear) return;
    // Disappear stops the fill wherever it is, so the bar is first put at its end.
    ShowEndOfFill();
    Disappear(false);
}

void PlayerExpBarIncrease::Disappear(bool instant) {
    // Without this, Present would carry on beside the new Leave and reach a second one.
    StopRoutines();
    Leave(instant);
}

Routine PlayerExpBarIncrease::Leave(bool instant) {
    m_State = EState::Disappear;
    if (const auto hud = HudPlayerExpBar::Instance()) {
        // Refreshed before it is shown, so that it doesn't appear with the old experience.
        hud->RefreshContent();
        hud->Show();
    }
    scaleAppear->Deactivate();
    scaleAppear->ScaleDown(instant);
    while (scaleAppear->IsScaling()) co_await Frame();
    // From here on IsFinished is true, which is after the scaling and not at its start.
    m_State = EState::Invalid;
    EnableWorldInput(true);
    EnableCanvas(false);
    const bool isFirstSong = SaveManager::Instance()->TutorialState_FTUE() == EFirstTimeUserExperience::FirstSong;
    if (const auto skip = InfoBubbleTutorialSkipButton::Instance(); skip && isFirstSong) skip->Show();
}

void PlayerExpBarIncrease::ForceClose() {
    // Unlike OnExit, this also cuts in on a slow disappearance that is under way and ends it
    // instantly.
    if (!IsFinished()) Disappear(true);
}

void PlayerExpBarIncrease::EnableWorldInput(bool enable) {
    // During a map return the lock is left as it is, both for locking and for releasing.
    if (MapReturnManager::IsAtWork()) return;
    if (enable) return m_WorldInput.Release();
    m_WorldInput.Lock();
}
