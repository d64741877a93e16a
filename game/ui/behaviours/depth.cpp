/*
 * Derives draw order, scale or z from an object's height. The draw order needs some preparation:
 * after the activation frames the renderers are collected once with their original orders, and
 * later updates shift those orders, so shifts don't add up.
 */
#include "game/ui/behaviours/depth.h"

#include "engine/drawing/sorting_group.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/concert/band/musician.h"
#include "game/core/context/area_tuners.h"
#include "game/core/scenes/scene_launcher.h"

COMPONENT(YCorrespondsToSpriteDrawOrder, Component, activationFrames, depthStep, isAutoDisable, UpdateDepth)
COMPONENT(YCorrespondsToScaleMultiplier, Component, scaleCurve, minPosY, maxPosY, isReverse, Refresh)
COMPONENT(YCorrespondsToZ, Component, Refresh)

void YCorrespondsToSpriteDrawOrder::OnLateFrame() {
    if (m_Initialized) {
        if (Owner().Position().y != m_CurrentPosY) UpdateDepth();
    } else if (++m_Frames >= activationFrames) {
        // Set before UpdateDepth, which does nothing without it.
        m_Initialized = true;
        Collect(Owner(), false);
        UpdateDepth();
    }
}

void YCorrespondsToSpriteDrawOrder::UpdateDepth() {
    if (!m_Initialized) return;
    m_CurrentPosY = Owner().Position().y;
    const bool isMapMusician = SceneLauncher::IsMap() && Owner().Parent() && Owner().Parent()->Get<Musician>();
    const int offset = isMapMusician ? TunerMap::Instance()->musicianForcedDepthOffset : 0;
    // At a depthStep of 20, y = 1.5 gives 300 and y = 1 gives 200; the lower one loses less from
    // its order and is drawn in front.
    const int depth = RoundToInt(m_CurrentPosY * 10 * depthStep);
    for (const Part& part : m_Parts) {
        if (part.renderer) part.renderer->order = offset + part.startOrder - depth;
    }
    if (isAutoDisable) SetOn(false);
}

void YCorrespondsToSpriteDrawOrder::Collect(const Object& object, bool isInGroup) {
    const auto take = [&](Renderer* renderer) {
        // A SortingGroup carries its content along, so inside one just the renderers on another
        // than the default layer are shifted themselves. The group is taken before isInGroup is
        // set, or it would be left out too.
        if (renderer && (!isInGroup || renderer->layer != SortingLayer())) m_Parts.push_back({renderer, renderer->order});
    };
    const auto group = object.Get<SortingGroup>();
    take(group);
    isInGroup |= group != nullptr;
    take(object.Get<SpriteRenderer>());
    for (const Object* child : object.Children()) {
        if (child->IsActive()) Collect(*child, isInGroup);
    }
}

void YCorrespondsToScaleMultiplier::Refresh() {
    const float share = InverseLerp(minPosY, maxPosY, Owner().Position().y);
    const float scale = scaleCurve.Evaluate(isReverse ? 1 - share : share);
    Owner().SetLocalScale({scale, scale});
}

void YCorrespondsToZ::Refresh() {
    const Vector3 place = Owner().Position();
    Owner().SetPosition({place.XY(), place.y});
}
