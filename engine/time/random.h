#pragma once

#include <cstdint>
#include <iterator>
#include <utility>

#include "engine/data/math.h"

// The one source of chance in play: plain uniform draws, the same on every platform for a seed. Not for codes and ids.
namespace Random {
void Seed(uint64_t seed);

int Int(int from, int below);               // `from` where the range is empty
float Float(float from = 0, float to = 1);  // both ends can come
Vector3 InUnitSphere();

// These two need a list that isn't empty.
auto& OneOf(auto& list) { return list.at(Int(0, static_cast<int>(std::size(list)))); }

auto TakeOne(auto& list) {  // out of it
    const auto drawn = list.begin() + Int(0, static_cast<int>(std::size(list)));
    auto taken = std::move(*drawn);
    list.erase(drawn);
    return taken;
}

void Shuffle(auto& list) {
    for (int last = static_cast<int>(std::size(list)) - 1; last > 0; --last) std::swap(list[last], list[Int(0, last + 1)]);
}
}  // namespace Random
