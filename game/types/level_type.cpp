/*
 * Repeats the kinds of puzzle for ENUM, in header order.
 */
#include "game/types/level_type.h"

#include "engine/data/enums.h"

ENUM(ELevelType, Empty, Stairs, RiverBasic, RiverMelody, Melody, Interval, Chord, Compose, Bonus, Percussion, Bass, MaxCount)
