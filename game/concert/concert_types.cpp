/*
 * Lists the values of ECachedAssetPipeline for the engine's enum support.
 */
#include "game/concert/concert_types.h"

#include "engine/data/enums.h"

ENUM(ECachedAssetPipeline, Invalid, PerformanceAudience, RockAudience)
