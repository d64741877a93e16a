/*
 * Holds the COMPONENT line that pairs NpcMap with its base, Component.
 */
#include "game/world/world.h"

COMPONENT(NpcMap, Component)
