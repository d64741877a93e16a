/*
 * Paints its members through the draw order, and gathers bounds from the renderers themselves.
 */
#include "engine/drawing/sorting_group.h"

#include "engine/drawing/bounds.h"

COMPONENT(SortingGroup, Renderer)

// It doesn't join the enabled renderers: its members bring it into the order.
void SortingGroup::OnEnable() { DrawOrder::GroupsChanged(); }

void SortingGroup::OnDisable() { DrawOrder::GroupsChanged(); }

void SortingGroup::Draw(Batch& batch) { DrawOrder::Paint(m_Members, batch); }

Rect SortingGroup::Bounds() const {
    // Starting from an empty rectangle would pull the world's origin in.
    std::optional<Rect> all;
    for (Renderer* renderer : Owner().GetAllInChildren<Renderer>()) {
        // Passing over groups also leaves out this one, whose Bounds() would otherwise call itself
        // endlessly.
        if (!renderer->IsOn() || As<SortingGroup>(renderer)) continue;
        const Rect bounds = renderer->Bounds();
        all = all ? Including(Including(*all, bounds.min), bounds.max) : bounds;
    }
    return all.value_or(WorldBounds({}));
}
