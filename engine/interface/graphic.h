#pragma once

#include "engine/interface/widget.h"

struct Tint;

// Something that a canvas draws. Off, it is unseen and takes no touch.
class Graphic : public Widget {
public:
    Color color;
    bool blocksTouches = true;  // for texts: false

protected:
    Tint TintAt(float alpha) const;  // its colour with its Gradient and its control's tint
    bool Catches(Vector2 localPoint) const override;

private:
    friend class Control;
    Color m_Tint;
};

// Two colours, multiplied with that of the image or text on its object.
class Gradient : public Component {
public:
    Color top, bottom;
    bool isSideways = false;  // `top` is on the left
};
