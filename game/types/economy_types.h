#pragma once

// MaxCount: no price.
enum class EPriceType { Coins, Diamonds, MaxCount };

// Invalid: no hat. The worn one is stored as its number.
enum class EPlayerAccessoryHat { Invalid, Christmas, Crown, Pharaoh, Pirate, Reggae, Viking, Wizard, MaxCount };
