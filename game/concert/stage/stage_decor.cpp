/*
 * Colours the stage by the look of the current world and drives the audience's animations. Init
 * has to come first: it paints the parts, fills the rows and collects the animators that
 * SetPlaying later switches between cheering and swaying.
 */
#include "game/concert/stage/stage_decor.h"

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/concert/stage/cache_audience.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/world/scenery/asset_pipeline.h"

RECORD(StageLook, worldType, podium, wall, curtain, step, floor, rings, lamps)
COMPONENT(StageDecor, Component, looks, podiums, walls, curtains, steps, floors, rings, audienceRows)

namespace {
void Paint(std::span<const Ref<Object>> objects, Color color) {
    for (const Ref<Object>& object : objects) {
        for (SpriteRenderer* sheet : object->GetAllInChildren<SpriteRenderer>()) sheet->color = color;
    }
}
}  // namespace

const StageLook& StageDecor::Look() const {
    const auto look = std::ranges::find(looks, GameController::Instance()->currentWorldType, &StageLook::worldType);
    // A world without a look of its own gets the first one; at() throws if there are no looks.
    return look == looks.end() ? looks.at(0) : *look;
}

void StageDecor::Init() {
    const StageLook& look = Look();
    Paint(podiums, look.podium);
    Paint(walls, look.wall);
    Paint(curtains, look.curtain);
    Paint(steps, look.step);
    Paint(floors, look.floor);
    // Each ring has a colour of its own, so the look needs at least as many ring colours as there
    // are rings, or at() throws.
    for (size_t index = 0; index < rings.size(); ++index) Paint({&rings[index], 1}, look.rings.at(index));

    using enum ECachedAssetPipeline;
    const ECachedAssetPipeline crowd = look.worldType == EWorldType::Rock ? RockAudience : PerformanceAudience;
    for (const Ref<AssetPipelineSpawner>& row : audienceRows) {
        // The kind of crowd is set before Init and the animators are looked up after it, so that
        // members placed by Init are found too.
        row->cacheType = crowd;
        row->Init();
        for (Animator* member : row->Owner().GetAllInChildren<Animator>()) m_Audience.emplace_back(member);
    }
    // The crowd is captured by value because the handler outlives this call.
    SceneLauncher::OnStartLoading().Add(this, [crowd](ESceneType) { CacheAudience::Instance()->DisableObjects(crowd); });
}

// Each begins somewhere between two of its hops.
void StageDecor::SetPlaying(bool isPlaying) {
    constexpr float EndOfHop = 0.4f;
    for (const Ref<Animator>& member : m_Audience) member->Play(isPlaying ? "cheer" : "sway", Random::Float(EndOfHop, 1));
}
