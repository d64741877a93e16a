#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Numbers as text, the same in every locale: "." is the point, and there are no separators.
namespace Numbers {
// The shortest form that reads back as the same number; never with an exponent.
std::string Shortest(float value);
std::string Shortest(double value);
// At most so many significant digits, without trailing zeros: "0.3333333". Very large and small ones read "1E+07", "1E-05".
std::string General(double value, int digits = 7);
std::string Fixed(double value, int decimals);  // Fixed(2.5, 2) is "2.50"; never "-0"
std::string Padded(int64_t value, int digits);  // Padded(7, 2) is "07"

// These take blanks around the number and a sign before it. Whatever else, out of range or not finite gives none.
std::optional<int> ParseInt(std::string_view text);
std::optional<int64_t> ParseInt64(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);
std::optional<bool> ParseBool(std::string_view text);  // "true" or "false" in any letter case

double Round(double value, int decimals = 0);  // halves to even
}  // namespace Numbers
