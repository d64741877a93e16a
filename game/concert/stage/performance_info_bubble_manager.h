#pragma once

#include "engine/objects/component.h"

// Tells that a musician can be tapped, until the player has done it once.
class PerformanceInfoBubbleManager : public SingletonComponent<PerformanceInfoBubbleManager> {
public:
    Ref<Object> parentInfoBubble;
    std::string saveName;  // of the flag that it is still to be shown

    void Activate();
    void SetActionDone();
};
