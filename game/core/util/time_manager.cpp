/*
 * Registers the component, without listing its kept time as a field.
 */
#include "game/core/util/time_manager.h"

COMPONENT(TimeManager, Component)
