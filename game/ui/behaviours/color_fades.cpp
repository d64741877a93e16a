/*
 * Changes colours and alpha over time, either in routines that resume each frame or step, or
 * through the timer of TimedBehaviour. FadeInOut runs an object's life from fade-in to removal,
 * ColorShowHide fades between two colours, and ColorSwapper deals colours at random intervals. The
 * two highlighting classes keep the main colour apart from the one on screen, so that a flash can
 * be cut short and the main colour put back. Before a new flash starts, running routines are
 * stopped, or two would write the same colour in turn.
 */
#include "game/ui/behaviours/color_fades.h"

#include "engine/drawing/sprite_renderer.h"

RECORD(ColorSwapData, renderer, colors)
COMPONENT(FadeInOut, Component, lifetime, lifeTimeMin, lifeTimeMax, fadeInTime, fadeOutTime, destroyAfterFadeOut, (void())FadeIn,
          FadeOut)
COMPONENT(ColorShowHide, TimedBehaviour, showColor, duration, isAutoShow, isEnableAlphaHide, Show, Hide)
COMPONENT(ColorLerpOnEnable, Component, startColor, endColor, lerpFactor)
COMPONENT(SpriteColorFadeOnEnable, Component, start, end, lerpFactor)
COMPONENT(ColorSwapper, TimedBehaviour, colorSwapData, swapTimeMin, swapTimeMax, SwapColors, NextCycle)
COMPONENT(SmoothColor, Component, highlight, SetMainColor, Highlight)
COMPONENT(SmoothSpriteColor, Component, highlight, SetMainColor, Highlight, ResetHighlight)

namespace {

constexpr int LerpFrames = 1000;
constexpr float CloseEnough = 0.1f;  // all four channels together
// A difference of 1 falls to 0.9, then 0.81, and is below CloseEnough after 22 frames, so the
// flash lasts longer at a lower frame rate.
constexpr float FlashShare = 0.1f;   // of the difference that is left, each frame

// Channel by channel: by their sums, red would be as good as green.
bool NotCloseEnough(Color a, Color b) {
    const Color apart = a - b;
    return std::abs(apart.r) + std::abs(apart.g) + std::abs(apart.b) + std::abs(apart.a) > CloseEnough;
}

}  // namespace

// ---- FadeInOut

void FadeInOut::OnEnable() {
    StopRoutines();
    FadeIn();
    // The random range counts only if both ends are above 0. The countdown starts alongside the
    // fade-in, so the lifetime includes it.
    FadeOutAfterSeconds(lifeTimeMin > 0 && lifeTimeMax > 0 ? Random::Float(lifeTimeMin, lifeTimeMax) : lifetime);
}

Routine FadeInOut::Fade(float from, float to, float seconds) {
    const Tintable sprite(Owner().GetInChildren<SpriteRenderer>());
    Timer timer;
    for (timer.Start(seconds); timer.Share() < 1; timer.Advance(Time::Delta())) {
        sprite.SetAlpha(Lerp(from, to, timer.Share()));
        co_await Frame();
    }
    // The loop ends before it draws a share of 1, so the exact end value is set here.
    sprite.SetAlpha(to);
}

Routine FadeInOut::FadeOutAndGo() {
    co_await Fade(1, 0, fadeOutTime);
    // Returns at once, so that nothing more is done to the destroyed object.
    if (destroyAfterFadeOut) co_return Owner().Destroy();
    Owner().SetActive(false);
}

Routine FadeInOut::FadeOutAfterSeconds(float seconds) {
    co_await Seconds(seconds);
    FadeOut();
}

// ---- ColorShowHide

void ColorShowHide::Init() {
    // Show, Hide and EnableSprite all come through here, whichever is first. A second pass would
    // take a colour in mid-fade for the hide colour.
    if (std::exchange(m_IsInitialized, true)) return;
    m_Target = Tintable::Of(Owner());
    // The colour found on the object is the one that Hide goes back to, with its alpha set to 0 if
    // isEnableAlphaHide asks for it.
    m_HideColor = m_Target.GetColor();
    if (isEnableAlphaHide) m_HideColor.a = 0;
    m_CurrentColor = isAutoShow ? showColor : m_HideColor;
    UpdateColor();
}

void ColorShowHide::Show(bool immediate) {
    Init();
    FadeTo(showColor, immediate);
    EnableSprite(true);
}

void ColorShowHide::Hide(bool immediate) {
    Init();
    FadeTo(m_HideColor, immediate);
}

bool ColorShowHide::UpdateLogic() { return Advance() && IsActive(); }

void ColorShowHide::EnableSprite(bool enable) {
    Init();
    if (isEnableAlphaHide) m_Target.SetShown(enable);
}

void ColorShowHide::FadeTo(Color color, bool immediate) {
    // Starts from the colour on screen, so a Show in the middle of a Hide turns round without a
    // jump; it still takes the full duration.
    m_StartColor = m_CurrentColor;
    m_EndColor = color;
    Run(duration);
    // An immediate change is the same fade, advanced by its whole length in one go.
    if (immediate) Advance(duration);
}

void ColorShowHide::Apply() {
    m_CurrentColor = IsActive() ? Lerp(m_StartColor, m_EndColor, m_Timer.Share()) : m_EndColor;
    UpdateColor();
}

