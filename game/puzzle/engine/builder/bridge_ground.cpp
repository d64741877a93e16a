/*
 * Lays the water under the lowest step and pieces together a post below each step that needs one.
 * Carry places the water first, because StandOnPost measures the foot of a post from it. The posts
 * become children of this object and stay there, so a second call adds another set.
 */
#include "game/puzzle/engine/builder/bridge_ground.h"

#include <algorithm>

#include "engine/drawing/sprite_renderer.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"

COMPONENT(BridgeGround, Component, water, post, waterBelowSteps, waterBelowPillars, postBelowStep, postLength, postDepthInWater)

namespace {
// A pillar carries itself, and a rest between pillars isn't seen.
bool NeedsPost(const Object& step) {
    const auto block = step.Get<NoteObject>();
    return !block || !(block->PillarController() || block->IsHiddenNote());
}

float LengthOf(const Object& step) {
    if (const auto block = step.Get<NoteObject>()) return block->NoteLengthMultiplier();
    return step.Get<SnapController>()->LengthMultiplier();
}
}  // namespace

void BridgeGround::Carry(std::span<const Ref<Object>> steps, bool hasPillars) {
    const auto height = [](const Object* step) { return step->Position().y; };
    // There must be at least one step, or min has nothing to return. With the lowest at y 2 and no
    // pillars, the water lies at 2 - 0.7 = 1.3.
    const float level = height(std::ranges::min(steps, {}, height)) - (hasPillars ? waterBelowPillars : waterBelowSteps);
    water->SetPositionXY({water->Position().x, level});
    for (const Ref<Object>& step : steps) {
        if (NeedsPost(*step)) StandOnPost(*step, LengthOf(*step) >= 1);
    }
}

// A high post is pieced together, each piece behind the one above.
void BridgeGround::StandOnPost(const Object& step, bool hasSprig) {
    const float foot = water->Position().y - postDepthInWater;
    Vector2 top = step.Position().XY() - Vector2{0, postBelowStep};
    // With the default sizes, a step at y 4 and water at 0, the foot is at -1.2 and the pieces
    // hang from 3.65 and 0.35; the next top, -2.95, ends the loop.
    for (int piece = 0; top.y > foot; ++piece, top.y -= postLength) {
        Object& copy = Instantiate(*post, {.parent = &Owner(), .position = top});
        copy.Get<SpriteRenderer>()->order -= piece;
        copy.Child("Sprig")->SetActive(hasSprig && piece == 0);
        copy.SetActive(true);
    }
}
