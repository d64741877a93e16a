#pragma once

#include "engine/objects/component.h"

// Stands in for the one-shot scale animation, which a note sets off on the thing that plays it.
class SingleScale : public Component {
public:
    virtual void ResetScaling() {}
    virtual void ScaleUp() {}
};
