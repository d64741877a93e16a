/*
 * Random draws by weight, and from a bag that empties before it refills.
 */
#include "game/practice/runs/draws.h"

#include <algorithm>
#include <numeric>

#include "engine/time/random.h"

size_t Draws::WeightedIndex(std::span<const float> weights) {
    float rest = Random::Float(0, std::reduce(weights.begin(), weights.end()));
    // Weights 1 and 3 with a rest of 2.5 give index 1; the last index catches rounding.
    size_t index = 0;
    while (index + 1 < weights.size() && (rest -= weights[index]) >= 0) ++index;
    return index;
}

int Draws::FromBag(std::vector<int>& bag, const std::vector<int>& table, int avoided) {
    if (bag.empty()) bag = table;
    std::vector<int> others = bag;
    std::erase(others, avoided);
    const int value = Random::OneOf(others.empty() ? bag : others);
    // Removes one copy only, so duplicates stay.
    bag.erase(std::ranges::find(bag, value));
    return value;
}
