/*
 * Lets the small things of a landscape answer taps, wrap around at the sides, take on the look of
 * a world and give way to other things. A tap runs ShowActive as a routine, whose raised flag
 * turns away further taps until it ends. The looks are set once, on creation: each setter searches
 * its own list for the world that ShownWorldType names, so that world must be chosen before the
 * objects are created.
 */
#include "game/world/scenery/decorations.h"

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/sound/audio_source.h"
#include "game/core/context/game_controller.h"
#include "game/core/sound/sound_manager.h"
#include "game/ui/behaviours/params.h"

RECORD(SpriteByWorldType, worldType, sprite)
RECORD(SpriteColorByWorldType, worldType, color)
RECORD(MaterialByWorldType, worldType, material)
RECORD(TransformPosByWorldType, worldType, position)
COMPONENT(AnimatedDecoration, RandomAnimStartTime)
COMPONENT(AnimatedDecorationInteractive, AnimatedDecoration, activeAnimation, cycles, soundVolume, isHiddenByTap,
          OnColliderTouchUp)
COMPONENT(WrapAround, Component, left, right)
COMPONENT(SetLookByWorldType, Component, sprites, colors, materials, positions)
COMPONENT(MapDecorationFilter, Component)

namespace {
constexpr float TransitionSeconds = 0.25f;  // of the cross-fade back to rest

template <class Entry>
const Entry* OfShownWorld(const std::vector<Entry>& entries) {
    const auto entry = std::ranges::find(entries, ShownWorldType(), &Entry::worldType);
    return entry == entries.end() ? nullptr : &*entry;
}
}  // namespace

void AnimatedDecorationInteractive::OnColliderTouchUp() {
    if (!m_IsActive) ShowActive();
}

// An answer may be under way when the object goes off, so the parameter is lowered here too and
// can't stay raised.
void AnimatedDecorationInteractive::OnDisable() {
    AnimatedDecoration::OnDisable();
    if (const auto animator = Get<Animator>()) animator->SetBool(AnimationParam::showActive, false);
}

Routine AnimatedDecorationInteractive::ShowActive() {
    const RaisedFlag active(m_IsActive);
    if (isHiddenByTap) {
        SoundManager::Instance()->PlayInPlaceOf(*Get<AudioSource>(), soundVolume);
    } else if (const auto sound = Get<AudioSource>()) {
        sound->PlayOneShot(sound->Sample(), soundVolume);
    }
    Get<Animator>()->SetBool(AnimationParam::showActive, true);
    // The parameter falls a little before the last cycle is over, to leave time for the
    // cross-fade: a clip of 1 second with 2 cycles waits 2 - 0.25 = 1.75 seconds.
    co_await Seconds(Get<Animator>()->ClipLength(activeAnimation) * cycles - TransitionSeconds);
    Get<Animator>()->SetBool(AnimationParam::showActive, false);
}

void WrapAround::OnLateFrame() {
    const Vector3 place = Owner().LocalPosition();
    // Moving by the whole width, not to the other edge, keeps the overshoot and so the gaps
    // between neighbours: with -16 and 16, -16.5 becomes 15.5.
    if (place.x < left) Owner().SetLocalPositionXY({place.x + (right - left), place.y});
    if (place.x > right) Owner().SetLocalPositionXY({place.x - (right - left), place.y});
}

void SetLookByWorldType::OnCreate() {
    SetSpriteByWorldType();
    SetSpriteColorByWorldType();
    SetMaterialByWorldType();
    SetTransformPosByWorldType();
}

void SetLookByWorldType::SetSpriteByWorldType() {
    if (const auto* entry = OfShownWorld(sprites); entry && Get<SpriteRenderer>()) Get<SpriteRenderer>()->sprite = entry->sprite;
}

void SetLookByWorldType::SetSpriteColorByWorldType() {
    if (const auto* entry = OfShownWorld(colors); entry && Get<SpriteRenderer>()) Get<SpriteRenderer>()->color = entry->color;
}

void SetLookByWorldType::SetMaterialByWorldType() {
    if (const auto* entry = OfShownWorld(materials); entry && Get<Renderer>()) Get<Renderer>()->material = entry->material;
}

void SetLookByWorldType::SetTransformPosByWorldType() {
    if (const auto* entry = OfShownWorld(positions)) Owner().SetLocalPosition(entry->position);
}

void MapDecorationFilter::HideDecorationX(float targetPosX, float offset, float belowY) {
    for (MapDecorationFilter* decoration : Object::FindAll<MapDecorationFilter>()) {
        const Vector3 feet = decoration->Owner().Position();
        // The distance counts sideways only and includes its limit, while the height must be truly
        // lower.
        if (std::abs(feet.x - targetPosX) <= offset && feet.y < belowY) decoration->Owner().SetActive(false);
    }
}

EWorldType ShownWorldType() {
    const EWorldType world = GameController::Instance()->currentWorldType;
    // PuzzleScenery uses the answer as an index, so MaxCount must not get out.
    return world == EWorldType::MaxCount ? EWorldType::Natural : world;
}
