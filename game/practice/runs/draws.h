#pragma once

#include <span>
#include <vector>

namespace Draws {
size_t WeightedIndex(std::span<const float> weights);  // they needn't make 1

// Takes a value out of the bag, which is filled from the table when it is empty; `avoided` only where nothing else is left.
int FromBag(std::vector<int>& bag, const std::vector<int>& table, int avoided = -1);
}  // namespace Draws
