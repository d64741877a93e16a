#pragma once

#include <span>

#include "engine/objects/component.h"

// The ground under a line of steps that rises and falls: it lays its water below the lowest, and stands each on a post.
class BridgeGround : public Component {
public:
    Ref<Object> water, post;       // the post is inactive, and hangs from its top
    float waterBelowSteps = 0.7f;  // from the middle of the lowest one
    float postBelowStep = 0.35f, postLength = 3.3f, postDepthInWater = 1.2f;

    float waterBelowPillars = 1.3f;  // they go lower, and have a grip

    void Carry(std::span<const Ref<Object>> steps, bool hasPillars);

private:
    void StandOnPost(const Object& step, bool hasSprig);
};
