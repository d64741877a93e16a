#pragma once

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"

// A decoration that grows with its block, up to `noteStepsMax` steps. In a puzzle it only widens the `notations`.
class NoteStepChildScaler : public Component {
public:
    int noteStepsMax = 4;
    Ref<Object> parentTransform;  // the block
    float parentScaleDefault = 1;
    float scaleMax = 0.9803528f, extraStepScale = 0;  // the second for each step after the first
    bool isScaleX = true, isScaleY = false;
    PerAspect<float> extraScale{1, 1, 1, 1, 1};  // of its height
    float defaultPosX = 0.3628f;
    bool isPosition = false, isCenterPosFromParent = false;
    std::vector<Ref<Object>> notations;
    float notationScale_8 = 2, notationScale_16 = 2.6f;

    void UpdateScale(int noteSteps);

private:
    void Resize(int steps);
    float ParentRatio() const;
    float PositionX() const;
};
