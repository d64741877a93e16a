#pragma once

#include "engine/objects/component.h"

struct TimeData {
    int day = 1, month = 1, year = 1;
};

// Makes its object inactive, in its first frame, outside a season. Both dates mean the midnight (UTC) that begins them.
class TimeActiveElement : public Component {
public:
    TimeData startTime, endTime;

protected:
    void OnStart() override;
};
