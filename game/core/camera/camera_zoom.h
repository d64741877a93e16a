#pragma once

#include "engine/drawing/animation/curve.h"
#include "engine/objects/component.h"

class Camera;
class CameraSwipe;
class WorldInput;

// Sizes the camera on its object: by a pinch, the wheel, a held button, or by itself along a curve. A size is half of the
// view's height, so a larger one shows more. The base of each scene's own zoom. The player's zoom is off at first.
class CameraZoom : public Component {
public:
    float orthoSizeMin = 2, orthoSizeMax = 7.5f;
    float orthoZoomSpeed = 0.009f;     // a pixel of a pinch, before the screen's density
    float orthoMouseWheelStep = 0.5f;  // a notch
    float pressHoldZoomSpeed = 1.8f;   // a second
    float inertia = 0.16f;             // the share that a pinch's glide loses in a frame
    bool enableInertia = true;

    // ---- The player's zoom needs both switches.
    virtual void EnablePlayerInput() { m_IsZoomEnabled = m_IsPlayerZoomEnabled = true; }
    void SetPlayerInput(bool isEnabled);                      // the first; off, it also ends a glide
    bool IsZoomEnabled() const { return m_IsZoomEnabled; }    // while it isn't, no finger drags the camera either
    bool IsPinchZooming() const { return m_IsPinchZooming; }  // until the last finger lifts

    void PressHoldZoomIn();  // in each frame in which the button is held
    void PressHoldZoomOut();
    virtual void AddTouchZoom(float pixelsCloser);
    virtual void AddMouseZoom(float zoomStep);

    float DefaultZoomValue() const { return m_DefaultZoomValue; }  // the size at the start
    void SetDefaultZoomValue(float size) { m_DefaultZoomValue = size; }

    // ---- Moves and sizes the camera in game time, from where it is now, and beyond the limits if asked.
    struct AutoZoom {
        Vector2 target;
        float size = 0, duration = 0;
        const Curve* curve = nullptr;  // none: the Tuner's
        bool isUpdateBoundsAfterDone = false, enableInputAfterDone = false;
        bool isImmediate = false;  // it ends in the next frame
    };
    void SetAutoZoom(const AutoZoom& zoom);
    bool IsAutoZooming() const { return m_IsAutoZooming; }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

    virtual void UpdateCycleNormal();
    virtual void PressHoldZoomChangeValue(float offset) { AddToSize(offset); }
    virtual void RefreshDimensions();
    virtual void UpdateBoundsAfterZoom();

    Ref<Camera> m_MyCamera;
    Ref<CameraSwipe> m_CameraSwipeInput;

private:
    void UpdatePinch();
    void UpdateWheel();
    void UpdateCycleAutoZoom();
    void FinishAutoZoom();
    void AddToSize(float offset);

    Ref<WorldInput> m_WorldInput;
    float m_DefaultZoomValue = 0;
    float m_Delta = 0;  // pixels by which the pinch last closed
    bool m_IsZoomEnabled = false, m_IsPlayerZoomEnabled = false, m_IsPinchZooming = false;

    AutoZoom m_AutoZoom;
    Curve m_AutoZoomCurve;
    Vector2 m_AutoZoomStart;
    float m_AutoZoomStartSize = 0, m_AutoZoomTimer = 0;
    bool m_IsAutoZooming = false;
};