void ColorShowHide::OnFinished() {
    // The sprite is switched off only after a fade to a fully transparent hide colour. A hide
    // colour that can be seen leaves it on.
    if (m_EndColor == m_HideColor && m_HideColor.a == 0) EnableSprite(false);
}

// ---- Easing from the enabling on

Routine ColorLerpOnEnable::LerpColor() {
    const Tintable target = Tintable::Of(Owner());
    target.SetColor(startColor);
    // Each frame closes only a share of what is left, so the end colour may never be met exactly;
    // the frame count bounds the loop.
    for (int frame = 0; frame < LerpFrames; ++frame) {
        co_await Frame();
        target.SetColor(Lerp(target.GetColor(), endColor, lerpFactor));
    }
}

Routine SpriteColorFadeOnEnable::ColorFade() {
    const Tintable target = Tintable::Of(Owner());
    // The target is tested anew each frame, as it may go away while the routine waits.
    while (target && NotCloseEnough(target.GetColor(), end)) {
        target.SetColor(Lerp(target.GetColor(), end, lerpFactor));
        co_await Frame();
    }
    target.SetColor(end);
}

// ---- ColorSwapper

void ColorSwapper::NextCycle() {
    SwapColors();
    Run(Random::Float(swapTimeMin, swapTimeMax));
}

void ColorSwapper::SwapColors() {
    if (colorSwapData.empty()) return;
    m_CurrentColorIndex = GetRandomColorIndex();
    // One index serves all entries, so they change together. It is drawn from the length of the
    // first list; a shorter list elsewhere makes at() throw.
    for (const ColorSwapData& entry : colorSwapData) Tintable(entry.renderer).SetColor(entry.colors.at(m_CurrentColorIndex));
}

int ColorSwapper::GetRandomColorIndex() {
    const int count = std::ssize(colorSwapData.front().colors);
    // With a single colour, leaving out the current one would give an empty list to draw from.
    if (count <= 1) return 0;
    if (m_RandomIndexes.empty()) {
        for (int index = 0; index < count; ++index) {
            // Leaving out the colour on show prevents a repeat where one round meets the next:
            // with three colours and 2 showing, the new round is 0 and 1.
            if (index != m_CurrentColorIndex) m_RandomIndexes.push_back(index);
        }
    }
    const auto drawn = m_RandomIndexes.begin() + Random::Int(0, std::ssize(m_RandomIndexes));
    const int index = *drawn;
    if (m_CurrentColorIndex >= 0) m_RandomIndexes.erase(drawn);  // the colour that it begins with is dealt once more
    return index;
}

// ---- SmoothColor

void SmoothColor::OnCreate() {
    if (const auto renderer = Get<Renderer>()) m_TargetColor = renderer->material.color;
}

void SmoothColor::OnDisable() {
    if (m_IsFlashing) SetMainColor(m_TargetColor);
}

void SmoothColor::SetMainColor(Color color) {
    // A flash still running would otherwise paint over the new colour in the next frame.
    StopRoutines();
    m_IsFlashing = false;
    m_TargetColor = color;
    if (const auto renderer = Get<Renderer>()) renderer->material.color = color;
}

void SmoothColor::Highlight() {
    StopRoutines();
    if (Owner().IsActiveInTree()) ResetColour();
}

Routine SmoothColor::ResetColour() {
    const Ref<Renderer> renderer = Get<Renderer>();
    m_IsFlashing = true;
    for (Color color = highlight; renderer && NotCloseEnough(color, m_TargetColor);
         color = Lerp(color, m_TargetColor, FlashShare)) {
        renderer->material.color = color;
        co_await Frame();
    }
    // Kept last, because SetMainColor stops the routines of this component, and this is one of
    // them.
    SetMainColor(m_TargetColor);
}

// ---- SmoothSpriteColor

// A block that goes back to its pool in a flash must not come out pale.
void SmoothSpriteColor::OnDisable() {
    if (m_IsFlashing) ResetHighlight();
}

void SmoothSpriteColor::SetMainColor(Color color) {
    // Unlike SmoothColor, this doesn't end a flash: ResetColor reads the target at each step and
    // heads for the new colour.
    m_TargetColor = color;
    SetImageColor(color);
}

void SmoothSpriteColor::Highlight() {
    StopRoutines();
    if (Owner().IsActiveInTree()) ResetColor();
}

void SmoothSpriteColor::ResetHighlight() {
    StopRoutines();
    m_IsFlashing = false;
    // Until SetMainColor has been called there is no colour to go back to, and the image is left
    // as it is.
    if (m_TargetColor) SetImageColor(*m_TargetColor);
}

Routine SmoothSpriteColor::ResetColor() {
    m_IsFlashing = true;
    Timer timer;
    // Advances by fixed steps, so the length of the flash doesn't depend on the frame rate.
    for (timer.Start(NOTE_COLOR_HIGHLIGHT_TIME); timer.IsRunning(); timer.Advance(Time::StepSeconds)) {
        // Without a main colour it blends the highlight with itself, instead of reading an empty
        // optional.
        SetImageColor(Lerp(highlight, m_TargetColor.value_or(highlight), timer.Share()));
        co_await Step();
    }
    ResetHighlight();
}
