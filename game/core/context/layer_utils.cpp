/*
 * Looks the layers up by name on first use and hands out the same set for the rest of the run.
 */
#include "game/core/context/layer_utils.h"

const LayerUtils::LayerIds& LayerUtils::Ids() {
    static PerRun<std::optional<LayerIds>> ids;
    if (*ids) return **ids;
    // emplace returns a reference to the stored value, so the first call gets the same object as
    // later ones.
    return ids->emplace(LayerIds{
        .standard = Layer::Named("Default"),
        .collider = Layer::Named("Collider"),
        .note = Layer::Named("Note"),
        .grabbedNote = Layer::Named("GrabbedNote"),
        .shufflingNote = Layer::Named("ShufflingNote"),
        .emptyNote = Layer::Named("EmptyNote"),
        .player = Layer::Named("Player"),
        .npc = Layer::Named("NPC"),
    });
}
