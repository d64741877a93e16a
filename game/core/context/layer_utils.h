#pragma once

#include "engine/data/math.h"
#include "engine/drawing/sorting_layer.h"
#include "engine/objects/layer.h"

class Collider;

// The layers that code compares and assigns, looked up once a run:  object.SetLayer(LayerUtils::Ids().grabbedNote);
namespace LayerUtils {
struct LayerIds {
    Layer hidden, standard, ui, collider, note, grabbedNote, shufflingNote, emptyNote, player, npc;
    SortingLayer middleground3, middleground5;  // note blocks behind and in front of the bird
    SortingLayer foreground1, foreground2, foreground3, foreground4, foreground5;
};

const LayerIds& Ids();

inline bool IsNoteLayer(Layer layer) { return layer == Ids().note; }
inline bool IsPlayerLayer(Layer layer) { return layer == Ids().player; }
inline bool IsNpcLayer(Layer layer) { return layer == Ids().npc; }
}  // namespace LayerUtils

namespace ColliderUtils {
// May be none. One on an inactive object is never switched off, so that it works when its object comes back.
void EnableCollider(Collider* collider, bool enable);
}  // namespace ColliderUtils
