#pragma once

#include "engine/objects/component.h"

// From a map back to the hub. A newcomer gets it once the first song is done.
class MapHomeButton : public Component {
public:
    void Refresh();
    void OnClick();

protected:
    void OnStart() override;
};
