#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "game/core/save/device_counts.h"

// An amount in the save, such as "PlayerCoins", and beside it what each device has put in and taken out. Two copies of it are
// united without losing or doubling a coin; where two devices have spent the same ones, the rest is forgiven.
struct Purse {
    std::optional<int64_t> balance;  // none: it was never touched
    DeviceCounts counts;

    void Unite(const Purse& other);
    void PayFromStarterPack();  // what a guest has spent and not earned: the account that takes the save over owes none of it

    static void Change(std::string_view key, int balance, int64_t amount);
    static void Give(std::string_view key, int balance, int amount, std::string_view gift);  // one that each player gets once
    static Purse Of(std::string_view key);
    void Keep(std::string_view key) const;

private:
    int64_t Moved() const;  // by all devices, as far as it was counted
};
