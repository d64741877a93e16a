#include "game/world/scenery/decorations.h"

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/sound/audio_source.h"
#include "game/core/context/game_controller.h"
#include "game/ui/behaviours/params.h"

RECORD(SpriteColorByWorldType, worldType, color)
COMPONENT(AnimatedDecoration, RandomAnimStartTime)
COMPONENT(AnimatedDecorationInteractive, AnimatedDecoration, activeAnimation, cycles, soundVolume, OnColliderTouchUp)
COMPONENT(WrapAround, Component, left, right)
COMPONENT(SetSpriteColorByWorldType, Component, sprites)

constexpr float TransitionSeconds = 0.25f;  // of the cross-fade back to rest

void AnimatedDecorationInteractive::OnColliderTouchUp(Object*) {
    if (!m_IsActive) ShowActive();
}

void AnimatedDecorationInteractive::OnDisable() {
    AnimatedDecoration::OnDisable();
    if (const auto animator = Get<Animator>()) animator->SetBool(AnimationParam::showActive, false);
}

Routine AnimatedDecorationInteractive::ShowActive() {
    const RaisedFlag active(m_IsActive);
    if (const auto sound = Get<AudioSource>()) sound->PlayOneShot(sound->Sample(), soundVolume);
    Get<Animator>()->SetBool(AnimationParam::showActive, true);
    co_await Seconds(Get<Animator>()->ClipLength(activeAnimation) * cycles - TransitionSeconds);
    Get<Animator>()->SetBool(AnimationParam::showActive, false);
}

void WrapAround::OnLateFrame() {
    const Vector3 place = Owner().LocalPosition();
    if (place.x < left) Owner().SetLocalPositionXY({place.x + (right - left), place.y});
    if (place.x > right) Owner().SetLocalPositionXY({place.x - (right - left), place.y});
}

void SetSpriteColorByWorldType::OnCreate() {
    const auto entry = std::ranges::find(sprites, ShownWorldType(), &SpriteColorByWorldType::worldType);
    const auto renderer = Get<SpriteRenderer>();
    if (renderer && entry != sprites.end()) renderer->color = entry->color;
}

EWorldType ShownWorldType() {
    const EWorldType world = GameController::Instance()->currentWorldType;
    return world == EWorldType::MaxCount ? EWorldType::Natural : world;
}
