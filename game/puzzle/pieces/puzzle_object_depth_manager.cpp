/*
 * Places objects along z by their physics layer. Each PuzzleObjectDepth asks the manager once, on
 * start, for the depth of its layer's name and writes that into its position, keeping x and y.
 */
#include "game/puzzle/pieces/puzzle_object_depth_manager.h"

#include "game/core/context/layer_utils.h"

RECORD(EPuzzleObjectDepth, layerName, depthZ)
COMPONENT(PuzzleObjectDepthManager, Component, puzzleObjectDepth)
COMPONENT(PuzzleObjectDepth, Component, depthOverride, isOverride)

float PuzzleObjectDepthManager::GetDepth(std::string_view layerName) const {
    // Rows are searched in order, so the first of two rows with the same name wins.
    const auto row = std::ranges::find(puzzleObjectDepth, layerName, &EPuzzleObjectDepth::layerName);
    return row == puzzleObjectDepth.end() ? 0 : row->depthZ;
}

float PuzzleObjectDepthManager::GetDepth_NPC() const { return GetDepth(LayerUtils::Ids().npc.Name()); }

void PuzzleObjectDepth::OnStart() {
    const Layer layer = Owner().PhysicsLayer();
    const bool hasDepth = LayerUtils::IsNoteLayer(layer) || LayerUtils::IsPlayerLayer(layer) || LayerUtils::IsNpcLayer(layer);
    const auto depths = PuzzleObjectDepthManager::Instance();
    // Other layers, or a scene without the manager, get 0. An override beats all of these.
    const float ofLayer = hasDepth && depths ? depths->GetDepth(layer.Name()) : 0;
    Owner().SetPosition({Owner().Position().XY(), isOverride ? depthOverride : ofLayer});
}
