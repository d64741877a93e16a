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

constexpr int GetDays(int totalSeconds) { return totalSeconds / 86'400; }
constexpr int GetHours(int totalSeconds) { return totalSeconds / 3'600; }  // also beyond 24
constexpr int GetMinutes(int totalSeconds) { return totalSeconds % 3'600 / 60; }
constexpr int GetSeconds(int totalSeconds) { return totalSeconds % 60; }
constexpr bool IsHoursInMilliseconds(int64_t milliseconds) { return milliseconds >= 3'600'000; }

// "1.234.567"; what is below 0 reads "0". With `positions`, dots included, it is padded with zeros or loses its highest digits.
std::string GetSeparatedValue(int value, int positions = -1);
int GetPercentageAmount(int originalAmount, float percentage);  // halves to even
constexpr bool IsEven(int value) { return value % 2 == 0; }
float GetClosestValue(std::span<const float> values, float givenValue);  // the first of equally close ones; 0 for none
}  // namespace NumberUtils
