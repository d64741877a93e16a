#pragma once

#include "engine/objects/component.h"

// What a hint inside a puzzle points at. Each kind of hint reads its own few.
struct PuzzleHintTargets {
    Ref<Object> avatar = {}, creature = {};
    Ref<Object> block = {}, fixedBlock = {}, slot = {}, pillar = {};
    Ref<Object> spring = {}, head = {};  // of the snake
    std::optional<Vector3> place = {};   // in the river
    std::vector<Ref<Object>> steps = {}, blocks = {}, slots = {};
};

// Stands in for the hints inside puzzles.
class PuzzleTutorialController : public Component {
public:
    int orderId = 0;
    bool isStarted = false;
    std::optional<PuzzleHintTargets> targets;

    virtual void Init(const PuzzleHintTargets& newTargets) { targets = newTargets; }
};
