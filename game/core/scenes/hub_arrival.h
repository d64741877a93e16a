#pragma once

#include "engine/objects/routine.h"

// The hub's share of a scene switch; both are parts of the launcher's routine.
namespace HubArrival {
Routine Prepare();  // refreshes what the hub shows, and waits until that is loaded
Routine Arrive();   // reopens the screen that the player came from, or greets with a reward; then uncovers the hub
}  // namespace HubArrival
