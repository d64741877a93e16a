#pragma once
// Small components that arrange the hub's buttons when it starts.

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"

// Gives its rectangle the width for the screen's shape.
class HubButtonGroupBottomLeft : public Component {
public:
    PerAspect<float> parentWidth{618, 643, 670, 672, 713};

protected:
    void OnStart() override;
};

// Gathers buttons, wherever they were placed, in the column below the settings button.
class HubSidePanel : public Component {
public:
    Ref<Object> parentButtons;
    std::vector<Ref<Object>> buttonOrder;

protected:
    void OnStart() override;
};

// Is there only while the mini game is switched on.
class HubSimonSays : public Component {
protected:
    void OnStart() override;
};
