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

bool IsAlpha(std::string_view name) {
    if (name != "_Alpha") Log::Fault("a material has no number ", name);
    return name == "_Alpha";
}
}  // namespace

Color Material::GetColor(std::string_view name) const {
    const auto member = ColorNamed(name);
    return member ? this->*member : Color();
}

void Material::SetColor(std::string_view name, Color value) {
    if (const auto member = ColorNamed(name)) this->*member = value;
}

float Material::GetFloat(std::string_view name) const { return IsAlpha(name) ? alpha : 0; }

void Material::SetFloat(std::string_view name, float value) {
    if (IsAlpha(name)) alpha = value;
}
