#pragma once

#include "game/concert/band/stage_group.h"

// The places of a band on a map.
class MapCharacterGroup : public StageGroup {
public:
    void CreateNpc(const std::vector<std::string>& instruments);  // a musician for each while there are places
};
