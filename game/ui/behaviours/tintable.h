#pragma once

#include "engine/objects/component.h"

// The colour of whatever shows: a sprite, an image, a text, a gradient, another renderer's material, or a canvas group,
// which has only an alpha. Without a target, or once that is destroyed, it reads white and ignores what is written.
class Tintable {
public:
    Tintable() = default;
    explicit Tintable(Component* target);
    static Tintable Of(const Object& object);  // the first that it draws, else its canvas group

    explicit operator bool() const { return static_cast<bool>(m_Target); }

    Color GetColor() const;
    void SetColor(Color color) const;  // a gradient keeps its two colours
    float Alpha() const { return m_Target ? *m_Alpha : 1; }
    void SetAlpha(float alpha) const;
    void SetShown(bool shown) const;

private:
    Ref<Component> m_Target;
    Color* m_Color = nullptr;  // these point into the target
    float *m_Alpha = nullptr, *m_SecondAlpha = nullptr;
};
