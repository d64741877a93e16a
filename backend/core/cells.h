#pragma once

#include <cstddef>

// A long text that administrators publish lies in cells "0", "1", … up to a last one.
namespace BackendParts::Cells {
inline constexpr size_t LongestText = 130;  // characters
inline constexpr int LastOfSettings = 150, LastOfChallenges = 200;
}  // namespace BackendParts::Cells
