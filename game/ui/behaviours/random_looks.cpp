/*
 * Varies how objects look by drawing scales, sprites, animation speeds and phases, places or
 * children at random. Scales and RandomSpriteOnEnable draw again at each enabling, while the
 * animation, child and texture components draw at creation or start. RandomPhaser keeps itself
 * going: SwitchState starts a timed run, and the end of that run calls SwitchState with the
 * opposite state.
 */
#include "game/ui/behaviours/random_looks.h"

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/sorting_group.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/ui/behaviours/color_fades.h"

COMPONENT(RandomScaleOnEnable, Component, targetObject, min, max)
COMPONENT(RandomUniformScaleOnEnable, Component, targetObject, min, max)
COMPONENT(SpriteSelector, Component, sprites, SetSprite, SetRandomSprite)
COMPONENT(RandomSpriteOnEnable, SpriteSelector)
COMPONENT(RandomAnimSpeed, Component, speedMin, speedMax, UpdateSpeed, SetSpeed)
COMPONENT(RandomAnimStartTime, Component)
COMPONENT(RandomPhaser, TimedBehaviour, hideDurationMin, hideDurationMax, showDurationMin, showDurationMax, rotationMin,
          rotationMax, isHorizontalPhase, isVerticalPhase, leftSidePos, rightSidePos, topSidePos, bottomSidePos, colorSwapper)
COMPONENT(SetChildActiveRandom, Component, childObjects)
COMPONENT(SetChildSprite, Component, texture)
COMPONENT(SetChildSpriteRandom, Component, texture)

namespace {

// Ends at the first renderer that is not a SortingGroup. Groups turn up in the same list and would
// otherwise take the picture.
void SetFirstTexture(const Object& object, const Asset<Sprite>& texture) {
    for (Renderer* renderer : object.GetAllInChildren<Renderer>()) {
        if (As<SortingGroup>(renderer)) continue;
        renderer->material.mainTexture = texture;
        return;
    }
}

}  // namespace

void RandomScaleOnEnable::OnEnable() {
    const Vector3 scale{Random::Float(min.x, max.x), Random::Float(min.y, max.y), Random::Float(min.z, max.z)};
    (targetObject ? *targetObject : Owner()).SetLocalScale(scale);
}

void RandomUniformScaleOnEnable::OnEnable() {
    // One draw serves x and y, which keeps the proportions; z is always 1.
    const float scale = Random::Float(min, max);
    (targetObject ? *targetObject : Owner()).SetLocalScale({scale, scale, 1});
}

void SpriteSelector::SetSprite(int index) {
    const auto renderer = Get<SpriteRenderer>();
    // With five sprites, index 7 selects number 2. The test for an empty list also protects the
    // modulo from a zero divisor. The index should not be negative.
    if (renderer && !sprites.empty()) renderer->sprite = sprites[index % sprites.size()];
}

void RandomAnimSpeed::SetSpeed(float speed) {
    if (const auto animator = Get<Animator>()) animator->speed = speed;
}

void RandomAnimStartTime::OnStart() {
    // Plays the state that the animator is already in, but from a random point of it.
    if (const auto animator = Get<Animator>()) animator->Play(animator->State(), Random::Float());
}

void RandomPhaser::SwitchState(EState nextState) {
    m_CurrentState = nextState;
    Tintable::Of(Owner()).SetShown(nextState == EState::Visible);
    // Angle, place and colours are left alone while hiding; they are drawn when the object next
    // appears.
    if (nextState == EState::Hidden) return Run(Random::Float(hideDurationMin, hideDurationMax));

    Owner().SetLocalAngle(Random::Float(rotationMin, rotationMax));
    Vector3 place = Owner().Position();
    // The sides are read at each appearance, so markers that have moved since the last one count
    // with their new places.
    if (isHorizontalPhase) place.x = Lerp(leftSidePos->Position().x, rightSidePos->Position().x, Random::Float());
    if (isVerticalPhase) place.y = Lerp(bottomSidePos->Position().y, topSidePos->Position().y, Random::Float());
    if (isHorizontalPhase || isVerticalPhase) Owner().SetPosition(place);
    if (colorSwapper) colorSwapper->SwapColors();
    // When this time is up, OnFinished hides the object again.
    Run(Random::Float(showDurationMin, showDurationMax));
}

void SetChildActiveRandom::OnCreate() {
    // Everything goes off at creation, whatever the data says, so that the start has only one to
    // switch on.
    for (const Ref<Object>& child : childObjects) {
        if (child) child->SetActive(false);
    }
}

void SetChildActiveRandom::OnStart() {
    if (childObjects.empty()) return;
    // An empty entry can be drawn too, and then no child is shown.
    if (Object* child = Random::OneOf(childObjects)) child->SetActive(true);
}

void SetChildSprite::OnCreate() { SetFirstTexture(Owner(), texture); }

void SetChildSpriteRandom::OnCreate() {
    // An empty list leaves the picture as it was.
    if (!texture.empty()) SetFirstTexture(Owner(), Random::OneOf(texture));
}
