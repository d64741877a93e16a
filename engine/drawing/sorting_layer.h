#pragma once

#include <string_view>

#include "engine/data/reflection.h"

// One of the layers that content/sorting_layers.json names from back to front. In data its name.
struct SortingLayer {
    int id = 0;  // its place in that list; 0 is "Default"

    static SortingLayer Named(std::string_view name);  // an unknown name gives "Default"
    std::string_view Name() const;
    auto operator<=>(const SortingLayer&) const = default;
    void ReadFrom(Json json, Reading& reading);
};
