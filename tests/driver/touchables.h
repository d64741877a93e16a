#pragma once

#include "tests/driver/player.h"

// What a finger can reach now: controls, things that take presses, and colliders.
std::vector<Object*> TouchableObjects(const Player& player);

// Its path without digits, since rows and blocks are many of a kind.
std::string KindOf(const Object& object);
