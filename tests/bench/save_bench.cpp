#include "engine/data/preferences.h"
#include "tests/bench/bench.h"
#include "tests/driver/player.h"

// The stars of each song among 10,000 keys, found by their prefix, against the same rows asked for one by one.
BENCH(savePrefix10000, 3.0) {
    constexpr int Songs = 1000, Levels = 2;  // few rows for each search, so that the search itself counts
    const Player player;
    std::vector<std::string> prefixes, keys;
    for (int song = 0; song < Songs; ++song) {
        const std::string id = Join("k3Tz8aQ0b7Lm", song * 7919 % 100'003);
        prefixes.push_back(Join("LevelStars.", id, "."));
        for (int level = 1; level <= Levels; ++level) {
            Preferences::SetString(keys.emplace_back(Join(prefixes.back(), level)), "3");
            for (int puzzle = 0; puzzle < 4; ++puzzle)
                Preferences::SetString(Join("PuzzleState.", id, ".", level, ":", puzzle), "perfect");
        }
    }
    const auto byPrefix = [&] {
        for (const std::string& prefix : prefixes) {
            for (const auto& [key, value] : Preferences::WithPrefix(prefix))
                benchmark::DoNotOptimize(std::string(std::get<std::string>(value)));
        }
    };
    const auto byWholeKey = [&] {
        for (const std::string& key : keys) benchmark::DoNotOptimize(Preferences::GetString(key));
    };
    return Compare({byPrefix}, {byWholeKey});
}
