/*
 * Registers a component whose hooks, written in the header, do nothing.
 */
#include "game/concert/npc_accessories.h"

COMPONENT(NpcAccessories, Component)
