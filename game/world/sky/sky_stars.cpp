/*
 * Scatters stars over the upper part of the view and fades them in and out together. Init replaces
 * all stars and sets their fades, and OnCreate calls it once by itself. Showing and hiding only
 * start the fades and switch the frames on; OnFrame moves them along and switches itself off when
 * they are done.
 */
#include "game/world/sky/sky_stars.h"

#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/core/context/tuner.h"
#include "game/ui/behaviours/color_fades.h"

COMPONENT(SkyStars, Component, spriteSkyStars, worldType, areaSizeVertical, starTemplate, starCountMultiplier, fadeDuration,
          isAutoEnable)

namespace {
Color StarColor(EWorldType world) {
    const std::vector<ColorSkyStarData>& colors = Tuner::Instance()->colorSkyStar;
    const auto entry = std::ranges::find(colors, world, &ColorSkyStarData::worldType);
    return entry == colors.end() ? Color::White() : entry->starColor;
}
}  // namespace

void SkyStars::OnFrame() {
    bool isFading = false;
    // Every star must be updated, so the loop has no early end. The last answer serves for all, as
    // the stars start together and share one duration.
    for (const Ref<ColorShowHide>& star : m_StarShowHide) isFading = star->UpdateLogic();
    if (isFading) return;
    SetOn(false);
    // Hidden stars go inactive only now, since they must stay visible while they fade.
    for (const Ref<ColorShowHide>& star : m_StarShowHide) star->Owner().SetActive(m_IsShown);
}

void SkyStars::Init(EWorldType world) {
    worldType = world;
    Clear();
    const Vector2 half = Camera::Main()->HalfExtent();
    for (int left = StarCount(); left > 0; --left) {
        Object& star = Instantiate(*starTemplate, {.parent = &Owner()});
        const float x = Random::Float(-half.x, half.x);
        // With a share of 0.25 and a half height of 4, stars lie between 4 - 2 * 0.25 * 4 = 2 and
        // the upper edge at 4.
        star.SetLocalPosition({x, Random::Float(half.y - 2 * areaSizeVertical * half.y, half.y)});
        star.Get<SpriteRenderer>()->sprite = Random::OneOf(spriteSkyStars);
        ColorShowHide& fader = *star.Get<ColorShowHide>();
        fader.showColor = StarColor(world);
        // OnFrame drives the fade, so that it learns when it ends.
        fader.isManualUpdate = true;
        m_StarShowHide.push_back(&fader);
    }
    SetFadeDuration(fadeDuration);
    if (isAutoEnable) return ShowStars(true);
    HideStars(true);
}

void SkyStars::SetFadeDuration(float duration) {
    for (const Ref<ColorShowHide>& star : m_StarShowHide) star->duration = duration;
}

void SkyStars::ShowStars(bool immediate) {
    m_IsShown = true;
    SetOn(true);
    for (const Ref<ColorShowHide>& star : m_StarShowHide) {
        star->Owner().SetActive(true);
        star->Show(immediate);
    }
}

void SkyStars::HideStars(bool immediate) {
    m_IsShown = false;
    SetOn(true);
    for (const Ref<ColorShowHide>& star : m_StarShowHide) star->Hide(immediate);
}

void SkyStars::Clear() {
    for (const Ref<ColorShowHide>& star : m_StarShowHide) star->Owner().Destroy();
    m_StarShowHide.clear();
}

int SkyStars::StarCount() const {
    const Tuner& tuner = *Tuner::Instance();
    // The count follows the screen's area in pixels: twice the reference area, a share of 0.5, a
    // multiplier of 1 and a base of 100 make 100 stars.
    const float screens = Screen::Size().x * Screen::Size().y / (tuner.screenSizeIphoneX.x * tuner.screenSizeIphoneX.y);
    return static_cast<int>(std::lround(starCountMultiplier * areaSizeVertical * screens * tuner.skyStarCount));
}
