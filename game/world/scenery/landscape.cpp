/*
 * Moves a landscape with the main camera and makes a map's scenery long enough for its song. The
 * layers are gathered once at the start, and each late frame gives them the camera's x as their
 * total offset, so nothing adds up over time. Strew first settles the right end, from which the
 * tiles then get their length.
 */
#include "game/world/scenery/landscape.h"

#include "engine/drawing/camera.h"
#include "game/core/camera/scrolling_layer.h"
#include "game/world/scenery/asset_pipeline.h"
#include "game/world/scenery/decorations.h"
#include "game/world/scenery/sheets.h"

COMPONENT(Landscape, Component, onScreen, distance, usualCameraSize, distanceHeight)
COMPONENT(MapScenery, Landscape, rightEnd)
COMPONENT(PuzzleScenery, Component, backdrops)

namespace {
constexpr float DistanceGrowth = 0.75f;  // at 1 it would keep its size on the screen
constexpr float BeyondBounds = 2;
constexpr float NearestWay = 1.2f;  // the water passes faster than the ground
}  // namespace

void Landscape::OnStart() {
    m_Camera = Camera::Main();
    if (!m_Camera) return;
    for (ScrollingLayer* layer : Owner().GetAllInChildren<ScrollingLayer>()) m_Layers.push_back(layer);
    for (const Ref<Object>& object : onScreen) object->Follow(&m_Camera->Owner());
}

void Landscape::OnLateFrame() {
    // Without a camera at the start there is nothing to follow, so the frames stop.
    if (!m_Camera) return SetOn(false);
    if (distance) {
        // At twice the usual camera size the scale is 2 to the power of 0.75, about 1.68; below
        // the usual size it stays at 1.
        const float scale = std::pow(std::max(m_Camera->Size() / usualCameraSize, 1.f), DistanceGrowth);
        distance->SetLocalScale({scale, scale, 1});
        distance->SetPositionXY({0, m_Camera->View().min.y + distanceHeight * scale});
    }
    for (const Ref<ScrollingLayer>& layer : m_Layers) {
        if (layer) layer->SetTotalOffset(m_Camera->Owner().Position().x);
    }
}

Routine MapScenery::Strew(float rightBound) {
    rightEnd->SetPositionXY({std::max(rightEnd->Position().x, rightBound + BeyondBounds), rightEnd->Position().y});
    for (SpriteStrip* tiles : Owner().GetAllInChildren<SpriteStrip>()) {
        const float way = rightEnd->Position().x * NearestWay - tiles->Owner().Position().x;
        // Strips only ever get longer: 60 units of way at a step of 2 ask for tile 30, which
        // leaves a last of 32 alone.
        tiles->last = std::max(tiles->last, static_cast<int>(way / tiles->step));
    }
    for (AssetPipelineSpawner* strip : Owner().GetAllInChildren<AssetPipelineSpawner>()) {
        strip->Init();
        co_await ServiceStep();
    }
}

// There must be a backdrop for each world that can be shown, as at() throws beyond the end.
void PuzzleScenery::OnStart() { Instantiate(backdrops.at(static_cast<size_t>(ShownWorldType())), {&Owner()}); }
