/*
 * Puts its object on the "UI" layer at creation and reset, and takes its box from the object's
 * rectangle when asked.
 */
#include "engine/interface/touch_area.h"

#include "engine/interface/rect_transform.h"

COMPONENT(TouchArea, BoxCollider)

void TouchArea::OnCreate() {
    Owner().SetLayer(Layer::Named("UI"));
    BoxCollider::OnCreate();
}

void TouchArea::OnReset() {
    Owner().SetLayer(Layer::Named("UI"));
    BoxCollider::OnReset();
}

Rect TouchArea::Box() const { return RectTransform::LocalRectOf(Owner()); }
