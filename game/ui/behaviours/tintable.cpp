/*
 * Gives different kinds of component one colour and one alpha to read and write. Construction
 * finds out once where these values lie in the target and keeps pointers to them; later calls go
 * straight through the pointers. They are valid only while the target lives, so each access asks
 * the reference first.
 */
#include "game/ui/behaviours/tintable.h"

#include "engine/drawing/sorting_group.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text/world_text.h"
#include "engine/interface/canvas.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/graphic.h"

namespace {

Color* ColorIn(Component* component) {
    if (auto* sprite = As<SpriteRenderer>(component)) return &sprite->color;
    if (auto* graphic = As<Graphic>(component)) return &graphic->color;
    if (auto* text = As<WorldText>(component)) return &text->color;
    if (As<SortingGroup>(component) || As<Canvas>(component)) return nullptr;  // they draw nothing of their own
    auto* renderer = As<Renderer>(component);
    return renderer ? &renderer->material.color : nullptr;
}

}  // namespace

Tintable::Tintable(Component* target) : m_Color(ColorIn(target)) {
    if (m_Color) {
        m_Alpha = &m_Color->a;
    } else if (auto* gradient = As<Gradient>(target)) {
        m_Alpha = &gradient->top.a;
        m_SecondAlpha = &gradient->bottom.a;
    } else if (auto* group = As<CanvasGroup>(target)) {
        m_Alpha = &group->alpha;
    }
    // The target is kept only if something in it can be changed, so a set target guarantees an
    // alpha pointer.
    if (m_Alpha) m_Target = target;
}

Tintable Tintable::Of(const Object& object) {
    for (Component* component : object.Components()) {
        // A gradient has no single colour and is passed over here; it has to be named directly.
        if (ColorIn(component)) return Tintable(component);
    }
    return Tintable(object.Get<CanvasGroup>());
}

// A gradient or a group has no colour to give, so it reads as white with its present alpha.
Color Tintable::GetColor() const { return m_Target && m_Color ? *m_Color : Color::White().WithAlpha(Alpha()); }

void Tintable::SetColor(Color color) const {
    if (m_Target && m_Color) *m_Color = color;
    // For a gradient or a group this is the only part of the colour that arrives.
    SetAlpha(color.a);
}

void Tintable::SetAlpha(float alpha) const {
    if (!m_Target) return;
    *m_Alpha = alpha;
    if (m_SecondAlpha) *m_SecondAlpha = alpha;
}

// A group or a gradient that is off would show all at full strength.
void Tintable::SetShown(bool shown) const {
    if (m_Target && m_Color) m_Target->SetOn(shown);
}
