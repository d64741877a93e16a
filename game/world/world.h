#pragma once

#include "engine/objects/component.h"
#include "game/core/stand_in.h"

// A musician on a map.
class NpcMap : public Component {};

// Shows, step by step, what a map has to tell after a level.
class MapReturnManager : public StandIn<MapReturnManager> {
public:
    bool isFinished = true, isFadeInAllowed = true;

    bool IsFinished() const { return isFinished; }
    bool IsFadeInAllowed() const { return isFadeInAllowed; }
};
