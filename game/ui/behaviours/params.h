/*
 * Compile-time constants for animations, sorting layers and shader properties. Animation names are
 * ids and shader names plain text, while a layer remains text until it is used, when a conversion
 * looks it up. A misspelt text still compiles, so a name that changes in content must be changed
 * here by hand.
 */
#pragma once

// The names that code shares with content, each spelled once.

#include "engine/drawing/animation/animation.h"
#include "engine/drawing/sorting_layer.h"

namespace AnimationParam {
// The text is what must match content; the identifier may differ from it, as showActive does from
// "ShowActive".
inline constexpr AnimationId normalizedTime = "normalizedTime", isDisabled = "isDisabled", isPlaying = "isPlaying";
inline constexpr AnimationId showActive = "ShowActive", intro = "Intro";
inline constexpr AnimationId walking = "Walking", map_walk = "Map_Walk", flying = "Flying", back_flip = "Back_Flip";
inline constexpr AnimationId side_shuffle_walk_left = "Side_Shuffle_Walk_Left";
inline constexpr AnimationId side_shuffle_walk_right = "Side_Shuffle_Walk_Right";
}  // namespace AnimationParam

// renderer.layer = SortingLayerParam::Foreground_01;
namespace SortingLayerParam {
// Holds a view, not a copy, which suits literals because they live as long as the program.
struct Name {
    std::string_view name;

    // Implicit, so a constant can be assigned directly to a layer; each conversion looks the name
    // up again.
    operator SortingLayer() const { return SortingLayer::Named(name); }
};

inline constexpr Name Default{"Default"};
inline constexpr Name Background_01{"Background_01"}, Background_02{"Background_02"}, Background_03{"Background_03"},
    Background_04{"Background_04"}, Background_05{"Background_05"};
inline constexpr Name Middleground_01{"Middleground_01"}, Middleground_02{"Middleground_02"}, Middleground_03{"Middleground_03"},
    Middleground_04{"Middleground_04"}, Middleground_05{"Middleground_05"};
inline constexpr Name Foreground_01{"Foreground_01"}, Foreground_02{"Foreground_02"}, Foreground_03{"Foreground_03"},
    Foreground_04{"Foreground_04"}, Foreground_05{"Foreground_05"};
}  // namespace SortingLayerParam

// For Material::SetColor and SetFloat.
namespace ShaderParam {
inline constexpr std::string_view color = "_Color", alpha = "_Alpha", topColor = "_TopColor", bottomColor = "_BottomColor";
}  // namespace ShaderParam
