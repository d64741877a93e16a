#pragma once

#include "engine/drawing/material.h"
#include "engine/drawing/sorting_layer.h"
#include "engine/objects/component.h"

class Batch;
class Camera;
class SortingGroup;
class SpriteMask;

// Whatever is seen. Painted by camera, layer, order, z (larger is farther) and tree order. It is asked for nothing in
// frames that aren't drawn, and never while it is off or inactive.
class Renderer : public Component {
public:
    SortingLayer layer;  // in "Default" it belongs to the nearest SortingGroup at or above its object
    int order = 0;
    Material material;
    Ref<SpriteMask> mask;  // shows only inside it

    virtual Rect Bounds() const = 0;  // in the world, around all that it draws

protected:
    // A class that overrides these calls them.
    void OnEnable() override;
    void OnDisable() override;

    // The batch is placed on its object. Multiply colours with material.Tint(); make, destroy and switch nothing.
    virtual void Draw(Batch& batch) = 0;

    // For a canvas: no other camera shows it, and it joins no group. With none, or once that one is destroyed, it is
    // painted over all cameras, with its Bounds() filling the screen.
    void ShowOnlyThrough(Camera* camera);

    Rect WorldBounds(const Rect& local) const;  // around a rectangle in its object's units

private:
    friend class DrawOrder;

    bool IsOverlay() const;

    Ref<Camera> m_OnlyCamera;
    bool m_HasOnlyCamera = false;
    uint32_t m_Slot = UINT32_MAX;  // among the enabled ones
    uint32_t m_GroupVersion = 0;
    SortingGroup* m_Group = nullptr;  // good for that version
};
