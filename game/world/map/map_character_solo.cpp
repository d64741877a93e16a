/*
 * Walks the player's figure by letting a LinearTransform carry it while offsetTransform repeats
 * its hop, and lights the hat one frame after the start.
 */
#include "game/world/map/map_character_solo.h"

#include "engine/drawing/animation/animator.h"
#include "game/ui/behaviours/linear_transform.h"
#include "game/ui/behaviours/looping.h"
#include "game/ui/behaviours/params.h"
#include "game/ui/widgets/player_accessories.h"

COMPONENT(MapCharacterSolo, Component, animator, playerAccessories, offsetTransform, parentPlaySign)

// The hats are made at their own start.
Routine MapCharacterSolo::LightHat() {
    co_await Frame();
    playerAccessories->InitEffects();
    playerAccessories->UpdateHatGlowParticleSize();
    playerAccessories->PlayActiveHatEffect();
}

void MapCharacterSolo::MoveToPoint(const Object& targetPoint, float duration, Vector2 offset) {
    Get<LinearTransform>()->SetOffset(offset);
    Get<LinearTransform>()->MoveToCustomPoint(targetPoint, duration);
    // A new target during a walk must leave just one routine in charge of the hops. The
    // LinearTransform is started before it, as the routine ends once that is inactive.
    m_Walk.Stop();
    m_Walk = ShowMovementToPoint();
}

Routine MapCharacterSolo::ShowMovementToPoint() {
    animator->SetBool(AnimationParam::map_walk, true);
    while (Get<LinearTransform>()->IsActive()) {
        // A finished hop is begun anew while the way lasts; one under way on arrival is not cut
        // short.
        if (!offsetTransform->IsActive()) {
            offsetTransform->ResetToDefault();
            offsetTransform->Activate();
        }
        co_await Frame();
    }
    animator->SetBool(AnimationParam::map_walk, false);
}
