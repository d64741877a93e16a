/*
 * Sets the values of a material by name. ColorNamed turns a name into a pointer to the member, or
 * null after logging a fault, in which case SetColor changes nothing; a new colour needs a line
 * there.
 */
#include "engine/drawing/material.h"

RECORD(Material, color, alpha, topColor, bottomColor, mainTexture, offset)

namespace {
Color Material::*ColorNamed(std::string_view name) {
    if (name == "_Color") return &Material::color;
    if (name == "_TopColor") return &Material::topColor;
    if (name == "_BottomColor") return &Material::bottomColor;
    Log::Fault("a material has no colour ", name);
    return nullptr;
}
}  // namespace

void Material::SetColor(std::string_view name, Color value) {
    if (const auto member = ColorNamed(name)) this->*member = value;
}

void Material::SetFloat(std::string_view name, float value) {
    if (name != "_Alpha") return Log::Fault("a material has no number ", name);
    alpha = value;
}
