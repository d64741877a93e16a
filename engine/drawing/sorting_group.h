#pragma once

#include "engine/drawing/draw_order.h"
#include "engine/drawing/renderer.h"

// Paints the renderers on and below its object as one, at its own layer, order and z, and inside its own mask; among
// themselves they keep their order. One that names a layer other than "Default" leaves it. Groups nest.
class SortingGroup : public Renderer {
public:
    Rect Bounds() const override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void Draw(Batch& batch) override;

private:
    friend class DrawOrder;

    std::vector<DrawOrder::Entry> m_Members;  // those in sight, while a picture is made
};
