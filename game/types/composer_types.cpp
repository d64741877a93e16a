/*
 * Repeats the tutorial steps for ENUM, in the header's order.
 */
#include "game/types/composer_types.h"

#include "engine/data/enums.h"

ENUM(ETutorialStep, Invalid, TapToAddNote, SwipeToDragNote, TapToRemoveNote, MaxCount)
