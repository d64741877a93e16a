#pragma once

#include "engine/objects/layer.h"

// The layers that code compares and assigns, looked up once a run:  object.SetLayer(LayerUtils::Ids().grabbedNote);
namespace LayerUtils {
struct LayerIds {
    Layer standard, collider, note, grabbedNote, shufflingNote, emptyNote, player, npc;
};

const LayerIds& Ids();

inline bool IsNoteLayer(Layer layer) { return layer == Ids().note; }
inline bool IsPlayerLayer(Layer layer) { return layer == Ids().player; }
inline bool IsNpcLayer(Layer layer) { return layer == Ids().npc; }
}  // namespace LayerUtils
