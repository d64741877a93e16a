#pragma once

#include "game/ui/behaviours/linear_transform.h"

// Flies to the corner of the screen in which earned pieces gather.
class PhraseBlockMoveToCorner : public LinearTransform {
public:
    using LinearTransform::MoveToEndPoint;
    void MoveToEndPoint() override;
};
