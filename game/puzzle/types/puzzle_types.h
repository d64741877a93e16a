#pragma once

#include "game/core/stand_in.h"

// What the bird does in a puzzle.
class BirdieBaseController : public StandIn<BirdieBaseController> {
public:
    bool isActive = false;  // it is jumping over the answer

    bool IsActive() const { return isActive; }
};

// The bird itself.
class BirdieController : public StandIn<BirdieController> {
public:
    bool isReady = false;

    bool IsReady() const { return isReady; }
};
