/*
 * Keeps renderers in the draw order while they are enabled, and turns local rectangles into world
 * bounds.
 */
#include "engine/drawing/renderer.h"

#include "engine/drawing/bounds.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/draw_order.h"
#include "engine/drawing/sprite_mask.h"

COMPONENT(Renderer, Component, layer, order, material, mask)

void Renderer::OnEnable() { DrawOrder::Join(*this); }

void Renderer::OnDisable() { DrawOrder::Leave(*this); }

void Renderer::ShowOnlyThrough(Camera* camera) {
    m_OnlyCamera = camera;
    m_HasOnlyCamera = true;
}

Rect Renderer::WorldBounds(const Rect& local) const {
    const Matrix& world = Owner().WorldMatrix();
    // The axes carry turn and scale, so the sides stay right for a turned object.
    const Vector2 center = local.Center(), right = world.right.XY(), up = world.up.XY();
    return AroundSides(world.origin.XY() + right * center.x + up * center.y, right * local.Width(), up * local.Height());
}

// The flag tells a camera that is gone or was null from no restriction at all.
bool Renderer::IsOverlay() const { return m_HasOnlyCamera && !m_OnlyCamera; }
