#pragma once

#include "game/core/stand_in.h"
#include "game/types/analytics_types.h"
#include "game/types/core_types.h"

class UserAnalyticsConcertManager : public StandIn<UserAnalyticsConcertManager> {
public:
    virtual void OnPausedAction() {}  // saves what has changed, on the device only
};

