#pragma once

// The region whose database holds a player's record.
enum class EUserCountry { Europe, USA, Asia };

// How a player signed in; stored by name.
enum class ESocialLogin { None, Facebook, Google, UserEmail, Apple, MaxCount };
