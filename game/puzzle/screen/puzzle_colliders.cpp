/*
 * Holds the anchors and solid parts of a puzzle's ground, puts those parts on the collider layer
 * at the start, and tests whether a point lies within them. Edge and box colliders are kept in two
 * lists, so each of these tasks goes through both.
 */
#include "game/puzzle/screen/puzzle_colliders.h"

#include "engine/physics/physics.h"
#include "game/core/camera/scrolling_layer.h"
#include "game/core/context/layer_utils.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/world/scenery/asset_pipeline.h"

COMPONENT(PuzzleColliders, Component, cameraBottomPos, puzzleStartGround, puzzleEndGround, puzzleStartGroundFarSide,
          puzzleEndGroundFarSide, leftBorderCollider, groundColliders, groundBoxColliders, assetPipelines, scrollingLayers,
          groundExtraVisuals)

void PuzzleColliders::OnStart() {
    for (const Ref<EdgeCollider>& ground : groundColliders) ground->Owner().SetLayer(LayerUtils::Ids().collider);
    for (const Ref<BoxCollider>& ground : groundBoxColliders) ground->Owner().SetLayer(LayerUtils::Ids().collider);
    // Everything below concerns the simple background only; the layers above are needed with
    // either one.
    if (!TunerPuzzles::Instance()->isSimplePuzzleBackground) return;
    for (const Ref<Object>& visual : groundExtraVisuals) visual->SetActive(false);
}

bool PuzzleColliders::IsInsideGround(Vector2 point) {
    const auto puzzle = Instance();
    if (!puzzle) return false;
    // A disabled collider holds no point. The parameter is generic because the same test serves
    // both lists.
    const auto holdsPoint = [&](const auto& ground) { return ground->IsEnabled() && Physics::IsInsideGround(point, *ground); };
    return std::ranges::any_of(puzzle->groundColliders, holdsPoint) ||
           std::ranges::any_of(puzzle->groundBoxColliders, holdsPoint);
}

// Changes only the pairs of this piece and the ground, so other pieces are not affected. A call
// with false undoes one with true.
void PuzzleColliders::LetThrough(Collider& piece, bool isLetThrough) const {
    for (const Ref<EdgeCollider>& ground : groundColliders) Physics::SetIgnored(piece, *ground, isLetThrough);
    for (const Ref<BoxCollider>& ground : groundBoxColliders) Physics::SetIgnored(piece, *ground, isLetThrough);
}
