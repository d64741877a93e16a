#pragma once

// MaxCount: no price.
enum class EPriceType { Coins, Diamonds, MaxCount };

// Invalid: no hat. The worn one is stored as its number.
enum class EPlayerAccessoryHat { Invalid, Christmas, Crown, Pharaoh, Pirate, Reggae, Viking, Wizard, MaxCount };

// Why coins or diamonds came or went; sent by name.
// clang-format off
enum class EPurchaseCategory {
    LifeRefill, CoinShop, Instrument, Song, AccessoryHat, SpinWheel, DailyReward, LevelUp, LevelComplete, PracticeRun,
    SongComplete,
};
// clang-format on
