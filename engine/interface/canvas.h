#pragma once

#include "engine/drawing/renderer.h"
#include "engine/interface/rect_transform.h"

// A sheet that fills what its camera sees, at every zoom, and draws the graphics below it in the order of the tree.
// It has the height of its reference size in its own units, and gets wider or narrower with the screen. It places and scales
// its own object, and brings its own RectTransform. Among the other renderers it is sorted by `layer` and `order`.
class Canvas : public Renderer {
public:
    bool takesTouches = true;
    float phoneScale = 1.3f;  // how much larger all of it is on a phone, whose canvas has so many fewer units

    Canvas();

    // The one that it was given, else the main one. With none it lies over all cameras, around the world's origin.
    Camera* GetCamera() const;
    void SetCamera(Camera* camera);
    Vector2 Size() const { return RectTransform::Of(Owner()).Size(); }
    float Aspect() const;  // the screen's, but on a phone that of the tablet on which a row of controls has as much room

    Vector2 WorldToScreen(Vector3 point) const;
    static Vector2 ScreenToWorld(const Camera* camera, Vector2 pixel);
    Rect Bounds() const override { return RectTransform::Of(Owner()).WorldRect(); }

    static void FollowMainCamera();  // part of each layout

protected:
    void OnCreate() override { FitIfThere(Owner()); }
    void OnEnable() override;
    void OnReset() override { Fit(); }
    void OnParentChanged() override;
    void Draw(Batch& batch) override;

private:
    friend Declaration<Canvas>;
    friend class CanvasWalk;
    friend class RectTransform;

    static void FitIfThere(const Object& object);  // once, also where it has never been active
    static const std::vector<Ref<Canvas>>& All();
    Camera* WantedCamera() const;
    void Bind(Camera* camera);
    void Fit();

    Ref<Camera> m_Camera;
    bool m_UsesCamera = true;
    Vector2 m_ReferenceSize{1920, 1080};

    Ref<Camera> m_Bound;
    bool m_IsFitted = false, m_HasCamera = false;
};
