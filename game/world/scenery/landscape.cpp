#include "game/world/scenery/landscape.h"

#include "engine/drawing/camera.h"
#include "game/core/assets/cache_clouds.h"
#include "game/core/assets/cache_level_ground.h"
#include "game/core/camera/scrolling_layer.h"
#include "game/core/context/game_controller.h"
#include "game/world/scenery/asset_pipeline.h"
#include "game/world/scenery/decorations.h"

COMPONENT(Landscape, Component, onScreen)
COMPONENT(MapScenery, Landscape)
COMPONENT(PuzzleScenery, Component, backdrops, bird)

namespace {
constexpr int PostCount = 5;
constexpr float PostOverBank = 0.3f;

Object* CreateGround(ELevelType kind, EWorldType world) {
    const CacheLevelGround& grounds = *CacheLevelGround::Instance();
    switch (kind) {
        case ELevelType::RiverBasic:
        case ELevelType::RiverMelody: return grounds.GetRiver(world);
        case ELevelType::Interval: return grounds.GetInterval(world);
        case ELevelType::Chord: return grounds.GetChordPress(world);
        default: return grounds.GetBridge(world);
    }
}

// Where the slots of a scale would stand: evenly from the one bank up to the other.
void RaisePosts(Object& ground) {
    const Object* post = ground.Child("Post");
    if (!post || post->IsActive()) return;
    const Vector3 start = ground.Child("Start Ground")->Position(), end = ground.Child("End Ground")->Position();
    for (int number = 1; number <= PostCount; ++number) {
        Instantiate(*post, {&ground, Lerp(start, end, number / (PostCount + 1.f)) + Vector3(0, PostOverBank)}).SetActive(true);
    }
}
}  // namespace

void Landscape::OnStart() {
    m_Camera = Camera::Main();
    if (!m_Camera) return;
    for (ScrollingLayer* layer : Owner().GetAllInChildren<ScrollingLayer>()) m_Layers.push_back(layer);
    for (const Ref<Object>& object : onScreen) object->Follow(&m_Camera->Owner());
}

void Landscape::OnLateFrame() {
    if (!m_Camera) return SetOn(false);
    for (const Ref<ScrollingLayer>& layer : m_Layers) {
        if (layer) layer->SetTotalOffset(m_Camera->Owner().Position().x);
    }
}

void MapScenery::OnStart() {
    Landscape::OnStart();
    for (AssetPipelineSpawner* strip : Owner().GetAllInChildren<AssetPipelineSpawner>()) strip->Init();
    CacheClouds::Instance()->CreateMapBackgroundClouds();
}

void PuzzleScenery::OnStart() {
    const EWorldType world = ShownWorldType();
    Instantiate(backdrops.at(static_cast<size_t>(world)), {&Owner()});
    Object* ground = CreateGround(GameController::Instance()->currentLevelType, world);
    if (!ground) return;
    ground->SetParent(&Owner());
    RaisePosts(*ground);
    bird->SetPosition(ground->DeepChild("StartPosition")->Position());
}
