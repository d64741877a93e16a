/*
 * Repeats the members of both enums for ENUM, in header order.
 */
#include "game/types/backend_types.h"

#include "engine/data/enums.h"

ENUM(EUserCountry, Europe, USA, Asia)
ENUM(ESocialLogin, None, Facebook, Google, UserEmail, Apple, MaxCount)
