/*
 * Runs one fade at a time as a small state machine. SetFadeState starts a fade and switches the
 * component on, OnFrame advances the timer and moves the sheets, and FinishFade returns to
 * Invalid, which switches the component off and releases those who wait on IsFinishedFading.
 * m_IsFadedOut is separate from that state: it stays set after a fade-out has ended, until a
 * FadeIn clears it and starts Uncover.
 */
#include "game/core/scenes/scene_fader.h"

#include "engine/drawing/animation/animator.h"
#include "engine/interface/image.h"
#include "engine/objects/fault_guard.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/fader_sheets.h"
#include "game/core/scenes/loading_time_utils.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/music_manager.h"
#include "game/core/util/time_utils.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/blockers.h"

COMPONENT(SceneFader, Component, cover, clickCatcherImage, imageSoftFader, loadingObject, sceneAutoFades, ShowSoftFader,
          HideSoftFader)

namespace {
void ShowCanvas(bool isShown) { CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::SceneFader, isShown); }
}  // namespace

void SceneFader::OnCreate() {
    EnableLoadingIndicator(false);
    imageSoftFader->SetOn(false);
    SetOn(false);
}

void SceneFader::OnFrame() {
    m_FadeTimer = std::min(m_FadeTimer + TimeScaleIndependentUpdate::DeltaTime(), m_FadeDuration);
    // Exact in spite of the floats, because the line above caps the timer at the duration. A
    // duration of 0 is over at once and never divides.
    const bool isOver = m_FadeTimer == m_FadeDuration;
    FaultGuard::Run(this, [&] {  // the switch goes on, however the cover looks
        if (m_IsFadedOut) cover->ShowComing(isOver ? 1 : m_FadeTimer / m_FadeDuration);
    });
    if (isOver) FinishFade();
}

void SceneFader::SetFadeState(ESceneFadeState nextState, bool instant) {
    SetOn(nextState != ESceneFadeState::Invalid);
    m_CurrentFadeState = nextState;
    m_FadeDuration = Tuner::Instance()->sceneFadeDuration;
    // A FadeIn starts with its time used up, so the next OnFrame ends it. The sheets leave in
    // Uncover, which keeps its own time.
    m_FadeTimer = instant || nextState == ESceneFadeState::FadeIn ? m_FadeDuration : 0;
    switch (nextState) {
        case ESceneFadeState::Invalid: break;
        case ESceneFadeState::FadeIn:
            if (std::exchange(m_IsFadedOut, false)) Uncover();  // first: a fault in the rest must not keep the screen covered
            clickCatcherImage->SetOn(false);
            EnableLoadingIndicator(false);
            break;
        case ESceneFadeState::FadeOut:
            MusicManager::Instance()->FadeOutForSceneSwitch(std::exchange(isNoMusicFadeOut, false));
            StartCovering();
            break;
        case ESceneFadeState::FadeOutPuzzle:
            EnableLoadingIndicator(false);
            StartCovering();
            break;
    }
}

void SceneFader::FadeOutUnlessCovered(bool instant) {
    // A fade-out under way counts as covered too, so it isn't started again, nor cut short by
    // `instant`.
    if (!m_IsFadedOut) SetFadeState(ESceneFadeState::FadeOut, instant);
}

Routine SceneFader::Cover() {
    FadeOutUnlessCovered();
    while (!IsFinishedFading()) co_await ServiceStep();
}

void SceneFader::SetSceneFadeIn() { SetSceneFadeIn(SceneLauncher::CurrentSceneType()); }

void SceneFader::SetSceneFadeIn(ESceneType sceneType) {
    if (std::ranges::count(sceneAutoFades, sceneType) > 0) SetFadeState(ESceneFadeState::FadeIn);
}

void SceneFader::EnableLoadingIndicator(bool enable) {
    if (!loadingObject || loadingObject->IsActive() == enable) return;
    loadingObject->SetActive(enable);
    if (const auto animator = loadingObject->Get<Animator>(); animator && enable) animator->Play("unfolding");
}

void SceneFader::StartCovering() {
    m_IsFadedOut = true;
    // An Uncover still running would go on pushing the sheets out and hide the canvas at its end.
    StopRoutines("Uncover");
    ShowCanvas(true);
    clickCatcherImage->SetOn(true);
    cover->ShowComing(0);
}

void SceneFader::FinishFade() {
    const ESceneFadeState ended = m_CurrentFadeState;
    SetFadeState(ESceneFadeState::Invalid);  // first: whoever waits for it goes on, whatever fails in the rest
    if (ended == ESceneFadeState::FadeOut) {
        EnableLoadingIndicator(true);
        // The launcher's Uncover reads this stopwatch when it is about to open the scene.
        if (Tuner::Instance()->outputSceneFadeInDuration) LoadingTimeUtils::StartLoadingTime();
    } else if (ended == ESceneFadeState::FadeIn && BlockerMaskFront::Instance()) {
        BlockerMaskFront::Instance()->Hide();  // whoever raised it has gone with the last scene
    }
}

Routine SceneFader::Uncover() {
    for (float seconds = 0; seconds < cover->leavingDuration; seconds += TimeScaleIndependentUpdate::DeltaTime()) {
        cover->ShowLeaving(seconds / cover->leavingDuration);
        co_await Frame();
    }
    // The loop stops short of the full way, and doesn't run at all for a duration of 0.
    cover->ShowLeaving(1);
    ShowCanvas(false);
}

// If Uncover fails, the canvas goes, unless a new fade-out has set the flag meanwhile.
void SceneFader::OnRoutineFailed(std::string_view) { ShowCanvas(m_IsFadedOut); }

// Leaves m_IsFadedOut alone, so a scene switch still brings its own cover.
void SceneFader::EnableSoftFader(bool enable) {
    clickCatcherImage->SetOn(enable);
    imageSoftFader->SetOn(enable);
    EnableLoadingIndicator(enable);
    ShowCanvas(enable);
}
