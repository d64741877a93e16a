#pragma once

#include <cstdint>
#include <span>
#include <string>

// Plain draws and shuffles are the engine's: Random::Int, Random::Float, Random::Shuffle.
namespace NumberUtils {
struct RandomSelection {
    int minValue = 0, maxValue = 0;  // both can come
    float probability = 0;           // its share of 1

    int GetValue() const;
};
int GetRandomValue(std::span<const RandomSelection> selections);  // -1 for the share that they leave over

constexpr int GetHours(int totalSeconds) { return totalSeconds / 3'600; }  // also beyond 24
constexpr int GetMinutes(int totalSeconds) { return totalSeconds % 3'600 / 60; }
constexpr int GetSeconds(int totalSeconds) { return totalSeconds % 60; }

// "1.234.567"; what is below 0 reads "0". With `positions`, dots included, it is padded with zeros or loses its highest digits.
std::string GetSeparatedValue(int value, int positions = -1);
int GetPercentageAmount(int originalAmount, float percentage);  // halves to even
int GetPercentage(int part, int whole);                         // the same; 0 of nothing
}  // namespace NumberUtils
