/*
 * Two independent displays that show a share by scaling an object. ProgressBarSprite follows a
 * timer from OnFrame and scales its mask in x, switching itself off when the fill stops.
 * ProgressMeterController eases the y scale of its bar towards a new share in a routine, and a
 * later call replaces that routine.
 */
#include "game/ui/widgets/scaled_bars.h"

#include "engine/drawing/sprite_mask.h"
#include "engine/drawing/sprite_renderer.h"

COMPONENT(ProgressBarSprite, Component, spriteMask, maskTransform, maskScaleX, sprites, isAutoHide, ShowFillUp, Stop, ShowSprites)
COMPONENT(ProgressMeterController, Component, minProgress, maxProgress, progress, progressBar, (void(int))SetProgress)

namespace {
constexpr int MeterSteps = 24;
constexpr float MeterShareOfRest = 0.125f;  // in each step
}  // namespace

void ProgressBarSprite::OnStart() {
    // A fill started before OnStart keeps its sprites.
    if (isAutoHide && !m_IsActive) ShowSprites(false);
}

// It ends a frame after its timer, so that the full bar is seen.
void ProgressBarSprite::OnFrame() {
    if (!m_Timer.IsRunning()) return Stop();
    m_Timer.Advance(Time::Delta());
    Show(m_Timer.Share());
}

void ProgressBarSprite::ShowFillUp(float duration) {
    m_Timer.Start(duration);
    m_IsActive = true;
    Show(0);
    if (isAutoHide) ShowSprites(true);
    SetOn(true);
}

void ProgressBarSprite::Stop() {
    // The exchange hides the sprites just once for each fill, so a further Stop leaves alone what
    // ShowSprites has set since.
    if (std::exchange(m_IsActive, false) && isAutoHide) ShowSprites(false);
    m_Timer.Stop();
    SetOn(false);
}

void ProgressBarSprite::ShowSprites(bool enable) {
    for (const Ref<SpriteRenderer>& sprite : sprites) sprite->SetOn(enable);
    spriteMask->SetOn(enable);
}

void ProgressBarSprite::Show(float share) {
    Object& mask = maskTransform ? *maskTransform : spriteMask->Owner();
    Vector3 scale = mask.LocalScale();
    scale.x = maskScaleX * share;
    mask.SetLocalScale(scale);
}

// ---- ProgressMeterController

void ProgressMeterController::SetProgress(int current, int min, int max, bool withAnimation) {
    progress = current;
    minProgress = min;
    maxProgress = max;
    // The span counts as at least 1, so equal limits don't divide by zero.
    const float share = Clamp01(static_cast<float>(current) / static_cast<float>(std::max(max - min, 1)));
    // An older approach must end first, or two routines would write the scale in turn.
    StopRoutines();
    if (!withAnimation || !Owner().IsActiveInTree()) return Show(share);
    Approach(share);
}

Routine ProgressMeterController::Approach(float share) {
    // Each step covers an eighth of what is left: from 0 to 0.8 the bar shows 0.1, then 0.1875.
    // After 24 steps about 4% of the way remains, which the last Show closes.
    for (int step = 0; step < MeterSteps; ++step) {
        Show(Lerp(m_Share, share, MeterShareOfRest));
        co_await Step();
    }
    Show(share);
}

void ProgressMeterController::Show(float share) {
    m_Share = share;
    progressBar->SetLocalScale({1, share, 1});
}
