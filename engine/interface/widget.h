#pragma once

#include "engine/interface/rect_transform.h"

class Batch;

// A component that takes part in a canvas: it is drawn, takes touches, or arranges rectangles.
class Widget : public Component {
public:
    RectTransform& Rectangle() const { return RectTransform::Of(Owner()); }
    Rect LocalRect() const { return RectTransform::LocalRectOf(Owner()); }

protected:
    friend class CanvasWalk;
    friend class Layout;
    friend class RectTransform;

    // Only while it is enabled. The batch is placed on its object, and alpha is that of the groups above.
    virtual void Paint(Batch&, float /*alpha*/) {}
    virtual void PaintOverChildren(Batch&, float /*alpha*/) {}
    virtual bool Catches(Vector2 /*localPoint*/) const { return false; }

    virtual void OnResized() {}  // its own rectangle, inside the call that changed it
    virtual void Arrange() {}    // in the next layout after AskForLayout
    void AskForLayout();
    bool Covers(Vector2 localPoint) const;  // a point covers nothing

private:
    bool m_WaitsForLayout = false;
};
