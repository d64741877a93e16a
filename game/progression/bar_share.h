#pragma once

#include "engine/interface/rect_transform.h"

// For the "Fill" of a "kit/bar" that stretches with the screen.
inline void SetBarShare(RectTransform& fill, float share) {
    fill.Owner().SetActive(share > 0);
    fill.SetAnchor({{0, 0}, {Clamp(share, 0.f, 1.f), 1}});
    fill.SetMargins({});
    constexpr float RoundEnds = 34;
    if (fill.Width() < RoundEnds) fill.SetMargins({.right = fill.Width() - RoundEnds});
}
