/*
 * Registers three canvas components and holds the hit test and layout request that widgets share.
 */
#include "engine/interface/widget.h"

#include "engine/interface/canvas_group.h"
#include "engine/interface/layout.h"

COMPONENT(Widget, Component)
COMPONENT(CanvasGroup, Component, alpha, interactable, blocksTouches)
COMPONENT(RectMask, Widget, lowerCorners)

bool Widget::Covers(Vector2 localPoint) const {
    const Rect rect = LocalRect();
    return rect.Width() > 0 && rect.Height() > 0 && rect.Contains(localPoint);
}

void Widget::AskForLayout() {
    // The flag keeps repeated requests from adding the widget twice.
    if (IsOn() && !std::exchange(m_WaitsForLayout, true)) Layout::Add(*this);
}
