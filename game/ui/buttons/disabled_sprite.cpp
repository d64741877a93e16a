/*
 * Turns the progress of a timed curve into a share of "enabled" and tints with it. Apply and
 * ShowEnabled both go through the virtual Show, so DisabledButton only replaces what a share looks
 * like, and switches its Button along with it.
 */
#include "game/ui/buttons/disabled_sprite.h"

#include "engine/drawing/sprite_renderer.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"

COMPONENT(DisabledSprite, CurveTimer, colorDisabled, colorEnabled, ShowEnabled, DisableColor, EnableSprites)
COMPONENT(DisabledButton, DisabledSprite, imageDisabled)

void DisabledSprite::OnCreate() {
    for (Graphic* graphic : Owner().GetAllInChildren<Graphic>()) m_Parts.emplace_back(graphic);
    for (SpriteRenderer* sprite : Owner().GetAllInChildren<SpriteRenderer>()) m_Parts.emplace_back(sprite);
}

void DisabledSprite::Apply() {
    CurveTimer::Apply();
    // On the way out the share runs backwards: a curve value of 0.25 shows 0.75.
    Show(m_IsFadeIn ? m_CurveValue : 1 - m_CurveValue);
}

void DisabledSprite::ShowEnabled(bool enable) {
    // Ends a running fade first, or its next Apply would paint over this colour.
    Deactivate();
    Show(enable ? 1 : 0);
}

void DisabledSprite::UpdateColor(Color color) {
    for (const Tintable& part : m_Parts) part.SetColor(color);
}

void DisabledSprite::EnableSprites(bool enable) {
    for (const Tintable& part : m_Parts) part.SetShown(enable);
}

// ---- DisabledButton

void DisabledButton::SetFadeIn() {
    DisabledSprite::SetFadeIn();
    Get<Button>()->SetOn(true);
}

void DisabledButton::SetFadeOut() {
    DisabledSprite::SetFadeOut();
    // The button goes off as the fade begins, not when it ends.
    Get<Button>()->SetOn(false);
}

void DisabledButton::ShowEnabled(bool enable) {
    DisabledSprite::ShowEnabled(enable);
    Get<Button>()->SetOn(enable);
}

void DisabledButton::Show(float enabledShare) { imageDisabled->color = Lerp(colorEnabled, colorDisabled, enabledShare); }
