#pragma once

#include "engine/objects/component.h"

// An orthographic view of the world, on the whole screen. Its object's place and angle count; z and scale don't.
// Every answer comes from the present values. What must stay exactly on it follows it: Object::Follow.
class Camera : public Component {
public:
    std::optional<Color> background = Color::Black();  // none (null in data): it draws over the cameras before it
    int depth = 0;                                     // cameras draw in rising depth
    LayerMask sees = LayerMask::All();                 // objects' layers; its own canvases it shows in any case

    Event<> onSizeChanged;  // inside SetSize and ResetFromTemplate; for the aspect listen to the screen

    ~Camera() override;

    static constexpr std::string_view MainTag = "MainCamera";
    static Camera* Main();                     // the first that is on and tagged so in the main scene; there may be none
    static const std::vector<Camera*>& All();  // those that are on

    bool DrawsBefore(const Camera& other) const;  // by depth, then by tree order

    float Size() const { return m_Size; }  // half of the height that it shows
    void SetSize(float size);
    float Aspect() const;  // the screen's width over its height
    Vector2 HalfExtent() const { return {m_Size * Aspect(), m_Size}; }
    Rect View() const;  // in the world; around all of it where it is turned

    // The screen counts in pixels, the viewport from 0 to 1, both from the lower left corner.
    Vector2 ScreenToWorld(Vector2 pixel) const;
    Vector2 WorldToScreen(Vector3 point) const;
    Vector2 ViewportToWorld(Vector2 share) const;
    Vector2 WorldToViewport(Vector3 point) const;
    Vector2 ScreenToViewport(Vector2 pixel) const;
    Vector2 ViewportToScreen(Vector2 share) const;
    Matrix WorldToPixels() const;  // for a batch: from the upper left corner

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnReset() override;

private:
    friend Declaration<Camera>;

    void Leave();

    float m_Size = 5.4f;
    bool m_IsListed = false;  // among the enabled ones
};
