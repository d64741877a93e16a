#pragma once

#include "engine/objects/component.h"

struct StageNpcPosData {
    Ref<Object> myTransform;
    int priority = 0;  // the higher is taken first; of equal ones the earlier
    bool isReserved = false;
};

// The places of a band on a map.
class MapCharacterGroup : public Component {
public:
    std::vector<StageNpcPosData> stagePosData;

    int GroupSize() const { return std::ssize(stagePosData); }
    // A musician for each instrument while there are places: the drummers first, then the bass players.
    void CreateNpc(std::vector<std::string> instruments);

private:
    void AddNpc(std::string_view instrument);
};
