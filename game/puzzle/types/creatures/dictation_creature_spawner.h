#pragma once

#include "engine/objects/component.h"

// Stands in a ground, and puts the creature of the puzzle's instrument beside itself.
class DictationCreatureSpawner : public Component {
protected:
    void OnCreate() override;
};
