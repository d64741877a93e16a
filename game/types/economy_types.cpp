/*
 * Repeats the economy enums for ENUM, in header order; a new hat or purchase category goes into
 * both lists.
 */
#include "game/types/economy_types.h"

#include "engine/data/enums.h"

ENUM(EPriceType, Coins, Diamonds, MaxCount)
ENUM(EPlayerAccessoryHat, Invalid, Christmas, Crown, Pharaoh, Pirate, Reggae, Viking, Wizard, MaxCount)
ENUM(EPurchaseCategory, LifeRefill, CoinShop, Instrument, Song, AccessoryHat, SpinWheel, DailyReward, LevelUp, LevelComplete,
     PracticeRun, SongComplete)
