#pragma once

#include "engine/objects/component.h"

struct EPuzzleObjectDepth {
    std::string layerName;
    float depthZ = 0;
};

// The z of blocks, bird and creatures.
class PuzzleObjectDepthManager : public SingletonComponent<PuzzleObjectDepthManager> {
public:
    std::vector<EPuzzleObjectDepth> puzzleObjectDepth;

    float GetDepth(std::string_view layerName) const;  // 0 for a layer without a row
    float GetDepth_NPC() const;
};

// Gives its object the z of its layer, once.
class PuzzleObjectDepth : public Component {
public:
    float depthOverride = 0;
    bool isOverride = false;

protected:
    void OnStart() override;
};
