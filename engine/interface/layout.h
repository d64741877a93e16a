#pragma once

#include "engine/interface/widget.h"

// Arranges what has changed: before drawing, and whenever somebody needs the result in the middle of a frame.
class Layout {
public:
    static void Update();

private:
    friend class Widget;
    static void Add(Widget& widget);
};
