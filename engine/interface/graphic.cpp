/*
 * Multiplies a graphic's colour with its control's tint, the given alpha and, if one is on, its
 * Gradient, and catches touches within its area only while blocksTouches is set.
 */
#include "engine/interface/graphic.h"

#include "engine/drawing/batch.h"

COMPONENT(Graphic, Widget, color, blocksTouches)
COMPONENT(Gradient, Component, top, bottom, isSideways)

Tint Graphic::TintAt(float alpha) const {
    const Color own = color * m_Tint * Color::White().WithAlpha(alpha);
    const Gradient* gradient = Get<Gradient>();
    return gradient && gradient->IsOn() ? Tint(gradient->top, gradient->bottom, gradient->isSideways) * own : Tint(own);
}

bool Graphic::Catches(Vector2 localPoint) const { return blocksTouches && Covers(localPoint); }
