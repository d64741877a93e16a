#include "game/core/context/layer_utils.h"

#include "engine/physics/physics.h"

const LayerUtils::LayerIds& LayerUtils::Ids() {
    static PerRun<std::optional<LayerIds>> ids;
    if (*ids) return **ids;
    return ids->emplace(LayerIds{
        .hidden = Layer::Named("Hidden"),
        .standard = Layer::Named("Default"),
        .ui = Layer::Named("UI"),
        .collider = Layer::Named("Collider"),
        .note = Layer::Named("Note"),
        .grabbedNote = Layer::Named("GrabbedNote"),
        .shufflingNote = Layer::Named("ShufflingNote"),
        .emptyNote = Layer::Named("EmptyNote"),
        .player = Layer::Named("Player"),
        .npc = Layer::Named("NPC"),
        .middleground3 = SortingLayer::Named("Middleground_03"),
        .middleground5 = SortingLayer::Named("Middleground_05"),
        .foreground1 = SortingLayer::Named("Foreground_01"),
        .foreground2 = SortingLayer::Named("Foreground_02"),
        .foreground3 = SortingLayer::Named("Foreground_03"),
        .foreground4 = SortingLayer::Named("Foreground_04"),
        .foreground5 = SortingLayer::Named("Foreground_05"),
    });
}

void ColliderUtils::EnableCollider(Collider* collider, bool enable) {
    if (collider && (enable || collider->Owner().IsActiveInTree())) collider->SetOn(enable);
}
