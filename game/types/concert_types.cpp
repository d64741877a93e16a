/*
 * Repeats the pools of listeners for ENUM, in header order.
 */
#include "game/types/concert_types.h"

#include "engine/data/enums.h"

ENUM(ECachedAssetPipeline, Invalid, PerformanceAudience, RockAudience)
