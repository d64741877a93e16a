#pragma once

#include <span>

#include "engine/objects/component.h"

struct StageNpcPosData {
    Ref<Object> myTransform;
    int priority = 0;  // the higher is taken first; of equal ones the earlier
};

// The places of a band of one size.
class StageGroup : public Component {
public:
    std::vector<StageNpcPosData> stagePosData;

    // The place of each: the drummers choose first, then the bass players. None for those who come too late.
    std::vector<Object*> PlacesOf(std::span<const std::string> instruments) const;
};
