/*
 * Clips a batch to a rounded rectangle.
 */
#include "engine/drawing/sprite_mask.h"

#include "engine/drawing/batch.h"

COMPONENT(SpriteMask, Component, size, pivot, upperRadius, lowerRadius)

void SpriteMask::PushClip(Batch& batch) const {
    // Comes first, as the rectangle is in the object's units.
    batch.SetPlacement(Owner().WorldMatrix());
    batch.PushClip({-size * pivot, size - size * pivot}, {upperRadius, lowerRadius});
}
