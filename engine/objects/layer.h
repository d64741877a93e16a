#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

#include "engine/data/reflection.h"

// One of the up to 32 physics layers that content/physics_layers.json names. The first is "Default".
struct Layer {
    static constexpr int MaxCount = 32;
    uint8_t index = 0;

    static Layer Named(std::string_view name);  // an unknown name is a fault, and gives "Default"
    std::string_view Name() const;
    bool operator==(const Layer&) const = default;
    void ReadFrom(Json json, Reading& reading);
};

// In data: a list of layers' names.
struct LayerMask {
    uint32_t bits = 0;

    static constexpr LayerMask All() { return {~0u}; }
    static LayerMask Of(std::initializer_list<std::string_view> names);
    bool Has(Layer layer) const { return bits >> layer.index & 1; }
    bool operator==(const LayerMask&) const = default;
    void ReadFrom(Json json, Reading& reading);
};
