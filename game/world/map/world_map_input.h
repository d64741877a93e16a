#pragma once

#include "game/core/input/basic_input.h"

// The fingers on a map. Where a signpost and a button overlap, the signpost has the tap; a map that is being left has none.
class WorldMapInput : public BasicInput {
public:
    LayerMask signPostMask;

protected:
    Object* PressedAt(Vector2 point) const override;
    Object* TappedAt(Vector2 point) const override;
};
